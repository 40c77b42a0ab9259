#include "game/garage/customization/CustomizationGameObject.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"

using engine::Ref;
using engine::SceneObject;

namespace garage {

COMPONENT_CODE(CustomizationGameObject)

void CustomizationGameObject::LoadAndApply(const std::string& path) {
    if (_currentInstance && path == _currentPath) {
        return;
    }
    const Ref<SceneObject> part = engine::Resources::LoadTemplate(path);
    if (!part) {
        engine::Log::Error("[CustomizationGameObject]: Prefab not found at path: " + path);
        return ResetCustomizationsGameObject();
    }
    TakeOff();
    _currentInstance = &Instantiate(*part, &GetObject());
    _currentInstance->SetLocalPose({}, _defaultRot);
    _currentInstance->SetLayerOfTree(GetObject().GetLayer());
    _currentPath = path;
}

void CustomizationGameObject::ResetCustomizationsGameObject() {
    ClearInstance();
    SetDefaultRenderersVisible(true);
}

void CustomizationGameObject::TakeOff() {
    ClearInstance();
    SetDefaultRenderersVisible(false);
}

// At once, so that no picture shows both the old part and the new one.
void CustomizationGameObject::ClearInstance() {
    if (_currentInstance) {
        _currentInstance->DestroyNow();
        _currentInstance = nullptr;
    }
}

void CustomizationGameObject::SetDefaultRenderersVisible(bool isVisible) {
    for (const Ref<engine::MeshRenderer>& renderer : defaultRenderers) {
        if (renderer) {
            renderer->SetEnabled(isVisible);
        }
    }
}

} // namespace garage
