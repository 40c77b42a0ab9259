/*
 * Switches actions once a tick. While the tree is ticked its leaves only note a choice through
 * Select; EndTick then updates the running action if it was chosen again, or stops it and starts
 * the new one. An action that clears CanSwitchAction can put this off for a limited time.
 */
#include "game/people/mind/ActionRunner.h"

#include "engine/core/Format.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/logging/GameDebug.h"

namespace people {

using foundation::GameDebug;
using foundation::NodeStatus;

static std::string GetName(const engine::Ref<const engine::Component>& owner) {
    return owner ? owner->GetObject().GetName() : "NPC";
}

void ActionRunner::StopCurrent() {
    // _current is emptied before StopAction runs, so GetCurrent already gives null if asked from
    // inside it. Callers check that something runs.
    const engine::Ref<foundation::IAIAction> stopped = std::exchange(_current, nullptr);
    stopped->StopAction(*_ctx);
    _ctx->CanSwitchAction = true;
}

void ActionRunner::EndTick(float deltaTime) {
    // An action may last for an hour, as a ride does: only while the tree wants something else does the time count.
    if (_current && !_ctx->CanSwitchAction && !(_current == _selected)) {
        // Far brains tick rarely but pass all the time since the last tick: 29.8s held plus 0.6s
        // makes 30.4s, which releases.
        _heldFor += deltaTime;
        if (_heldFor < MaxHoldSeconds) {
            _current->UpdateAction(*_ctx);
            return;
        }
        GameDebug::LogWarning(
            engine::Format("{0}: action held the tree for {1}s - force-releasing.", GetName(_owner), MaxHoldSeconds));
        _ctx->CanSwitchAction = true;
    }
    _heldFor = 0.0f;
    if (_current && _current == _selected) {
        _current->UpdateAction(*_ctx);
        return;
    }
    const bool wasRunning = static_cast<bool>(_current);
    if (wasRunning) {
        StopCurrent();
    }
    if (_selected && _selected->StartAction(*_ctx)) {
        _current = _selected;
    }
    // Nothing ran and nothing is wanted, so an idle character doesn't log "(none)" every tick.
    if (!wasRunning && !_selected) {
        return;
    }
    if (debugLogging) {
        GameDebug::Log(GetName(_owner) + " -> " + (_current ? _current->GetActionDefinition()->actionId : "(none)"));
    }
    if (_current) {
        _current->UpdateAction(*_ctx);
    }
}

void ActionRunner::Reset() {
    _selected = nullptr;
    if (_current) {
        StopCurrent();
    }
}

NodeStatus ActionNode::Tick() {
    if (!_action || !_action->IsEnabled()) {
        return NodeStatus::Failure;
    }
    // A later Select in the same tick replaces this one.
    _runner->Select(_action);
    return NodeStatus::Running;
}

} // namespace people
