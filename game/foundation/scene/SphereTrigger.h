#pragma once
// SphereTrigger: a place to be reached, with those that come after it. SequentialSphereTriggerChecker: leads a target
// from one to the next, as the bus on the first ride.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

#include <vector>

namespace foundation {

class SphereTrigger : public engine::Component {
    COMPONENT(SphereTrigger, Component)

public:
    float radius = 10.0f; // metres
    std::vector<engine::Ref<SphereTrigger>> nextTriggers;

    FIELDS(radius, nextTriggers)

    bool Contains(engine::Vector3 point) const { return Distance(GetObject().GetPosition(), point) < radius; }
};

class SequentialSphereTriggerChecker : public engine::Component {
    COMPONENT(SequentialSphereTriggerChecker, Component)

public:
    // Those to be reached now: one of them is enough, and the next ones take their place.
    std::vector<engine::Ref<SphereTrigger>> currentTriggers;
    engine::Event<SphereTrigger&> CallBack;

    FIELDS(currentTriggers, CallBack)

    void Init(engine::SceneObject& target);
    void Init(engine::SceneObject& target, std::vector<engine::Ref<SphereTrigger>> sphereTriggers);

private:
    void EachFrame();

    engine::Ref<engine::SceneObject> _target;
};

} // namespace foundation
