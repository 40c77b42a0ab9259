#include "game/vehicle/input/CourseDriver.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleWheel.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace vehicle {

using namespace engine;

COMPONENT_CODE(CourseDriver)

namespace {

constexpr float gentleBraking = 1.3f; // m/s²
constexpr float gentleTurning = 1.6f;

} // namespace

bool CourseDriver::GetEngineStartStop() { return !GetComponent<VehicleController>()->engine.IsIgnitionOn(); }

void CourseDriver::WhenStarted() {
    for (const Ref<VehicleWheel>& wheel : GetObject().GetComponentsInChildren<VehicleWheel>()) {
        const float place = GetObject().InverseTransformPoint(wheel->GetObject().GetPosition()).z;
        (wheel->isSteered ? _frontAxle : _rearAxle) = place;
    }
    GetComponent<VehicleController>()->input.OnModify.Add(this, &CourseDriver::HoldWheel);
}

void CourseDriver::HoldWheel() {
    if (IsActiveAndEnabled()) {
        GetComponent<VehicleController>()->input.SteerFreely(_steering);
    }
}

void CourseDriver::FindItself() { _place = FindPlace(GetObject().GetPosition()); }

void CourseDriver::EachPhysicsStep() {
    FindItself();
    Steer();

    const Ref<VehicleController> vehicle = GetComponent<VehicleController>();
    const float error = GetSafeSpeed() - vehicle->GetForwardSpeed();
    _throttle = Clamp01(error * 0.6f);
    _brake = Clamp01(-error * 0.35f);
    if (GetNextHalt() - _place.distance < 1.5f) {
        _throttle = 0.0f;
        _brake = std::max(_brake, 0.3f);
        if (vehicle->GetSpeed() <= 0.1f) {
            WhileAtHalt();
        }
    }
    HoldByHand();
    IsBackingUp() ? DriveBackwards() : NoticeWedge();
}

// At standstill a foot that presses the brake anew would drive the bus backward, and faster when it still rolls back.
void CourseDriver::HoldByHand() {
    constexpr float slowest = 0.4f; // m/s
    const bool drivesOn = GetComponent<VehicleController>()->GetForwardSpeed() >= slowest;
    _handbrake = drivesOn ? 0.0f : std::exchange(_brake, 0.0f);
}

int CourseDriver::GetShiftInto() {
    const int gear = GetComponent<VehicleController>()->transmission.GetGear();
    if (IsBackingUp()) {
        return gear < 0 ? noGear : -1;
    }
    return gear < 1 && GetThrottle() > 0.0f ? 1 : noGear;
}

static constexpr float longestPush = 3.0f; // seconds, longer than any bus takes to get going
static constexpr float standstill = 0.2f;  // m/s

void CourseDriver::NoticeWedge() {
    const bool isPushing = GetThrottle() > 0.3f && !GetEngineStartStop();
    const bool stands = GetComponent<VehicleController>()->GetSpeed() < standstill;
    _wedgedFor = stands ? _wedgedFor + (isPushing ? Time::physicsStep : 0.0f) : 0.0f;
    if (_wedgedFor > longestPush) {
        _wedgedFor = 0.0f;
        WhenWedged();
    }
}

void CourseDriver::BackUp(float metres, float steering) {
    _backway = metres;
    _backSteering = steering;
    _wedgedFor = 0.0f;
}

// In reverse the brake is the pedal that drives.
void CourseDriver::DriveBackwards() {
    const float fastest = Clamp(_backway, 1.0f, 2.5f); // m/s
    const float speed = -GetComponent<VehicleController>()->GetForwardSpeed();
    const bool goesOn = IsFreeBehind();
    _backway -= std::max(speed, 0.0f) * Time::physicsStep;
    _wedgedFor = speed < standstill ? _wedgedFor + Time::physicsStep : 0.0f;
    if (_wedgedFor > longestPush) {
        _wedgedFor = 0.0f;
        StopBackingUp();
    }
    _throttle = 0.0f;
    _brake = goesOn && speed < fastest ? 1.0f : 0.0f;
    _handbrake = goesOn ? 0.0f : 1.0f;
    _steering = _backSteering;
}

// Where the rear axle comes by when the steered wheels keep to the course: in bends it cuts across, and the nose swings
// out as far on the other side.
Vector3 CourseDriver::FindTrail(float distance) const {
    constexpr float before = 20.0f; // metres from where it is followed
    constexpr float step = 1.0f;
    const float wheelBase = _frontAxle - _rearAxle;
    Vector3 rear = GetLane(distance - before);
    for (float front = distance - before + wheelBase; front < distance + wheelBase + 0.5f * step; front += step) {
        const Vector3 toFront = GetLane(front) - rear;
        rear += toFront.Normalized() * (toFront.Length() - wheelBase);
    }
    return rear;
}

float CourseDriver::GetCutAhead(float metres) const {
    const Vector3 lane = GetLaneAhead(metres);
    const Vector3 way = (GetLaneAhead(metres + 1.0f) - lane).Normalized();
    return Dot(FindTrail(_place.distance + metres) - lane, Cross(Vector3::Up(), way));
}

// Towards a place in the lane that lies further ahead the faster the bus is; from farther away it would leave hairpins
// too early, and swing out behind them.
void CourseDriver::Steer() {
    const Ref<VehicleController> vehicle = GetComponent<VehicleController>();
    const float reach = 3.0f + 0.6f * vehicle->GetSpeed();
    const Vector3 goal = GetObject().InverseTransformPoint(FindTrail(_place.distance + reach));
    const float ahead = goal.z - _rearAxle;
    const float wheels =
        std::atan(2.0f * (_frontAxle - _rearAxle) * goal.x / (goal.x * goal.x + ahead * ahead)) * radiansToDegrees;
    _steering = Clamp(wheels / vehicle->steering.maxAngle, -1.0f, 1.0f);
}

// How sharply the lane turns there, in 1/m.
float CourseDriver::GetBend(float distance) const {
    constexpr float step = 6.0f;
    const Vector3 middle = GetLane(distance + step);
    return Angle(middle - GetLane(distance), GetLane(distance + 2 * step) - middle) * degreesToRadians / step;
}

float CourseDriver::GetSafeSpeed() const {
    float safe = topSpeed;
    const float farthest = std::max(60.0f, topSpeed * topSpeed / (2.0f * gentleBraking));
    for (float ahead = 0.0f; ahead < farthest; ahead += 6.0f) {
        const float inBend = std::sqrt(gentleTurning / std::max(GetBend(_place.distance + ahead), 0.001f));
        safe = std::min(safe, std::sqrt(inBend * inBend + 2.0f * gentleBraking * ahead));
    }
    const float toHalt = std::max(GetNextHalt() - _place.distance, 0.0f);
    return std::min(safe, std::sqrt(2.0f * gentleBraking * toHalt));
}

} // namespace vehicle
