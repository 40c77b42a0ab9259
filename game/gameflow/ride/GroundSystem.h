#pragma once
// GroundSystem: tells the bus how the land beside the road behaves. A driver who leaves the road hears of it from his
// passengers, and is offered the way back when he doesn't find it.

#include "game/gameflow/ride/RideSystem.h"

namespace engine {
class VehicleController;
}
namespace world {
class TerrainGroundPresetContainer;
}

namespace gameflow {

class GroundSystem : public RideSystem {
    COMPONENT(GroundSystem, RideSystem)

public:
    bool IsOffRoad() const { return _secondsBeside > 0.0f; }

protected:
    void Tick() override;

private:
    // Half of its wheels at least stand on land. What they stand on is told to the bus.
    bool StandsOnLand(engine::VehicleController& bus);
    void Complain(const engine::VehicleController& bus);

    engine::Ref<world::TerrainGroundPresetContainer> _tile; // whose ground the bus knows
    float _secondsBeside = 0.0f;
    float _secondsBack = 0.0f;
    float _nextComplaint = 0.0f; // in seconds beside the road
    float _secondsLost = 0.0f;   // in which he has tried to get back
    bool _hasOffered = false;
};

} // namespace gameflow
