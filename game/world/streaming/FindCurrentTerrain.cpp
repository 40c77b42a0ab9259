#include "game/world/streaming/FindCurrentTerrain.h"

#include <algorithm>

namespace world {

using engine::Ref;

COMPONENT_CODE(FindCurrentTerrain)

void FindCurrentTerrain::Initialize(Ref<ITerrainLoader> terrainLoader, Ref<TerrainItemInfo> terrainItemInfo) {
    _terrainLoader = terrainLoader;
    _terrainItemInfo = terrainItemInfo;
    const auto refresh = [this](AssignedTerrainInfo&, TerrainRoot&) { Refresh(); };
    _terrainLoader->OnTerrainLoad.Add(this, refresh);
    _terrainLoader->OnTerrainUnload.Add(this, refresh);
    Refresh();
}

void FindCurrentTerrain::Refresh() {
    const Ref<foundation::FindClosestTransform> closest = GetFindClosestTransform();
    for (const BoundsAndTerrainInfo& tile : _terrainLoader->GetBoundsAndTerrainInfos()) {
        engine::SceneObject& place = tile.assignedTerrainInfo->GetObject();
        if (tile.assignedTerrainInfo->loadedScene) {
            closest->AddTarget(&place);
        } else {
            closest->RemoveTarget(&place);
        }
    }
}

Ref<AssignedTerrainInfo> FindCurrentTerrain::GetCurrentAssignedTerrainInfo() const {
    const Ref<engine::SceneObject> place = GetFindClosestTransform()->GetClosestTransform();
    return place ? place->GetComponent<AssignedTerrainInfo>() : nullptr;
}

Ref<TerrainItem> FindCurrentTerrain::GetCurrentTerrainItem() const {
    const Ref<AssignedTerrainInfo> info = GetCurrentAssignedTerrainInfo();
    Ref<TerrainItem> item;
    if (info && _terrainItemInfo) {
        _terrainItemInfo->TryGetTerrainItem(info->terrainID, item);
    }
    return item;
}

Ref<engine::SceneObject> FindCurrentTerrain::GetCurrentTerrainRoot() const {
    const Ref<AssignedTerrainInfo> info = GetCurrentAssignedTerrainInfo();
    return info ? info->sceneRootTransform : nullptr;
}

std::string FindCurrentTerrain::GetCurrentTerrainID() const {
    const Ref<AssignedTerrainInfo> info = GetCurrentAssignedTerrainInfo();
    return info ? info->terrainID : "";
}

int FindCurrentTerrain::GetTerrainIDIndex() {
    const Ref<AssignedTerrainInfo> info = GetCurrentAssignedTerrainInfo();
    if (!_terrainLoader || !info) {
        return -1;
    }
    const std::vector<BoundsAndTerrainInfo>& tiles = _terrainLoader->GetBoundsAndTerrainInfos();
    const auto tile = std::ranges::find(tiles, info, &BoundsAndTerrainInfo::assignedTerrainInfo);
    return tile == tiles.end() ? -1 : static_cast<int>(tile - tiles.begin());
}

} // namespace world
