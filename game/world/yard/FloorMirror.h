#pragma once
// FloorMirror: the image that a polished floor shows. What is drawn above it is drawn a second time below, upside down,
// before the floor, which has to let it through.

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"

#include <map>
#include <vector>

namespace world {

class FloorMirror : public engine::Component {
    COMPONENT(FloorMirror, Component)

public:
    // At the height of the floor.
    static FloorMirror& Add(engine::SceneObject& parent);

    // Mirrors the object and all below it, or nothing; call it each frame. What is below the object stands still on it,
    // and is looked at anew when it wears other parts.
    void Show(engine::Ref<engine::SceneObject> source);

private:
    void Build();
    void AddImage(engine::SceneObject& part);
    std::shared_ptr<engine::Material> GetMaterial(const std::shared_ptr<engine::Material>& material);

    engine::Ref<engine::SceneObject> _source;
    engine::Ref<engine::SceneObject> _image;
    std::vector<const void*> _parts; // meshes and materials that it shows
    struct Twins {
        engine::Ref<engine::MeshRenderer> above;
        engine::Ref<engine::MeshRenderer> below;
    };
    std::vector<Twins> _twins;
    std::map<std::shared_ptr<engine::Material>, std::shared_ptr<engine::Material>> _panes; // by those above
};

} // namespace world
