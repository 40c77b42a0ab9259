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
    float range = 10.0f;     // metres
    float spotAngle = 60.0f; // degrees, along the object's forward axis

    static const std::vector<Ref<Light>>& GetAll(); // active and enabled ones

    FIELDS(kind, color, intensity, range, spotAngle)

private:
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace engine
