#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"

#include "engine/World.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Profiler.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/foundation/grid/GridData.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Log;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using vehicle::DriveCommand;

COMPONENT_CODE(VehiclePhysicsManager)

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
        engine::Physics::SetLayersCollide(static_cast<int>(foundation::Layer::AIVehicle), static_cast<int>(ground),
                                          false);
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
    _vehicles.emplace_back(controller).simulated.phase = index & 7;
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
        _idToIndex[gone.GetController()->GetVehicleId()] = place->second;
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
        vehicle->simulated.command = command;
        vehicle->simulated.command.TargetGear = command.TargetGear == 0 ? 1 : command.TargetGear;
    }
}

void VehiclePhysicsManager::SetSafetyEnvelope(VehicleId id, const SafetyEnvelopeInput& envelope) {
    if (Vehicle* vehicle = Find(id)) {
        vehicle->simulated.envelope = envelope;
    }
}

std::optional<DriveCommand> VehiclePhysicsManager::TryGetDriveCommand(VehicleId id) const {
    const Vehicle* vehicle = Find(id);
    return vehicle ? std::optional(vehicle->simulated.command) : std::nullopt;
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
        if (!vehicle.IsCulled()) {
            vehicle.simulated.Step(_frame);
        }
    }
    DeliverReports();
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
        const SimulatedVehicle& each = vehicle.simulated;
        if (!vehicle.IsCulled() && each.Ticks()) {
            reports.push_back({vehicle.GetController(), each.GetDriveState(), each.NeedsWaypoint()});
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
    _lodTimer += engine::Time::physicsStep;
    if (_lodTimer < lod.refreshInterval && _frame > 1) {
        return;
    }
    _lodTimer = 0;
    ReadCameras();
    for (Vehicle& vehicle : _vehicles) {
        const float distance = GetCameraDistance(vehicle.simulated.GetPosition());
        const int band = lod.GetBandIndex(distance);
        vehicle.isReadyToRemove = band < 0 || distance >= lod.cullDistance;
        SetBand(vehicle, band < 0 && !lod.freezeBeyondLastBand ? lod.GetBandCount() - 1 : band, distance);
    }
}

void VehiclePhysicsManager::SetBand(Vehicle& vehicle, int band, float distance) {
    if (vehicle.band == band) {
        return;
    }
    const int before = std::exchange(vehicle.band, band);
    vehicle.simulated.stride = lod.GetStride(band);
    vehicle.simulated.isFar = !lod.GetAnimateWheels(band);
    vehicle.simulated.SetFrozen(vehicle.IsCulled());
    _pendingLodStates.push_back({vehicle.GetController(),
                                 {.Band = band,
                                  .PreviousBand = std::max(before, VehicleLodState::CulledBand),
                                  .Stride = vehicle.simulated.stride,
                                  .Distance = distance,
                                  .Culled = vehicle.IsCulled(),
                                  .AnimateWheels = lod.GetAnimateWheels(band)}});
}

// --- What one sees of the wheels ---

void VehiclePhysicsManager::EachFrame() {
    static engine::ProfilerMarker marker("VehiclePhysics.Pose");
    const engine::ProfilerSample sample(marker);
    for (const Vehicle& vehicle : _vehicles) {
        const Ref<VehicleAppearance> appearance = vehicle.GetController()->GetAppearance();
        if (!appearance) {
            continue;
        }
        if (lod.GetAnimateWheels(vehicle.band)) {
            vehicle.simulated.PoseWheels(*appearance);
        }
        appearance->Show();
    }
}

} // namespace ai_vehicles
