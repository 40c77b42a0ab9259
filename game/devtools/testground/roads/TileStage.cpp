#include "game/devtools/testground/roads/TileStage.h"

#include "engine/render/Camera.h"
#include "game/world/dressing/SceneAssetModifier.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/tiles/TileScene.h"
#include "game/world/tiles/TileTemplates.h"

using namespace engine;

namespace devtools {

void LookFromTheAir(Vector3 eye, Vector3 at) {
    world::LookFromTheAir();
    SceneObject& camera = Camera::GetMain()->GetObject();
    camera.SetPosition(eye);
    camera.LookAt(at);
}

SceneObject& LayTile(SceneObject& page, const char* name, Vector3 place, bool isBare) {
    SceneObject& holder = page.AddChild(name);
    holder.SetActive(false);
    SceneObject& tile = Instantiate(world::TileTemplates::Prepare(name), place, {}, &holder);
    if (isBare) {
        tile.GetComponent<world::SceneAssetModifier>()->Expect();
    }
    holder.SetActive(true);
    return tile;
}

std::shared_ptr<const world::GOModifierInputData> FindDressing(const world::AreaTypeData& area,
                                                               world::TerrainType terrainType) {
    world::GOModifierInputGenerator generator;
    generator.Initialize({{"Tile", area, terrainType}}, world::RegionSO::Get(), world::ResourceTableInfo::Get(),
                         world::EnvironmentPresetInfo::Get());
    return generator.TryGetModifierInputData("Tile");
}

} // namespace devtools
