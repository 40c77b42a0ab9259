#pragma once
// Light: a lamp that shines on what is near it. The sun is in SceneLighting.

#include "engine/maths/Color.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

GAME_ENUM(LightKind, int, Point, Spot)

class Light : public Component {
    COMPONENT(Light, Component)

public:
    LightKind kind = LightKind::Point;
    Color color = Color::White();
    float intensity = 1.0f;
    float range = 10.0f; // metres
    // Spots are headlamps, whose mirrors throw the light far along the ground.
    float spotAngle = 40.0f; // degrees, from side to side; what lies outside gets less than half of it
    bool isDipped = false;   // little of it rises above the axis

    static const std::vector<Ref<Light>>& GetAll(); // active and enabled ones

    FIELDS(kind, color, intensity, range, spotAngle, isDipped)

private:
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace engine
