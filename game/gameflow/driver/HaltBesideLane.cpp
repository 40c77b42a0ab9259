#include "game/gameflow/driver/HaltBesideLane.h"

#include <cmath>
#include <utility>

using namespace engine;

namespace gameflow {

static constexpr float farthestAside = 7.0f; // metres: it may be in the next lane but one
static constexpr float sight = 350.0f;       // metres: it overtakes nobody when it has to halt soon
static constexpr float nearHalt = 3.0f;      // metres before it, and beyond it: a heavy bus rolls a little too far

bool HaltBesideLane::SetPlace(std::optional<Vector3> place) {
    constexpr float gentle = 1.3f;    // m/s²
    constexpr float leastWay = 30.0f; // metres in which it gets out of its lane
    if (place == _halt) {
        return true;
    }
    if (place && place == _missedHalt) {
        return false;
    }
    const float speed = _bus.GetSpeed();
    const float way = place ? _bus.FindOnWay(*place, farthestAside, sight) - _bus.GetDistance() : 0.0f;
    const bool isInTime = way < infinity && way > leastWay + speed * speed / (2.0f * gentle);
    _halt = isInTime ? place : std::nullopt;
    _distance = infinity;
    _isPullingOver = false;
    return isInTime || way == infinity || way < nearHalt;
}

void HaltBesideLane::DriveOnUnlessItPullsOver() {
    if (!_isPullingOver || _place.GetWanted() != _aside) {
        SetPlace({});
    }
}

void HaltBesideLane::Forget() {
    SetPlace({});
    _missedHalt.reset();
}

// With the indicator first, and only out of its own lane. Where somebody stands in its place, or keeps it from getting
// there, it drives on.
void HaltBesideLane::PullOver() {
    constexpr float patience = 25.0f;                     // seconds that it asks to be let in behind whom it overtook
    constexpr float ownLane = 1.0f;                       // metres beside its middle
    constexpr float toHalt = 40.0f, forEachMetre = 12.0f; // metres of the way, the latter for each to the side
    _distance = _halt ? _bus.FindOnWay(*_halt, farthestAside, sight) : infinity;
    if (_distance == infinity || !_bus.HasWheel()) {
        return;
    }
    const bool comesBack = !_isPullingOver && _place.IsInLane() && _place.GetNow() > ownLane;
    if (_place.IsOvertaking() || comesBack) {
        if (_bus.GetAskedFor() > patience) {
            _missedHalt = std::exchange(_halt, std::nullopt);
            _distance = infinity;
        }
        return;
    }
    const LaneSpot lane = _bus.GetSpot(_distance);
    const float aside = Dot(*_halt - lane.place, lane.GetRight());
    const float way = toHalt + forEachMetre * std::abs(aside - _place.GetNow());
    if (!_isPullingOver && _distance - _bus.GetDistance() < way) {
        _place.PullOver(aside, _distance + nearHalt);
        _isPullingOver = true;
        _aside = aside;
    } else if (_isPullingOver && (_place.GetWanted() != _aside || (Stands() && !HasHalted()))) {
        _halt.reset();
        _distance = infinity;
    }
}

bool HaltBesideLane::Stands() const {
    return _isPullingOver && _distance - _bus.GetDistance() < nearHalt && _bus.GetSpeed() < OwnBus::standstill;
}

bool HaltBesideLane::HasHalted() const {
    constexpr float beside = 0.6f; // metres
    return Stands() && std::abs(_bus.GetDistanceOffCourse() - _aside) < beside;
}

} // namespace gameflow
