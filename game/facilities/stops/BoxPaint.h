#pragma once
// BoxPaint: a frame on the ground in which a vehicle is to halt, with its middle where the object stands.

#include "engine/render/MeshRenderer.h"

namespace facilities {

// Metres, across and along. Its tint is its colour.
engine::MeshRenderer& AddBoxPaint(engine::SceneObject& place, engine::Vector2 size);
// The bus that is to halt there hides the frame from its driver. To be asked in each frame.
void ShowThroughBus(engine::MeshRenderer& paint, bool isShown);
// Not while he doesn't drive, as for a photograph.
void LetBoxesShowThrough(bool doThey);

} // namespace facilities
