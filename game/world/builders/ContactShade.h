#pragma once
// ContactShade: the soft dark patch under a vehicle, where no light of the sky gets to.

#include "engine/scene/SceneObject.h"

namespace world {

// `size` is that of the vehicle, along x and z.
void AddContactShade(engine::SceneObject& vehicle, engine::Vector2 size);

} // namespace world
