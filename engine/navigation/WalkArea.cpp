#include "engine/navigation/WalkArea.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(WalkArea)

namespace {

constexpr float openGround = 40.0f;   // metres from all areas
constexpr float joinDistance = 0.10f; // between edges that count as one
constexpr float leastGate = 0.4f;     // metres that somebody gets through
constexpr float bodyRadius = 0.25f;   // that is kept off corners

std::vector<WalkArea*>& GetAreas() {
    static auto& areas = *new std::vector<WalkArea*>;
    return areas;
}

// Positive when c lies to the right of the way from a to b, seen from above.
float GetSide(Vector3 a, Vector3 b, Vector3 c) { return (b.z - a.z) * (c.x - a.x) - (b.x - a.x) * (c.z - a.z); }

float GetLevelDistance(Vector3 a, Vector3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

Vector3 FindNearestOnEdge(Vector3 a, Vector3 b, Vector3 point) {
    const float length = (b.x - a.x) * (b.x - a.x) + (b.z - a.z) * (b.z - a.z);
    const float along = (point.x - a.x) * (b.x - a.x) + (point.z - a.z) * (b.z - a.z);
    return Lerp(a, b, length > 0 ? along / length : 0);
}

// Straight below or above a point within the polygon; else the nearest point of its edge.
Vector3 FindNearestIn(const std::vector<Vector3>& corners, Vector3 point) {
    bool isInside = true;
    Vector3 nearest = corners.front();
    float least = infinity;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vector3 a = corners[i], b = corners[(i + 1) % corners.size()];
        isInside = isInside && GetSide(a, b, point) >= 0;
        const Vector3 on = FindNearestOnEdge(a, b, point);
        const float away = GetLevelDistance(on, point);
        if (away < least) {
            least = away;
            nearest = on;
        }
    }
    if (!isInside) {
        return nearest;
    }
    const Vector3 normal = Cross(corners[1] - corners[0], corners[2] - corners[0]);
    const float height = std::fabs(normal.y) > 1e-6f
                             ? (normal.x * (corners[0].x - point.x) + normal.z * (corners[0].z - point.z)) / normal.y
                             : 0.0f;
    return {point.x, corners[0].y + height, point.z};
}

} // namespace

void WalkArea::WhenEnabled() { GetAreas().push_back(this); }

void WalkArea::WhenDisabled() { std::erase(GetAreas(), this); }

void WalkArea::AddRectangle(Vector3 center, Vector2 size) {
    const float x = size.x * 0.5f, z = size.y * 0.5f;
    polygons.push_back({{center + Vector3{-x, 0, -z}, center + Vector3{-x, 0, z}, center + Vector3{x, 0, z},
                         center + Vector3{x, 0, -z}}});
    NoticeChanged();
}

void WalkArea::AddBetween(Vector2 from, Vector2 to) {
    const Vector2 center = (from + to) * 0.5f;
    AddRectangle({center.x, 0.0f, center.y}, to - from);
}

void WalkArea::Update() {
    if (_poseVersion == GetObject().GetPoseVersion()) {
        return;
    }
    _places.clear();
    for (const WalkPolygon& polygon : polygons) {
        if (polygon.corners.size() < 3) {
            continue;
        }
        Place place;
        for (const Vector3 corner : polygon.corners) {
            place.corners.push_back(GetObject().TransformPoint(corner));
            place.center += place.corners.back() / static_cast<float>(polygon.corners.size());
        }
        // All go the same way round, so that inside is on the same side of each edge.
        if (GetSide(place.corners[0], place.corners[1], place.center) < 0) {
            std::ranges::reverse(place.corners);
        }
        _places.push_back(std::move(place));
    }
    JoinPolygons();
    _poseVersion = GetObject().GetPoseVersion();
}

void WalkArea::JoinPolygons() {
    for (std::size_t i = 0; i < _places.size(); ++i) {
        for (std::size_t j = 0; j < _places.size(); ++j) {
            if (i != j) {
                AddGates(_places[i], _places[j], static_cast<int>(j));
            }
        }
    }
}

void WalkArea::AddGates(Place& place, const Place& other, int number) {
    const std::vector<Vector3>& mine = place.corners;
    const std::vector<Vector3>& theirs = other.corners;
    for (std::size_t a = 0; a < mine.size(); ++a) {
        const Vector3 from = mine[a], to = mine[(a + 1) % mine.size()];
        for (std::size_t b = 0; b < theirs.size(); ++b) {
            // The part of their edge that lies on mine.
            const Vector3 first = theirs[b], second = theirs[(b + 1) % theirs.size()];
            const Vector3 start = FindNearestOnEdge(from, to, first), end = FindNearestOnEdge(from, to, second);
            const bool isShared = GetLevelDistance(start, end) >= leastGate &&
                                  Distance(FindNearestOnEdge(first, second, start), start) < joinDistance &&
                                  Distance(FindNearestOnEdge(first, second, end), end) < joinDistance;
            if (isShared) {
                const bool isStartLeft = GetSide(place.center, (start + end) * 0.5f, start) < 0;
                place.gates.push_back({number, isStartLeft ? start : end, isStartLeft ? end : start});
            }
        }
    }
}

