#include "game/street/StreetDriver.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "game/street/StreetRoads.h"

#include <algorithm>
#include <cmath>

namespace street {

using namespace engine;

COMPONENT_CODE(StreetDriver)

namespace {

constexpr float wheelBase = 6.25f;    // metres
constexpr float gentleBraking = 1.3f; // m/s²
constexpr float gentleTurning = 1.6f;
constexpr float haltDuration = 4.0f; // seconds

Vector3 GetLane(float distance) { return StreetRoads::GetCourse().At(distance).Beside(-0.5f * world::laneWidth); }

// How sharply the road turns there, in 1/m.
float GetBend(float distance) {
    constexpr float step = 6.0f;
    return Angle(StreetRoads::GetCourse().At(distance).forward, StreetRoads::GetCourse().At(distance + step).forward) *
           degreesToRadians / step;
}

} // namespace

bool StreetDriver::GetEngineStartStop() { return !GetComponent<VehicleController>()->engine.IsIgnitionOn(); }

void StreetDriver::EachPhysicsStep() {
    const SceneObject& bus = GetObject();
    const world::RoadCurve::Place place = StreetRoads::GetCourse().Find(bus.GetPosition());
    _distance = place.distance;
    _offCourse = place.across + 0.5f * world::laneWidth;
    Steer();

    const float speed = GetComponent<VehicleController>()->GetForwardSpeed();
    const float error = GetSafeSpeed() - speed;
    _throttle = Clamp01(error * 0.6f);
    _brake = Clamp01(-error * 0.35f);
    if (const float toHalt = StreetRoads::GetHalts()[_nextHalt] - _distance; toHalt < 1.5f) {
        _throttle = 0.0f;
        _brake = std::max(_brake, 0.3f);
        WaitAtHalt();
    }
}

bool StreetDriver::HasArrived() const { return _nextHalt + 1 == StreetRoads::GetHalts().size() && _timeAtHalt > 0.0f; }

void StreetDriver::WaitAtHalt() {
    if (GetComponent<VehicleController>()->GetSpeed() > 0.1f) {
        return;
    }
    _timeAtHalt += Time::physicsStep;
    if (_timeAtHalt > haltDuration && !HasArrived()) {
        _timeAtHalt = 0.0f;
        ++_nextHalt;
    }
}

// Towards a place in the lane that lies further ahead the faster the bus is.
void StreetDriver::Steer() {
    const Ref<VehicleController> vehicle = GetComponent<VehicleController>();
    const float reach = 9.0f + vehicle->GetSpeed() * 0.8f;
    const Vector3 goal = GetObject().InverseTransformPoint(GetLane(_distance + reach));
    const float behindRearAxle = 2.9f;
    const float ahead = goal.z + behindRearAxle;
    const float wheels = std::atan(2.0f * wheelBase * goal.x / (goal.x * goal.x + ahead * ahead)) * radiansToDegrees;
    const float widest =
        vehicle->steering.maxAngle * vehicle->steering.shareBySpeed.Evaluate(vehicle->GetSpeed() * 3.6f);
    _steering = Clamp(wheels / widest, -1.0f, 1.0f);
}

float StreetDriver::GetSafeSpeed() const {
    float safe = topSpeed;
    for (float ahead = 0.0f; ahead < 60.0f; ahead += 6.0f) {
        const float inBend = std::sqrt(gentleTurning / std::max(GetBend(_distance + ahead), 0.001f));
        safe = std::min(safe, std::sqrt(inBend * inBend + 2.0f * gentleBraking * ahead));
    }
    const float toHalt = std::max(StreetRoads::GetHalts()[_nextHalt] - _distance, 0.0f);
    return std::min(safe, std::sqrt(2.0f * gentleBraking * toHalt));
}

} // namespace street
