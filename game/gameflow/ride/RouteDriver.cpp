#include "game/gameflow/ride/RouteDriver.h"

#include <algorithm>

namespace gameflow {

using engine::Vector3;

COMPONENT_CODE(RouteDriver)

void RouteDriver::AddWay(std::span<const Vector3> places) {
    for (const Vector3 place : places) {
        _distances.push_back(_places.empty() ? 0.0f : _distances.back() + Distance(_places.back(), place));
        _places.push_back(place);
    }
}

vehicle::CourseDriver::Place RouteDriver::FindPlace(Vector3 position) {
    if (_places.size() < 2) {
        return {};
    }
    for (;; ++_next) {
        const Vector3 from = _places[_next - 1];
        const Vector3 way = (_places[_next] - from).Normalized();
        const float along = Dot(position - from, way);
        const float length = _distances[_next] - _distances[_next - 1];
        if (along <= length || _next + 1 == _places.size()) {
            return {_distances[_next - 1] + along, Dot(position - from, Cross(Vector3::Up(), way))};
        }
    }
}

float RouteDriver::FindOnWay(Vector3 place, float beside, float sight) const {
    float nearest = beside;
    float found = engine::infinity;
    for (std::size_t i = _next; i < _places.size() && _distances[i - 1] < GetDistance() + sight; ++i) {
        const Vector3 from = _places[i - 1];
        const Vector3 way = (_places[i] - from).Normalized();
        const float along = engine::Clamp(Dot(place - from, way), 0.0f, _distances[i] - _distances[i - 1]);
        const float away = Distance(from + way * along, place);
        if (away < nearest) {
            nearest = away;
            found = _distances[i - 1] + along;
        } else if (found < engine::infinity) {
            break;
        }
    }
    return found;
}

Vector3 RouteDriver::GetPlace(float distance) const {
    if (_places.size() < 2) {
        return GetObject().TransformPoint({0, 0, distance});
    }
    const auto after = std::ranges::upper_bound(_distances, distance);
    const std::size_t last = _places.size() - 1;
    const std::size_t to = std::clamp<std::size_t>(static_cast<std::size_t>(after - _distances.begin()), 1, last);
    const float length = _distances[to] - _distances[to - 1];
    const float share = length > 0.0f ? (distance - _distances[to - 1]) / length : 0.0f;
    return _places[to - 1] + (_places[to] - _places[to - 1]) * share;
}

} // namespace gameflow
