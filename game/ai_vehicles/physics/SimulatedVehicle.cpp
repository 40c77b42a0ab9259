/*
 * Moves one vehicle a physics step at a time: it caps the speed, feels the ground, lets the drive
 * job decide and pushes the body with the result. Step fixes this order, as each part reads what
 * the ones before left in _safety, _ticks, _input or _output. Between ticks the job's last output
 * stays and is applied again. Forces shift and tilt the body, while the turn about its own up axis
 * is handled apart, in ApplyYaw. A vehicle without a grounded wheel skips both the job and the
 * yaw.
 */
#include "game/ai_vehicles/physics/SimulatedVehicle.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::Physics;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using foundation::Layer;

namespace {

constexpr float step = engine::Time::physicsStep;
constexpr float MaxSaneSpeed = 60.0f; // m/s
constexpr float YawBlockMinSteerDeg = 5.0f;

} // namespace

SimulatedVehicle::SimulatedVehicle(PhysicsVehicleController& vehicle)
    : _controller(&vehicle), _body(vehicle.GetBody()), _hull(vehicle.GetComponentInChildren<engine::Collider>()),
      _config(vehicle.GetConfig()) {
    const Vector3 here = vehicle.GetFrontAxlePosition();
    command = vehicle::DriveCommand::ForwardTo(here, here, 0);
    const float load = _body->mass * -Physics::GetGravity().y / static_cast<float>(_config.NrOfWheels);
    for (const WheelData& wheel : vehicle.wheels) {
        _wheels.emplace_back(wheel, load, _config.SpringStiffness);
    }
    if (vehicle.trailerBody) {
        _trailer.emplace(*_body, *vehicle.trailerBody, vehicle.trailerWheels, vehicle.GetTrailerRest());
    }
    SetFrozen(false);
}

void SimulatedVehicle::SetFrozen(bool isFrozen) {
    _body->SetKinematic(isFrozen);
    if (_trailer) {
        _trailer->SetFrozen(isFrozen);
    }
}

VehicleDriveState SimulatedVehicle::GetDriveState() const {
    return {_motion.TurnAngle, _output.IsBraking, _motion.CurrentGear, _input.CarVelocity.Length()};
}

void SimulatedVehicle::Step(std::int64_t number) {
    _safety = SolveSafetyEnvelope(envelope, *_body);
    // With a stride of 3 and a phase of 1, steps 2, 5 and 8 tick. Different phases let vehicles
    // take turns; an emergency doesn't wait for its own.
    _ticks = _safety.isEmergency || (number + phase) % stride == 0;
    GatherState();
    TouchGround();
    if (_input.GroundedWheels == 0) {
        RecoverWhenStuck();
    } else if (_ticks) {
        // Has to come before the job, which gets the flag in _input; so it tests the rotation that
        // the job wanted when it last ran.
        _input.IsYawBlocked = WouldYawIntoNeighbour();
        _output = VehicleDriveJob(_config, command, _input).Execute(_motion);
    }
    ApplyForces();
    if (_input.GroundedWheels > 0) {
        ApplyYaw();
    }
}

void SimulatedVehicle::GatherState() {
    const SceneObject& object = _body->GetObject();
    const Vector3 velocity = ClampLength(_body->GetVelocity(), MaxSaneSpeed);
    if (!AreSame(velocity, _body->GetVelocity())) {
        _body->SetVelocity(velocity);
    }
    // Assigned whole, which also puts the ground sums back to their defaults. TouchGround adds to
    // them, so it has to run after this.
    _input = {.Position = _controller->GetFrontAxlePosition(),
              .ForwardDirection = object.GetForward(),
              .RightDirection = object.GetRight(),
              .CarVelocity = velocity,
              .SafetyEnvelopeCap = _safety.cap,
              .LodStride = stride};
}

// Far away all wheels share one plane, looked up again on ticks, or in each step while none is
// found. Near, each wheel casts its own ray.
void SimulatedVehicle::TouchGround() {
    if (!isFar) {
        _ground.reset(); // of another place, by the time that it is far away again
    } else if (_ticks || !_ground) {
        FindGroundPlane();
    }
    for (SprungWheel& wheel : _wheels) {
        isFar ? wheel.Touch(*_body, _ground) : wheel.Touch(*_body);
        if (wheel.IsGrounded()) {
            _input.GroundDirection += wheel.GetNormal();
            ++_input.GroundedWheels;
        }
    }
}

