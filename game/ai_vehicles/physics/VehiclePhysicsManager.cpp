#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"

#include "engine/World.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Profiler.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/looks/VehicleAppearance.h"
#include "game/foundation/Layers.h"
#include "game/foundation/grid/GridData.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Clamp;
using engine::ForceMode;
using engine::Log;
using engine::Physics;
using engine::Ref;
using engine::SceneObject;
using engine::Time;
using engine::Vector3;
using vehicle::DriveCommand;

COMPONENT_CODE(VehiclePhysicsManager)

namespace {

constexpr float step = Time::physicsStep;
constexpr float MaxSaneSpeed = 60.0f; // m/s
constexpr float YawBlockMinSteerDeg = 5.0f;
bool HitPlane(const std::optional<engine::Plane>& plane, const engine::Ray& ray, float reach, engine::Hit& hit) {
    if (!plane || !plane->Raycast(ray, hit.distance) || hit.distance > reach) {
        return false;
    }
    hit.point = ray.GetPoint(hit.distance);
    hit.normal = plane->normal;
    return true;
}

constexpr engine::LayerMask vehicleLayers =
    foundation::MaskOf({foundation::Layer::AIVehicle, foundation::Layer::Player});

} // namespace

// --- One for all vehicles ---

Ref<VehiclePhysicsManager> VehiclePhysicsManager::TryGetInstance() { return _instance; }

Ref<VehiclePhysicsManager> VehiclePhysicsManager::GetInstance() {
    if (!_instance && !engine::World::IsQuitting()) {
        SceneObject& object = SceneObject::Create("VehiclePhysicsManager");
        engine::Scenes::KeepAcrossLoads(object);
        object.AddComponent<VehiclePhysicsManager>();
    }
    return _instance;
}

void VehiclePhysicsManager::WhenCreated() {
    if (_instance) {
        Destroy();
        return;
    }
    _instance = this;
    // Wheels carry them: bodies that can't touch the ground cost half as much.
    for (const foundation::Layer ground : {foundation::Layer::Road, foundation::Layer::Terrain}) {
        Physics::SetLayersCollide(static_cast<int>(foundation::Layer::AIVehicle), static_cast<int>(ground), false);
    }
    _vehicles.reserve(static_cast<std::size_t>(std::max(maxVehicles, 1)));
}

void VehiclePhysicsManager::WhenDestroyed() {
    if (_instance == this) {
        _instance = nullptr;
    }
}

// --- Who takes part ---

bool VehiclePhysicsManager::Register(PhysicsVehicleController& controller) {
    const VehicleId id = controller.GetVehicleId();
    if (IsRegistered(id)) {
        return true;
    }
    if (GetVehicleCount() >= std::max(maxVehicles, 1)) {
        if (!_warnedCapacity) {
            Log::Error(engine::Format("[VehiclePhysics] Register failed — capacity ({0}) reached. "
                                      "Raise Max Vehicles on the VehiclePhysicsManager.",
                                      maxVehicles));
        }
        _warnedCapacity = true;
        return false;
    }
    const int index = GetVehicleCount();
    _idToIndex[id] = index;
    Vehicle& vehicle = _vehicles.emplace_back();
    vehicle.controller = &controller;
    vehicle.body = controller.GetBody();
    vehicle.hull = controller.GetComponentInChildren<engine::Collider>();
    vehicle.config = controller.GetConfig();
    vehicle.lodPhase = index & 7;
    const Vector3 here = controller.GetFrontAxlePosition();
    vehicle.command = DriveCommand::ForwardTo(here, here, 0);
    const float load = vehicle.body->mass * -Physics::GetGravity().y / static_cast<float>(vehicle.config.NrOfWheels);
    for (const WheelData& wheel : controller.wheels) {
        vehicle.wheels.push_back({.data = wheel, .load = load});
    }
    vehicle.body->SetKinematic(false);
    return true;
}

void VehiclePhysicsManager::Unregister(VehicleId id) {
    const auto place = _idToIndex.find(id);
    if (place == _idToIndex.end()) {
        return;
    }
    Vehicle& gone = _vehicles[static_cast<std::size_t>(place->second)];
    if (&gone != &_vehicles.back()) { // the last one takes its place
        gone = std::move(_vehicles.back());
        _idToIndex[gone.controller->GetVehicleId()] = place->second;
    }
    _vehicles.pop_back();
    _idToIndex.erase(id);
}

