/*
 * Chooses the clip that a controller's graph calls for and hands it to the GPUAnimatorInstance of
 * the same object. UpdateAnimator loads the controller if it has changed, then runs the graph as a
 * state machine or as a decision tree. Clip requests go through RequestClip and blends through
 * ApplyBlendTree; both resolve names by way of the override controller and the layer. Parameters
 * are kept by the hash of their name, and a trigger stays pending until a condition uses it up.
 * The current state lasts from step to step until a transition or a reload replaces it.
 */
#include "game/people/crowd/GPUAnimator.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

namespace people {

using engine::Ref;

COMPONENT_CODE(GPUAnimator)

// Machines within machines that are followed.
static constexpr int mostLevels = 64;

// --- Controllers and parameters ---

Ref<GPUAnimatorController> GPUAnimator::GetEffectiveController() const {
    // An override without a base controller leaves the graph to the animator's own controller, but
    // ResolveClip still lets it replace clip names.
    return overrideController && overrideController->baseController ? overrideController->baseController : controller;
}

void GPUAnimator::SetOverrideController(Ref<GPUAnimatorOverrideController> newController) {
    overrideController = newController;
    // Reloads without comparing, because LoadController looks only at the graph and wouldn't
    // notice another override with the same base. Parameters go back to the graph's values and the
    // state is lost.
    ReloadController();
}

void GPUAnimator::LoadController() {
    if (_loadedController != GetEffectiveController().GetId()) {
        ReloadController();
    }
}

// Starts from nothing: the old state is dropped without OnStateExited, and the cleared names make
// sure that the next clip request gets through.
void GPUAnimator::ReloadController() {
    _instance = GetComponent<GPUAnimatorInstance>();
    _state = nullptr;
    _stateName.clear();
    _clipName.clear();
    _parameters.clear();
    _pendingTriggers = 0;
    const Ref<GPUAnimatorController> graph = GetEffectiveController();
    _loadedController = graph.GetId();
    if (!graph) {
        return;
    }
    for (const GPUAnimatorParameter& parameter : graph->parameters) {
        const int hash = StringToHash(parameter.name);
        // The first parameter with a hash keeps its place; a later one with the same hash is only
        // reported.
        const auto [place, isNew] = _parameters.try_emplace(hash, parameter);
        // _pendingTriggers starts at 0 and must equal the number of pending flags, so a flag set
        // in the asset mustn't come along.
        place->second.triggerPending = false;
        if (!isNew) {
            foundation::GameDebug::LogWarning(
                engine::Format("[GPUAnimator] Parameter name hash collision on '{0}' (hash {1}) — rename one "
                               "parameter; this entry is ignored.",
                               parameter.name, hash));
        }
    }
}

const GPUAnimatorParameter* GPUAnimator::Find(int hash) const {
    const auto found = _parameters.find(hash);
    return found == _parameters.end() ? nullptr : &found->second;
}

void GPUAnimator::SetBool(int hash, bool value) {
    if (GPUAnimatorParameter* parameter = Find(hash)) {
        parameter->boolValue = value;
    }
}

void GPUAnimator::SetFloat(int hash, float value) {
    if (GPUAnimatorParameter* parameter = Find(hash)) {
        parameter->floatValue = value;
    }
}

void GPUAnimator::SetInt(int hash, int value) {
    if (GPUAnimatorParameter* parameter = Find(hash)) {
        parameter->intValue = value;
    }
}

void GPUAnimator::SetTrigger(int hash) {
    if (GPUAnimatorParameter* parameter = Find(hash)) {
        // The exchange gives the old flag, so a trigger set twice before it is used counts once
        // and is used up once.
        _pendingTriggers += std::exchange(parameter->triggerPending, true) ? 0 : 1;
    }
}

bool GPUAnimator::GetBool(int hash) const {
    const GPUAnimatorParameter* parameter = Find(hash);
    return parameter && parameter->boolValue;
}

float GPUAnimator::GetFloat(int hash) const {
    const GPUAnimatorParameter* parameter = Find(hash);
    return parameter ? parameter->floatValue : 0.0f;
}

int GPUAnimator::GetInt(int hash) const {
    const GPUAnimatorParameter* parameter = Find(hash);
    return parameter ? parameter->intValue : 0;
}

bool GPUAnimator::IsTriggerPending(int hash) const {
    const GPUAnimatorParameter* parameter = Find(hash);
    return parameter && parameter->triggerPending;
}

bool GPUAnimator::ConsumeTrigger(int hash) {
    GPUAnimatorParameter* parameter = Find(hash);
    const bool isPending = parameter && std::exchange(parameter->triggerPending, false);
    // Counts down only if the flag was really set, which keeps the count equal to the flags.
    _pendingTriggers -= isPending ? 1 : 0;
    return isPending;
}

// Covers the four orderings only. Other operators give false, so a float condition that asks for
// equality never holds.
template <class T>
static bool Compare(T value, GPUAConditionOp op, T with) {
    switch (op) {
    case GPUAConditionOp::GreaterThan:
        return value > with;
    case GPUAConditionOp::LessThan:
        return value < with;
    case GPUAConditionOp::GreaterEqual:
        return value >= with;
    case GPUAConditionOp::LessEqual:
        return value <= with;
    default:
        return false;
    }
}

bool GPUAnimator::Check(int hash, GPUAnimatorParamType type, GPUAConditionOp op, float compareValue) {
    switch (type) {
    case GPUAnimatorParamType::Bool:
        // Every operator but IsTrue asks for false here. An unknown parameter reads as false and
        // so meets such a condition.
        return GetBool(hash) == (op == GPUAConditionOp::IsTrue);
    case GPUAnimatorParamType::Float:
        return Compare(GetFloat(hash), op, compareValue);
    case GPUAnimatorParamType::Int: {
        // The graph stores the value to compare with as a float, whatever the parameter's type.
        const int with = engine::RoundToInt(compareValue);
        if (op == GPUAConditionOp::EqualInt || op == GPUAConditionOp::NotEqualInt) {
            return (GetInt(hash) == with) == (op == GPUAConditionOp::EqualInt);
        }
        return Compare(GetInt(hash), op, with);
    }
    case GPUAnimatorParamType::Trigger:
        // Asking changes state: a pending trigger is gone afterwards, whatever becomes of the
        // transition. The count spares the lookup when nothing is pending. Operator and value play
        // no part.
        return _pendingTriggers > 0 && ConsumeTrigger(hash);
    }
    return false;
}

// --- One step ---

void GPUAnimator::UpdateAnimator() {
    const Ref<GPUAnimatorController> graph = GetEffectiveController();
    if (!graph) {
        return;
    }
    // Comes before the throttling, so that a changed graph is loaded even in a step that evaluates
    // nothing.
    LoadController();
    if (throttleEvalToLod && _instance) {
        _evaluationTime += engine::Time::GetDelta();
        // With an interval of 0.1 and steps of 0.04 seconds, the third step evaluates, at 0.12;
        // the surplus is dropped. Triggers set meanwhile stay pending.
        if (_evaluationTime < _instance->GetLodUpdateInterval()) {
            return;
        }
        _evaluationTime = 0.0f;
    }
    // A graph without a root node must go this way even if it has no transitions, as RunTree uses
    // the root without asking.
    if (!graph->transitions.empty() || !graph->rootNode) {
        RunStateMachine(*graph);
    } else {
        RunTree(*graph);
    }
}

void GPUAnimator::RunTree(const GPUAnimatorController& graph) {
    if (graph.rootNode->Evaluate(*this)) {
        return;
    }
    // Reached when the tree answers false. The first clip marked as default is requested; without
    // one, whatever plays goes on. RequestClip ignores repeats, so asking in each step doesn't
    // restart the clip.
    for (const Ref<GPUANode>& node : graph.allNodes) {
        const auto clip = node.As<GPUAClipNode>();
        if (clip && clip->isDefault) {
            RequestClip(clip->clipName, clip->crossfadeDuration);
            return;
        }
    }
}

// The default state of a machine, or of the whole graph; else its first state.
static Ref<GPUANode> FindFirstState(const GPUAnimatorController& graph, const Ref<GPUASubStateMachineNode>& machine) {
    Ref<GPUANode> first;
    for (const Ref<GPUANode>& node : graph.allNodes) {
        // Only direct children count; a null machine stands for the top of the graph. States
        // deeper down are reached through their own machine by ResolveLeaf.
        if (!node || !node->IsState() || !(node->parent == machine)) {
            continue;
        }
        if (node->IsDefaultState()) {
            return node;
        }
        first = first ? first : node;
    }
    return first;
}

// The clip or blend tree that entering a node leads to; none when there is none.
static Ref<GPUANode> ResolveLeaf(const GPUAnimatorController& graph, Ref<GPUANode> target) {
    // The limit ends the search if machines lead back to each other.
    for (int level = 0; level < mostLevels && target; ++level) {
        if (target->IsLeaf()) {
            return target; // nearly always
        }
        const auto machine = target.As<GPUASubStateMachineNode>();
        // A machine without states, or a node that is neither leaf nor machine, ends the search
        // with null.
        target = machine ? FindFirstState(graph, machine) : nullptr;
    }
    return nullptr;
}

// For the first state, which is entered without a transition that could give a duration.
static float GetOwnCrossfade(const Ref<GPUANode>& leaf) {
    if (const auto clip = leaf.As<GPUAClipNode>()) {
        return clip->crossfadeDuration;
    }
    const auto tree = leaf.As<GPUABlendTree1DNode>();
    return tree ? tree->crossfadeDuration : 0.0f;
}

void GPUAnimator::RunStateMachine(const GPUAnimatorController& graph) {
    // True at the first step and after a reload. Transitions are tried right afterwards, so the
    // first state can be left again in the same step.
    if (!_state) {
        if (const Ref<GPUANode> leaf = ResolveLeaf(graph, FindFirstState(graph, nullptr))) {
            Enter(*leaf, GetOwnCrossfade(leaf));
        }
    }
    // Transitions from any state go first, and at most one transition is taken here. Enter has
    // already evaluated a blend tree that was just entered, so nothing is left to do after one.
    if (!_state || TakeTransitionFromAnyState(graph) || TakeTransitionFromState(graph)) {
        return;
    }
    // Its parameter is followed all the time.
    if (const auto tree = _state.As<GPUABlendTree1DNode>()) {
        ApplyBlendTree(*tree);
    }
}

static bool IsInside(Ref<GPUANode> node, const Ref<GPUASubStateMachineNode>& container) {
    for (int level = 0; level < mostLevels && node; ++level) {
        // The node itself counts as inside.
        if (node == container) {
            return true;
        }
        node = node->parent;
    }
    return false;
}

bool GPUAnimator::TakeTransitionFromAnyState(const GPUAnimatorController& graph) {
    for (const GPUAStateTransition& transition : graph.transitions) {
        if (!transition.fromAnyState || !transition.to ||
            (transition.container && !IsInside(_state, transition.container))) {
            continue;
        }
        const Ref<GPUANode> leaf = ResolveLeaf(graph, transition.to);
        // IsReady stands last because it uses triggers up: a transition that leads nowhere, or
        // back to the current state without leave to do so, mustn't take them. Without the test
        // for self, a bool that stays true would enter the same state again in each step.
        if (leaf && (transition.canTransitionToSelf || !(leaf == _state)) && IsReady(transition)) {
            Enter(*leaf, std::max(transition.crossfadeDuration, 0.0f));
            return true;
        }
    }
    return false;
}

bool GPUAnimator::TakeTransitionFromState(const GPUAnimatorController& graph) {
    for (const GPUAStateTransition& transition : graph.transitions) {
        // The order of the list decides between several that are ready. IsReady again comes last,
        // so triggers aren't used up for transitions of other states. Those that start at a
        // surrounding machine are left to LeaveMachine.
        if (transition.fromAnyState || !(transition.from == _state) || (!transition.to && !transition.toExit) ||
            !IsReady(transition)) {
            continue;
        }
        if (transition.toExit) {
            return LeaveMachine(graph);
        }
        const Ref<GPUANode> leaf = ResolveLeaf(graph, transition.to);
        if (leaf) {
            Enter(*leaf, std::max(transition.crossfadeDuration, 0.0f));
        }
        // The first ready transition ends the search even if its target holds no leaf; the state
        // then stays as it is.
        return static_cast<bool>(leaf);
    }
    return false;
}

// Out through the machines around the state, until one of them leads on.
bool GPUAnimator::LeaveMachine(const GPUAnimatorController& graph) {
    // For a state in machine B inside machine A, a ready transition from B to X enters X's leaf.
    // If B's transition is itself an exit, the search goes on with those that start at A. Where
    // none is ready, the state stays.
    Ref<GPUASubStateMachineNode> machine = _state->parent;
    for (int level = 0; level < mostLevels && machine; ++level) {
        const auto next = std::ranges::find_if(graph.transitions, [&](const GPUAStateTransition& transition) {
            return !transition.fromAnyState && transition.from == Ref<GPUANode>(machine) &&
                   (transition.to || transition.toExit) && IsReady(transition);
        });
        if (next == graph.transitions.end()) {
            return false;
        }
        if (!next->toExit) {
            const Ref<GPUANode> leaf = ResolveLeaf(graph, next->to);
            if (leaf) {
                Enter(*leaf, std::max(next->crossfadeDuration, 0.0f));
            }
            return static_cast<bool>(leaf);
        }
        machine = machine->parent;
    }
    return false;
}

// Conditions are asked only when the clip has come far enough, as asking uses triggers up.
bool GPUAnimator::IsReady(const GPUAStateTransition& transition) {
    // Without an instance there is no playing time, so the exit time is ignored. With an exit time
    // of 0.9 and a clip at 0.5, no trigger is touched.
    if (transition.hasExitTime && _instance && _instance->GetNormalizedTime() < transition.exitTime) {
        return false;
    }
    // Stops at the first condition that fails, so a trigger listed last is used up only when all
    // others hold. An empty list is always met.
    return std::ranges::all_of(transition.conditions, [&](const GPUAStateTransitionCondition& condition) {
        return Check(condition.GetParamHash(), condition.paramType, condition.op, condition.compareValue);
    });
}

// Listeners of OnStateExited run while _state is still the old one; those of OnStateEntered run
// after the new state has asked for its motion.
void GPUAnimator::Enter(GPUANode& leaf, float crossfadeDuration) {
    if (_state) {
        OnStateExited.Raise(*_state);
    }
    _state = &leaf;
    if (const auto clip = _state.As<GPUAClipNode>()) {
        RequestClip(clip->clipName, crossfadeDuration);
    } else {
        // Only clips get the transition's crossfade; other leaves are handed just the animator.
        leaf.Evaluate(*this);
    }
    OnStateEntered.Raise(leaf);
}

// --- Clips ---

void GPUAnimator::SetLayerWeight(std::string_view layer, float weight) {
    // Nothing is played from here. A blend tree takes the layer up at its next evaluation, a clip
    // at its next request.
    _layer = layer;
    _layerWeight = weight;
}

std::string GPUAnimator::ResolveClip(const std::string& clipName) const {
    const std::string resolved = overrideController ? overrideController->Resolve(clipName) : clipName;
    // The layer isn't mixed in by weight but switched: above 0.5 a variant is used, if it was
    // baked. "Walk" with layer "Bag" becomes "Walk/Bag", or stays "Walk" without such a clip. The
    // override's replacement comes first, so the variant is looked for under the replaced name.
    if (_layerWeight > 0.5f && _instance && _instance->animationData) {
        const std::string variant = resolved + "/" + _layer;
        if (_instance->animationData->FindClipIndex(variant) >= 0) {
            return variant;
        }
    }
    return resolved;
}

void GPUAnimator::RequestClip(const std::string& clipName, float crossfadeDuration) {
    const std::string resolved = ResolveClip(clipName);
    // Both names are compared, so a repeated request is dropped, but the same clip gets through
    // once an override or layer gives it another name.
    if (_stateName == clipName && _clipName == resolved) {
        return;
    }
    _stateName = clipName;
    _clipName = resolved;
    if (!_instance) {
        return;
    }
    // Zero or less cuts over at once.
    if (crossfadeDuration > 0.0f) {
        _instance->PlayWithTransition(resolved, crossfadeDuration);
    } else {
        _instance->Play(resolved);
    }
}

void GPUAnimator::ApplyBlendTree(const GPUABlendTree1DNode& tree) {
    GPUABlendTree1DNode::Blend blend;
    // When the tree can't resolve the parameter's value, the motion and the remembered names stay
    // as they are.
    if (!tree.TryResolve(GetFloat(tree.GetParamHash()), blend)) {
        return;
    }
    // A clip that is asked for next always plays.
    _stateName.clear();
    _clipName.clear();
    if (_instance) {
        // Handed over at each evaluation, as the weight follows the parameter. Both names are
        // resolved anew, so overrides and layers apply to blends too.
        _instance->SetBlend(ResolveClip(blend.clipA), ResolveClip(blend.clipB), blend.weight);
    }
}

} // namespace people
