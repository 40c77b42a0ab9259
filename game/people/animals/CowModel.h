#pragma once
// CowModel: a white cow with a hump, as they graze beside the road. Its parts move on their own.

#include "engine/scene/SceneObject.h"

#include <array>

namespace people {

struct CowParts {
    engine::Ref<engine::SceneObject> body;
    engine::Ref<engine::SceneObject> head;                // turns about the shoulders
    std::array<engine::Ref<engine::SceneObject>, 4> legs; // front left, front right, rear left, rear right
    engine::Ref<engine::SceneObject> tail;
    RECORD(CowParts, body, head, legs, tail)
};

// Stands on y = 0 and looks along +z. Works on templates, too.
CowParts AddCow(engine::SceneObject& parent, std::uint32_t seed);

} // namespace people
