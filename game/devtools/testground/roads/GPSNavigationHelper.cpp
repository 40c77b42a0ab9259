/*
 * Turns the updates of a route into one direction per junction with signals. Each update looks for
 * the next stop line within reach and its exit, and compares that pair with the one last told.
 * When the pair differs, the directions of its two waypoints are compared and the result is raised
 * as an event.
 */
#include "game/devtools/testground/roads/GPSNavigationHelper.h"

#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>
#include <utility>

using engine::Ref;
using engine::Vector3;
using traffic::RuntimePathMergeSystem;

namespace devtools {

COMPONENT_CODE(GPSNavigationHelper)

static bool HasTag(int waypoint, const char* tag) {
    // A waypoint whose tags can't be read counts as untagged.
    int tags = 0;
    return RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypointTags(waypoint, tags) &&
           (tags & traffic::WaypointSystemRegistry::Get("Vehicle")->TagBit(tag)) != 0;
}

// A stop line with no control, or with one that is not a signal, does not count; nor does any
// while there is no rule system.
static bool HasSignal(int stopLine) {
    const Ref<traffic::TrafficRuleSystem> rules = traffic::TrafficRuleSystem::TryGetInstance();
    return rules && rules->TryGetControl(stopLine).As<traffic::TrafficSignal>();
}

// Compares the directions on the ground plane. From (0, 0, 1) to (1, 0, 0) the dot product is 0,
// so it is a turn, and 1 * 1 > 0 * 0 makes it Right. Up to about 37 degrees off counts as Forward.
static NavigationDirection GetDirection(Vector3 before, Vector3 behind) {
    constexpr float alike = 0.8f; // cosine of the angle between both
    const float ahead = Dot(before, behind);
    const bool isRight = before.z * behind.x > before.x * behind.z;
    return ahead > alike    ? NavigationDirection::Forward
           : ahead < -alike ? NavigationDirection::Uturn
           : isRight        ? NavigationDirection::Right
                            : NavigationDirection::Left;
}

GPSNavigationHelper::Junction GPSNavigationHelper::FindNext(const traffic::GPSInfoData& info) {
    constexpr float reach = 150.0f; // metres
    const std::vector<int>& way = info.route->waypointIds;
    const auto tooFar = std::ranges::find_if(
        info.route->gpsPoints, [&](Vector3 point) { return Distance(point, info.playerPosition) > reach; });
    // Points and waypoints share their indices, so the place of the first point beyond reach also
    // ends the search among the waypoints.
    const auto inReach = way.begin() + (tooFar - info.route->gpsPoints.begin());
    const auto stopLine = std::find_if(
        way.begin(), inReach, [](int waypoint) { return HasTag(waypoint, "JunctionStart") && HasSignal(waypoint); });
    // The exit is sought to the end of the route, as it may lie beyond the reach. A stop line
    // without an exit gives no junction.
    const auto exit = std::find_if(stopLine, way.end(), [](int waypoint) { return HasTag(waypoint, "JunctionEnd"); });
    return stopLine == inReach || exit == way.end() ? Junction() : Junction{*stopLine, *exit};
}

void GPSNavigationHelper::OnGPSUpdate(const traffic::GPSInfoData& info) {
    const auto isAhead = [&way = info.route->waypointIds](int waypoint) {
        return std::ranges::find(way, waypoint) != way.end();
    };
    // The stop line has left the route but the exit is still on it, so the bus is in the junction
    // and the last word stands. With nothing told, the exit is not found and the search goes on.
    if (!isAhead(_told.stopLine) && isAhead(_told.exit)) {
        return; // he is on it
    }
    const Junction next = FindNext(info);
    // Stores the new junction and compares it with the old one in a single step, so repeated
    // updates stay silent and None is raised once.
    if (std::exchange(_told, next) == next) {
        return;
    }
    const auto roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    OnNavigationHelp.Raise(next == Junction() ? NavigationDirection::None
                                              : GetDirection(roads->TryGetWaypoint(next.stopLine)->GetForward(),
                                                             roads->TryGetWaypoint(next.exit)->GetForward()));
}

} // namespace devtools
