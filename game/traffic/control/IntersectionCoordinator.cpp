/*
 * Keeps one record for each vehicle that reports from a circle on the ground, and answers from
 * these who is still inside and whether the way out is blocked. Report makes or renews a record;
 * it stays until Release or Expire removes it. All times come from the callers, so they must share
 * one clock. Vehicles that have stood for too long keep their records, but count neither as
 * occupants nor as blocking.
 */
#include "game/traffic/control/IntersectionCoordinator.h"

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"

#include <algorithm>

namespace traffic {

using engine::Vector3;

namespace {

constexpr float leastRadius = 2.0f;    // metres
constexpr float movedDistance = 1.0f;  // metres; a vehicle that moves less stands
constexpr double stuckAfter = 20.0;    // seconds
constexpr double forgottenAfter = 6.0; // seconds without a report
constexpr float blockingSpeed = 1.0f;  // m/s; a faster vehicle will be gone
constexpr float blockedShare = 0.6f;   // of the radius, to both sides of the way

} // namespace

// The nearest line counts: 7 m and 12 m give 7. A nearest line at 3 m gives 5, one at 30 m gives
// 18, and no usable line gives 8.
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

void IntersectionCoordinator::Place(std::unique_ptr<IntersectionCoordinator>& own, Vector3 center, float radius,
                                    const std::vector<Vector3>& stopLines) {
    const float reach = radius > 0 ? radius : MeasureBox(center, stopLines);
    // A box that exists is changed in place, so whoever holds a reference to it keeps the right
    // one.
    if (own) {
        own->SetBox(center, reach);
    } else {
        own = std::make_unique<IntersectionCoordinator>(center, reach);
    }
}

void IntersectionCoordinator::SetBox(Vector3 center, float radius) {
    _center = center;
    _radius = std::max(radius, leastRadius);
}

bool IntersectionCoordinator::Contains(Vector3 place) const {
    return Flat(place - _center).SquareLength() <= _radius * _radius;
}

// Measured up to the last report, not up to now: one who stopped at 100 s is stuck once he reports
// after 120 s.
bool IntersectionCoordinator::Occupant::Stuck() const { return stamp - stillSince > stuckAfter; }

void IntersectionCoordinator::Report(int vehicleId, Vector3 position, float speed, double now) {
    const auto [entry, isNew] = _occupants.try_emplace(vehicleId);
    Occupant& occupant = entry->second;
    // The anchor stays behind while a vehicle creeps. At 0.3 m a report it moves with the fourth,
    // at 1.2 m, and only then does the time of standing begin again.
    if (isNew || Distance(position, occupant.anchor) > movedDistance) {
        occupant.anchor = position;
        occupant.stillSince = now;
    }
    occupant.position = position;
    occupant.speed = speed;
    occupant.stamp = now;
}

void IntersectionCoordinator::Expire(double now) {
    std::erase_if(_occupants, [now](const auto& entry) { return now - entry.second.stamp > forgottenAfter; });
}

int IntersectionCoordinator::OtherOccupants(int selfId) const {
    return static_cast<int>(std::ranges::count_if(
        _occupants, [selfId](const auto& entry) { return entry.first != selfId && !entry.second.Stuck(); }));
}

bool IntersectionCoordinator::ExitBlocked(int selfId, Vector3 from, Vector3 exit) const {
    const Vector3 way = Flat(exit - from);
    const float length = way.Length();
    // Without a direction there is no way to check, and the division below needs a length.
    if (length < 0.01f) {
        return false;
    }
    const Vector3 forward = way / length;
    return std::ranges::any_of(_occupants, [&](const auto& entry) {
        const Occupant& occupant = entry.second;
        if (entry.first == selfId || occupant.speed > blockingSpeed || occupant.Stuck()) {
            return false;
        }
        const Vector3 toOccupant = Flat(occupant.position - from);
        const float along = Dot(forward, toOccupant);
        // As forward has length 1, the dot product is metres along the way and the cross product
        // metres beside it. With a radius of 10 m, whoever is less than 6 m to a side counts, from
        // the start to 10 m beyond the exit.
        return along >= 0 && along <= length + _radius && Cross(forward, toOccupant).Length() < blockedShare * _radius;
    });
}

} // namespace traffic
