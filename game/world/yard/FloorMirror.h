#pragma once
// FloorMirror: the image that a polished floor shows. What is drawn above it is drawn a second time below, upside down,
// before the floor, which has to let it through.

#include "engine/render/Material.h"
#include "engine/scene/Component.h"

#include <map>

namespace world {

class FloorMirror : public engine::Component {
    COMPONENT(FloorMirror, Component)

public:
    // At the height of the floor.
    static FloorMirror& Add(engine::SceneObject& parent);

    // Mirrors the object and all below it, as it stands, or nothing. Looks anew only when it wears other parts.
    void Show(engine::Ref<engine::SceneObject> source);

private:
    void AddImage(engine::SceneObject& source);
    std::shared_ptr<engine::Material> GetMaterial(const std::shared_ptr<engine::Material>& material);

    engine::Ref<engine::SceneObject> _source;
    std::size_t _partCount = 0;
    std::map<std::shared_ptr<engine::Material>, std::shared_ptr<engine::Material>> _panes; // by those above
};

} // namespace world
