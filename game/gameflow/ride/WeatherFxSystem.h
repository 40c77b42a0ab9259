#pragma once
// WeatherFxSystem: what the ride's weather does to road, bus and lens, by what the player looks at and does.

#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class WeatherFxSystem : public RideSystem {
    COMPONENT(WeatherFxSystem, RideSystem)

protected:
    void Tick() override;
};

} // namespace gameflow
