#pragma once
// GPUAnimator: what game code tells a character to look like. Passengers, bystanders and pedestrians all have one:
//
//   animator.SetFloat("Locomotion", 1.0f);     // 0 stands, 1 walks, 2 runs
//   animator.SetBool("Sit", true);
//   animator.SetTrigger("Greet");
//   if (animator.HasStateTag("SitToStand")) ...
//
// It walks through the states of its controller and lets the GPUAnimatorInstance on the same object play their clips.
// Parameters can be named by hash, too, for those who set them each frame.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/foundation/events/EventBus.h"
#include "game/people/crowd/GPUAnimatorController.h"
#include "game/people/crowd/GPUAnimatorInstance.h"

#include <string_view>
#include <unordered_map>

namespace people {

// The same for animators and events; an empty name gives 0.
constexpr int StringToHash(std::string_view name) {
    return name.empty() ? 0 : foundation::EventKey<>::FromName(name).Id;
}

class GPUAnimator : public engine::Component {
    COMPONENT(GPUAnimator, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<GPUAnimatorInstance>;

    engine::Ref<GPUAnimatorController> controller;
    engine::Ref<GPUAnimatorOverrideController> overrideController;
    bool throttleEvalToLod = true; // far away it decides as seldom as the picture changes
    FIELDS(controller, overrideController, throttleEvalToLod)

    // With the state that was entered or left.
    engine::Event<const GPUANode&> OnStateEntered;
    engine::Event<const GPUANode&> OnStateExited;

    // --- Parameters. Unknown ones are ignored, and read as false or 0. ---

    void SetBool(int hash, bool value);
    void SetFloat(int hash, float value);
    void SetInt(int hash, int value);
    void SetTrigger(int hash);
    bool GetBool(int hash) const;
    float GetFloat(int hash) const;
    int GetInt(int hash) const;
    bool IsTriggerPending(int hash) const;
    bool ConsumeTrigger(int hash); // whether it was pending

    void SetBool(std::string_view name, bool value) { SetBool(StringToHash(name), value); }
    void SetFloat(std::string_view name, float value) { SetFloat(StringToHash(name), value); }
    void SetInt(std::string_view name, int value) { SetInt(StringToHash(name), value); }
    void SetTrigger(std::string_view name) { SetTrigger(StringToHash(name)); }
    bool GetBool(std::string_view name) const { return GetBool(StringToHash(name)); }
    float GetFloat(std::string_view name) const { return GetFloat(StringToHash(name)); }
    int GetInt(std::string_view name) const { return GetInt(StringToHash(name)); }
    bool IsTriggerPending(std::string_view name) const { return IsTriggerPending(StringToHash(name)); }
    bool ConsumeTrigger(std::string_view name) { return ConsumeTrigger(StringToHash(name)); }

    // --- Layers ---

    // While a layer weighs more than a half, a clip gives way to its variant of that name, where the bake has one:
    // "Walk" to "Walk/RightHandNoMove".
    void SetLayerWeight(std::string_view layer, float weight);

    // --- State ---

    engine::Ref<GPUANode> GetCurrentState() const { return _state; }
    const std::string& GetCurrentStateName() const { return _stateName; }
    const std::string& GetCurrentClipName() const { return _clipName; }
    bool HasStateTag(std::string_view tag) const { return _state && _state->tag == tag; }

    engine::Ref<GPUAnimatorController> GetEffectiveController() const;
    void SetOverrideController(engine::Ref<GPUAnimatorOverrideController> newController);
    // Begins anew, with all parameters as the controller has them.
    void ReloadController();

    // One step through the graph; called by the instance.
    void UpdateAnimator();

    // --- For nodes ---

    bool Check(int hash, GPUAnimatorParamType type, GPUAConditionOp op, float compareValue);
    void RequestClip(const std::string& clipName, float crossfadeDuration);
    void ApplyBlendTree(const GPUABlendTree1DNode& tree);

private:
    void WhenCreated() { LoadController(); }
    // Parameters can be set from the moment on that there is a controller.
    void LoadController();

    const GPUAnimatorParameter* Find(int hash) const;
    GPUAnimatorParameter* Find(int hash) {
        LoadController();
        return const_cast<GPUAnimatorParameter*>(static_cast<const GPUAnimator*>(this)->Find(hash));
    }

    void RunTree(const GPUAnimatorController& graph);
    void RunStateMachine(const GPUAnimatorController& graph);
    bool TakeTransitionFromAnyState(const GPUAnimatorController& graph);
    bool TakeTransitionFromState(const GPUAnimatorController& graph);
    bool LeaveMachine(const GPUAnimatorController& graph);
    bool IsReady(const GPUAStateTransition& transition);
    void Enter(GPUANode& leaf, float crossfadeDuration);
    std::string ResolveClip(const std::string& clipName) const;

    engine::Ref<GPUAnimatorInstance> _instance;
    engine::ObjectId _loadedController = 0;
    std::unordered_map<int, GPUAnimatorParameter> _parameters;
    int _pendingTriggers = 0; // mostly none, and each step asks for all of them
    engine::Ref<GPUANode> _state;
    std::string _stateName; // the clip that the graph asked for last ...
    std::string _clipName;  // ... and the one that is played for it
    std::string _layer;
    float _layerWeight = 0.0f;
    float _evaluationTime = 1000.0f; // seconds since the last step
};

} // namespace people
