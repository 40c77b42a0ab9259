/*
 * Puts a mesh on the map's layer with a material that fits its place in the drawing order. The
 * three materials are made at the first call and shared by all later ones.
 */
#include "game/traffic/gps/MapLayer.h"

#include "engine/scene/SceneObject.h"
#include "game/foundation/Layers.h"

#include <array>

namespace traffic {

using engine::Material;

// Only marks have parts that lie over each other.
static std::shared_ptr<Material> MakeMaterial(MapLayer layer) {
    std::shared_ptr<Material> made = Material::Create("map", "Map");
    made->castsShadow = false;
    // Road adds 0, Route 1 and Mark 2, so the later layers are drawn over the earlier ones.
    made->renderQueue += static_cast<int>(layer);
    made->writesDepth = layer == MapLayer::Mark;
    return made;
}

engine::MeshRenderer& AddToMap(engine::SceneObject& object, std::shared_ptr<engine::Mesh> mesh, MapLayer layer) {
    // In the order of the enum, whose value is the index below.
    static const std::array materials{MakeMaterial(MapLayer::Road), MakeMaterial(MapLayer::Route),
                                      MakeMaterial(MapLayer::Mark)};
    object.SetLayer(static_cast<int>(foundation::Layer::Minimap));
    auto& renderer = object.GetOrAddComponent<engine::MeshRenderer>();
    renderer.SetMesh(std::move(mesh), materials.at(static_cast<std::size_t>(layer)));
    renderer.shadowCasting = engine::ShadowCasting::Off;
    return renderer;
}

} // namespace traffic
