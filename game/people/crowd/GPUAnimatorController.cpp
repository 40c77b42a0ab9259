/*
 * Walks the nodes of an animation graph and swaps clip names for others. Evaluate goes down a
 * tree: conditions and triggers guard one child, a selector tries several, and a leaf hands its
 * clip or samples to the GPUAnimator. The bool that comes back up says whether a leaf was reached,
 * so false lets a selector try its next child. The override controller deals in names alone: it
 * gathers those in the graph and keeps replacements for them.
 */
#include "game/people/crowd/GPUAnimatorController.h"

#include "engine/maths/Maths.h"
#include "game/people/crowd/GPUAnimator.h"

#include <algorithm>

namespace people {

DATA_ASSET_CODE(GPUANode)
DATA_ASSET_CODE(GPUAClipNode)
DATA_ASSET_CODE(GPUABlendTree1DNode)
DATA_ASSET_CODE(GPUASubStateMachineNode)
DATA_ASSET_CODE(GPUAConditionNode)
DATA_ASSET_CODE(GPUATriggerNode)
DATA_ASSET_CODE(GPUASelectorNode)
DATA_ASSET_CODE(GPUAnimatorController)
DATA_ASSET_CODE(GPUAnimatorOverrideController)

// Everybody in a street asks for it several times a frame.
static int KeepHash(int& hash, const std::string& name) { return hash != 0 ? hash : hash = StringToHash(name); }

// Kept after the first call, so a paramName changed later goes unnoticed. An empty name hashes to
// 0, which also stands for "not yet known".
int GPUAStateTransitionCondition::GetParamHash() const { return KeepHash(paramHash, paramName); }
int GPUABlendTree1DNode::GetParamHash() const { return KeepHash(_paramHash, blendParam); }

bool GPUAClipNode::Evaluate(GPUAnimator& animator) {
    animator.RequestClip(clipName, crossfadeDuration);
    return true;
}

bool GPUABlendTree1DNode::Evaluate(GPUAnimator& animator) {
    animator.ApplyBlendTree(*this);
    return true;
}

// Scans all samples, so they need no order; of equal thresholds the first wins. With thresholds 0,
// 1 and 2, a value of 1.25 gives the clips at 1 and 2 with weight 0.25, while 3 finds no upper one
// and gives the clip at 2 alone.
bool GPUABlendTree1DNode::TryResolve(float value, Blend& blend) const {
    const Sample* lower = nullptr;
    const Sample* upper = nullptr;
    for (const Sample& sample : samples) {
        if (sample.threshold <= value && (!lower || sample.threshold > lower->threshold)) {
            lower = &sample;
        }
        if (sample.threshold >= value && (!upper || sample.threshold < upper->threshold)) {
            upper = &sample;
        }
    }
    if (samples.size() == 1) {
        lower = upper = &samples.front();
    }
    const Sample* first = lower ? lower : upper;
    if (!first) {
        return false;
    }
    blend = {first->clipName, first->clipName, 0.0f};
    if (lower && upper && lower != upper) {
        const float width = std::max(upper->threshold - lower->threshold, 0.0001f);
        blend.clipB = upper->clipName;
        blend.weight = engine::Clamp01((value - lower->threshold) / width);
    }
    return true;
}

bool GPUAConditionNode::Evaluate(GPUAnimator& animator) {
    const bool holds = paramType != GPUAnimatorParamType::Trigger &&
                       animator.Check(StringToHash(paramName), paramType, op, compareValue);
    return holds && child && child->Evaluate(animator);
}

bool GPUATriggerNode::Evaluate(GPUAnimator& animator) {
    // Consuming comes first, so the trigger is gone even if the child declines, and a later
    // sibling that waits for it finds nothing.
    return animator.ConsumeTrigger(StringToHash(triggerName)) && child && child->Evaluate(animator);
}

bool GPUASelectorNode::Evaluate(GPUAnimator& animator) {
    // Stops at the first child that takes charge: their order is their priority, and later ones
    // keep their triggers.
    return std::ranges::any_of(children,
                               [&](const engine::Ref<GPUANode>& child) { return child && child->Evaluate(animator); });
}

std::string GPUAnimatorOverrideController::Resolve(std::string_view clipName) const {
    for (const ClipOverride& entry : overrides) {
        // An empty replacement is passed over, so the name comes back unchanged.
        if (entry.originalClipName == clipName && !entry.overrideClipName.empty()) {
            return entry.overrideClipName;
        }
    }
    return std::string(clipName);
}

void GPUAnimatorOverrideController::Set(std::string_view clipName, std::string_view overrideName) {
    const auto found = std::ranges::find(overrides, clipName, &ClipOverride::originalClipName);
    if (found != overrides.end()) {
        found->overrideClipName = overrideName;
    } else {
        overrides.push_back({std::string(clipName), std::string(overrideName)});
    }
}

std::vector<std::string> GPUAnimatorOverrideController::GetOverridableClipNames() const {
    std::vector<std::string> names;
    const auto add = [&](const std::string& name) {
        if (!name.empty() && std::ranges::find(names, name) == names.end()) {
            names.push_back(name);
        }
    };
    if (!baseController) {
        return names;
    }
    for (const engine::Ref<GPUANode>& node : baseController->allNodes) {
        if (const auto clip = node.As<GPUAClipNode>()) {
            add(clip->clipName);
        } else if (const auto tree = node.As<GPUABlendTree1DNode>()) {
            for (const GPUABlendTree1DNode::Sample& sample : tree->samples) {
                add(sample.clipName);
            }
        }
    }
    return names;
}

void GPUAnimatorOverrideController::SyncWithBaseController() {
    const std::vector<std::string> names = GetOverridableClipNames();
    for (const std::string& name : names) {
        if (std::ranges::find(overrides, name, &ClipOverride::originalClipName) == overrides.end()) {
            overrides.push_back({name, {}});
        }
    }
    // Without a base controller there are no names, and every entry goes.
    std::erase_if(overrides, [&](const ClipOverride& entry) {
        return std::ranges::find(names, entry.originalClipName) == names.end();
    });
}

} // namespace people
