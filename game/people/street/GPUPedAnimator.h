#pragma once
// GPUPedAnimator: a pedestrian's figure of the crowd. It knows how fast its feet go, so that he moves as he walks.

#include "game/people/crowd/GPUAnimator.h"
#include "game/people/street/PedAnimatorBase.h"

namespace people {

class GPUPedAnimator : public PedAnimatorBase {
    COMPONENT(GPUPedAnimator, PedAnimatorBase)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<GPUAnimator>;

    static constexpr float WalkThreshold = 1.0f; // of the blend tree of "Locomotion"
    static constexpr float RunThreshold = 2.0f;
    static constexpr float MinPlausibleSpeed = 0.3f; // m/s

    void OnPedSpawned(engine::Ref<engine::SceneObject> viewer) override;
    void Tick(float deltaTime, float squaredDistance) override;
    bool TryGetLocomotionSpeeds(float& walk, float& run) const override;
    void SetFloat(int parameter, float value) override { _animator->SetFloat(parameter, value); }
    void SetBool(int parameter, bool value) override { _animator->SetBool(parameter, value); }
    void SetTrigger(int parameter) override { _animator->SetTrigger(parameter); }

private:
    void WhenCreated();
    void ReadLocomotionSpeeds();

    engine::Ref<GPUAnimatorInstance> _instance;
    engine::Ref<GPUAnimator> _animator;
    engine::Ref<engine::SceneObject> _viewer;
    float _walkSpeed = 0.0f; // m/s
    float _runSpeed = 0.0f;
};

} // namespace people
