/*
 * Drives a vehicle in two rhythms. In every frame it gathers the input and hands its one-time
 * requests to engine and gearbox. In every physics step it steers, works out motor and brake
 * torque, finds the ground under the wheels and lets one solver turn all of this into the body's
 * new velocity. What joints and contacts add after that is measured once physics is done, and the
 * next step braces against it at standstill. The motor torque stays on the wheels between steps,
 * since the gearbox judges the engine's push by it.
 */
#include "engine/vehicle/VehicleController.h"

#include "engine/core/Guarded.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(VehicleController)

static Ref<VehicleController> activeVehicle;

Ref<VehicleController> VehicleController::GetActive() { return activeVehicle; }

void VehicleController::MakeActive() { activeVehicle = this; }

void VehicleController::WhenCreated() {
    _body = GetComponent<Body>();
    _wheels = GetObject().GetComponentsInChildren<VehicleWheel>(true);
    // One contact for each wheel, at the same index. The physics step relies on both lists having
    // the same length.
    _contacts.resize(_wheels.size());
    if (!IsFitToDrive()) {
        SetEnabled(false);
    }
}

bool VehicleController::IsFitToDrive() const {
    const auto refuse = [this](const char* reason) {
        Log::Error("The vehicle " + GetObject().GetName() + " can't be driven: " + reason + ".");
        return false;
    };
    if (_wheels.empty()) {
        return refuse("it has no wheels");
    }
    // Written as a negation so that a mass that is not a number is refused too. The mass is a
    // divisor throughout the step.
    if (!(_body->mass > 0.0f)) {
        return refuse("it has no mass");
    }
    if (!transmission.gears || transmission.GetForwardGearCount() == 0 || transmission.finalGearRatio == 0.0f) {
        return refuse("its gearbox has no gears");
    }
    return true;
}

void VehicleController::WhenEnabled() {
    Physics::OnBeforeSolve.Add(this, &VehicleController::HandleStep);
    Physics::OnAfterSolve.Add(this, &VehicleController::NoticeSolved);
    if (!activeVehicle) {
        MakeActive();
    }
}

void VehicleController::WhenDisabled() {
    Physics::OnBeforeSolve.Remove(this, &VehicleController::HandleStep);
    Physics::OnAfterSolve.Remove(this, &VehicleController::NoticeSolved);
}

float VehicleController::GetForwardSpeed() const { return Dot(_body->GetVelocity(), GetObject().GetForward()); }

bool VehicleController::IsGrounded() const {
    return std::ranges::any_of(_wheels, [](const Ref<VehicleWheel>& wheel) { return wheel && wheel->IsGrounded(); });
}

bool VehicleController::IsFreeToDrive() const {
    // Even a slightly pulled handbrake counts as holding.
    return engine.IsRunning() && transmission.GetGear() > 0 && input.values.handbrake == 0.0f && !_body->IsKinematic();
}

void VehicleController::WakeWheels() {
    for (const Ref<VehicleWheel>& wheel : _wheels) {
        wheel->Wake();
    }
}

void VehicleController::EachFrame() {
    // The pedals are swapped by the gear that is in now. A shift into reverse that is obeyed below
    // reaches them in the next frame.
    input.Process(transmission.GetGear() < 0);
    ObeyRequests();
}

void VehicleController::ObeyRequests() {
    if (input.values.engineStartStop) {
        if (engine.IsIgnitionOn()) {
            engine.Stop();
        } else {
            engine.Start();
        }
    }
    // One shift a frame at most: a gear asked for by number goes before up, and up before down.
    if (input.values.shiftInto != VehicleInputProvider::noGear) {
        transmission.ShiftInto(input.values.shiftInto);
    } else if (input.values.shiftUp) {
        transmission.ShiftUp();
    } else if (input.values.shiftDown) {
        transmission.ShiftDown();
    }
    // Without automatic input nothing else clears the values, and a single press would shift again
    // in every frame.
    input.ResetShiftRequests();
    input.values.engineStartStop = false;
}

