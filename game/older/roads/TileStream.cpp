/*
 * Puts each tile into a box and follows the scene of that box from building to unloading. AddTile
 * connects the box's events; from then on these drive everything: a built scene is put into its
 * place, a loaded one is entered in the box's AssignedTerrainInfo and announced, and one about to
 * go is struck out there and announced too. Derived classes hear of it through HandlePlaced and
 * HandleChange, others through the OnTerrain events.
 */
#include "game/older/roads/TileStream.h"

#include "game/world/streaming/TerrainLoaderHelper.h"

using engine::Ref;
using engine::Scene;
using world::AdditiveSceneBounds;
using world::AssignedTerrainInfo;
using world::TerrainLoaderHelper;
using world::TerrainRoot;

namespace older {

COMPONENT_CODE(TileStream)

void TileStream::AddTile(const world::TerrainGenData& tile) {
    _tiles.push_back(TerrainLoaderHelper::AddBox(GetObject(), tile, *world::TerrainPrefabInfo::Load()));
    // Refers to the component, not to the entry in _tiles, so it outlasts the vector's growth.
    AdditiveSceneBounds& box = *_tiles.back().additiveSceneBounds;
    TerrainLoaderHelper::PrepareScene(box.GetSceneIndex());
    box.OnSceneBuilt.Add(this, &TileStream::PlaceScene);
    box.OnSceneLoaded.Add(this, &TileStream::FinishLoad);
    box.OnPreSceneUnload.Add(this, &TileStream::PrepareUnload);
    box.OnSceneUnloaded.Add(this, [this](int, AdditiveSceneBounds&) { HandleChange(); });
    box.OnSceneWaking.Add(
        this, [this](AdditiveSceneBounds& each) { OnTerrainWaking.Raise(*each.GetComponent<AssignedTerrainInfo>()); });
}

// Before its parts wake: they find the tile where it belongs, and know which one it is.
void TileStream::PlaceScene(Scene& scene, AdditiveSceneBounds& box) {
    if (const Ref<TerrainRoot> root = TerrainLoaderHelper::PlaceTile(scene, box)) {
        HandlePlaced(*root, *box.GetComponent<AssignedTerrainInfo>());
    }
}

void TileStream::FinishLoad(Scene& scene, AdditiveSceneBounds& box) {
    AssignedTerrainInfo& info = *box.GetComponent<AssignedTerrainInfo>();
    info.loadedScene = true;
    // After loadedScene is set, so that a derived class already counts this tile, and even when
    // the scene has no root.
    HandleChange();
    if (const Ref<TerrainRoot> root = TerrainLoaderHelper::GetTerrainRoot(scene)) {
        info.sceneRootTransform = &root->GetObject();
        // Before the event, as its listeners work with the root at once.
        root->InitializeReferences();
        OnTerrainLoad.Raise(info, *root);
    }
}

void TileStream::PrepareUnload(Scene& scene, AdditiveSceneBounds& box) {
    AssignedTerrainInfo& info = *box.GetComponent<AssignedTerrainInfo>();
    info.loadedScene = false;
    // Cleared before the event: listeners must use the root that is handed to them, not the one in
    // info.
    info.sceneRootTransform = nullptr;
    if (const Ref<TerrainRoot> root = TerrainLoaderHelper::GetTerrainRoot(scene)) {
        OnTerrainUnload.Raise(info, *root);
    }
}

} // namespace older
