#pragma once
// DummyTerrainLoader: lets roads go on that the way doesn't take: beside a tile of the way it fills the cells into
// which such roads lead.
//
//   fillers.Initialize(wayLoader, &busBounds);
//   fillers.InitializeDummyTerrain(tile);      // once a tile
//   fillers.SetUpdateBool();                   // they come and go with the bus

#include "game/older/roads/TileStream.h"

#include <string>

namespace older {

// With which tile a road of this kind goes on: one whose road leads from its bottom to its top.
struct DummyRoadData {
    world::ConnectingRoadType connectingRoadType = world::ConnectingRoadType::None;
    std::string terrainPrefabID;
    RECORD(DummyRoadData, connectingRoadType, terrainPrefabID)
};

class DummyTerrainLoader : public TileStream {
    COMPONENT(DummyTerrainLoader, TileStream)

public:
    std::vector<DummyRoadData> dummyRoadDatas; // roads of other kinds end with their tile
    FIELDS(dummyRoadDatas)

    // A cell in which a tile of `way` lies gets no filler.
    void Initialize(engine::Ref<world::ITerrainLoader> way, engine::Ref<world::CustomBounds> target);
    void InitializeDummyTerrain(const world::AssignedTerrainInfo& tile);
    void SetUpdateBool() { _canUpdate = true; }

    // A filler looks like the tile beside it.
    std::shared_ptr<const world::GOModifierInputData> TryGetModifierInputData(
        std::string_view generatedTerrainID) const override;

private:
    void AddFiller(const world::AssignedTerrainInfo& tile, const world::TerrainMergeData& road);
    void EachFrame();

    engine::Ref<world::ITerrainLoader> _way;
    engine::Ref<world::CustomBounds> _target;
    bool _canUpdate = false;
};

} // namespace older