// One look at the road a while serves for all wheels.
void SimulatedVehicle::FindGroundPlane() {
    constexpr float above = 2, reach = 4; // metres
    engine::Hit hit;
    _ground.reset();
    if (Physics::Raycast({GetPosition() + Vector3::Up() * above, Vector3::Down()}, reach, hit,
                         {.layers = foundation::groundLayers})) {
        _ground = engine::Plane::Through(hit.point, hit.normal);
    }
}

// In the air it falls. Below the road, where whoever turned over ends, too, it is put back on its wheels.
void SimulatedVehicle::RecoverWhenStuck() const {
    // The ray covers 4 m above to 5 m below the body's position. With the road at 10 m, a body at
    // 9.2 m is put back, while one at 10.3 m goes on falling.
    constexpr float above = 4, reach = 9; // metres
    const SceneObject& object = _body->GetObject();
    const Vector3 place = object.GetPosition();
    engine::Hit road;
    if (Physics::Raycast({place + Vector3::Up() * above, Vector3::Down()}, reach, road,
                         {.layers = foundation::groundLayers}) &&
        place.y <= road.point.y + 0.05f) {
        // The flattened heading drops pitch and roll, so it stands level; the speeds are cleared
        // below, or it would carry on with its fall.
        _body->Teleport({place.x, road.point.y + _controller->GetWheelBottomDrop(), place.z},
                        engine::Quaternion::LookRotation(Flat(object.GetForward())));
        _controller->SetVelocity({}, {});
    }
}

// Whoever steers hard would else push away whoever stands beside him.
bool SimulatedVehicle::WouldYawIntoNeighbour() const {
    const float yaw = _output.WantedRotation;
    if (!_hull || yaw == 0 || std::fabs(_motion.TurnAngle) < YawBlockMinSteerDeg) {
        return false;
    }
    const SceneObject& object = _body->GetObject();
    const Vector3 place = object.GetPosition();
    const engine::Quaternion rotation = object.GetRotation();
    const engine::Quaternion turn = engine::Quaternion::AngleAxis(yaw, object.GetUp());
    const Vector3 pivot = _body->GetWorldCenterOfMass() - object.GetForward() * _config.RearAxleDistance;
    const engine::Bounds box = _hull->GetWorldBounds();
    std::array<Ref<engine::Collider>, 12> near;
    const std::size_t count =
        Physics::OverlapBox(box.center, box.extents + Vector3::One() * 0.05f, {}, near,
                            {.layers = foundation::MaskOf({Layer::AIVehicle, Layer::Player}), .ignored = _body});
    return std::any_of(near.begin(), near.begin() + static_cast<std::ptrdiff_t>(count), [&](const auto& other) {
        const SceneObject& there = other->GetObject();
        if (there.IsChildOf(object)) { // its trailer
            return false;
        }
        const auto getDepth = [&](Vector3 at, engine::Quaternion turned) {
            Vector3 direction;
            float depth = 0;
            const bool overlaps = Physics::GetPenetration(*_hull, at, turned, *other, there.GetPosition(),
                                                          there.GetRotation(), direction, depth);
            return overlaps ? depth : 0.0f;
        };
        // Compares depths instead of asking for an overlap, so whoever touches already may still
        // turn away. From 10 mm to 11 mm passes, from 10 mm to 15 mm blocks.
        return getDepth(pivot + turn * (place - pivot), turn * rotation) > getDepth(place, rotation) + 0.002f;
    });
}