VehiclePhysicsManager::Vehicle* VehiclePhysicsManager::Find(VehicleId id) {
    const auto place = _idToIndex.find(id);
    return place == _idToIndex.end() ? nullptr : &_vehicles[static_cast<std::size_t>(place->second)];
}

const VehiclePhysicsManager::Vehicle* VehiclePhysicsManager::Find(VehicleId id) const {
    return const_cast<VehiclePhysicsManager*>(this)->Find(id);
}

void VehiclePhysicsManager::SetDriveCommand(VehicleId id, const DriveCommand& command) {
    if (Vehicle* vehicle = Find(id)) {
        vehicle->command = command;
        vehicle->command.TargetGear = command.TargetGear == 0 ? 1 : command.TargetGear;
    }
}

void VehiclePhysicsManager::SetSafetyEnvelope(VehicleId id, const SafetyEnvelopeInput& envelope) {
    if (Vehicle* vehicle = Find(id)) {
        vehicle->envelope = envelope;
    }
}

std::optional<DriveCommand> VehiclePhysicsManager::TryGetDriveCommand(VehicleId id) const {
    const Vehicle* vehicle = Find(id);
    return vehicle ? std::optional(vehicle->command) : std::nullopt;
}

std::optional<VehicleRuntimeState> VehiclePhysicsManager::TryGetVehicleState(VehicleId id) const {
    const Vehicle* vehicle = Find(id);
    if (!vehicle) {
        return {};
    }
    return VehicleRuntimeState{.LodBand = vehicle->lodBand,
                               .Stride = vehicle->lodStride,
                               .Ticking = vehicle->ticks,
                               .Culled = vehicle->isCulled,
                               .ReadyToRemove = vehicle->isReadyToRemove,
                               .SpeedMS = vehicle->body->GetVelocity().Length(),
                               .Gear = vehicle->motion.CurrentGear,
                               .TurnAngle = vehicle->motion.TurnAngle,
                               .EnvelopeCap = vehicle->safety.cap};
}

bool VehiclePhysicsManager::ReadyToRemove(VehicleId id) const {
    const Vehicle* vehicle = Find(id);
    return vehicle && vehicle->isReadyToRemove;
}

// --- The step ---

void VehiclePhysicsManager::EachPhysicsStep() {
    static engine::ProfilerMarker marker("VehiclePhysics.Step");
    const engine::ProfilerSample sample(marker);
    foundation::GridData::TickAutoUpdate();
    if (_vehicles.empty()) {
        return;
    }
    ++_frame;
    RefreshLod();
    for (Vehicle& vehicle : _vehicles) {
        ApplyFreeze(vehicle);
        if (!vehicle.isFrozen) {
            Simulate(vehicle);
        }
    }
    DeliverReports();
}

void VehiclePhysicsManager::Simulate(Vehicle& vehicle) {
    vehicle.safety = SolveSafetyEnvelope(vehicle.envelope, *vehicle.body);
    vehicle.ticks = vehicle.safety.isEmergency || (_frame + vehicle.lodPhase) % vehicle.lodStride == 0;
    GatherState(vehicle);
    CastWheels(vehicle);
    if (vehicle.input.GroundedWheels == 0) {
        RecoverWhenStuck(vehicle);
    }
    if (vehicle.ticks && vehicle.input.GroundedWheels > 0) {
        vehicle.input.IsYawBlocked = WouldYawIntoNeighbour(vehicle);
        vehicle.output = VehicleDriveJob(vehicle.config, vehicle.command, vehicle.input).Execute(vehicle.motion);
    }
    ApplyForces(vehicle);
    if (vehicle.input.GroundedWheels > 0 && vehicle.controller->IsPhysicsEnabled()) {
        ApplyYaw(vehicle);
    }
}

void VehiclePhysicsManager::GatherState(Vehicle& vehicle) {
    const SceneObject& object = vehicle.body->GetObject();
    Vector3 velocity = vehicle.body->GetVelocity();
    if (velocity.SquareLength() > MaxSaneSpeed * MaxSaneSpeed) {
        velocity = ClampLength(velocity, MaxSaneSpeed);
        vehicle.body->SetVelocity(velocity);
    }
    vehicle.input = {.Position = vehicle.controller->GetFrontAxlePosition(),
                     .ForwardDirection = object.GetForward(),
                     .RightDirection = object.GetRight(),
                     .CarVelocity = velocity,
                     .SafetyEnvelopeCap = vehicle.safety.cap,
                     .LodStride = vehicle.lodStride};
}

