#pragma once
// RoadEventSystem: tells the road events of a ride where it leads, and offers them each tile that has come.

#include "game/gameflow/ride/RideSystem.h"

#include <string>
#include <vector>

namespace world {
struct TerrainGenData;
}

namespace gameflow {

class RoadEventManager;

class RoadEventSystem : public RideSystem {
    COMPONENT(RoadEventSystem, RideSystem)

public:
    engine::Ref<RoadEventManager> _roadEventManager; // without it nothing happens
    FIELDS(_roadEventManager)

    // Sets one up at the next place on the way. `event` is the end of its
    // template's path: "Breakdown/Bus".
    engine::SceneObject& PlaceAhead(const std::string& event);

protected:
    void Bind() override;
    void Unbind() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void Keep(CheckPointSaveDataItem& left) const override;

private:
    void PlanRoadEvents(const std::vector<world::TerrainGenData>& route);
};

// "ride.event": shows one.
void AddRoadEventCommand();

} // namespace gameflow
