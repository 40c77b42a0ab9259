#pragma once
// ScreenFrame: what most screens have in common: a bar with the way back and a name, and a window for the rest.

#include "game/ui/Theme.h"
#include "game/ui/screens/CanvasScreen.h"

namespace ui {

inline constexpr float screenMargin = 48.0f; // that screens leave free at their edges

struct ScreenFrame {
    engine::SceneObject& bar;     // a row: what is added stands at its right end
    engine::SceneObject& content; // a column in the window
};

// `width` of the window in units; 0 takes all there is.
ScreenFrame AddScreenFrame(CanvasScreen& screen, std::string title, float width = 0.0f);

// Its window is then no higher than what stands in it, and smaller where the screen is too low for that. For screens of
// a fixed width.
void FitToContent(const ScreenFrame& frame);

// The bar alone, a row with the way back, for screens that leave the yard free.
engine::SceneObject& AddBar(CanvasScreen& screen);

// A row along the top (1) or the bottom edge (0), for home screens.
engine::SceneObject& AddEdgeRow(engine::SceneObject& root, float edge, float height);

} // namespace ui
