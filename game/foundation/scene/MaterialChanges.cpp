#include "game/foundation/scene/MaterialChanges.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace foundation {

using namespace engine;

COMPONENT_CODE(MaterialOffsetInUpdate)
COMPONENT_CODE(MultiObjectMaterialApplicator)

void MaterialOffsetInUpdate::WhenStarted() {
    if (!material) {
        Log::Error("[MaterialOffsetInUpdate/Start]: Material reference is not set! (" + Describe() + ")");
    }
}

void MaterialOffsetInUpdate::EachFrame() {
    if (!material) {
        return;
    }
    const std::string name = textureName + "_ST";
    Vector4 place = material->values.Has(name) ? material->values.GetVector(name) : Vector4{1, 1, 0, 0};
    place.z = Repeat(place.z + offsetSpeed.x * Time::GetDelta(), 1.0f); // looks the same, and stays exact for hours
    place.w = Repeat(place.w + offsetSpeed.y * Time::GetDelta(), 1.0f);
    material->values.SetVector(name, place);
}

void MultiObjectMaterialApplicator::Initialize(std::vector<Ref<MeshRenderer>> meshRenderers) {
    _originalMaterials.clear();
    for (const Ref<MeshRenderer>& renderer : meshRenderers) {
        _originalMaterials.push_back({renderer, renderer->materials});
    }
}

void MultiObjectMaterialApplicator::ApplyMaterial() {
    for (const MeshRenderenAndMaterials& original : _originalMaterials) {
        for (std::shared_ptr<Material>& material : original.meshRenderer->materials) {
            const std::shared_ptr<Texture> picture = material->values.GetTexture("_MainTex");
            material = materialToApply->Copy();
            if (picture) { // else it would be black, not white
                material->values.SetTexture("_MainTex", picture);
            }
        }
    }
}

void MultiObjectMaterialApplicator::ResetToOriginalMaterials() {
    for (const MeshRenderenAndMaterials& original : _originalMaterials) {
        original.meshRenderer->materials = original.materials;
    }
}

} // namespace foundation