WalkArea::Spot WalkArea::FindSpot(Vector3 point) const {
    Spot best{.point = point, .distance = infinity};
    for (std::size_t i = 0; i < _places.size(); ++i) {
        const Vector3 nearest = FindNearestIn(_places[i].corners, point);
        const float distance = Distance(nearest, point);
        if (distance < best.distance) {
            best = {nearest, static_cast<int>(i), distance};
        }
    }
    return best;
}

WalkArea* WalkArea::FindArea(Vector3 point, Spot& spot) {
    WalkArea* best = nullptr;
    spot.distance = openGround;
    for (WalkArea* area : GetAreas()) {
        area->Update();
        const Spot found = area->FindSpot(point);
        if (found.polygon >= 0 && found.distance < spot.distance) {
            spot = found;
            best = area;
        }
    }
    return best;
}

std::optional<Vector3> WalkArea::FindNearest(Vector3 point, float maxDistance) {
    Spot spot;
    if (!FindArea(point, spot)) {
        return point;
    }
    return spot.distance <= maxDistance ? std::optional(spot.point) : std::nullopt;
}

bool WalkArea::FindWay(Vector3 from, Vector3 to, std::vector<Vector3>& way) {
    way.clear();
    Spot start, end;
    WalkArea* area = FindArea(from, start);
    if (!area || !FindArea(to, end)) {
        way.push_back(to);
        return true;
    }
    return area->FindWayWithin(start, area->FindSpot(to), way);
}

// Through the polygons with the shortest way from gate to gate.
std::vector<WalkArea::Gate> WalkArea::FindGates(const Spot& from, const Spot& to) const {
    struct Visit {
        float way = infinity; // metres from the start
        Vector3 point{};      // where it was entered
        int before = -1;
        Gate gate{};
        bool isDone = false;
    };

    std::vector<Visit> visits(_places.size());
    visits[static_cast<std::size_t>(from.polygon)] = {.way = 0, .point = from.point};
    for (;;) {
        int next = -1;
        float least = infinity;
        for (std::size_t i = 0; i < visits.size(); ++i) {
            const float whole = visits[i].way + Distance(visits[i].point, to.point);
            if (!visits[i].isDone && whole < least) {
                least = whole;
                next = static_cast<int>(i);
            }
        }
        if (next < 0 || next == to.polygon) {
            break;
        }
        Visit& visit = visits[static_cast<std::size_t>(next)];
        visit.isDone = true;
        for (const Gate& gate : _places[static_cast<std::size_t>(next)].gates) {
            Visit& other = visits[static_cast<std::size_t>(gate.other)];
            const Vector3 point = FindNearestOnEdge(gate.left, gate.right, (visit.point + to.point) * 0.5f);
            const float way = visit.way + Distance(visit.point, point);
            if (way < other.way) {
                other = {way, point, next, gate, false};
            }
        }
    }
    std::vector<Gate> gates;
    for (int at = to.polygon; visits[static_cast<std::size_t>(at)].before >= 0;) {
        gates.push_back(visits[static_cast<std::size_t>(at)].gate);
        at = visits[static_cast<std::size_t>(at)].before;
    }
    std::ranges::reverse(gates);
    return gates;
}

// Pulls a string through the gates: it bends only at their ends.
bool WalkArea::FindWayWithin(const Spot& from, const Spot& to, std::vector<Vector3>& way) const {
    if (from.polygon < 0 || to.polygon < 0) {
        return false;
    }
    std::vector<Gate> gates = FindGates(from, to);
    if (gates.empty() && from.polygon != to.polygon) {
        return false;
    }
    for (Gate& gate : gates) {
        const float width = Distance(gate.left, gate.right);
        const float share = std::min(bodyRadius / width, 0.45f);
        const Vector3 left = gate.left;
        gate.left = Lerp(left, gate.right, share);
        gate.right = Lerp(gate.right, left, share);
    }
    gates.insert(gates.begin(), {-1, from.point, from.point});
    gates.push_back({-1, to.point, to.point});
    Vector3 apex = from.point, left = apex, right = apex;
    std::size_t leftAt = 0, rightAt = 0;
    // The string bends at a corner, and is pulled anew from there.
    const auto bend = [&](Vector3 corner, std::size_t at) {
        way.push_back(corner);
        apex = left = right = corner;
        leftAt = rightAt = at;
        return at;
    };
    for (std::size_t i = 1; i < gates.size(); ++i) {
        const Gate& gate = gates[i];
        if (GetSide(apex, right, gate.right) <= 0) { // not wider on the right
            if (apex == right || GetSide(apex, left, gate.right) > 0) {
                right = gate.right;
                rightAt = i;
            } else {
                i = bend(left, leftAt);
                continue;
            }
        }
        if (GetSide(apex, left, gate.left) >= 0) { // not wider on the left
            if (apex == left || GetSide(apex, right, gate.left) < 0) {
                left = gate.left;
                leftAt = i;
            } else {
                i = bend(right, rightAt);
            }
        }
    }
    if (way.empty() || !(way.back() == to.point)) {
        way.push_back(to.point);
    }
    return true;
}

} // namespace engine