void VehicleController::Steer(float seconds) {
    // The curve is laid out in km/h, hence the 3.6. At 30 km/h its share is 0.44, which leaves
    // 18.5 of 42 degrees.
    const float share = input.IsSteeredFreely() ? 1.0f : steering.shareBySpeed.Evaluate(GetSpeed() * 3.6f);
    const float wanted = input.values.steering * steering.maxAngle * share;
    // The product is negative while the way to the wanted angle leads back towards the centre:
    // from 20 to 5 degrees it is -15 * 20. Steering over to the other side is also fast, but only
    // up to the centre.
    const bool springsBack = !input.IsSteeredFreely() && (wanted - steering._angle) * steering._angle < 0.0f;
    // With a share of 0.44 the factor is 0.35 + 0.65 * 0.44 = 0.636: about 38 degrees a second, or
    // 76 when springing back.
    const float turnSpeed = steering.turnSpeed * LerpUnclamped(0.35f, 1.0f, share) * (springsBack ? 2.0f : 1.0f);
    steering._angle = MoveTowards(steering._angle, wanted, turnSpeed * seconds);
}

void VehicleController::Drive(float seconds) {
    float turning = 0.0f; // of the driven wheels, radians a second
    float radius = 0.0f;
    float force = 0.0f; // N, of the last step
    int drivenCount = 0;
    for (const Ref<VehicleWheel>& wheel : _wheels) {
        if (wheel->isDriven) {
            turning += wheel->GetAngularVelocity();
            radius += wheel->radius;
            // Still the torque of the last step, as this one's is written at the end of the
            // method.
            force += wheel->motorTorque / wheel->radius;
            ++drivenCount;
        }
    }
    // At least 1, so that a vehicle without driven wheels doesn't divide by zero.
    const float share = 1.0f / static_cast<float>(std::max(drivenCount, 1));
    const float wheelRpm = std::abs(turning) * share * rpmPerRadian;
    transmission.Step({.engineRpm = engine.GetRpm(),
                       .revLimit = engine.revLimiterRpm,
                       .wheelRpm = wheelRpm,
                       .forwardSpeed = GetForwardSpeed(),
                       .throttle = input.GetRawThrottle(),
                       .brake = input.GetRawBrake(),
                       .push = force / _body->mass,
                       .findMostPush = [this, wheelRpm](int gear) { return FindMostPush(gear, wheelRpm); }},
                      seconds);

    const bool isClutchPressed = input.values.clutch >= 0.5f;
    // Read after the gearbox has had its step, so a gear chosen there counts at once. A pressed
    // clutch gives 0, which also hides the wheels' speed from the engine; during a shift the
    // engine still gets to see it.
    const float ratio = isClutchPressed ? 0.0f : transmission.GetTotalRatio();
    const float throttle = transmission.IsShifting() ? 0.0f : input.GetThrottle();
    const bool isCoupled = ratio != 0.0f && !transmission.IsShifting();
    const float torque = engine.Step(throttle, wheelRpm * std::abs(ratio), isCoupled, seconds);
    // The limit holds for the driven wheels together, at their mean radius. Only then is the
    // torque split evenly among them.
    const float atWheels = LimitTorque(torque * ratio * transmission.GetClutchShare(), radius * share);
    for (const Ref<VehicleWheel>& wheel : _wheels) {
        wheel->motorTorque = wheel->isDriven ? atWheels * share : 0.0f;
    }
}

// Power divided by speed is force, and divided by mass it is acceleration: 100 kW at 10 m/s push
// 10,000 kg with 1 m/s². Below 1 m/s it reckons with that speed, or the result would grow without
// bound. The cap of LimitTorque isn't applied here.
float VehicleController::FindMostPush(int gear, float wheelRpm) const {
    constexpr float slowest = 1.0f; // m/s
    const float rpm = wheelRpm * std::abs(transmission.GetTotalRatio(gear));
    const float watts = 1000.0f * engine.GetAvailablePower(std::min(rpm / engine.revLimiterRpm, 1.0f));
    return watts / std::max(GetSpeed(), slowest) / _body->mass;
}

// N with which its weight pulls it backwards.
float VehicleController::GetSlopeForce() const {
    // The height of the forward axis is the sine of the slope, so the force is negative when the
    // vehicle faces downhill.
    return _body->mass * Physics::GetGravity().Length() * GetObject().GetForward().y;
}

