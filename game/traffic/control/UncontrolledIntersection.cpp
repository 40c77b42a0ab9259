#include "game/traffic/control/UncontrolledIntersection.h"

#include "engine/maths/Flat.h"

#include <algorithm>

namespace traffic {

using engine::Vector3;

COMPONENT_CODE(UncontrolledIntersection)

float MeasureBox(Vector3 center, const std::vector<Vector3>& stopLines) {
    constexpr float least = 5.0f, most = 18.0f, usual = 8.0f; // metres
    float nearest = engine::infinity;
    for (const Vector3 line : stopLines) {
        const float distance = Flat(line - center).Length();
        if (distance > 0.5f) { // else the line was never placed
            nearest = std::min(nearest, distance);
        }
    }
    return nearest < engine::infinity ? engine::Clamp(nearest, least, most) : usual;
}

void UncontrolledIntersection::WhenEnabled() {
    std::vector<Vector3> lines;
    for (const auto& line : _approachStopLines) {
        if (line) {
            lines.push_back(line->GetPosition());
        }
    }
    const Vector3 center = GetObject().GetPosition();
    const float radius = _boxRadius > 0 ? _boxRadius : MeasureBox(center, lines);
    if (_coordinator) {
        _coordinator->SetBox(center, radius);
    } else {
        _coordinator = std::make_unique<IntersectionCoordinator>(center, radius);
    }
    TrafficControl::WhenEnabled();
}

void UncontrolledIntersection::WhenDisabled() {
    TrafficControl::WhenDisabled();
    Contest.Clear();
}

bool UncontrolledIntersection::IsSideStreet(Vector3 entry) const {
    constexpr float reach = 4.0f; // metres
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
