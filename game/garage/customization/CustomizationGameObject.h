#pragma once
// CustomizationGameObject: a place on a bus for a part of its owner's choice: a bumper guard, the rim of a wheel, a
// clock on the dashboard. TruckCustomizationsApplicator makes and fills them.

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"
#include "game/garage/customization/CustomizationOptionPathInfo.h"

namespace garage {

class CustomizationGameObject : public engine::Component {
    COMPONENT(CustomizationGameObject, Component)

public:
    CustomizablePartType partType = CustomizablePartType::None;
    CustomizationVariantID variantID = CustomizationVariantID::Variant1;
    std::vector<engine::Ref<engine::MeshRenderer>> defaultRenderers; // of the part that the model brings
    engine::Quaternion _defaultRot;                                  // of what is put here
    FIELDS(partType, variantID, defaultRenderers, _defaultRot)

    // The part of this template instead of the one before; without such a template, the model's own.
    void LoadAndApply(const std::string& path);
    void ResetCustomizationsGameObject(); // the model's own
    void TakeOff();                       // neither

    engine::Ref<engine::SceneObject> GetPart() const { return _currentInstance; } // none when it is the model's own

private:
    void ClearInstance();
    void SetDefaultRenderersVisible(bool isVisible);

    engine::Ref<engine::SceneObject> _currentInstance;
    std::string _currentPath;
};

} // namespace garage
