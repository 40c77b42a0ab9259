#pragma once
// VehicleModuleBase: a module that is a component of its own, and rests while it is off.

#include "engine/scene/SceneObject.h"
#include "game/ai_vehicles/modules/IVehicleModule.h"

namespace ai_vehicles {

class VehicleModuleBase : public engine::Component, public IVehicleModule {
    COMPONENT(VehicleModuleBase, Component)

public:
    void InitializeModule(PhysicsVehicleController& vehicle) final {
        _vehicle = &vehicle;
        OnInitialize();
    }
    void TickModule(const VehicleModuleState& state, float deltaTime) final {
        if (_vehicle && IsActiveAndEnabled()) {
            OnTick(state, deltaTime);
        }
    }

protected:
    virtual void OnInitialize() {}
    virtual void OnTick(const VehicleModuleState& state, float deltaTime) = 0;
    PhysicsVehicleController& GetVehicle() const { return *_vehicle; }

private:
    PhysicsVehicleController* _vehicle = nullptr; // above it, so that it outlives the module
};

} // namespace ai_vehicles
