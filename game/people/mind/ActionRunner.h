#pragma once
// ActionRunner: starts, updates and stops what a brain's tree picks. ActionNode: the leaf of a tree that picks an
// action. ConditionNode: the leaf that lets a branch pass.

#include "game/foundation/ai/BehaviourTree.h"
#include "game/foundation/ai/IAIAction.h"

#include <functional>
#include <string>

namespace people {

class NPCBrainController;

class ActionRunner {
public:
    // For which an action may keep the tree from something else that it picks.
    static constexpr float MaxHoldSeconds = 30.0f;

    ActionRunner(foundation::AIContext& context, const engine::Component& owner) : _ctx(&context), _owner(&owner) {}

    bool debugLogging = false;

    void BeginTick() { _selected = nullptr; }
    void Select(engine::Ref<foundation::IAIAction> action) { _selected = action; }
    // Goes over to what was picked, unless the running action holds the tree.
    void EndTick(float deltaTime);
    // Stops what runs.
    void Reset();

    engine::Ref<foundation::IAIAction> GetCurrent() const { return _current; }

private:
    void StopCurrent();

    engine::Ref<foundation::AIContext> _ctx;
    engine::Ref<const engine::Component> _owner;
    engine::Ref<foundation::IAIAction> _current;
    engine::Ref<foundation::IAIAction> _selected; // in this tick
    float _heldFor = 0.0f;                        // seconds
};

class ActionNode : public foundation::Node {
public:
    ActionNode(ActionRunner& runner, engine::Ref<foundation::IAIAction> action) : _runner(&runner), _action(action) {}
    foundation::NodeStatus Tick() override;

private:
    ActionRunner* _runner;
    engine::Ref<foundation::IAIAction> _action;
};

class ConditionNode : public foundation::Node {
public:
    ConditionNode(std::string name, std::function<bool()> predicate)
        : Name(std::move(name)), _predicate(std::move(predicate)) {}
    foundation::NodeStatus Tick() override {
        return _predicate() ? foundation::NodeStatus::Success : foundation::NodeStatus::Failure;
    }

    const std::string Name; // for whoever looks for a fault

private:
    std::function<bool()> _predicate;
};

} // namespace people
