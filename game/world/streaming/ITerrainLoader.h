#pragma once
// ITerrainLoader: whoever keeps the tiles of a way around the bus loaded, for those who follow them as they come and
// go.

#include "game/world/content/GOModifierInputGenerator.h"
#include "game/world/streaming/AdditiveSceneBounds.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/streaming/TerrainRoot.h"

#include <memory>
#include <string_view>
#include <vector>

namespace world {

// A tile's place in the list of the loader is its place on the route.
struct BoundsAndTerrainInfo {
    engine::Ref<AdditiveSceneBounds> additiveSceneBounds;
    engine::Ref<AssignedTerrainInfo> assignedTerrainInfo;
};

class ITerrainLoader {
public:
    // The tile begins to be seen.
    engine::Event<AssignedTerrainInfo&> OnTerrainWaking;
    // It lies at its place, and all its parts have woken.
    engine::Event<AssignedTerrainInfo&, TerrainRoot&> OnTerrainLoad;
    // It is about to go.
    engine::Event<AssignedTerrainInfo&, TerrainRoot&> OnTerrainUnload;

    virtual const std::vector<BoundsAndTerrainInfo>& GetBoundsAndTerrainInfos() const = 0;
    // With what a tile of the route is dressed; null for any other.
    virtual std::shared_ptr<const GOModifierInputData> TryGetModifierInputData(
        std::string_view generatedTerrainID) const = 0;

protected:
    ~ITerrainLoader() = default;
};

} // namespace world
