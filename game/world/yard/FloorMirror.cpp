#include "game/world/yard/FloorMirror.h"

#include "engine/render/MeshRenderer.h"

using namespace engine;

namespace world {

COMPONENT_CODE(FloorMirror)

FloorMirror& FloorMirror::Add(SceneObject& parent) {
    SceneObject& object = parent.AddChild("Floor Mirror");
    object.SetLocalScale({1, -1, 1});
    return object.AddComponent<FloorMirror>();
}

void FloorMirror::Show(Ref<SceneObject> source) {
    const std::size_t partCount = source ? source->GetComponentsInChildren<MeshRenderer>().size() : 0;
    if (source == _source && partCount == _partCount) {
        return;
    }
    _source = source;
    _partCount = partCount;
    _panes.clear();
    for (SceneObject* image : GetObject().GetChildren()) {
        image->Destroy();
    }
    if (!source) {
        return;
    }
    for (const Ref<MeshRenderer>& part : source->GetComponentsInChildren<MeshRenderer>()) {
        if (part->GetObject().GetName() != "Shade") { // which lies on the floor
            AddImage(part->GetObject());
        }
    }
}

void FloorMirror::AddImage(SceneObject& source) {
    const MeshRenderer& part = *source.GetComponent<MeshRenderer>();
    SceneObject& object = GetObject().AddChild(source.GetName());
    object.SetLocalPose(source.GetPosition() - GetObject().GetPosition(), source.GetRotation());
    object.SetLayer(source.GetLayer());
    auto& image = object.AddComponent<MeshRenderer>();
    image.mesh = part.mesh;
    image.userValue = part.userValue;
    image.shadowCasting = ShadowCasting::Off;
    image.receivesShadows = false;
    for (const std::shared_ptr<Material>& material : part.materials) {
        image.materials.push_back(GetMaterial(material));
    }
}

// Panes have to be drawn before the floor as well.
std::shared_ptr<Material> FloorMirror::GetMaterial(const std::shared_ptr<Material>& material) {
    if (!material || material->renderQueue <= RenderQueue::lastOpaque) {
        return material;
    }
    std::shared_ptr<Material>& pane = _panes[material];
    if (!pane) {
        pane = material->Copy();
        pane->renderQueue = RenderQueue::lastOpaque + 5;
    }
    return pane;
}

} // namespace world
