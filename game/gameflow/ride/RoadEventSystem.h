#pragma once
// RoadEventSystem: what happens beside the road. So far nothing does.

#include "game/gameflow/ride/RideSystem.h"

#include <vector>

namespace world {
struct TerrainGenData;
}

namespace gameflow {

class RoadEventSystem : public RideSystem {
    COMPONENT(RoadEventSystem, RideSystem)

public:
    void PlanRoadEvents(const std::vector<world::TerrainGenData>& /*route*/) {}
};

} // namespace gameflow
