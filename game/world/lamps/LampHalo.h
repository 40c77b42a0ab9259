#pragma once
// The shine around a lamp that one looks into. It turns to the camera, and is drawn a little before its lamp.

#include "engine/render/MeshRenderer.h"

namespace world {

// Around the object's middle. Its tint says how much light it is, and its alpha how many metres across.
engine::MeshRenderer& AddLampHalo(engine::SceneObject& lamp);

} // namespace world
