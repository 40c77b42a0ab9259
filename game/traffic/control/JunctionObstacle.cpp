#include "game/traffic/control/JunctionObstacle.h"

#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>

namespace traffic {

using engine::Ref;
using engine::Time;
using engine::Vector3;

COMPONENT_CODE(JunctionObstacle)

namespace {

constexpr double lookInterval = 0.5;     // seconds
constexpr float samePlace = 1.5f;        // metres
constexpr float reach = 12.0f;           // metres around the middle of the bus
constexpr Vector3 needed{1.6f, 1, 2.2f}; // half of what a truck takes up between two waypoints

int GetTag(const char* name) { return WaypointSystemRegistry::Get("Vehicle")->TagBit(name); }

} // namespace

void JunctionObstacle::EachFrame() {
    if (Time::GetNow() < _nextLook) {
        return;
    }
    _nextLook = Time::GetNow() + lookInterval;
    const Vector3 place = GetObject().GetPosition();
    if (Distance(place, _place) > samePlace) {
        _place = place;
        _stoppedAt = Time::GetNow();
        Obstruct({});
    } else if (_obstructed.empty() && Time::GetNow() - _stoppedAt > _patience) {
        Obstruct(FindWaysBelow());
    }
}

std::vector<int> JunctionObstacle::FindWaysBelow() const {
    const Ref<RuntimePathMergeSystem> roads = RuntimePathMergeSystem::TryGetInstance();
    std::vector<int> ways;
    if (!roads) {
        return ways;
    }
    roads->GetPathQuery()->GetWaypointsInRadius(GetObject().GetPosition(), reach, ways,
                                                {.typeMask = WaypointType::Vehicle, .tagsMask = GetTag("Turn")});
    std::erase_if(ways, [&roads](int id) {
        const RuntimeWaypoint& waypoint = *roads->TryGetWaypoint(id);
        return engine::Physics::IsBoxFree(waypoint.worldPosition + Vector3{0, needed.y + 0.3f, 0}, needed,
                                          waypoint.worldRotation,
                                          {.layers = foundation::MaskOf({foundation::Layer::Player})});
    });
    return ways;
}

void JunctionObstacle::Obstruct(std::vector<int> waypoints) {
    const Ref<RuntimePathMergeSystem> roads = RuntimePathMergeSystem::TryGetInstance();
    if (!roads || (waypoints.empty() && _obstructed.empty())) {
        return;
    }
    for (const int id : _obstructed) {
        roads->SetTag(id, GetTag("Obstructed"), false);
    }
    for (const int id : waypoints) {
        roads->SetTag(id, GetTag("Obstructed"), true);
    }
    _obstructed = std::move(waypoints);
    roads->NotifyWaypointAttributesChanged();
}

} // namespace traffic
