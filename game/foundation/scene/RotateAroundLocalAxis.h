#pragma once
// RotateAroundLocalAxis: spins its object, as a wheel that shows that something loads. LookAt: keeps its object's face
// towards another one.

#include "engine/scene/Component.h"

namespace foundation {

GAME_ENUM(LocalAxis, int, forward, backward, right, left, up, down)

class RotateAroundLocalAxis : public engine::Component {
    COMPONENT(RotateAroundLocalAxis, Component)

public:
    LocalAxis localAxisToRotateAround = LocalAxis::forward; // as the object stands when this is enabled
    float speed = 1.0f;                                     // 30 degrees a second
    float offset = 0.0f;                                    // degrees that it is turned by at first

    FIELDS(localAxisToRotateAround, speed, offset)

private:
    void WhenEnabled();
    void EachFrame();
    void Turn(float degrees);

    engine::Vector3 _axis; // in the world
};

class LookAt : public engine::Component {
    COMPONENT(LookAt, Component)

public:
    engine::Ref<engine::SceneObject> lookAtTransform;

    FIELDS(lookAtTransform)

private:
    void EachFrame();
};

} // namespace foundation
