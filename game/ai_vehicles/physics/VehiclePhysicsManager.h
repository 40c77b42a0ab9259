#pragma once
// VehiclePhysicsManager: moves all AI vehicles. Each one stands on springs above its wheels' contacts with the road, is
// driven and steered as its driver last commanded, and keeps off the hazard that he has named.
//
//   if (const auto physics = VehiclePhysicsManager::TryGetInstance()) {
//       physics->SetDriveCommand(car->GetVehicleId(), command);
//       physics->SetSafetyEnvelope(car->GetVehicleId(), hazard);
//   }
//
// Vehicles join by themselves. Far from the cameras they cost less, and beyond the last band of GetLod they stand
// still, without any physics, until somebody comes near.

#include "game/ai_vehicles/physics/SimulatedVehicle.h"

#include <optional>
#include <unordered_map>

namespace ai_vehicles {

class VehiclePhysicsManager : public engine::Component {
    COMPONENT(VehiclePhysicsManager, Component)

public:
    // After everybody else's steps, so that what they command and change counts at once.
    static constexpr int executionOrder = 32000;

    int maxVehicles = 256;
    VehicleLODSettings lod;
    FIELDS(maxVehicles, lod)

    static engine::Ref<VehiclePhysicsManager> GetInstance();    // made at first use
    static engine::Ref<VehiclePhysicsManager> TryGetInstance(); // none when nobody has needed it yet

    // False when there is no room for another one: it stays where it is.
    bool Register(PhysicsVehicleController& vehicle);
    void Unregister(VehicleId id);
    bool IsRegistered(VehicleId id) const { return _idToIndex.contains(id); }
    int GetVehicleCount() const { return static_cast<int>(_vehicles.size()); }

    // Both hold until the next one. Of vehicles that aren't registered they change nothing.
    void SetDriveCommand(VehicleId id, const vehicle::DriveCommand& command);
    void SetSafetyEnvelope(VehicleId id, const SafetyEnvelopeInput& envelope);

    std::optional<vehicle::DriveCommand> TryGetDriveCommand(VehicleId id) const;
    bool ReadyToRemove(VehicleId id) const;

    const VehicleLODSettings& GetLod() const { return lod; }
    // From where distances count; without any from the main camera.
    void SetCameras(std::vector<engine::Ref<engine::SceneObject>> cameras) { _cameras = std::move(cameras); }

private:
    static constexpr int unsetBand = -2; // before anybody has measured how far away it is

    struct Vehicle {
        explicit Vehicle(PhysicsVehicleController& controller) : simulated(controller) {}
        engine::Ref<PhysicsVehicleController> GetController() const { return simulated.GetController(); }
        bool IsCulled() const { return band == VehicleLodState::CulledBand; }

        SimulatedVehicle simulated;
        int band = unsetBand;
        bool isReadyToRemove = false;
    };

    struct PendingLodState {
        engine::Ref<PhysicsVehicleController> vehicle;
        VehicleLodState state;
    };

    void WhenCreated();
    void WhenDestroyed();
    void EachPhysicsStep();
    void EachFrame();

    Vehicle* Find(VehicleId id);
    const Vehicle* Find(VehicleId id) const;

    void ReadCameras();
    void RefreshLod();
    float GetCameraDistance(engine::Vector3 place) const;
    void SetBand(Vehicle& vehicle, int band, float distance);
    void DeliverReports();

    std::vector<Vehicle> _vehicles;
    std::unordered_map<VehicleId, int> _idToIndex;
    std::vector<engine::Ref<engine::SceneObject>> _cameras;
    std::vector<engine::Vector3> _cameraPositions;
    std::vector<PendingLodState> _pendingLodStates;
    std::int64_t _frame = 0; // physics steps that had vehicles
    float _lodTimer = 0.0f;
    bool _warnedCapacity = false;

    static inline engine::Ref<VehiclePhysicsManager> _instance;
};

} // namespace ai_vehicles
