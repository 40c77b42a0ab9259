#include "game/company/offices/BranchOfficePathFinder.h"

#include "game/company/HeadQuartersSaveData.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/map/TerrainItem.h"

namespace company {

COMPONENT_CODE(BranchOfficePathFinder)

void BranchOfficePathFinder::Initialize() { HeadQuartersSaveData::Load(); }

const world::NodePath& BranchOfficePathFinder::FindPath(engine::Ref<world::NodeItem> start,
                                                        engine::Ref<world::NodeItem> end) {
    pathFinder->source = start;
    pathFinder->dest = end;
    return pathFinder->FindPath(this);
}

bool BranchOfficePathFinder::CanAddNodeToPath(world::NodeItem& node) {
    const engine::Ref<world::TerrainItem> place = node.GetComponent<world::TerrainItem>();
    return place && (!place->IsCity() ||
                     HeadQuartersSaveData::IsBranchOfficeBought(world::ZelIdShims::ToTerrainID(place->terrainID)));
}

} // namespace company
