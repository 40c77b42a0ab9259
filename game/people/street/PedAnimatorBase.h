#pragma once
// PedAnimatorBase: how a pedestrian tells his figure what to look like. GPUPedAnimator is the one in use.

#include "engine/scene/SceneObject.h"

namespace people {

// Parameters by the hash of their name.
class IPedAnimator {
public:
    virtual void SetFloat(int parameter, float value) = 0;
    virtual void SetBool(int parameter, bool value) = 0;
    virtual void SetTrigger(int parameter) = 0;

protected:
    ~IPedAnimator() = default;
};

class PedAnimatorBase : public engine::Component, public IPedAnimator {
    COMPONENT(PedAnimatorBase, Component)

public:
    // With whom he is seen by.
    virtual void OnPedSpawned(engine::Ref<engine::SceneObject> viewer) = 0;
    // The squared distance to the viewer; below 0 it is measured here.
    virtual void Tick(float deltaTime, float squaredDistance) = 0;
    // In m/s, at which feet stand still on the ground. False when the figure doesn't know.
    virtual bool TryGetLocomotionSpeeds(float& walk, float& run) const {
        walk = run = 0.0f;
        return false;
    }
    void SetTrigger(int /*parameter*/) override {}
};

} // namespace people
