#pragma once
// CountdownDigits: up to two luminous digits in the world, as below the lamps of a signal. They look along +z.

#include "engine/maths/Color.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

#include <array>
#include <string>

namespace traffic {

class CountdownDigits : public engine::Component {
    COMPONENT(CountdownDigits, Component)

public:
    // Below `parent`, `height` metres tall.
    static CountdownDigits& Build(engine::SceneObject& parent, engine::Vector3 place, float height);

    std::array<engine::Ref<engine::MeshRenderer>, 2> digits; // tens first
    FIELDS(digits)

    // Shows its last two characters; what isn't a digit stays dark.
    void SetText(const std::string& text);
    void SetColor(engine::Color color);
};

} // namespace traffic
