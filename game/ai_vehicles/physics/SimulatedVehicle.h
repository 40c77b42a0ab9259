#pragma once
// SimulatedVehicle: one AI vehicle in the hands of VehiclePhysicsManager: what it was told, and how it moves.

#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/physics/SafetyEnvelope.h"
#include "game/ai_vehicles/physics/SprungWheel.h"
#include "game/ai_vehicles/physics/Trailer.h"
#include "game/ai_vehicles/physics/VehicleDriveJob.h"

namespace ai_vehicles {

class SimulatedVehicle {
public:
    explicit SimulatedVehicle(PhysicsVehicleController& vehicle);

    // Hold until the next ones.
    vehicle::DriveCommand command;
    SafetyEnvelopeInput envelope;

    // Steers and accelerates anew only in one of so many steps, and then feels the road only there, too.
    int stride = 1;
    int phase = 0;
    bool isFar = false;

    engine::Ref<PhysicsVehicleController> GetController() const { return _controller; }
    engine::Vector3 GetPosition() const { return _body->GetObject().GetPosition(); }
    bool Ticks() const { return _ticks; } // in the last step it steered and accelerated anew
    bool NeedsWaypoint() const { return _output.NeedsWaypoint; }
    VehicleDriveState GetDriveState() const;
    void PoseWheels(VehicleAppearance& appearance) const;

    void Step(std::int64_t number);
    // Frozen it stands where it is and costs nothing.
    void SetFrozen(bool isFrozen);

private:
    void GatherState();
    void TouchGround();
    void FindGroundPlane();
    void RecoverWhenStuck() const;
    bool WouldYawIntoNeighbour() const;
    engine::Vector3 GetSupport() const;
    void ApplyForces();
    void ApplyYaw() const;

    engine::Ref<PhysicsVehicleController> _controller;
    engine::Ref<engine::Body> _body;
    engine::Ref<engine::Collider> _hull;
    VehicleConfig _config;
    std::vector<SprungWheel> _wheels;
    std::optional<Trailer> _trailer;
    std::optional<engine::Plane> _ground; // while it is far away

    SafetyEnvelopeResult _safety;
    VehicleMotion _motion;
    VehicleDriveInput _input;
    VehicleDriveOutput _output;
    bool _ticks = false;
};

} // namespace ai_vehicles