// Each wheel's ray begins half the spring's way above the wheel at rest; at rest the spring is half pressed in.
void VehiclePhysicsManager::CastWheels(Vehicle& vehicle) {
    const bool isFar = !TryGetInstance()->lod.GetAnimateWheels(vehicle.lodBand);
    if (isFar && vehicle.ticks) {
        FindGroundPlane(vehicle);
    }
    const SceneObject& object = vehicle.body->GetObject();
    const Vector3 up = object.GetUp();
    for (Wheel& wheel : vehicle.wheels) {
        // Who had no ground below him may have sunk into it.
        const float raise = wheel.IsGrounded() ? 0.0f : 1.0f;
        const float travel = wheel.data.GetTravel();
        wheel.suspensionPosition = object.TransformPoint(wheel.data.mount) + up * (0.5f * travel);
        const engine::Ray ray{wheel.suspensionPosition + up * raise, -up};
        const float reach = wheel.data.GetRaycastLength() + raise;
        engine::Hit hit;
        const bool isGrounded = isFar ? HitPlane(vehicle.ground, ray, reach, hit)
                                      : Physics::Raycast(ray, reach, hit, {.layers = foundation::groundLayers});
        wheel.suspensionForce = 0;
        wheel.rayDistance = isGrounded ? std::max(hit.distance - raise, 0.02f) : 0.0f;
        if (isGrounded) {
            wheel.groundPosition = hit.point;
            vehicle.input.GroundDirection += hit.normal;
            ++vehicle.input.GroundedWheels;
            wheel.suspensionForce = GetSpringForce(vehicle, wheel, hit.normal);
        }
    }
}

float VehiclePhysicsManager::GetSpringForce(const Vehicle& vehicle, const Wheel& wheel, Vector3 normal) {
    const float pressed = std::min(1 - (wheel.rayDistance - wheel.data.wheelRadius) / wheel.data.GetTravel(), 1.0f);
    const float sinking = vehicle.body->GetPointVelocity(wheel.suspensionPosition).y;
    const float spring = 2 * pressed + std::max(pressed - 0.6f, 0.0f) * vehicle.config.SpringStiffness;
    return wheel.load * (normal.y * spring - Clamp(0.5f * sinking, -2.0f, 2.0f));
}

// Far away, one look at the road a while serves for all wheels.
void VehiclePhysicsManager::FindGroundPlane(Vehicle& vehicle) {
    constexpr float above = 2, reach = 4; // metres
    engine::Hit hit;
    const Vector3 middle = vehicle.body->GetObject().GetPosition();
    vehicle.ground.reset();
    if (Physics::Raycast({middle + Vector3::Up() * above, Vector3::Down()}, reach, hit,
                         {.layers = foundation::groundLayers})) {
        vehicle.ground = engine::Plane::Through(hit.point, hit.normal);
    }
}

// In the air it falls. Below the road, where who turned over ends, too, it is put back on its wheels.
void VehiclePhysicsManager::RecoverWhenStuck(const Vehicle& vehicle) {
    constexpr float above = 4, reach = 9; // metres
    const SceneObject& object = vehicle.body->GetObject();
    const Vector3 place = object.GetPosition();
    engine::Hit road;
    if (Physics::Raycast({place + Vector3::Up() * above, Vector3::Down()}, reach, road,
                         {.layers = foundation::groundLayers}) &&
        place.y <= road.point.y + 0.05f) {
        const Vector3 forward = object.GetForward();
        vehicle.body->Teleport({place.x, road.point.y + vehicle.controller->GetWheelBottomDrop(), place.z},
                               engine::Quaternion::LookRotation({forward.x, 0, forward.z}));
        vehicle.controller->SetVelocity({}, {});
    }
}

