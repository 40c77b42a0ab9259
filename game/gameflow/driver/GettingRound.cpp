#include "game/gameflow/driver/GettingRound.h"

#include "engine/core/Time.h"
#include "game/gameflow/driver/HaltBesideLane.h"
#include "game/gameflow/driver/LinesAhead.h"
#include "game/gameflow/driver/RoadBeside.h"
#include "game/gameflow/driver/WhoIsAhead.h"
#include "game/gameflow/driver/WhoIsBeside.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

using namespace engine;

namespace gameflow {

static constexpr float inTime = 60.0f;    // metres
static constexpr float leastRoom = 13.0f; // metres that must be free behind whom it passes

// Vehicles that only wait there get time to drive on, unless a small step aside is enough.
bool GettingRound::PassLead() {
    constexpr double pause = 2.0; // seconds until it looks again
    CountPatience();
    const bool isTimeToLook = !_bus.IsWaiting() || !HasGivenUpLead() || Time::GetNow() > _nextLook;
    if (IsLeadInTheWay() && isTimeToLook) {
        _nextLook = Time::GetNow() + pause;
        return FindWayRound() || !IsStuck();
    }
    if (_place.IsPast()) {
        ComeBack();
    }
    return true;
}

void GettingRound::CountPatience() {
    const float step = Time::GetDelta();
    _leadHaltsFor = _bus.IsWaiting() && _ahead.DoesLeadHalt() ? _leadHaltsFor + step : 0.0f;
    _givenUpFor = _bus.IsWaiting() && HasGivenUpLead() ? _givenUpFor + step : 0.0f;
}

// He won't drive on soon.
bool GettingRound::HasGivenUpLead() const {
    constexpr float red = 80.0f;   // seconds, longer than a light is red
    constexpr float queue = 40.0f; // longer than one stands
    constexpr float halt = 4.0f;
    const float patience = _lines.SeesSignal() ? red : queue;
    return _ahead.GetLead().isFixed || (_bus.HasWheel() && (_leadHaltsFor > halt || _bus.GetWaited() > patience));
}

// Before a red light or a boom everybody waits.
bool GettingRound::IsStuck() const {
    constexpr float hesitation = 1.0f; // seconds
    return _bus.HasWheel() && _givenUpFor > hesitation && _lines.IsClear(_ahead.GetLead().distance);
}

bool GettingRound::IsLeadInTheWay() const {
    if (_place.IsOvertaking() || _place.IsPassingBeside() || !_place.IsThere()) {
        return false; // it is getting past somebody already
    }
    const WhoIsAhead::Lead& lead = _ahead.GetLead();
    const float toHalt = std::min(_bus.GetRest(), _halt.GetDistance() - _bus.GetDistance());
    return lead.distance < inTime && lead.distance <= toHalt && (HasGivenUpLead() || lead.speed < OwnBus::standstill);
}

bool GettingRound::FindWayRound() {
    constexpr float room = 30.0f;
    constexpr std::array farAside{1.0f, 2.0f, 3.5f, -1.0f, -2.0f, -3.5f, 0.0f};
    constexpr std::array littleAside{0.7f, -0.7f};
    const bool isGivenUp = HasGivenUpLead();
    const std::span<const float> sides = isGivenUp ? std::span<const float>(farAside) : littleAside;
    const float behind = isGivenUp ? room : leastRoom;
    const float ahead = _ahead.GetLead().distance;
    const auto free = std::ranges::find_if(sides, [&](float aside) { return CanPass(aside, ahead, behind); });
    if (free == sides.end()) {
        return false;
    }
    _place.StepAside(*free, ahead + behind);
    return true;
}

// Whoever stands so far ahead; `room` metres must be free behind him.
bool GettingRound::CanPass(float aside, float ahead, float room) const {
    const float length = ahead + room;
    const float free = length + _road.GetRoomForOncoming(aside, ahead);
    return _road.IsRoad(aside, length) && _ahead.Find(aside, free).distance > free;
}

// Unless somebody else stands in its lane soon behind him.
void GettingRound::ComeBack() {
    const WhoIsAhead::Lead next = _ahead.Find(0.0f, inTime);
    const bool isWorthStaying = next.distance < inTime && next.speed < OwnBus::standstill;
    if (isWorthStaying && CanPass(_place.GetWanted(), next.distance, leastRoom)) {
        _place.StayAside(next.distance + leastRoom);
    } else {
        _place.ComeBack();
    }
}

// Hardly out of the lane beside its own, and on its way back.
bool GettingRound::IsBetweenLanes() const {
    constexpr float nearly = 0.9f; // metres
    const float now = _place.GetNow();
    return _place.IsInLane() && std::abs(now) > PlaceBesideLane::nextLane - nearly &&
           _road.HasLane(0.0f, std::copysign(PlaceBesideLane::nextLane, now));
}

// Between two lanes it waits for others first.
bool GettingRound::IsStoppedBeside() const {
    constexpr float betweenLanes = 1.5f, longest = 5.0f; // seconds
    constexpr float close = 2.0f;                        // metres
    const WhoIsAhead::Lead& lead = _ahead.GetLead();
    const bool isAtCorner =
        _ahead.IsLeadOfTraffic() && lead.distance < _bus.GetNose() + close && lead.speed < OwnBus::standstill;
    return _bus.GetWaited() >= betweenLanes && _bus.GetWaited() >= (IsBetweenLanes() ? betweenLanes : longest) &&
           (isAtCorner || _beside.StandsSomebodyInItsWay());
}

// He keeps it from coming back into its own lane, or from changing to where its way leads, and may wait for it in turn:
// it drives on beside him, a little away from him if need be, and moves over before him.
void GettingRound::PassWhoStandsBeside() {
    constexpr double pause = 0.5; // seconds until it looks again
    constexpr float past = 16.0f; // metres
    if (_place.IsOvertaking() || _halt.IsPullingOver() || Time::GetNow() < _nextTry || !IsStoppedBeside()) {
        return;
    }
    _nextTry = Time::GetNow() + pause;
    if (!_lines.IsClear(_bus.GetNose() + past)) {
        return;
    }
    const float now = _place.GetNow();
    const bool isBetweenLanes = IsBetweenLanes();
    const std::array nextLane{std::copysign(PlaceBesideLane::nextLane, now)};
    const float straightOn = _bus.GetDistanceOffCourse(); // in bends that isn't where it meant to be
    const std::array littleAside{straightOn, now + 0.7f, now - 0.7f, now + 1.2f, now - 1.2f};
    for (const float aside : isBetweenLanes ? std::span<const float>(nextLane) : std::span<const float>(littleAside)) {
        const float free = _bus.GetNose() + past + _road.GetRoomForOncoming(aside, 0.0f);
        if ((isBetweenLanes || _beside.FindRoom(aside) == infinity) && _road.IsRoad(aside, past) &&
            _ahead.Find(aside, free).distance > free) {
            _place.PassBeside(aside, past);
            _bus.StartWaitingAnew();
            return;
        }
    }
}

} // namespace gameflow