float VehicleController::LimitTorque(float torque, float radius) const {
    // Counts the slope only when the torque works against it, in reverse too. With 10,000 kg,
    // 9,810 N of slope and wheels of 0.5 m, the limit is (24,000 + 9,810) * 0.5 = 16,905 N m
    // uphill and 12,000 downhill.
    const float uphill = std::max(0.0f, std::copysign(1.0f, torque) * GetSlopeForce());
    const float most = (_body->mass * maxAcceleration + uphill) * radius;
    return Clamp(torque, -most, most);
}

// The brake, 0..1, of a vehicle that stands as long as the engine doesn't pull it away.
float VehicleController::GetHold() const {
    constexpr float standstill = 0.25f; // m/s
    if (!brakes.holdsAtStandstill || GetSpeed() > standstill || !engine.IsIgnitionOn()) {
        return 0.0f;
    }
    float drive = 0.0f; // N
    for (const Ref<VehicleWheel>& wheel : _wheels) {
        drive += wheel->motorTorque / wheel->radius;
    }
    // Pulled means that the drive beats the slope or pushes along with it. Against 9,810 N, a
    // drive of 5,000 gives a negative product and the brake holds; 12,000 gives a positive one and
    // releases it. No drive gives 0 and holds.
    const bool isPulled = drive * (drive - GetSlopeForce()) > 0.0f;
    return isPulled ? 0.0f : LerpUnclamped(1.0f, 0.3f, GetSpeed() / standstill); // the last bit without a jolt
}

void VehicleController::Brake() {
    const bool isBraking = input.GetBrake() > 0.01f;
    // The events follow the driver's brake alone, and only when it changes. Neither the hold at
    // standstill nor the light braking off the throttle raises them.
    if (isBraking != brakes._isBraking) {
        brakes._isBraking = isBraking;
        (isBraking ? brakes.OnActivated : brakes.OnDeactivated).Raise();
    }
    const bool rolls = input.GetThrottle() < 0.02f && transmission.GetGear() != 0;
    // The strongest of the three counts; they don't add up. The hold reads this step's motor
    // torque, so Drive has to come first.
    const float pedal = std::max({input.GetBrake(), GetHold(), rolls ? brakes.offThrottleIntensity : 0.0f});
    const bool isParked = !engine.IsIgnitionOn() && GetSpeed() < 0.5f;
    const float handbrake = isParked ? 1.0f : input.values.handbrake;
    const float drivenCount = static_cast<float>(std::ranges::count_if(_wheels, &VehicleWheel::isDriven));
    // The gears multiply the engine's torque before the driven wheels share it: 75 N m at a total
    // ratio of 24.5 make 1,837.5, or about 919 for each of two.
    const float engineBrake =
        rolls ? engine.GetBrakingTorque() * std::abs(transmission.GetTotalRatio()) / std::max(drivenCount, 1.0f) : 0.0f;
    for (const Ref<VehicleWheel>& wheel : _wheels) {
        wheel->brakeTorque =
            pedal * brakes.maxTorque * wheel->brakeShare + handbrake * brakes.handbrakeTorque * wheel->handbrakeShare;
        wheel->brakeTorque += wheel->isDriven ? engineBrake : 0.0f;
    }
}

// What the wheels push, as it is after gravity and all outer forces of this step.
static Chassis MakeChassis(const Body& body) {
    const SceneObject& object = body.GetObject();
    Chassis chassis;
    chassis.centerOfMass = body.GetWorldCenterOfMass();
    chassis.right = object.GetRight();
    chassis.up = object.GetUp();
    chassis.forward = object.GetForward();
    chassis.velocity = body.GetVelocity();
    chassis.angularVelocity = body.GetAngularVelocity();
    chassis.inverseMass = 1.0f / body.mass;
    const Vector3 inertia = body.GetInertia();
    for (int column = 0; column < 3; ++column) {
        // Turns the inertia about the body's own axes into world space, one column at a time: each
        // axis times its own component, divided by the inertia about it.
        chassis.inverseInertia[static_cast<std::size_t>(column)] =
            chassis.right * (chassis.right[column] / inertia.x) + chassis.up * (chassis.up[column] / inertia.y) +
            chassis.forward * (chassis.forward[column] / inertia.z);
    }
    return chassis;
}

