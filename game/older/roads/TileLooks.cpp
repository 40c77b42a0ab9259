/*
 * Shows the looks of tiles on objects that already exist. Each TerrainModifier keeps its tile's
 * cell and textures and joins a list that all of them share; whenever one joins or leaves, the
 * whole list goes to ShowLandColors again. MapItemMeshModifier keeps nothing: it changes the
 * meshes under its object once and then has the rails rebuilt.
 */
#include "game/older/roads/TileLooks.h"

#include "game/world/dressing/MeshModifier.h"
#include "game/world/roads/splines/CustomSplineMesh.h"
#include "game/world/tiles/dressing/Rails.h"

#include <cmath>

using engine::Ref;

namespace older {

COMPONENT_CODE(TerrainModifier)
COMPONENT_CODE(MapItemMeshModifier)

void TerrainModifier::Initialize(const world::TerrainTextures& textures) {
    // Rounded, not cut off: a tile at 2.99 tile sizes belongs to cell 3, while a plain cast would
    // give 2.
    const engine::Vector3 cell = GetObject().GetPosition() / world::tileSize;
    _land = {{static_cast<int>(std::lround(cell.x)), static_cast<int>(std::lround(cell.z))}, textures};
    _painted.emplace_back(this);
    ChangeTerrain();
}

void TerrainModifier::ChangeTerrain() {
    // The loop below dereferences each entry, so the empty ones must be gone first.
    std::erase(_painted, nullptr); // those that go together with this one
    std::vector<world::LandTile> land;
    for (const Ref<TerrainModifier>& each : _painted) {
        land.push_back(each->_land);
    }
    world::ShowLandColors(land);
}

void TerrainModifier::WhenDestroyed() {
    // Finds nothing when Initialize never ran or the entry has been dropped already; the colours
    // then stay as they are.
    if (std::erase(_painted, Ref(this)) > 0) {
        ChangeTerrain();
    }
}

void MapItemMeshModifier::Initialize(const std::vector<world::MapItemMeshSO>& meshes) {
    world::MeshModifier::ChangeMapItemMeshes(GetObject(), meshes);
    const engine::SceneObject* rails = GetObject().FindChild(world::railsName);
    for (const auto& rail : rails ? rails->GetComponentsInChildren<world::CustomSplineMesh>()
                                  : std::vector<Ref<world::CustomSplineMesh>>()) {
        rail->Rebuild(); // they stand already
    }
}

} // namespace older
