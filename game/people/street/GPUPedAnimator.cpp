#include "game/people/street/GPUPedAnimator.h"

#include "engine/core/Random.h"
#include "game/people/figures/Figures.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Ref;

COMPONENT_CODE(PedAnimatorBase)
COMPONENT_CODE(GPUPedAnimator)

void GPUPedAnimator::WhenCreated() {
    _instance = GetComponent<GPUAnimatorInstance>();
    _animator = GetComponent<GPUAnimator>();
    ReadLocomotionSpeeds();
}

void GPUPedAnimator::ReadLocomotionSpeeds() {
    const Ref<GPUAnimatorOverrideController> changes = _animator->overrideController;
    const Ref<GPUAnimationData> bake =
        changes && changes->animationData ? changes->animationData : _instance->animationData;
    if (!_animator->controller || !bake) {
        return;
    }
    for (const Ref<GPUANode>& node : _animator->controller->allNodes) {
        const Ref<GPUABlendTree1DNode> tree = node.As<GPUABlendTree1DNode>();
        if (!tree || tree->GetParamHash() != animations::locomotion || tree->samples.empty()) {
            continue;
        }
        for (const GPUABlendTree1DNode::Sample& sample : tree->samples) {
            const float speed = bake->GetClipSpeed(changes ? changes->Resolve(sample.clipName) : sample.clipName);
            if (std::fabs(sample.threshold - WalkThreshold) < 1e-6f) {
                _walkSpeed = speed;
            } else if (std::fabs(sample.threshold - RunThreshold) < 2e-6f) {
                _runSpeed = speed;
            }
        }
        return;
    }
}

bool GPUPedAnimator::TryGetLocomotionSpeeds(float& walk, float& run) const {
    walk = _walkSpeed;
    run = _runSpeed;
    return std::min(walk, run) >= MinPlausibleSpeed;
}

void GPUPedAnimator::OnPedSpawned(Ref<engine::SceneObject> viewer) {
    _viewer = viewer;
    _instance->timeOffset = engine::Random::Shared().Value();
}

void GPUPedAnimator::Tick(float deltaTime, float squaredDistance) {
    if (squaredDistance < 0 && _viewer) {
        squaredDistance = (_viewer->GetPosition() - GetObject().GetPosition()).SquareLength();
    }
    _instance->UpdateAnimation(deltaTime, squaredDistance);
}

} // namespace people
