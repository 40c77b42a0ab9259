#pragma once
// TownTables: with what a town is built, by its size: which houses in which shares, how high, and which trees. It is
// the data asset "World/Towns". The first entry, of the size None, stands in for one that is missing.

#include "engine/assets/DataAsset.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/TreeBuilder.h"
#include "game/world/tiles/TerrainTypes.h"

#include <vector>

namespace world {

struct HouseShare {
    HouseKind kind = HouseKind::ShopHouse;
    int share = 1; // among those of the same list
    RECORD(HouseShare, kind, share)
};

struct TownTable {
    TerrainType size = TerrainType::None;
    int leastFloors = 1; // where the stock has such houses
    int mostFloors = 4;
    std::vector<HouseShare> street;    // in the middle of the town, along its streets
    std::vector<HouseShare> behind;    // in the second row
    std::vector<HouseShare> outskirts; // where it gets open
    std::vector<TreeKind> trees;       // in gardens, parks and the open; one may be listed twice
    RECORD(TownTable, size, leastFloors, mostFloors, street, behind, outskirts, trees)
};

class TownTables : public engine::DataAsset {
    DATA_ASSET(TownTables, DataAsset)

public:
    std::vector<TownTable> towns;
    FIELDS(towns)

    // One that is missing is logged once.
    static const TownTable& Find(TerrainType size);

protected:
    void WhenLoaded() override;
};

// By the shares; `chance` is 0..1.
HouseKind ChooseHouse(const std::vector<HouseShare>& houses, float chance);

} // namespace world
