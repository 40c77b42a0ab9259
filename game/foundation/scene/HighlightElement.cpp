#include "game/foundation/scene/HighlightElement.h"

namespace foundation {

COMPONENT_CODE(HighlightElement)

void HighlightElement::SetTarget(engine::Ref<engine::SceneObject> target) {
    _target = target;
    GetObject().SetParent(target.Get(), false);
    GetObject().ResetLocalPose();
    GetObject().SetActive(IsHighlightingTarget());
}

} // namespace foundation
