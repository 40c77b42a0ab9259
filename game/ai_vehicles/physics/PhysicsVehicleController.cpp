/*
 * Prepares a vehicle for the physics manager and carries its state to its modules. On creation it
 * derives the fixed driving figures from wheels, body and performance profile; enabling and
 * disabling it enters and removes it at the manager, the update hub and the grid. The manager
 * reports the drive state back through OnDriveState, and ManagedUpdate joins that with the
 * driver's switches into one state for lamps, horn and engine. Later changes to wheels or
 * performance don't reach the config, which is built only once.
 */
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/physics/BodyMeasure.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/foundation/grid/GridData.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Body;
using engine::Ref;
using engine::Time;
using engine::Vector3;

COMPONENT_CODE(PhysicsVehicleController)

namespace {

constexpr float gravity = 9.81f;

// The middle of the wheels at this place, or of all; none when there are none.
std::optional<Vector3> FindMiddle(const std::vector<WheelData>& wheels, std::optional<WheelPosition> position = {}) {
    Vector3 sum;
    int count = 0;
    for (const WheelData& wheel : wheels) {
        if (!position || wheel.wheelPosition == *position) {
            sum += wheel.mount;
            ++count;
        }
    }
    return count > 0 ? std::optional(sum * (1.0f / static_cast<float>(count))) : std::nullopt;
}

} // namespace

void PhysicsVehicleController::WhenCreated() {
    _rb = GetComponent<Body>();
    _appearance = GetComponentInChildren<VehicleAppearance>(true);
    _frontAxle = FindMiddle(wheels, WheelPosition::Front).value_or(Vector3::Zero());
    // Must come before BuildConfig, which measures the rear axle from the centre of mass.
    PlaceCenterOfMass();
    BuildConfig();
    if (trailerBody) {
        const engine::SceneObject& trailer = trailerBody->GetObject();
        // The trailer's pose in the vehicle's space, taken now, before driving bends the rig.
        _trailerRest = {GetObject().InverseTransformPoint(trailer.GetPosition()),
                        GetObject().GetRotation().Inverse() * trailer.GetRotation()};
    }
    // Comes after the appearance is found, because modules ask for it as they are initialized.
    RefreshModules();
}

void PhysicsVehicleController::PlaceCenterOfMass() {
    // Without wheels the body keeps the centre of mass it has.
    if (const std::optional<Vector3> middle = FindMiddle(wheels)) {
        _rb->SetCenterOfMass(*middle - Vector3::Up() * performance.comHeightOffset);
    }
}

void PhysicsVehicleController::BuildConfig() {
    // The lower limits keep odd profiles from giving negative stiffness, and a vehicle without
    // wheels from giving a count or circumference of zero.
    _config = {.MaxSteer = performance.maxSteer,
               .SteerReturnFactor = std::max(performance.steerReturnFactor, 1.0f),
               .Drag = _rb->linearDamping,
               .WheelDistance = ComputeWheelDistance(),
               .WheelCircumference = wheels.empty() ? 1.0f : wheels.front().GetCircumference(),
               .SpringStiffness = std::max(performance.springStiffness, 0.0f),
               .NrOfWheels = std::max(static_cast<int>(wheels.size()), 1),
               .RollStiffness = std::max(performance.rollStiffness, 0.0f),
               .RollDamping = std::max(performance.rollDamping, 0.0f)};
    // The limits keep the tangent well above zero and short of its jump at 90 degrees. With 2.5 m
    // between the axles and a lock of 40 degrees, the radius is 2.5 / 0.839 = 2.98 m.
    const float lock = engine::Clamp(_config.MaxSteer, 1.0f, 80.0f) * engine::degreesToRadians;
    _config.MinTurnRadius = (_config.WheelDistance > 0.1f ? _config.WheelDistance : 2.5f) / std::tan(lock);
    AddSpeeds();
    // Wheels in one line, as on a scooter, have next to no track, so they get a made-up half
    // width.
    if (ComputeTrackWidth() < 0.3f) {
        _config.SynthTrackHalfWidth = std::max(performance.synthTrackHalfWidth, 0.05f);
    }
    if (const auto rear = FindMiddle(wheels, WheelPosition::Back)) {
        // Positive when the axle lies behind: a centre at z = 0 and an axle at -1.2 give 1.2.
        _config.RearAxleDistance = _rb->GetCenterOfMass().z - rear->z;
    }
    _config.HasTrailer = static_cast<bool>(trailerBody);
    for (const WheelData& wheel : wheels) {
        // A wheel of radius 0.3 mounted at y = 0.25 reaches 0.05 below the object. Starting from
        // zero, the result is never negative.
        _wheelBottomDrop = std::max(_wheelBottomDrop, wheel.wheelRadius - wheel.mount.y);
    }
}