// Whoever steers hard would else push away who stands beside him.
bool VehiclePhysicsManager::WouldYawIntoNeighbour(const Vehicle& vehicle) {
    const float yaw = vehicle.output.WantedRotation;
    if (!vehicle.hull || yaw == 0 || std::fabs(vehicle.motion.TurnAngle) < YawBlockMinSteerDeg) {
        return false;
    }
    const SceneObject& object = vehicle.body->GetObject();
    const Vector3 place = object.GetPosition();
    const engine::Quaternion rotation = object.GetRotation();
    const engine::Quaternion turn = engine::Quaternion::AngleAxis(yaw, object.GetUp());
    const Vector3 pivot = vehicle.body->GetWorldCenterOfMass() - object.GetForward() * vehicle.config.RearAxleDistance;
    const engine::Bounds box = vehicle.hull->GetWorldBounds();
    std::array<Ref<engine::Collider>, 12> near;
    const std::size_t count = Physics::OverlapBox(box.center, box.extents + Vector3::One() * 0.05f, {}, near,
                                                  {.layers = vehicleLayers, .ignored = vehicle.body});
    return std::any_of(near.begin(), near.begin() + static_cast<std::ptrdiff_t>(count), [&](const auto& other) {
        const SceneObject& there = other->GetObject();
        const auto getDepth = [&](Vector3 at, engine::Quaternion turned) {
            Vector3 direction;
            float depth = 0;
            const bool overlaps = Physics::GetPenetration(*vehicle.hull, at, turned, *other, there.GetPosition(),
                                                          there.GetRotation(), direction, depth);
            return overlaps ? depth : 0.0f;
        };
        return getDepth(pivot + turn * (place - pivot), turn * rotation) > getDepth(place, rotation) + 0.002f;
    });
}

// Who has one track only is held up as if by two, and leans into bends. This is how far from his wheels the road
// pushes.
Vector3 VehiclePhysicsManager::GetSupport(const Vehicle& vehicle) {
    const float track = vehicle.config.SynthTrackHalfWidth;
    if (track <= 0) {
        return Vector3::Zero();
    }
    const Vector3 right = vehicle.input.RightDirection, forward = vehicle.input.ForwardDirection;
    const float turning = vehicle.output.RotationAngle * engine::degreesToRadians / step;
    const float pull = Dot(vehicle.input.CarVelocity, forward) * turning / 9.81f; // sideways, in g
    const float lean = std::sin(std::atan(pull));
    const float roll = (right.y + lean) * vehicle.config.RollStiffness +
                       vehicle.config.RollDamping * Dot(vehicle.body->GetAngularVelocity(), forward);
    return right * (track * -Clamp(roll, -1.0f, 1.0f));
}

void VehiclePhysicsManager::ApplyForces(Vehicle& vehicle) {
    engine::Body& body = *vehicle.body;
    const bool drives = vehicle.controller->IsPhysicsEnabled();
    const Vector3 drive = (vehicle.output.LateralForce + (drives ? vehicle.output.ForwardForce : Vector3::Zero())) *
                          (body.mass / static_cast<float>(vehicle.lodStride));
    const Vector3 center = body.GetWorldCenterOfMass(), support = GetSupport(vehicle);
    Vector3 force, torque;
    const auto push = [&](Vector3 by, Vector3 at) {
        force += by;
        torque += Cross(at - center, by);
    };
    for (const Wheel& wheel : vehicle.wheels) {
        if (!wheel.IsGrounded()) { // its corner falls by its own weight
            push(Vector3::Down() * wheel.load, wheel.suspensionPosition);
            continue;
        }
        push(Vector3::Up() * wheel.suspensionForce, wheel.groundPosition + support);
        push(drive, Lerp(wheel.groundPosition, wheel.suspensionPosition, 0.5f));
    }
    body.AddForce(force);
    // What turns it about its own axis is told apart from this.
    body.AddTorque(ProjectOnPlane(torque, body.GetObject().GetUp()));
}

// It turns as it is steered, as soon as its tyres can make it: who was hit spins a little.
void VehiclePhysicsManager::ApplyYaw(Vehicle& vehicle) {
    engine::Body& body = *vehicle.body;
    const Vector3 up = body.GetObject().GetUp();
    const float yaw = vehicle.output.RotationAngle;
    const float kept = std::max(1 - step * body.angularDamping, 0.05f);
    const float wanted = yaw * engine::degreesToRadians / step / kept;
    const float most = vehicle.config.GetGrip() / std::max(vehicle.config.RearAxleDistance, 0.5f) * step;
    const float turning = Dot(body.GetAngularVelocity(), up);
    body.SetAngularVelocity(body.GetAngularVelocity() + up * Clamp(wanted - turning, -most, most));
    if (!vehicle.ticks) {
        body.SetVelocity(engine::Quaternion::AngleAxis(yaw, up) * body.GetVelocity());
    }
}

