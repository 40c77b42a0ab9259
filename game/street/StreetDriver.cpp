/*
 * Tells the course driver where the bus is on the street's course, where its lane runs and which
 * halt comes next, and counts the time spent at each halt.
 */
#include "game/street/StreetDriver.h"

#include "engine/core/Time.h"
#include "game/street/StreetRoads.h"

namespace street {

COMPONENT_CODE(StreetDriver)

static constexpr float haltDuration = 4.0f; // seconds

vehicle::CourseDriver::Place StreetDriver::FindPlace(engine::Vector3 position) {
    const world::RoadCurve::Place place = StreetRoads::GetCourse().Find(position);
    // The lane's middle lies half a lane to the negative side, so adding that half makes 0 mean
    // exactly in lane, matching GetLane.
    return {place.distance, place.across + 0.5f * world::laneWidth};
}

engine::Vector3 StreetDriver::GetLane(float distance) const {
    return StreetRoads::GetCourse().At(distance).Beside(-0.5f * world::laneWidth);
}

float StreetDriver::GetNextHalt() const { return StreetRoads::GetHalts()[_nextHalt]; }

bool StreetDriver::HasArrived() const { return _nextHalt + 1 == StreetRoads::GetHalts().size() && _timeAtHalt > 0.0f; }

void StreetDriver::WhileAtHalt() {
    _timeAtHalt += engine::Time::physicsStep;
    // At the last halt the time is not reset and the index stays in range, so HasArrived remains
    // true from the first step there.
    if (_timeAtHalt > haltDuration && !HasArrived()) {
        _timeAtHalt = 0.0f;
        ++_nextHalt;
    }
}

} // namespace street
