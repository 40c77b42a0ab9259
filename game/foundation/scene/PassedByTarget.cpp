#include "game/foundation/scene/PassedByTarget.h"

namespace foundation {

COMPONENT_CODE(PassedByTarget)

void PassedByTarget::StartChecking(engine::SceneObject& target) { _target = &target; }

void PassedByTarget::EachFrame() {
    if (!_target) {
        return;
    }
    const engine::Vector3 way = _target->GetPosition() - GetObject().GetPosition();
    if (way.Length() < passingDistance && Dot(way.Normalized(), GetObject().GetForward()) < 0.0f) {
        OnTargetCrossed.Raise(*std::exchange(_target, nullptr));
    }
}

} // namespace foundation