// A vehicle with one track is held up as if by two, and leans into bends. This is how far from its wheels the road
// pushes.
Vector3 SimulatedVehicle::GetSupport() const {
    const float track = _config.SynthTrackHalfWidth;
    if (track <= 0) {
        return Vector3::Zero();
    }
    const Vector3 right = _input.RightDirection, forward = _input.ForwardDirection;
    // ApplyForces pushes with this once for each grounded wheel, hence the product with their
    // number: with all of them on the road it is the sideways acceleration in m/s².
    const float sideways =
        Dot(_output.LateralForce, right) * static_cast<float>(_wheels.size()) / static_cast<float>(stride);
    // At 4.5 m/s² the balanced lean is about 24.6°, and its sine 0.42. Once right.y has come down
    // to -0.42 the two cancel out.
    const float lean = std::sin(std::atan(sideways / 9.81f));
    const float roll =
        (right.y + lean) * _config.RollStiffness + _config.RollDamping * Dot(_body->GetAngularVelocity(), forward);
    // Leaning too little to the right moves the push to the left, which rolls it to the right. The
    // clamp keeps the push within the track.
    return right * (track * -Clamp(roll, -1.0f, 1.0f));
}

void SimulatedVehicle::ApplyForces() {
    const float share = 1.0f / static_cast<float>(stride);
    const Vector3 drive = (_output.ForwardForce + _output.LateralForce) * share;
    const Vector3 center = _body->GetWorldCenterOfMass(), support = GetSupport();
    Vector3 force, torque;
    const auto push = [&](Vector3 by, Vector3 at) {
        force += by;
        torque += Cross(at - center, by);
    };
    for (const SprungWheel& wheel : _wheels) {
        if (!wheel.IsGrounded()) { // its corner falls by its own weight
            push(Vector3::Down() * wheel.GetLoad(), wheel.GetSuspensionPosition());
            continue;
        }
        push(Vector3::Up() * wheel.GetSpringForce(), wheel.GetGroundPosition() + support);
        push(drive * _body->mass, Lerp(wheel.GetGroundPosition(), wheel.GetSuspensionPosition(), 0.5f));
    }
    if (_trailer) {
        _trailer->Step(Dot(drive, _input.ForwardDirection) * static_cast<float>(_wheels.size()));
    }
    _body->AddForce(force);
    // What turns it about its own axis is told apart from this.
    _body->AddTorque(ProjectOnPlane(torque, _body->GetObject().GetUp()));
}

// It turns as it is steered, as soon as its tyres can make it: a vehicle that was hit spins a little.
void SimulatedVehicle::ApplyYaw() const {
    engine::Body& body = *_body;
    const Vector3 up = body.GetObject().GetUp();
    const float yaw = _output.RotationAngle;
    // Damping takes part of the spin away again, so the wanted rate is divided by what it leaves.
    // If a step were 0.02 s and the damping 2, 0.96 would stay, and 0.5° a step would need 0.436 /
    // 0.96 = 0.455 rad/s. The lower bound keeps the divisor above zero.
    const float kept = std::max(1 - step * body.angularDamping, 0.05f);
    const float wanted = yaw * engine::degreesToRadians / step / kept;
    // Grip over the lever is an angular acceleration, and times the step it is the most that the
    // spin may change now: 5.4 m/s² at 1.35 m gives 4 rad/s². A strong spin from a hit therefore
    // takes several steps to fade.
    const float most = _config.GetGrip() / std::max(_config.RearAxleDistance, 0.5f) * step;
    const float turning = Dot(body.GetAngularVelocity(), up);
    body.SetAngularVelocity(body.GetAngularVelocity() + up * Clamp(wanted - turning, -most, most));
    // Between ticks the velocity is turned along with the body, so that it keeps to the new
    // heading. With a stride of 1 each step ticks, and this doesn't run.
    if (!_ticks) {
        body.SetVelocity(engine::Quaternion::AngleAxis(yaw, up) * body.GetVelocity());
    }
}

void SimulatedVehicle::PoseWheels(VehicleAppearance& appearance) const {
    appearance.PoseWheels(_motion.TurnAngle, _motion.WheelRotation, GetLifts(_wheels));
    if (appearance.trailer && _trailer) {
        // The trailer's wheels don't steer, and they roll by the vehicle's own wheel rotation.
        appearance.trailer->PoseWheels(0, _motion.WheelRotation, _trailer->GetLifts());
    }
}

} // namespace ai_vehicles
