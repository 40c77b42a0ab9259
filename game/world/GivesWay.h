#pragma once
// GivesWay: something light that stands beside the road. It costs nothing until a vehicle runs into it; then it gets a
// body and is pushed away.

#include "engine/scene/Component.h"

namespace world {

class GivesWay : public engine::Component {
    COMPONENT(GivesWay, Component)

public:
    float mass = 150.0f; // kg
    FIELDS(mass)

    // Nobody is blamed for knocking over what is as light as a cone.
    static bool IsTrifle(const engine::SceneObject& touched);

private:
    void WhenTouched(const engine::Contact& contact);
};

} // namespace world
