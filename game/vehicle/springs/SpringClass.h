#pragma once
// SpringClass: a loose part of a bus that swings while it drives, as a garland. A driver tells all parts of its set how
// far the bus has moved and turned in each step.
//
//   SpringClass& garland = object.AddComponent<SpringClass>();
//   garland.axes = {{.part = {}, .output = SpringAxis::X, .byPosition = SpringAxis::Z}};
//   bus.AddComponent<BodySpring3AxisPositionRotationDelta>().parts = {&garland};

#include "engine/scene/Component.h"
#include "game/foundation/updates/IManagedUpdatable.h"

#include <vector>

namespace vehicle {

GAME_ENUM(SpringAxis, int, None, X, Y, Z)

class SpringClass : public engine::Component {
    COMPONENT(SpringClass, Component)

public:
    // Turns one object about one of its own axes.
    struct Axis {
        engine::Ref<engine::SceneObject> part; // else one further down the first children for each axis
        SpringAxis output = SpringAxis::X;
        SpringAxis byPosition = SpringAxis::None; // what of the bus's way drives it
        SpringAxis byRotation = SpringAxis::None;
        RECORD(Axis, part, output, byPosition, byRotation)
    };
    std::vector<Axis> axes;
    float springStrength = 50.0f;
    float dampings = 10.0f;
    float maxAngle = 15.0f; // degrees from its rest
    float deltaFactorsPos = 1.0f;
    float deltaFactorsRot = 1.0f;
    FIELDS(axes, springStrength, dampings, maxAngle, deltaFactorsPos, deltaFactorsRot)

    // Metres and degrees of one step.
    void ApplyImpulse(engine::Vector3 posDelta, engine::Vector3 rotDelta);
    void UpdateSpring(float seconds);
    float GetAngle(std::size_t axis) const { return _springs.at(axis).angle; }

private:
    struct Spring {
        float rest = 0.0f; // degrees
        float angle = 0.0f;
        float velocity = 0.0f;
    };

    void WhenCreated();
    void WhenEnabled();

    std::vector<Spring> _springs; // by axis
};

// On weaker machines the parts hang still.
class BodySpring3AxisPositionRotationDelta : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(BodySpring3AxisPositionRotationDelta, Component)

public:
    std::vector<engine::Ref<SpringClass>> parts;
    FIELDS(parts)

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::FixedUpdate; }
    void ManagedUpdate(float deltaTime) override;

private:
    void WhenEnabled();
    void WhenDisabled();

    engine::Vector3 previousPosition;
    engine::Vector3 previousEulerAngles;
};

} // namespace vehicle
