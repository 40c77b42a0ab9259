#pragma once
// LightBeam: the cone that a headlamp or a lighthouse draws in the night air, seen by those beside it. A
// StreetLightManager shows all of them; it lights nothing.

#include "engine/scene/Component.h"

#include <vector>

namespace world {

class LightBeam : public engine::Component {
    COMPONENT(LightBeam, Component)

public:
    engine::Vector3 lamp; // in the object's own space; it shines forward from there
    float intensity = 1.0f;
    float length = 12.0f; // metres
    float startRadius = 0.35f;
    float endRadius = 2.2f;
    FIELDS(lamp, intensity, length, startRadius, endRadius)

    static const std::vector<engine::Ref<LightBeam>>& GetAll(); // those that are lit
    // Of a real light beside it, which may be switched off.
    bool IsLit() const;

private:
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace world
