#include "game/world/streaming/TerrainLoaderHelper.h"

#include "engine/scene/Scene.h"

namespace world {

using engine::Ref;
using engine::SceneObject;

Ref<TerrainRoot> TerrainLoaderHelper::GetTerrainRoot(const engine::Scene& scene) {
    for (const SceneObject* object : scene.GetRootObjects()) {
        if (const Ref<TerrainRoot> root = object->GetComponent<TerrainRoot>()) {
            return root;
        }
    }
    return nullptr;
}

TerrainIDMarker& TerrainLoaderHelper::AddGeneratedTerrainIDMarker(SceneObject& root, std::string generatedTerrainID) {
    TerrainIDMarker& marker = root.AddComponent<TerrainIDMarker>();
    marker.generatedTerrainID = std::move(generatedTerrainID);
    return marker;
}

void TerrainLoaderHelper::PlaceTerrainRoot(TerrainRoot& root, const SceneObject& place, int rotation) {
    root.GetObject().SetPose(place.GetPosition(), engine::Quaternion::Euler(0, static_cast<float>(rotation), 0));
}

} // namespace world
