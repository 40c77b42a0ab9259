#pragma once
// MaterialOffsetInUpdate: lets a picture glide over what it is painted on, as water or a conveyor belt.
// MultiObjectMaterialApplicator: paints several renderers with another material for a while; their pictures stay.

#include "engine/render/MeshRenderer.h"

#include <memory>
#include <string>
#include <vector>

namespace foundation {

class MaterialOffsetInUpdate : public engine::Component {
    COMPONENT(MaterialOffsetInUpdate, Component)

public:
    std::shared_ptr<engine::Material> material;
    std::string textureName = "_MainTex"; // whose _MainTex_ST the shader reads
    engine::Vector2 offsetSpeed;          // pictures a second

    FIELDS(material, textureName, offsetSpeed)

private:
    void WhenStarted();
    void EachFrame();
};

class MultiObjectMaterialApplicator : public engine::Component {
    COMPONENT(MultiObjectMaterialApplicator, Component)

public:
    std::shared_ptr<engine::Material> materialToApply;

    FIELDS(materialToApply)

    void Initialize(std::vector<engine::Ref<engine::MeshRenderer>> meshRenderers);
    void ApplyMaterial();
    void ResetToOriginalMaterials();

private:
    struct MeshRenderenAndMaterials {
        engine::Ref<engine::MeshRenderer> meshRenderer;
        std::vector<std::shared_ptr<engine::Material>> materials;
    };

    std::vector<MeshRenderenAndMaterials> _originalMaterials;
};

} // namespace foundation
