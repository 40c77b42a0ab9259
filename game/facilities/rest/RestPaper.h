#pragma once
// What the papers of a driver's break have in common.

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace facilities {

struct RestPaper {
    engine::SceneObject& screen; // its own, so that it is shown and hidden by itself
    engine::CanvasGroup& group;
    engine::SceneObject& column;
    engine::Label& title;
    engine::Button& close;
};

// In the lower left corner: the passengers have the right half of the screen.
RestPaper AddRestPaper(engine::SceneObject& canvas, const char* heading, float height);

} // namespace facilities
