/*
 * Draws an object a second time below a parent scaled by -1 in y, which turns it over at the
 * height of the floor. Show compares the object's meshes and materials with those of the last
 * call, has Build make new image parts if they differ, and then copies pose and userValue each
 * time. Mesh and tint are taken over in Build only.
 */
#include "game/world/yard/FloorMirror.h"

using namespace engine;

namespace world {

COMPONENT_CODE(FloorMirror)

FloorMirror& FloorMirror::Add(SceneObject& parent) {
    SceneObject& object = parent.AddChild("Floor Mirror");
    object.SetLocalScale({1, -1, 1});
    return object.AddComponent<FloorMirror>();
}

static std::vector<const void*> FindParts(const Ref<SceneObject>& source) {
    // Two entries for each renderer, with null for a missing material. The addresses are only
    // compared, never followed.
    std::vector<const void*> parts;
    if (source) {
        for (const Ref<MeshRenderer>& part : source->GetComponentsInChildren<MeshRenderer>()) {
            parts.push_back(part->mesh.get());
            parts.push_back(part->materials.empty() ? nullptr : part->materials.front().get());
        }
    }
    return parts;
}

void FloorMirror::Show(Ref<SceneObject> source) {
    std::vector<const void*> parts = FindParts(source);
    if (source != _source || parts != _parts) {
        _source = source;
        _parts = std::move(parts);
        Build();
    }
    if (source) {
        // An object 0.3 above the floor gets 0.3 here, and the parent's scale draws it 0.3 below.
        // The difference is in world axes, so the mirror itself must not be turned.
        _image->SetLocalPose(source->GetPosition() - GetObject().GetPosition(), source->GetRotation());
        for (const Twins& part : _twins) {
            part.below->userValue = part.above ? part.above->userValue : 0; // how dirty it is
        }
    }
}

void FloorMirror::Build() {
    _panes.clear();
    _twins.clear();
    if (_image) {
        _image->Destroy();
    }
    if (!_source) {
        return;
    }
    _image = &GetObject().AddChild(_source->GetName());
    for (const Ref<MeshRenderer>& part : _source->GetComponentsInChildren<MeshRenderer>()) {
        if (part->GetObject().GetName() != "Shade") { // which lies on the floor
            AddImage(part->GetObject());
        }
    }
}

void FloorMirror::AddImage(SceneObject& part) {
    MeshRenderer& above = *part.GetComponent<MeshRenderer>();
    SceneObject& object = _image->AddChild(part.GetName());
    // Image parts hang directly below the image, however deep the real ones are, so their poses
    // are taken relative to the source.
    object.SetLocalPose(_source->InverseTransformPoint(part.GetPosition()),
                        _source->GetRotation().Inverse() * part.GetRotation());
    object.SetLayer(part.GetLayer());
    auto& image = object.AddComponent<MeshRenderer>();
    image.mesh = above.mesh;
    image.tint = above.tint;
    image.shadowCasting = ShadowCasting::Off;
    image.receivesShadows = false;
    _twins.push_back({&above, &image});
    for (const std::shared_ptr<Material>& material : above.materials) {
        image.materials.push_back(GetMaterial(material));
    }
}

// Panes have to be drawn before the floor as well.
std::shared_ptr<Material> FloorMirror::GetMaterial(const std::shared_ptr<Material>& material) {
    if (!material || material->renderQueue <= RenderQueue::lastOpaque) {
        return material;
    }
    // One copy for each material until the next Build, so that parts which share a pane still do.
    // Opaque materials are passed on as they are, and later changes to their values show in the
    // image too.
    std::shared_ptr<Material>& pane = _panes[material];
    if (!pane) {
        pane = material->Copy();
        pane->renderQueue = RenderQueue::lastOpaque + 5;
    }
    return pane;
}

} // namespace world
