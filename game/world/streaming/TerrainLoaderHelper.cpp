#include "game/world/streaming/TerrainLoaderHelper.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/foundation/helpers/Placing.h"
#include "game/world/dressing/SceneAssetModifier.h"

namespace world {

using engine::Ref;
using engine::SceneObject;

BoundsAndTerrainInfo TerrainLoaderHelper::AddBox(SceneObject& parent, const TerrainGenData& tile,
                                                 const TerrainPrefabInfo& prefabs) {
    constexpr float reach = 0.5f * static_cast<float>(TerrainPrefab::TERRAIN_SIZE);
    constexpr float tall = 1000.0f;
    SceneObject& object = parent.AddChild("Tile " + tile.generatedTerrainID);
    object.SetPosition(tile.position.GetOrigin());
    AdditiveSceneBounds& box = object.AddComponent<AdditiveSceneBounds>();
    box.GetBounds().bounds.extents = {reach, tall, reach};
    box.GetBounds().UpdatePosition();

    AssignedTerrainInfo& info = object.AddComponent<AssignedTerrainInfo>();
    info.terrainID = tile.terrainID;
    info.generatedTerrainID = tile.generatedTerrainID;
    info.terrainType = tile.terrainType;
    info.exitDirection = tile.exitDirection;
    info.entryDirection = tile.entryDirection;
    info.exitConnectingRoadType = tile.exitConnectingType;
    info.entryConnectingRoadType = tile.entyConnectingType;
    Ref<TerrainPrefab> prefab;
    if (tile.terrainPrefabData && prefabs.TryGetTerrainPrefab(tile.terrainPrefabData->terrainPrefabID, prefab)) {
        info.terrainMergeDatas = tile.terrainPrefabData->terrainMergeDatas;
        info.rotation = tile.terrainPrefabData->rotation;
        info.sceneIndex = prefab->GetSceneIndex();
        box.SetSceneIndex(prefab->GetSceneIndex());
    } else {
        engine::Log::Error("scene index not set!");
    }
    object.AddComponent<AreaTypeItem>().area = tile.areaTypeData;
    return {&box, &info};
}

void TerrainLoaderHelper::PrepareScene(int sceneIndex) {
    const engine::SceneDefinition* scene = engine::Scenes::Find(sceneIndex);
    if (scene && scene->isKept) {
        engine::Scenes::Prepare(sceneIndex);
    }
}

std::vector<GOInputGeneratorInitalizationData> TerrainLoaderHelper::GetDressingPlaces(
    std::span<const TerrainGenData> tiles) {
    std::vector<GOInputGeneratorInitalizationData> places;
    for (const TerrainGenData& tile : tiles) {
        places.push_back({tile.generatedTerrainID, tile.areaTypeData, tile.terrainType,
                          tile.terrainPrefabData ? tile.terrainPrefabData->terrainPrefabID : std::string()});
    }
    return places;
}

Ref<TerrainRoot> TerrainLoaderHelper::GetTerrainRoot(const engine::Scene& scene) {
    for (const SceneObject* object : scene.GetRootObjects()) {
        if (const Ref<TerrainRoot> root = object->GetComponent<TerrainRoot>()) {
            return root;
        }
    }
    return nullptr;
}

Ref<TerrainRoot> TerrainLoaderHelper::PlaceTile(const engine::Scene& scene, const AdditiveSceneBounds& box) {
    const Ref<TerrainRoot> root = GetTerrainRoot(scene);
    if (!root) {
        engine::Log::Error(engine::Format(
            "[RouteGenTerrainLoader/OnSceneLoaded]: Terrain Root not Found for Scene -> {0}", scene.GetBuildIndex()));
        return nullptr;
    }
    SceneObject& tile = root->GetObject();
    const AssignedTerrainInfo& info = *box.GetComponent<AssignedTerrainInfo>();
    foundation::CopyComponent(*box.GetComponent<AreaTypeItem>(), tile);
    TerrainIDMarker& marker = tile.AddComponent<TerrainIDMarker>();
    marker.terrainID = info.terrainID;
    marker.generatedTerrainID = info.generatedTerrainID;
    tile.SetPose(box.GetObject().GetPosition(), engine::Quaternion::Euler(0, static_cast<float>(info.rotation), 0));
    if (const Ref<SceneAssetModifier> dressing = tile.GetComponent<SceneAssetModifier>()) {
        dressing->Expect();
    }
    return root;
}

} // namespace world
