#pragma once
// WeatherFxSystem: what the ride's weather does to road, bus and lens, by what the player looks at and does.

#include "engine/scene/SceneObject.h"
#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class WeatherFxSystem : public RideSystem {
    COMPONENT(WeatherFxSystem, RideSystem)

protected:
    void Bind() override;
    void Tick() override;

private:
    engine::Ref<engine::SceneObject> _bus; // whose glass gets wet
};

} // namespace gameflow
