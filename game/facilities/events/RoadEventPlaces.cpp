// Puts points for road events on tiles.

#include "engine/assets/Resources.h"
#include "game/facilities/events/RoadEventPoint.h"
#include "game/world/roads/TerrainExitDirectionsMarker.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using world::PlannedEventPlace;
using world::TerrainMergeDirection;
using world::TilePlan;

namespace facilities {

namespace {

constexpr float toPoint = 1.2f; // metres from the edge of the asphalt

// The sides of the tile that are met from the place on: in the way of the traffic, or against it.
std::vector<TerrainMergeDirection> GetSides(const TilePlan& plan, const PlannedEventPlace& place, float way) {
    const bool isCrossingThere = std::ranges::any_of(plan.crossings, [&](const world::PlannedCrossing& crossing) {
        return (crossing.roads[0] == place.road && (crossing.at[0] - place.at) * way > 0.0f) ||
               (crossing.roads[1] == place.road && (crossing.at[1] - place.at) * way > 0.0f);
    });
    std::vector<TerrainMergeDirection> sides;
    for (const world::PlannedExit& exit : plan.exits) {
        const bool isThere = exit.isAtEnd == (way > 0.0f);
        if (exit.road == place.road ? isThere : isCrossingThere) {
            sides.push_back(exit.side);
        }
    }
    return sides;
}

// Vehicles that leave a yard need the kerb lane behind it, so no event may close it there.
bool IsAtYard(const TilePlan& plan, const PlannedEventPlace& place) {
    constexpr float room = 60.0f; // metres
    return std::ranges::any_of(plan.description.forecourts, [&](const world::TileForecourt& court) {
        return court.road == place.road && court.side == -place.way &&
               std::abs(court.middle - place.at) < court.platform * 0.5f + world::yard::taper + room;
    });
}

std::vector<SlotPose> MakeSlots(const TilePlan& plan, const PlannedEventPlace& place) {
    const float edge = plan.GetRoad(place.road).road.section.GetEdge();
    const Quaternion toPlace = place.rotation.Inverse();
    std::vector<SlotPose> slots;
    for (const RoadEventSlot slot : EnumValues<RoadEventSlot>()) {
        const Vector3 straight = straightSlots[static_cast<std::size_t>(slot)];
        const float at = place.at + place.way * straight.z;
        const Vector3 there = plan.Beside(place.road, at, -place.way * (edge - toPoint - straight.x));
        slots.push_back(
            {slot, toPlace * (there - place.position), toPlace * plan.LookAlong(place.road, at, place.way)});
    }
    return slots;
}

void AddPoint(SceneObject& points, const TilePlan& plan, const PlannedEventPlace& place) {
    SceneObject& object = points.AddChild("Road Event Point");
    object.SetActive(false);
    object.SetPose(place.position, place.rotation);
    auto& point = object.AddComponent<RoadEventPoint>();
    point._allowedEvents = EnumValues<RoadEventType>();
    if (plan.description.type == world::TerrainType::Highway) {
        std::erase(point._allowedEvents, RoadEventType::PoliceCheckPost);
    }
    point._slots = MakeSlots(plan, place);
    auto& marker = object.AddComponent<world::TerrainExitDirectionsMarker>();
    marker._entryDirections = GetSides(plan, place, -place.way);
    marker._exitDirections = GetSides(plan, place, place.way);
}

void AddPoints(SceneObject& root) {
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile || tile->plan->eventPlaces.empty()) {
        return;
    }
    SceneObject& points = root.AddChild("Road Event Points");
    for (const PlannedEventPlace& place : tile->plan->eventPlaces) {
        if (!IsAtYard(*tile->plan, place)) {
            AddPoint(points, *tile->plan, place);
        }
    }
}

} // namespace

void RegisterRoadEventPoints() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddPoints);
}

} // namespace facilities
