// How a bus that drives itself is given back to the player.

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/RideDriver.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace gameflow {

static constexpr float leastPedal = 0.1f; // of its way: less is no wish
static constexpr float leastSteering = 0.1f;
static constexpr double glance = 3.0; // seconds

void RideDriver::GiveBack() {
    _isHandingOver = true;
    GetComponent<CruiseControl>()->SetOn(false); // nothing drives on by itself, unless he wants it from now on
    _isFootStillDown = AskPlayer().throttle > leastPedal;
    _isHandStillOn = _isBrakeStillDown = true;
    _speedThen = GetComponent<VehicleController>()->GetSpeed();
    _indicatorsThen = GetComponent<VehicleLights>()->GetIndicators();
    topSpeed = std::min(topSpeed, _speedThen);
    _wayOut.reset();
    StopBackingUp();
    if (Time::GetNow() < _movesOverFrom) {
        _wantedAside = _aside;          // it has only indicated, and stays in its lane
        _isOvertaking = _aside != 0.0f; // also in the one beside its own, from where it would come back
    }
    if (!_isPullingOver || _wantedAside != _pullsOverBy) {
        HaltAt({}); // in his lane, short of the box, nobody could get in
    }
    _handOverUntil = Time::GetNow() + glance;
    _steersSince = Time::GetNow();
    if (HasPlayerTakenOver()) {
        LetGo();
    }
}

// Headlamps and wipers that are on stay so: from now on they are the player's.
void RideDriver::LetGo() {
    SetEnabled(false);
    _isBrakeStillDown = false;
    TakeGears(false);
    _light = _wipers = {};
    StopIndicating();
}

VehicleInputValues RideDriver::AskPlayer() const {
    VehicleInputValues his;
    for (const Ref<VehicleInputProvider>& provider : VehicleInputProvider::GetAll()) {
        if (provider && provider.Get() != this) {
            his.steering += provider->GetSteering();
            his.throttle = std::max(his.throttle, provider->GetThrottle());
            his.brake = std::max({his.brake, provider->GetBrake(), provider->GetHandbrake()});
        }
    }
    return his;
}

// Who comes along beside it can be seen.
bool RideDriver::HidesLead() const {
    constexpr float hidden = 10.0f, beside = 2.0f; // metres
    if (!_lead.who || _lead.who->GetLayer() != static_cast<int>(foundation::Layer::AIVehicle) ||
        _lead.distance - GetNose() > hidden) {
        return false;
    }
    const Vector3 lane = GetLane(GetDistance() + _lead.distance);
    const Vector3 way = (GetLane(GetDistance() + _lead.distance + 1.0f) - lane).Normalized();
    return std::abs(Dot(_lead.who->GetPosition() - lane, Cross(Vector3::Up(), way))) < beside;
}

// In a bend, before a red light and between two lanes he has to do something himself first.
bool RideDriver::HasPlayerTakenOver() {
    constexpr float atRest = 0.2f;   // m/s; faster ones would roll on downhill
    constexpr float straight = 1.5f; // degrees of the wheels
    constexpr float beside = 0.4f;   // metres
    constexpr double firmly = 1.0;   // seconds
    constexpr double anew = 0.25;    // of whoever has let go since he took the wheel,
    constexpr double turning = 0.3;  // which keys do bit by bit,
    constexpr double braking = 0.2;  // as this
    const VehicleController& bus = *GetComponent<VehicleController>();
    const VehicleInputValues his = AskPlayer();
    const bool isInLane = std::abs(GetDistanceOffCourse() - _wantedAside) < beside;
    const bool isCalm = isInLane && std::abs(bus.steering.GetAngle()) < straight && GetBrake() < leastPedal;
    _isFootStillDown &= his.throttle > leastPedal;
    _steersSince = TurnsWheel(his.steering) ? _steersSince : Time::GetNow();
    const double begun = _handOverUntil - glance;
    _isHandStillOn &= std::abs(his.steering) > leastSteering || Time::GetNow() < begun + turning;
    _isBrakeStillDown &= his.throttle < leastPedal && (his.brake > leastPedal || Time::GetNow() < begun + braking);
    if (_isBrakeStillDown && bus.GetForwardSpeed() < atRest) {
        return false;
    }
    if (Time::GetNow() - _steersSince > (_isHandStillOn ? firmly : anew)) {
        return true;
    }
    const bool drivesOn = his.throttle > leastPedal || GetComponent<CruiseControl>()->IsOn();
    return bus.GetSpeed() < atRest || (isCalm && (drivesOn || Time::GetNow() > _handOverUntil));
}

// He has stepped on the throttle since he has the wheel, or has stood on it all the time since.
bool RideDriver::DrivesOn() const {
    const bool isMeant = !_isFootStillDown || Time::GetNow() > _handOverUntil;
    return _isHandingOver && isMeant && AskPlayer().throttle > leastPedal;
}

bool RideDriver::BrakesAnew() const { return !_isBrakeStillDown && AskPlayer().brake > leastPedal; }

// At least as far as it is turned already: a player who only leans on it in a hairpin would let it spin back.
bool RideDriver::TurnsWheel(float hisSteering) const {
    constexpr float slack = 2.0f; // degrees: a bus that gets faster lets him turn it less
    const VehicleController& bus = *GetComponent<VehicleController>();
    const float his = hisSteering * bus.steering.maxAngle * bus.steering.shareBySpeed.Evaluate(bus.GetSpeed() * 3.6f);
    const float angle = bus.steering.GetAngle();
    return std::abs(hisSteering) > leastSteering && (his * angle < 0.0f || std::abs(his) + slack > std::abs(angle));
}

// While this driver has the wheel, the player's pedals add nothing: he may still stand on one. A player who takes over
// steers as soon as he wants to, and still doesn't leave the road when he lets go at once. Whoever brakes to take the
// wheel of a standing bus holds it: only when he presses the pedal again does he want to back up.
void RideDriver::HoldWheel() {
    VehicleInputValues& wanted = GetComponent<VehicleController>()->input.values;
    if (HasWheel()) {
        wanted.throttle = std::min(wanted.throttle, GetThrottle());
    }
    if (HasWheel() && AskPlayer().brake > leastPedal) {
        wanted.brake = std::min(wanted.brake, GetBrake());
        wanted.handbrake = std::min(wanted.handbrake, GetHandbrake());
    }
    const bool isBrakeMeant = !HasWheel() && !_isBrakeStillDown;
    if (!isBrakeMeant && !IsBackingUp() && GetComponent<VehicleController>()->GetForwardSpeed() < standstill) {
        wanted.handbrake = std::max(wanted.handbrake, std::exchange(wanted.brake, 0.0f));
    }
    if (!HasWheel() && TurnsWheel(wanted.steering)) {
        return;
    }
    RouteDriver::HoldWheel();
}

} // namespace gameflow
