#pragma once
// IVehicleModule: a part of an AI vehicle that shows or sounds what it does: lamps, horn, engine. The vehicle finds
// those on its object and below, and tells them everything in each frame.

#include "engine/core/Enum.h"
#include "engine/maths/Maths.h"

namespace ai_vehicles {

class PhysicsVehicleController;

GAME_ENUM(BlinkerState, int, Off, Left, Right, Hazard)

struct VehicleModuleState {
    float SpeedMS = 0.0f;
    float MaxSpeedMS = 0.0f;
    int Gear = 1;
    bool IsBraking = false;
    bool IsReversing = false;
    float TurnAngle = 0.0f; // degrees, to the right
    BlinkerState Blinker = BlinkerState::Off;
    bool Headlights = false;
    bool HighBeam = false;
    bool Horn = false;
    bool PassFlash = false;
    double Time = 0.0; // seconds

    // 0..1 of its top speed.
    float GetNormalizedSpeed() const { return MaxSpeedMS > 0.01f ? engine::Clamp01(SpeedMS / MaxSpeedMS) : 0.0f; }
};

class IVehicleModule {
public:
    virtual void InitializeModule(PhysicsVehicleController& vehicle) = 0;
    virtual void TickModule(const VehicleModuleState& state, float deltaTime) = 0;

protected:
    ~IVehicleModule() = default;
};

} // namespace ai_vehicles
