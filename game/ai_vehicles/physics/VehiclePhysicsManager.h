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

#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/physics/SafetyEnvelope.h"
#include "game/ai_vehicles/physics/VehicleDriveJob.h"

#include <optional>
#include <span>
#include <unordered_map>

namespace ai_vehicles {

// What developers may want to know of one vehicle.
struct VehicleRuntimeState {
    int LodBand = 0; // -1 when it is culled
    int Stride = 1;
    bool Ticking = false; // has thought in the last step
    bool Culled = false;
    bool ReadyToRemove = false; // out of the reach of all cameras
    float SpeedMS = 0.0f;
    int Gear = 1;
    float TurnAngle = 0.0f; // degrees
    float EnvelopeCap = engine::infinity;
};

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
    std::optional<VehicleRuntimeState> TryGetVehicleState(VehicleId id) const;
    bool ReadyToRemove(VehicleId id) const;

    const VehicleLODSettings& GetLod() const { return lod; }
    // From where distances count; without any from the main camera.
    void SetCameras(std::vector<engine::Ref<engine::SceneObject>> cameras) { _cameras = std::move(cameras); }

private:
    struct Wheel {
        WheelData data;
        float load = 0.0f; // N that it carries at rest
        // Of this step.
        engine::Vector3 suspensionPosition = {}; // where its ray begins
        engine::Vector3 groundPosition = {};
        float rayDistance = 0.0f; // 0 without ground below it
        float suspensionForce = 0.0f;
        bool IsGrounded() const { return rayDistance > 0; }
    };

    struct Vehicle {
        engine::Ref<PhysicsVehicleController> controller;
        engine::Ref<engine::Body> body;
        engine::Ref<engine::Collider> hull;
        VehicleConfig config;
        std::vector<Wheel> wheels;
        std::optional<engine::Plane> ground; // of those far away
        vehicle::DriveCommand command;
        SafetyEnvelopeInput envelope;
        SafetyEnvelopeResult safety;
        VehicleMotion motion;
        VehicleDriveInput input;
        VehicleDriveOutput output;

        int lodPhase = 0;
        int lodBand = 0;
        int lodStride = 1;
        std::optional<int> lodReported;
        bool isCulled = false;
        bool isReadyToRemove = false;
        bool isFrozen = false;
        bool ticks = false; // in this step it steers and accelerates anew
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
    void ApplyFreeze(Vehicle& vehicle);

    void Simulate(Vehicle& vehicle);
    static void GatherState(Vehicle& vehicle);
    static void CastWheels(Vehicle& vehicle);
    static void FindGroundPlane(Vehicle& vehicle);
    static float GetSpringForce(const Vehicle& vehicle, const Wheel& wheel, engine::Vector3 normal);
    static void RecoverWhenStuck(const Vehicle& vehicle);
    static bool WouldYawIntoNeighbour(const Vehicle& vehicle);
    static engine::Vector3 GetSupport(const Vehicle& vehicle);
    static void ApplyForces(Vehicle& vehicle);
    static void ApplyYaw(Vehicle& vehicle);
    void DeliverReports();
    static std::array<float, 4> GetSprings(const Vehicle& vehicle);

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
