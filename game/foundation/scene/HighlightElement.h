#pragma once
// HighlightElement: a marker that is seen while it has a target, at whose place it stands.

#include "engine/scene/Component.h"

namespace foundation {

class HighlightElement : public engine::Component {
    COMPONENT(HighlightElement, Component)

public:
    engine::Ref<engine::SceneObject> GetTarget() const { return _target; }
    bool IsHighlightingTarget() const { return static_cast<bool>(_target); }
    void SetTarget(engine::Ref<engine::SceneObject> target);

private:
    engine::Ref<engine::SceneObject> _target;
};

} // namespace foundation
