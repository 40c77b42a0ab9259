#pragma once
// HeadQuartersStatePermitRegisterer: gives the company the permit of the state in which its headquarters stand.

#include "engine/scene/Component.h"
#include "game/world/ids/WorldIds.h"
#include "game/world/regions/RegionSO.h"

namespace career {

class HeadQuartersStatePermitRegisterer : public engine::Component {
    COMPONENT(HeadQuartersStatePermitRegisterer, Component)

public:
    engine::Ref<world::RegionSO> _regionSO;
    FIELDS(_regionSO)

    // A place that no state has changes nothing.
    void RegisterHeadQuarters(world::TerrainID headquarters, int playerLevel);
};

} // namespace career
