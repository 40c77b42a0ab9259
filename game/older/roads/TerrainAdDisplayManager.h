#pragma once
// TerrainAdDisplayManager: asks the player to take a break when a new tile has come, once a tile. Only for players
// whose record allows it, and not in the first seconds.

#include "engine/scene/Component.h"
#include "game/world/ids/WorldIds.h"

#include <vector>

namespace older {

struct TerrainLoadData {
    world::TerrainID terrainID = world::TerrainID::None;
    bool canPlayAd = false;
    RECORD(TerrainLoadData, terrainID, canPlayAd)
};

class TerrainAdDisplayManager : public engine::Component {
    COMPONENT(TerrainAdDisplayManager, Component)

public:
    std::vector<TerrainLoadData> terrainLoadDatas; // in the order of the way
    FIELDS(terrainLoadDatas)

    engine::Routine TerrainLoadingCoroutine(); // allows it on all tiles but the first, after a while
    void PlayAdOnTerrainLoading(world::TerrainID terrainID);

private:
    void WhenDestroyed();
    void EndBreak();

    bool _isBreak = false;
};

} // namespace older