// Soft ground under one side holds all of it: it would turn it farther into the field.
static void ShareDrag(std::span<WheelContact> contacts) {
    float drag = 0.0f;
    for (const WheelContact& contact : contacts) {
        drag += contact.dragTorque;
    }
    for (WheelContact& contact : contacts) {
        // With 800 N m on one of four wheels, each gets 200: the same drag in all, without a pull
        // to one side.
        contact.dragTorque = drag / static_cast<float>(contacts.size());
    }
}

// What fails in one vehicle doesn't keep the others from being held up.
void VehicleController::HandleStep(float seconds) {
    Guarded("the physics of a vehicle", [this, seconds] { StepPhysics(seconds); });
}

void VehicleController::StepPhysics(float seconds) {
    if (_body->IsKinematic()) { // held where it is, with its engine running on
        // Forgotten here, so that a vehicle that is let go doesn't brace against a push from
        // before it was held.
        _pushedBySolver = {};
        transmission.Rest();
        engine.Step(input.GetThrottle(), 0.0f, false, seconds);
        return;
    }
    Steer(seconds);
    Drive(seconds);
    Brake();
    for (std::size_t i = 0; i < _wheels.size(); ++i) {
        VehicleWheel& wheel = *_wheels[i];
        wheel.FindGround(_body, grounds);
        wheel._contact.steerAngle = wheel.isSteered ? steering._angle : 0.0f;
        _contacts[i] = wheel._contact;
    }
    ShareDrag(_contacts);

    Chassis chassis = MakeChassis(*_body);
    // The force grows with the square of the speed: at 20 m/s it is 5 * 400 = 2,000 N, which takes
    // 0.2 m/s² from 10,000 kg.
    chassis.velocity -= chassis.velocity * (chassis.velocity.Length() * airDrag * chassis.inverseMass * seconds);
    // Joints and contacts push after the wheels. A braked vehicle holds against what they did last time, or a trailer
    // would drag it along bit by bit.
    const bool isStanding =
        chassis.velocity.SquareLength() < 0.5f * 0.5f && _pushedBySolver.SquareLength() < 0.2f * 0.2f;
    const Vector3 expected = isStanding ? _pushedBySolver : Vector3::Zero();
    chassis.velocity += expected;
    _solver.Solve(chassis, _contacts, seconds);
    // Taken out again because joints and contacts are yet to add it themselves. If they push with
    // 0.05 m/s, the wheels brake that to 0, the body leaves with -0.05, and the push brings it to
    // rest.
    chassis.velocity -= expected;
    _body->SetVelocity(chassis.velocity);
    _body->SetAngularVelocity(chassis.angularVelocity);
    _velocityBeforeSolver = chassis.velocity;
    for (std::size_t i = 0; i < _wheels.size(); ++i) {
        // The contacts go back before AfterStep, so that each wheel holds this step's state by
        // then.
        _wheels[i]->_contact = _contacts[i];
        _wheels[i]->AfterStep(seconds);
    }
}

void VehicleController::NoticeSolved(float) {
    if (!_body->IsKinematic()) {
        // Whatever changed the velocity since StepPhysics set it came from the solving of joints
        // and contacts.
        _pushedBySolver = _body->GetVelocity() - _velocityBeforeSolver;
    }
}

void VehicleController::EachLateFrame() {
    for (const Ref<VehicleWheel>& wheel : _wheels) {
        wheel->PlaceModel(Time::GetDelta());
    }
    if (steering.steeringWheel) {
        // The rest pose is taken once for each steering wheel. Turning always starts from it, so
        // the turns don't pile up from frame to frame.
        if (!(steering._turnedWheel == steering.steeringWheel)) {
            steering._turnedWheel = steering.steeringWheel;
            steering._wheelAtRest = steering.steeringWheel->GetLocalRotation();
        }
        const float share = steering._angle / steering.maxAngle;
        const Quaternion turn = Quaternion::Euler(0.0f, 0.0f, -share * steering.steeringWheelAngle);
        steering.steeringWheel->SetLocalRotation(steering._wheelAtRest * turn);
    }
}

} // namespace engine