void VehiclePhysicsManager::DeliverReports() {
    // Listeners may add and remove vehicles.
    struct Report {
        Ref<PhysicsVehicleController> vehicle;
        VehicleDriveState state;
        bool needsWaypoint;
    };
    std::vector<Report> reports;
    for (const Vehicle& vehicle : _vehicles) {
        if (vehicle.ticks && !vehicle.isFrozen && vehicle.controller->IsPhysicsEnabled()) {
            reports.push_back({vehicle.controller,
                               {vehicle.motion.TurnAngle, vehicle.output.IsBraking, vehicle.motion.CurrentGear,
                                vehicle.input.CarVelocity.Length()},
                               vehicle.output.NeedsWaypoint});
        }
    }
    for (const Report& report : reports) {
        if (report.vehicle && report.needsWaypoint) {
            report.vehicle->WaypointNeeded.Raise();
        }
        if (report.vehicle) {
            report.vehicle->OnDriveState(report.state);
        }
    }
    for (const PendingLodState& pending : std::exchange(_pendingLodStates, {})) {
        if (pending.vehicle) {
            pending.vehicle->OnLodChanged(pending.state);
        }
    }
}

// --- Far away ---

void VehiclePhysicsManager::ReadCameras() {
    _cameraPositions.clear();
    for (const Ref<SceneObject>& camera : _cameras) {
        if (camera) {
            _cameraPositions.push_back(camera->GetPosition());
        }
    }
    const Ref<engine::Camera> main = engine::Camera::GetMain();
    if (_cameraPositions.empty() && main) {
        _cameraPositions.push_back(main->GetObject().GetPosition());
    }
}

float VehiclePhysicsManager::GetCameraDistance(Vector3 place) const {
    float nearest = _cameraPositions.empty() ? 0.0f : engine::infinity;
    for (const Vector3 camera : _cameraPositions) {
        nearest = std::min(nearest, Distance(camera, place));
    }
    return nearest;
}

void VehiclePhysicsManager::RefreshLod() {
    _lodTimer += step;
    if (_lodTimer < lod.refreshInterval && _frame > 1) {
        return;
    }
    _lodTimer = 0;
    ReadCameras();
    for (Vehicle& vehicle : _vehicles) {
        const float distance = GetCameraDistance(vehicle.body->GetObject().GetPosition());
        int band = lod.GetBandIndex(distance);
        if (band < 0 && !lod.freezeBeyondLastBand) {
            band = lod.GetBandCount() - 1;
        }
        vehicle.lodBand = band;
        vehicle.lodStride = lod.GetStride(band);
        vehicle.isCulled = band < 0;
        vehicle.isReadyToRemove = band < 0 || distance >= lod.cullDistance;
        if (vehicle.lodReported != band) {
            _pendingLodStates.push_back({vehicle.controller,
                                         {.Band = band,
                                          .PreviousBand = vehicle.lodReported.value_or(VehicleLodState::CulledBand),
                                          .Stride = vehicle.lodStride,
                                          .Distance = distance,
                                          .Culled = band < 0,
                                          .AnimateWheels = lod.GetAnimateWheels(band)}});
            vehicle.lodReported = band;
        }
    }
}

void VehiclePhysicsManager::ApplyFreeze(Vehicle& vehicle) {
    if (vehicle.isFrozen != vehicle.isCulled) {
        vehicle.isFrozen = vehicle.isCulled;
        vehicle.body->SetKinematic(vehicle.isFrozen);
    }
}

// --- What one sees of the wheels ---

void VehiclePhysicsManager::EachFrame() {
    static engine::ProfilerMarker marker("VehiclePhysics.Pose");
    const engine::ProfilerSample sample(marker);
    for (const Vehicle& vehicle : _vehicles) {
        const Ref<VehicleAppearance> appearance = vehicle.controller->GetAppearance();
        if (!appearance) {
            continue;
        }
        if (lod.GetAnimateWheels(vehicle.lodBand)) {
            appearance->PoseWheels(vehicle.motion.TurnAngle, vehicle.motion.WheelRotation, GetSprings(vehicle));
        }
        appearance->Show();
    }
}

// A single wheel is up for both sides.
std::array<float, 4> VehiclePhysicsManager::GetSprings(const Vehicle& vehicle) {
    std::array<float, 4> springs{};
    for (const Wheel& wheel : vehicle.wheels) {
        const float half = wheel.data.GetTravel() * 0.5f;
        const float up = wheel.IsGrounded() ? half - (wheel.rayDistance - wheel.data.wheelRadius) : -half;
        const std::size_t left = wheel.data.CanSteer() ? 0 : 2;
        if (wheel.data.mount.x <= 0) {
            springs[left] = Clamp(up, -half, half);
        }
        if (wheel.data.mount.x >= 0) {
            springs[left + 1] = Clamp(up, -half, half);
        }
    }
    return springs;
}

} // namespace ai_vehicles
