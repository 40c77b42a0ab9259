/*
 * Marks the ways through a junction as obstructed while the object that carries this stands in
 * them. EachFrame looks twice a second whether it has moved; once it has stood for longer than
 * _patience, FindWaysBelow collects the waypoints and Obstruct tags them in the road graph. Moving
 * on, or being disabled, calls Obstruct with an empty list, which takes the tags off again.
 */
#include "game/traffic/control/JunctionObstacle.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>
#include <iterator>
#include <set>

namespace traffic {

using engine::Ref;
using engine::Time;
using engine::Vector3;

COMPONENT_CODE(JunctionObstacle)

namespace {

constexpr double lookInterval = 0.5;     // seconds
constexpr float samePlace = 1.5f;        // metres
constexpr float junctionSize = 45.0f;    // metres
constexpr Vector3 needed{1.6f, 1, 2.2f}; // half of what a truck takes up between two waypoints

int GetTag(const char* name) { return WaypointSystemRegistry::Get("Vehicle")->TagBit(name); }

bool StandsBusOn(const RuntimeWaypoint& waypoint) {
    // The box is 2 m high and begins 0.3 m above the waypoint.
    const Vector3 middle = waypoint.worldPosition + Vector3{0, needed.y + 0.3f, 0};
    return !engine::Physics::IsBoxFree(middle, needed, waypoint.worldRotation,
                                       {.layers = foundation::MaskOf({foundation::Layer::Player})});
}

} // namespace

void JunctionObstacle::EachFrame() {
    if (Time::GetNow() < _nextLook) {
        return;
    }
    _nextLook = Time::GetNow() + lookInterval;
    const Vector3 place = GetObject().GetPosition();
    // _place changes only here, so slow creeping adds up until it exceeds 1.5 m. Then the tags go
    // and the patience starts anew.
    if (Distance(place, _place) > samePlace) {
        _place = place;
        _stoppedAt = Time::GetNow();
        Obstruct({});
    } else if (Time::GetNow() - _stoppedAt > _patience) {
        // From now on the difference above is minus infinity, so the search runs once for each
        // stop and not at every look.
        _stoppedAt = engine::infinity;
        Obstruct(FindWaysBelow());
    }
}

// Back to where they begin: nobody is to drive into the junction who can't drive out.
std::vector<int> JunctionObstacle::FindWaysBelow() const {
    const Ref<RuntimePathMergeSystem> roads = RuntimePathMergeSystem::TryGetInstance();
    std::vector<int> turns;
    if (roads) {
        roads->GetPathQuery()->GetWaypointsInRadius(GetObject().GetPosition(), junctionSize, turns,
                                                    {.typeMask = WaypointType::Vehicle, .tagsMask = GetTag("Turn")});
    }
    std::set<int> ways;
    // Called only for ids in turns, which stays empty without a road graph, so roads is set
    // wherever it is used here.
    const auto isObstructed = [&](int id) {
        const std::vector<RuntimeWaypointEdge>& edges = *roads->TryGetEdges(id);
        return StandsBusOn(*roads->TryGetWaypoint(id)) ||
               std::ranges::any_of(edges, [&](const auto& edge) { return ways.contains(edge.toGlobalId); });
    };
    std::size_t before;
    // Each round adds waypoints with an edge to one already found, until a round adds none. Where
    // 1 leads to 2 and 2 to 3, and the bus stands on 3, the rounds find 3, then 2, then 1. As only
    // waypoints in turns are looked at, this ends where the turn begins and doesn't go on up the
    // road.
    do {
        before = ways.size();
        std::ranges::copy_if(turns, std::inserter(ways, ways.end()), isObstructed);
    } while (ways.size() > before);
    return {ways.begin(), ways.end()};
}

void JunctionObstacle::Obstruct(std::vector<int> waypoints) {
    const Ref<RuntimePathMergeSystem> roads = RuntimePathMergeSystem::TryGetInstance();
    if (!roads || (waypoints.empty() && _obstructed.empty())) {
        return;
    }
    // Old tags go first, so that a waypoint in both lists ends up tagged.
    for (const int id : _obstructed) {
        roads->SetTag(id, GetTag("Obstructed"), false);
    }
    for (const int id : waypoints) {
        roads->SetTag(id, GetTag("Obstructed"), true);
    }
    if (!waypoints.empty()) {
        engine::Log::Warning(engine::Format("[JunctionObstacle] {0} stands in a junction: others look for another way.",
                                            GetObject().GetName()));
    }
    _obstructed = std::move(waypoints);
    // Once, after all tags are set, so that listeners see the whole change.
    roads->NotifyWaypointAttributesChanged();
}

} // namespace traffic