void PhysicsVehicleController::AddSpeeds() {
    // Drawn once for each vehicle, so that traffic doesn't all drive alike.
    const int kmh = engine::Random::Shared().Range(performance.minPossibleSpeed, performance.maxPossibleSpeed);
    _topSpeedMS = static_cast<float>(kmh) / 3.6f;
    // Whole physics steps, at least one. With steps of 0.02 s, 10 s make 500; a top speed of 50
    // km/h is 13.9 m/s, so each step adds about 0.028 m/s.
    const float steps = std::max(std::floor(performance.accelerationTime / Time::physicsStep), 1.0f);
    _config.PowerStep = _topSpeedMS / steps;
    _config.BrakeStep = Time::physicsStep * GetBrakeDecelMS2();
    _config.SteeringStep = Time::physicsStep * performance.maxSteer / std::max(performance.steeringTime, 0.01f);
    _config.CorneringAccel = std::max(performance.corneringG, 0.01f) * gravity;
}

float PhysicsVehicleController::ComputeWheelDistance() const {
    const auto front = FindMiddle(wheels, WheelPosition::Front), rear = FindMiddle(wheels, WheelPosition::Back);
    if (front && rear) {
        return Distance(*front, *rear);
    }
    // Lacking one of the axles, the length of the body stands in, at least 1 m, or 2.5 m when it
    // has no solid collider.
    const float length = MeasureBody(*_rb).GetSize().z;
    return length > 0 ? std::max(length, 1.0f) : 2.5f;
}

float PhysicsVehicleController::ComputeTrackWidth() const {
    const auto [left, right] =
        std::ranges::minmax_element(wheels, {}, [](const WheelData& wheel) { return wheel.mount.x; });
    // For an empty list both iterators are the end and mustn't be read, so that is tested first.
    return wheels.empty() ? 0.0f : right->mount.x - left->mount.x;
}

void PhysicsVehicleController::RefreshModules() {
    _modules = GetObject().GetComponentsInChildren<IVehicleModule>(true);
    for (const Ref<IVehicleModule>& module : _modules) {
        module->InitializeModule(*this);
    }
}

void PhysicsVehicleController::WhenEnabled() {
    VehiclePhysicsManager::GetInstance()->Register(*this);
    foundation::ManagedUpdateHub::Register(this);
    foundation::GridData::RegisterEntity(this);
}

void PhysicsVehicleController::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    foundation::GridData::UnregisterEntity(this);
    // Switches are cleared, so a vehicle that is used again doesn't start with its old indicators
    // or horn on.
    _signs = {};
    // The manager may already be gone, and asking this way allows for that.
    if (const auto manager = VehiclePhysicsManager::TryGetInstance()) {
        manager->Unregister(GetVehicleId());
    }
}

float PhysicsVehicleController::GetBodyHalfWidth() const {
    if (!_bodyHalfWidth) {
        const engine::Bounds bounds = MeasureBody(*_rb);
        // The farther side counts: from -0.8 to 0.9 gives 0.9. It is kept, so colliders changed
        // later don't alter it.
        _bodyHalfWidth = std::max(bounds.GetMax().x, -bounds.GetMin().x);
    }
    return *_bodyHalfWidth;
}

float PhysicsVehicleController::GetBrakeDecelMS2() const { return std::max(performance.brakingG, 0.0001f) * gravity; }

void PhysicsVehicleController::SetVelocity(Vector3 linear, Vector3 angular) {
    _rb->SetVelocity(linear);
    _rb->SetAngularVelocity(angular);
}

void PhysicsVehicleController::FlashPass(float seconds) {
    _signs.PassFlash = true;
    _passUntil = Time::GetNow() + std::max(seconds, 0.01f);
}

void PhysicsVehicleController::ManagedUpdate(float deltaTime) {
    if (_modules.empty()) {
        return;
    }
    _signs.PassFlash = _signs.PassFlash && Time::GetNow() < _passUntil;
    // A copy, so that _signs keeps only what was switched on and measured values don't leak into
    // it.
    VehicleModuleState state = _signs;
    state.SpeedMS = GetCurrentSpeed();
    state.MaxSpeedMS = _topSpeedMS;
    state.Gear = _lastDriveState.Gear;
    state.IsBraking = _lastDriveState.IsBraking;
    // Speed is a length and never negative, so only the gear tells that it backs.
    state.IsReversing = state.Gear < 0;
    state.TurnAngle = _lastDriveState.TurnAngle;
    state.Time = Time::GetNow();
    for (const Ref<IVehicleModule>& module : _modules) {
        // A module may have been destroyed since the list was made.
        if (module) {
            module->TickModule(state, deltaTime);
        }
    }
}

void PhysicsVehicleController::OnLodChanged(const VehicleLodState& state) {
    // Stored first, so that listeners who call GetLod see the new state.
    _lod = state;
    LodChanged.Raise(state);
}

} // namespace ai_vehicles
