#pragma once
// TileStream: tiles in their boxes, of which some are there and others not. Derived classes lay them, and say each
// frame which ones are to be there. They come bare: whoever listens to OnTerrainLoad dresses them (MapModifier.h).

#include "game/world/routes/TerrainGenData.h"
#include "game/world/streaming/ITerrainLoader.h"

#include <vector>

namespace older {

class TileStream : public engine::Component, public world::ITerrainLoader {
    COMPONENT(TileStream, Component)

public:
    const std::vector<world::BoundsAndTerrainInfo>& GetBoundsAndTerrainInfos() const override { return _tiles; }

protected:
    void AddTile(const world::TerrainGenData& tile);

    // It was built and put into its place, and sleeps still.
    virtual void HandlePlaced(world::TerrainRoot&, const world::AssignedTerrainInfo&) {}
    // One has come or gone, or couldn't come. Before it is announced.
    virtual void HandleChange() {}

private:
    void PlaceScene(engine::Scene& scene, world::AdditiveSceneBounds& box);
    void FinishLoad(engine::Scene& scene, world::AdditiveSceneBounds& box);
    void PrepareUnload(engine::Scene& scene, world::AdditiveSceneBounds& box);

    std::vector<world::BoundsAndTerrainInfo> _tiles; // in the order in which they were laid
};

} // namespace older
