#pragma once
// Underside: keeps a vehicle above the road once another one has run into it. Wheels carry all others, as bodies that
// can't touch the ground cost half as much; but one that is pressed down would sink into the road, and lift the bus
// that stands over it when its wheels come up again.

#include "engine/physics/Collider.h"

namespace ai_vehicles {

class Underside : public engine::Component {
    COMPONENT(Underside, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<engine::BoxCollider>; // its hull

private:
    void WhenTouched(const engine::Contact& contact);
    void WhenDisabled();

    engine::Ref<engine::SceneObject> _plate;
};

} // namespace ai_vehicles
