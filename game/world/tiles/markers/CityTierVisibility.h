#pragma once
// CityTierVisibility: shows its object only in some kinds of tile.

#include "engine/scene/Component.h"
#include "game/world/tiles/TerrainTypes.h"

#include <vector>

namespace world {

class CityTierVisibility : public engine::Component {
    COMPONENT(CityTierVisibility, Component)

public:
    std::vector<TerrainType> visibleIn{TerrainType::CityLarge}; // none hides it everywhere
    FIELDS(visibleIn)

    bool IsVisibleIn(TerrainType terrainType) const;
    void Apply(TerrainType terrainType);
};

} // namespace world
