#pragma once
// GPUAnimatorController: which clips a character plays when: parameters, states and the transitions between them.
//
// Game code sets parameters on a GPUAnimator, which walks through this graph. A graph without transitions is a tree
// that is asked anew each time. GPUAnimatorOverrideController plays the same graph with other clips.

#include "engine/assets/DataAsset.h"
#include "engine/core/Enum.h"
#include "game/people/crowd/GPUAnimationData.h"

#include <cstdint>

namespace people {

class GPUAnimator;
class GPUASubStateMachineNode;

GAME_ENUM(GPUAnimatorParamType, int, Bool, Float, Int, Trigger)
GAME_ENUM(GPUAConditionOp, int, IsTrue, IsFalse, GreaterThan, LessThan, GreaterEqual, LessEqual, EqualInt, NotEqualInt)

struct GPUAnimatorParameter {
    std::string name;
    GPUAnimatorParamType type = GPUAnimatorParamType::Bool;
    bool boolValue = false;
    float floatValue = 0.0f;
    int intValue = 0;
    bool triggerPending = false;

    RECORD(GPUAnimatorParameter, name, type, boolValue, floatValue, intValue, triggerPending)
};

// --- Nodes ---

class GPUANode : public engine::DataAsset {
    DATA_ASSET(GPUANode, DataAsset)

public:
    engine::Vector2 editorPosition;
    engine::Ref<GPUASubStateMachineNode> parent;
    // What others may ask for instead of the state itself: "SitToStand" while somebody gets up.
    std::string tag;
    FIELDS(editorPosition, parent, tag)

    // Whether it took charge of what is played.
    virtual bool Evaluate(GPUAnimator& animator) = 0;
    // A state that plays something itself, and isn't a machine of its own.
    virtual bool IsLeaf() const { return false; }
    // States begin or hold the machine; the others are parts of trees.
    virtual bool IsState() const { return IsLeaf(); }
    virtual bool IsDefaultState() const { return false; }
};

class GPUAClipNode : public GPUANode {
    DATA_ASSET(GPUAClipNode, GPUANode)

public:
    std::string clipName;
    bool isDefault = false;
    float crossfadeDuration = 0.2f; // seconds
    FIELDS(clipName, isDefault, crossfadeDuration)

    bool Evaluate(GPUAnimator& animator) override;
    bool IsLeaf() const override { return true; }
    bool IsDefaultState() const override { return isDefault; }
};

// Blends the two samples between which a parameter lies.
class GPUABlendTree1DNode : public GPUANode {
    DATA_ASSET(GPUABlendTree1DNode, GPUANode)

public:
    struct Sample {
        std::string clipName;
        float threshold = 0.0f;

        RECORD(Sample, clipName, threshold)
    };

    struct Blend {
        std::string clipA;
        std::string clipB;
        float weight = 0.0f; // of the second
    };

    std::string blendParam;
    std::vector<Sample> samples;
    bool isDefault = false;
    float crossfadeDuration = 0.2f;
    FIELDS(blendParam, samples, isDefault, crossfadeDuration)

    bool Evaluate(GPUAnimator& animator) override;
    bool IsLeaf() const override { return true; }
    bool IsDefaultState() const override { return isDefault; }
    // False without samples.
    bool TryResolve(float value, Blend& blend) const;
    int GetParamHash() const;

private:
    mutable int _paramHash = 0;
};

// A state that is a machine of its own: the nodes whose parent it is.
class GPUASubStateMachineNode : public GPUANode {
    DATA_ASSET(GPUASubStateMachineNode, GPUANode)

public:
    std::string machineName = "Sub-State Machine";
    bool isDefault = false;
    FIELDS(machineName, isDefault)

    bool Evaluate(GPUAnimator& /*animator*/) override { return false; }
    bool IsState() const override { return true; }
    bool IsDefaultState() const override { return isDefault; }
};

class GPUAConditionNode : public GPUANode {
    DATA_ASSET(GPUAConditionNode, GPUANode)

public:
    std::string paramName;
    GPUAnimatorParamType paramType = GPUAnimatorParamType::Bool;
    GPUAConditionOp op = GPUAConditionOp::IsTrue;
    float compareValue = 0.0f;
    engine::Ref<GPUANode> child;
    FIELDS(paramName, paramType, op, compareValue, child)

    bool Evaluate(GPUAnimator& animator) override;
};

// Uses the trigger up, also when it has no child.
class GPUATriggerNode : public GPUANode {
    DATA_ASSET(GPUATriggerNode, GPUANode)

public:
    std::string triggerName;
    engine::Ref<GPUANode> child;
    FIELDS(triggerName, child)

    bool Evaluate(GPUAnimator& animator) override;
};

class GPUASelectorNode : public GPUANode {
    DATA_ASSET(GPUASelectorNode, GPUANode)

public:
    std::vector<engine::Ref<GPUANode>> children;
    FIELDS(children)

    bool Evaluate(GPUAnimator& animator) override;
};

// --- Transitions ---

struct GPUAStateTransitionCondition {
    std::string paramName;
    GPUAnimatorParamType paramType = GPUAnimatorParamType::Bool;
    GPUAConditionOp op = GPUAConditionOp::IsTrue;
    float compareValue = 0.0f;
    mutable int paramHash = 0; // made at run time, when it is first asked for

    RECORD(GPUAStateTransitionCondition, paramName, paramType, op, compareValue)

    int GetParamHash() const;
};

struct GPUAStateTransition {
    engine::Ref<GPUANode> from;
    engine::Ref<GPUANode> to;
    float crossfadeDuration = 0.2f;
    std::vector<GPUAStateTransitionCondition> conditions; // all have to hold
    bool hasExitTime = false;
    float exitTime = 1.0f; // 0..1 of the clip that has to be over
    bool fromAnyState = false;
    bool canTransitionToSelf = false;
    engine::Ref<GPUASubStateMachineNode> container; // `fromAnyState` then means any state in it
    bool toExit = false;                            // out of the machine that `from` stands in

    RECORD(GPUAStateTransition, from, to, crossfadeDuration, conditions, hasExitTime, exitTime, fromAnyState,
           canTransitionToSelf, container, toExit)
};

// --- Controllers ---

class GPUAnimatorController : public engine::DataAsset {
    DATA_ASSET(GPUAnimatorController, DataAsset)

public:
    std::vector<GPUAnimatorParameter> parameters; // with what they are at first
    std::vector<GPUAStateTransition> transitions; // the first that holds is taken
    engine::Ref<GPUANode> rootNode;               // of the tree
    std::vector<engine::Ref<GPUANode>> allNodes;  // the first one wins where several could
    FIELDS(parameters, transitions, rootNode, allNodes)
};

class GPUAnimatorOverrideController : public engine::DataAsset {
    DATA_ASSET(GPUAnimatorOverrideController, DataAsset)

public:
    struct ClipOverride {
        std::string originalClipName;
        std::string overrideClipName; // empty keeps the original

        RECORD(ClipOverride, originalClipName, overrideClipName)
    };

    engine::Ref<GPUAnimatorController> baseController;
    engine::Ref<GPUAnimationData> animationData;
    std::vector<ClipOverride> overrides;
    FIELDS(baseController, animationData, overrides)

    // The clip that is played in place of this one.
    std::string Resolve(std::string_view clipName) const;
    void Set(std::string_view clipName, std::string_view overrideName);
    // All clips that the graph asks for, each once.
    std::vector<std::string> GetOverridableClipNames() const;
    // One entry for each of these, and none for others.
    void SyncWithBaseController();
};

} // namespace people
