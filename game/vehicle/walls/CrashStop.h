#pragma once
// CrashStop: a bus that runs into a tree or a house stays where it hit it. Its springy body is made for walls along the
// road, and would throw it back as fast as a cyclist.

#include "engine/physics/Body.h"

namespace vehicle {

class CrashStop : public engine::Component {
    COMPONENT(CrashStop, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<engine::Body>;

private:
    void WhenTouched(const engine::Contact& contact);
};

} // namespace vehicle
