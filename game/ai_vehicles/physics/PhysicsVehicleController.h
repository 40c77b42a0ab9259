#pragma once
// PhysicsVehicleController: an AI vehicle as its driver knows it. While it is on, VehiclePhysicsManager moves it as it
// is commanded, the grid knows where it is, and its lamps, horn and engine follow what it does:
//
//   VehiclePhysicsManager::GetInstance()->SetDriveCommand(car->GetVehicleId(), DriveCommand::ForwardTo(a, b, 14));
//   car->SetBlinker(BlinkerState::Left);
//
// Its object is the vehicle: it stands on the road at y = 0 and looks along +z. AIVehicleBuilder.h makes one.

#include "engine/core/Event.h"
#include "engine/physics/Body.h"
#include "game/ai_vehicles/Ids.h"
#include "game/ai_vehicles/looks/VehicleAppearance.h"
#include "game/ai_vehicles/modules/IVehicleModule.h"
#include "game/ai_vehicles/physics/Trailer.h"
#include "game/ai_vehicles/physics/VehicleLODSettings.h"
#include "game/foundation/grid/IGridEntity.h"
#include "game/foundation/updates/IManagedUpdatable.h"

#include <optional>
#include <vector>

namespace ai_vehicles {

class PhysicsVehicleController final : public engine::Component,
                                       public foundation::IManagedUpdatable,
                                       public foundation::IGridEntity {
    COMPONENT(PhysicsVehicleController, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<engine::Body>;

    std::vector<WheelData> wheels;
    VehiclePerformanceProfile performance;
    engine::Ref<engine::Body> trailerBody; // joined to the vehicle; none for most
    std::vector<WheelData> trailerWheels;  // in the trailer's space
    FIELDS(wheels, performance, trailerBody, trailerWheels)

    engine::Event<> WaypointNeeded; // it has come to its target
    engine::Event<const VehicleLodState&> LodChanged;

    VehicleId GetVehicleId() const { return VehicleId{_rb->GetInstanceId()}; }
    engine::Ref<engine::Body> GetBody() const { return _rb; }
    engine::Ref<engine::Body> GetTrailerBody() const { return trailerBody; }
    const Trailer::Pose& GetTrailerRest() const { return _trailerRest; } // as the rig was built
    const VehicleConfig& GetConfig() const { return _config; }
    engine::Ref<VehicleAppearance> GetAppearance() const { return _appearance; } // none for what can't be seen

    // Its reference: distances to waypoints and stops are measured from here.
    engine::Vector3 GetFrontAxlePosition() const { return GetObject().TransformPoint(_frontAxle); }
    float GetBodyHalfWidth() const;
    float GetTopSpeedMS() const { return _topSpeedMS; } // each vehicle has its own
    float GetBrakeDecelMS2() const;
    // How far the lowest wheel reaches below the object.
    float GetWheelBottomDrop() const { return _wheelBottomDrop; }

    float GetCurrentSpeed() const { return _rb->GetVelocity().Length(); }
    float GetCurrentTurnAngle() const { return _lastDriveState.TurnAngle; }
    int GetCurrentGear() const { return _lastDriveState.Gear; }
    const VehicleLodState& GetLod() const { return _lod; }
    bool IsFrozen() const { return _rb->IsKinematic(); } // too far away to be moved

    void SetBlinker(BlinkerState state) { _signs.Blinker = state; }
    BlinkerState GetBlinker() const { return _signs.Blinker; }
    void SetHeadlights(bool on) { _signs.Headlights = on; }
    bool HasHeadlights() const { return _signs.Headlights; }
    void SetHighBeam(bool on) { _signs.HighBeam = on; }
    bool HasHighBeam() const { return _signs.HighBeam; }
    void SetHorn(bool on) { _signs.Horn = on; }
    void FlashPass(float seconds); // the high beam, to those ahead

    void SetVelocity(engine::Vector3 linear, engine::Vector3 angular);

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::Update; }
    void ManagedUpdate(float deltaTime) override;

    int GetEntityId() const override { return GetObject().GetInstanceId(); }
    foundation::GridEntityType GetEntityType() const override { return foundation::GridEntityType::Vehicle; }
    foundation::GridMobilityType GetMobilityType() const override { return foundation::GridMobilityType::Dynamic; }
    engine::Vector3 GetWorldPosition() const override { return GetObject().GetPosition(); }
    void OnGridPositionChanged(foundation::GridCell cell) override { _worldGridPosition = cell; }
    foundation::GridCell GetWorldGridPosition() const { return _worldGridPosition; }

    // For VehiclePhysicsManager.
    void OnDriveState(const VehicleDriveState& state) { _lastDriveState = state; }
    void OnLodChanged(const VehicleLodState& state);

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();

    void RefreshModules();
    void PlaceCenterOfMass();
    void BuildConfig();
    void AddSpeeds();
    float ComputeWheelDistance() const;
    float ComputeTrackWidth() const;

    engine::Ref<engine::Body> _rb;
    engine::Ref<VehicleAppearance> _appearance;
    VehicleConfig _config;
    Trailer::Pose _trailerRest;
    engine::Vector3 _frontAxle; // in the vehicle's space
    float _topSpeedMS = 0.0f;
    float _wheelBottomDrop = 0.0f;
    mutable std::optional<float> _bodyHalfWidth; // measured when it is first asked for

    VehicleDriveState _lastDriveState;
    VehicleLodState _lod;
    foundation::GridCell _worldGridPosition;

    VehicleModuleState _signs; // what its driver has switched on
    double _passUntil = 0.0;
    std::vector<engine::Ref<IVehicleModule>> _modules;
};

} // namespace ai_vehicles
