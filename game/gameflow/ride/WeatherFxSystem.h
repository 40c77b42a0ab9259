#pragma once
// WeatherFxSystem: what the ride's weather does to road, bus and lens, by what the player looks at and does.

#include "engine/scene/SceneObject.h"
#include "game/gameflow/ride/RideSystem.h"

namespace weatherfx {
class FireworksDirector;
}

namespace gameflow {

class WeatherFxSystem : public RideSystem {
    COMPONENT(WeatherFxSystem, RideSystem)

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;

private:
    bool IsLensOpen(const engine::Ref<engine::SceneObject>& bus);

    engine::Ref<engine::SceneObject> _bus; // whose glass gets wet
    engine::Ref<weatherfx::FireworksDirector> _fireworks;
    float _secondsSeen = 0.0f; // since the loading screen closed
};

} // namespace gameflow
