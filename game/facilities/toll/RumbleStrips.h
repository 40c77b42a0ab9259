#pragma once
// Ridges across a lane that wake whoever comes too fast.

#include "engine/scene/SceneObject.h"

namespace facilities {

// Three groups of them, which end `before` metres before the stop line.
void AddRumbleStrips(engine::SceneObject& parent, engine::Vector3 stopLine, engine::Vector3 forward, float before);

} // namespace facilities
