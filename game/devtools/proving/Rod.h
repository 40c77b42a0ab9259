#pragma once
// A coloured box to look at, of which things to try out are made.

#include "engine/maths/Color.h"
#include "engine/scene/SceneObject.h"

namespace devtools {

// Without a parent it stands in the scene. `center` is the box's own, seen from its object.
engine::SceneObject& AddRod(engine::SceneObject* parent, const char* name, engine::Vector3 size, engine::Vector3 center,
                            engine::Color color);

} // namespace devtools
