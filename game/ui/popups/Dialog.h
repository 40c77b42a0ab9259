#pragma once
// Dialog: the look that pop-ups have in common: a window in the middle, with what lies behind it in the shade.

#include "game/ui/Theme.h"

namespace ui {

struct Dialog {
    engine::SceneObject& window; // a column for what is to stand below the title
    engine::Label& title;
};

// Fills `parent` and keeps pointers from what lies behind. The window is as high as its content.
Dialog AddDialog(engine::SceneObject& parent, float width);

// A text in the middle of the column that wraps.
engine::Label& AddDialogMessage(engine::SceneObject& column);

struct DialogButton {
    engine::Button& button;
    engine::Label& label;
};

// All buttons in a row are equally wide.
engine::SceneObject& AddDialogButtons(engine::SceneObject& column);
DialogButton AddDialogButton(engine::SceneObject& row, ButtonKind kind);

} // namespace ui
