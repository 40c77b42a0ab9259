#pragma once
// CowModel: what grazes beside the road: cows with a hump, and spotted deer in the woods. Their parts move on their
// own.

#include "engine/core/Enum.h"
#include "engine/scene/SceneObject.h"

#include <array>

namespace people {

GAME_ENUM(Grazer, int, Cow, Deer)

struct CowParts {
    engine::Ref<engine::SceneObject> body;
    engine::Ref<engine::SceneObject> head;                // turns about the shoulders
    std::array<engine::Ref<engine::SceneObject>, 4> legs; // front left, front right, rear left, rear right
    engine::Ref<engine::SceneObject> tail;
    RECORD(CowParts, body, head, legs, tail)
};

// Stands on y = 0 and looks along +z. Works on templates, too.
CowParts AddGrazer(engine::SceneObject& parent, Grazer kind, std::uint32_t seed);

} // namespace people
