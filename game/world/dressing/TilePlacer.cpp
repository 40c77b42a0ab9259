#include "game/world/dressing/TilePlacer.h"

#include "game/world/dressing/Roof.h"

namespace world {

engine::SceneObject& TilePlacer::Put(const ModelAsset& model, engine::Vector3 position, engine::Quaternion rotation,
                                     float scale, engine::Color tint) {
    for (const ColliderBox& box : model.boxes) {
        AddBox(position, rotation, box, scale);
    }
    engine::SceneObject& placed = model.PlaceWithoutColliders(*_parent, position, rotation, scale, tint);
    OnPlaced.Raise(placed);
    return placed;
}

void TilePlacer::PutRoof(const ModelAsset& model, engine::Vector3 position, engine::Quaternion rotation,
                         engine::Color tint) {
    Put(model, position, rotation, 1, tint).AddComponent<Roof>().bounds = model.bounds;
}

void TilePlacer::AddBox(engine::Vector3 position, engine::Quaternion rotation, const ColliderBox& box, float scale) {
    _boxes.push_back({position + rotation * (box.center * scale), box.size * scale, rotation});
}

} // namespace world
