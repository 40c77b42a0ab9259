#include "game/gameflow/driver/RoadBeside.h"

#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

using namespace engine;

namespace gameflow {

static constexpr float nearWaypoints = 6.0f; // metres, more than half of those between two of them

// Without a kerb up to there, though it may slope to the side.
static bool IsEven(const LaneSpot& lane, float edge) {
    constexpr float kerb = 0.08f;   // metres
    std::array<float, 3> heights{}; // from the middle of the lane to the edge
    for (int i = 0; i < 3; ++i) {
        Hit hit;
        const Vector3 above =
            lane.place + lane.GetRight() * (0.5f * edge * static_cast<float>(i)) + Vector3{0, 3.0f, 0};
        if (!Physics::Raycast({above, Vector3::Down()}, 6.0f, hit, {.layers = foundation::groundLayers})) {
            return false;
        }
        heights[static_cast<std::size_t>(i)] = hit.point.y;
    }
    return std::abs(heights[0] - 2.0f * heights[1] + heights[2]) <= kerb;
}

// In bends the bus needs more of it than its width, and mountain roads end at a parapet. A slow one is aside sooner.
bool RoadBeside::IsRoad(float aside, float length) const {
    constexpr float parapet = 0.5f; // metres above the road
    constexpr float margin = 0.3f;  // metres to it
    const float side = std::copysign(1.0f, aside);
    for (float ahead = 0.0f; ahead < length; ahead += 5.0f) {
        const LaneSpot lane = _bus.GetSpotAhead(ahead);
        const float middle = _place.FindAhead(aside, ahead);
        const float half = OwnBus::halfWidth + std::max(side * _bus.GetCutAhead(ahead), 0.0f);
        const float toParapet = std::max(side * (aside - middle), 0.0f) + half + margin;
        const Vector3 from = lane.place + lane.GetRight() * middle + Vector3{0, parapet, 0};
        Hit hit;
        if (!IsEven(lane, middle + side * half) ||
            Physics::Raycast({from, lane.GetRight() * side}, toParapet, hit, {.layers = foundation::wallLayers})) {
            return false;
        }
    }
    return true;
}

bool RoadBeside::HasLane(float ahead, float aside) const {
    constexpr float leastAlike = 0.98f;
    constexpr float margin = 0.6f; // metres
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const LaneSpot own = _bus.GetSpotAhead(ahead);
    const Vector3 right = own.GetRight();
    std::vector<int> lanes;
    roads->GetWaypointsInRadius(own.place + right * aside, nearWaypoints, lanes,
                                {.typeMask = traffic::WaypointType::Vehicle});
    return std::ranges::any_of(lanes, [&](int id) {
        const traffic::RuntimeWaypoint& lane = *roads->TryGetWaypoint(id);
        return std::abs(Dot(lane.worldPosition - own.place, right) - aside) < margin &&
               Dot(lane.GetForward(), own.way) > leastAlike && !roads->IsDisabled(id) && !IsInYard(*roads, id);
    });
}

float RoadBeside::GetRoomForOncoming(float aside, float ahead) const {
    constexpr float ownHalf = 1.5f; // metres
    constexpr float oncoming = 90.0f;
    return aside > ownHalf && !HasLane(ahead, PlaceBesideLane::nextLane) ? oncoming : 0.0f;
}

bool RoadBeside::IsAwayFromJunctions() const {
    constexpr float moving = 6.0f;     // seconds
    constexpr float step = 5.0f;       // metres
    constexpr float leastAlike = 0.7f; // others turn off or cross
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const float end = moving * _bus.GetSpeed();
    for (float ahead = 0.0f; ahead <= end; ahead += step) {
        const LaneSpot own = _bus.GetSpotAhead(ahead);
        std::vector<int> lanes;
        roads->GetWaypointsInRadius(own.place, nearWaypoints, lanes, {.typeMask = traffic::WaypointType::Vehicle});
        if (std::ranges::any_of(lanes, [&](int id) {
                return std::abs(Dot(roads->TryGetWaypoint(id)->GetForward(), own.way)) < leastAlike &&
                       !IsInYard(*roads, id);
            })) {
            return false;
        }
    }
    return true;
}

bool RoadBeside::ChangesTo(float aside) const {
    constexpr int farthest = 30;    // waypoints
    constexpr float sight = 250.0f; // metres
    constexpr float inLane = 1.0f;  // from its middle
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const auto isOnWay = [&](int lane) {
        const traffic::RuntimeWaypoint* waypoint = roads->TryGetWaypoint(lane);
        return waypoint && _bus.FindOnWay(waypoint->worldPosition, inLane, sight) < infinity;
    };
    const LaneSpot here = _bus.GetSpotAhead(0.0f);
    int own = FindLane(here.place);
    int beside = FindLane(here.place + here.GetRight() * aside);
    for (int i = 0; i < farthest && !isOnWay(beside); ++i) {
        own = roads->GetNextInLane(own);
        beside = roads->GetNextInLane(beside);
    }
    return isOnWay(beside) && !isOnWay(own);
}

} // namespace gameflow
