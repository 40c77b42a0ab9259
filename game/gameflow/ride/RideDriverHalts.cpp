// How a bus that drives itself halts beside its lane on the way, as at a shelter.

#include "engine/vehicle/VehicleController.h"
#include "game/gameflow/ride/AsksForRoom.h"
#include "game/gameflow/ride/RideDriver.h"

#include <cmath>
#include <utility>

using namespace engine;

namespace gameflow {

static constexpr float farthestAside = 7.0f; // metres: it may be in the next lane but one
static constexpr float sight = 350.0f;       // metres: it overtakes nobody when it has to halt soon
static constexpr float nearHalt = 3.0f;      // metres before it, and beyond it: a heavy bus rolls a little too far

bool RideDriver::HaltAt(std::optional<Vector3> place) {
    constexpr float gentle = 1.3f;    // m/s²
    constexpr float leastWay = 30.0f; // metres in which it gets out of its lane
    if (place == _haltPlace) {
        return true;
    }
    if (place && place == _missedHalt) {
        return false;
    }
    const float speed = GetComponent<VehicleController>()->GetSpeed();
    const float way = place ? FindOnWay(*place, farthestAside, sight) - GetDistance() : 0.0f;
    const bool isInTime = way < infinity && way > leastWay + speed * speed / (2.0f * gentle);
    _haltPlace = isInTime ? place : std::nullopt;
    _halt = infinity;
    _isPullingOver = false;
    return isInTime || way == infinity || way < nearHalt;
}

// With the indicator first, and only out of its own lane. Where somebody stands in its place, or keeps it from getting
// there, it drives on.
void RideDriver::PullOver() {
    constexpr float patience = 25.0f;                     // seconds that it asks to be let in behind whom it overtook
    constexpr float ownLane = 1.0f;                       // metres beside its middle
    constexpr float toHalt = 40.0f, forEachMetre = 12.0f; // metres of the way, the latter for each to the side
    _halt = _haltPlace ? FindOnWay(*_haltPlace, farthestAside, sight) : infinity;
    if (_halt == infinity || !HasWheel()) {
        return;
    }
    const bool comesBack = !_isPullingOver && _wantedAside == 0.0f && _aside > ownLane;
    if (_isOvertaking || comesBack) {
        if (GetComponent<AsksForRoom>()->GetSeconds() > patience) {
            _missedHalt = std::exchange(_haltPlace, std::nullopt);
            _halt = infinity;
        }
        return;
    }
    const Vector3 lane = RouteDriver::GetLane(_halt);
    const Vector3 way = (RouteDriver::GetLane(_halt + 1.0f) - lane).Normalized();
    const float aside = Dot(*_haltPlace - lane, Cross(Vector3::Up(), way));
    if (!_isPullingOver && _halt - GetDistance() < toHalt + forEachMetre * std::abs(aside - _aside)) {
        MoveOver(aside);
        _isOvertaking = false;
        _isPullingOver = true;
        _pullsOverBy = aside;
        _backAt = _halt + nearHalt;
    } else if (_isPullingOver && (_wantedAside != _pullsOverBy || (StandsAtHalt() && !HasHalted()))) {
        _haltPlace.reset();
        _halt = infinity;
    }
}

bool RideDriver::StandsAtHalt() const {
    return _isPullingOver && _halt - GetDistance() < nearHalt &&
           GetComponent<VehicleController>()->GetSpeed() < standstill;
}

bool RideDriver::HasHalted() const {
    constexpr float beside = 0.6f; // metres
    return StandsAtHalt() && std::abs(GetDistanceOffCourse() - _pullsOverBy) < beside;
}

} // namespace gameflow
