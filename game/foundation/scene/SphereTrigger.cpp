#include "game/foundation/scene/SphereTrigger.h"

#include "engine/core/Log.h"

#include <algorithm>

namespace foundation {

using engine::Ref;

COMPONENT_CODE(SphereTrigger)
COMPONENT_CODE(SequentialSphereTriggerChecker)

void SequentialSphereTriggerChecker::Init(engine::SceneObject& target, std::vector<Ref<SphereTrigger>> sphereTriggers) {
    currentTriggers = std::move(sphereTriggers);
    Init(target);
}

void SequentialSphereTriggerChecker::Init(engine::SceneObject& target) {
    _target = &target;
    if (currentTriggers.empty()) {
        engine::Log::Error("[SequentialSphereTriggerChecker/Init]: current trigger not set!");
    }
}

void SequentialSphereTriggerChecker::EachFrame() {
    if (!_target) {
        return;
    }
    const engine::Vector3 position = _target->GetPosition();
    const auto reached = std::ranges::find_if(currentTriggers, [position](const Ref<SphereTrigger>& trigger) {
        return trigger && trigger->Contains(position);
    });
    if (reached != currentTriggers.end()) {
        const Ref<SphereTrigger> trigger = *reached;
        currentTriggers = trigger->nextTriggers;
        CallBack.Raise(*trigger);
    }
}

} // namespace foundation
