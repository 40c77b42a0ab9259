/*
 * Sets up the box and the waypoints of a junction from its stop lines, and empties its contest
 * when it is disabled.
 */
#include "game/traffic/control/UncontrolledIntersection.h"

#include <algorithm>

namespace traffic {

using engine::Vector3;

COMPONENT_CODE(UncontrolledIntersection)

void UncontrolledIntersection::WhenEnabled() {
    std::vector<Vector3> lines;
    for (const auto& line : _approachStopLines) {
        if (line) {
            lines.push_back(line->GetPosition());
        }
    }
    IntersectionCoordinator::Place(_coordinator, GetObject().GetPosition(), _boxRadius, lines);
    TrafficControl::WhenEnabled();
}

void UncontrolledIntersection::WhenDisabled() {
    TrafficControl::WhenDisabled();
    Contest.Clear();
}

bool UncontrolledIntersection::IsSideStreet(Vector3 entry) const {
    constexpr float reach = 4.0f; // metres
    // An entry is matched by place, not by object: 3 m from a side street's line counts, 4 m does
    // not. Without such lines no entry is a side street.
    return std::ranges::any_of(
        _sideStreetLines, [entry](const auto& line) { return line && Distance(line->GetPosition(), entry) < reach; });
}

void UncontrolledIntersection::FindWaypoints(const IPathQueryService& roads) {
    for (const auto& line : _approachStopLines) {
        if (line) {
            BindNearest(roads, line->GetPosition(), _waypointType, _searchDistance);
        }
    }
}

} // namespace traffic
