#pragma once
// PassedByTarget: tells when its object has passed a target: when that lies behind it, and not far.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace foundation {

class PassedByTarget : public engine::Component {
    COMPONENT(PassedByTarget, Component)

public:
    static constexpr float passingDistance = 6.0f; // metres

    void StartChecking(engine::SceneObject& target);
    void StopChecking() { _target = nullptr; }
    // Also while there is nothing to check.
    bool IsTargetCrossed() const { return !_target; }

    engine::Event<engine::SceneObject&> OnTargetCrossed;

private:
    void EachFrame();

    engine::Ref<engine::SceneObject> _target; // until it is passed
};

} // namespace foundation
