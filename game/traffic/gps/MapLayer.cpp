#include "game/traffic/gps/MapLayer.h"

#include "engine/scene/SceneObject.h"
#include "game/foundation/Layers.h"

namespace traffic {

using engine::Material;

const std::shared_ptr<Material>& GetMapMaterial() {
    static const std::shared_ptr<Material> material = [] {
        std::shared_ptr<Material> made = Material::Create("map", "Map");
        made->castsShadow = false;
        return made;
    }();
    return material;
}

engine::MeshRenderer& AddToMap(engine::SceneObject& object, std::shared_ptr<engine::Mesh> mesh) {
    object.SetLayer(static_cast<int>(foundation::Layer::Minimap));
    auto& renderer = object.GetOrAddComponent<engine::MeshRenderer>();
    renderer.SetMesh(std::move(mesh), GetMapMaterial());
    renderer.shadowCasting = engine::ShadowCasting::Off;
    return renderer;
}

} // namespace traffic
