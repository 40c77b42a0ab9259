#pragma once
// The paper that lies over the road while the bus stands: at pumps, plazas, rest stops and others.
//
//   SceneObject& paper = hud::AddSidePaper(canvas, {.size = window});
//   hud::AddPaperTitle(paper, "Toll plaza").close.OnClicked.Add(&menu, &TollMenu::Close);
//   ui::AddSpace(paper);
//   SceneObject& buttons = hud::AddPaperButtons(paper);
//   ui::AddButton(buttons, "Pay");
//   hud::FitButtons(buttons);

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/ui/Theme.h"

#include <optional>
#include <string>

namespace engine {
class Scene;
}

namespace vehicle::hud {

// Filled from top to bottom. Keys and gamepads reach what is on it.
struct SidePaper {
    static constexpr float highest = 792.0f; // at the usual position, between the next stop and the speed

    engine::Vector2 anchor{1.0f, 0.5f}; // of the screen
    engine::Vector2 position{-40.0f, -22.0f};
    engine::Vector2 size;
    float spacing = 14.0f;
    engine::Vector4 padding{40, 30, 40, 36};
};
engine::SceneObject& AddSidePaper(engine::SceneObject& canvas, const SidePaper& look);

struct PaperTitle {
    engine::Label& text;
    engine::Button& close;
};
PaperTitle AddPaperTitle(engine::SceneObject& paper, std::string text);

// The last thing in a row; Escape and the east button press it, too.
engine::Button& AddCloseButton(engine::SceneObject& row);

// Brings a paper back that the player has put aside; hidden at first. The bus may drive off meanwhile, so it takes no
// focus.
struct FoldedPaper {
    engine::CanvasGroup& group;
    engine::Button& unfold;
};
FoldedPaper AddFoldedPaper(engine::Scene& scene, const char* text, std::optional<ui::Icon> icon = {});
// Over the pedals while he has the road before him, and else in the lower left corner, beside another paper.
void PlaceFoldedPaper(const engine::CanvasGroup& folded, bool isOnTheRoad);

// What the player has, in the upper left corner. For screens on which he pays in cash, and does not drive.
engine::Label& AddPurse(engine::SceneObject& canvas);

// A row at the foot for buttons. Once they have all been added, they are made to fit into it.
engine::SceneObject& AddPaperButtons(engine::SceneObject& paper, float height = 100.0f);
void FitButtons(engine::SceneObject& buttons);

} // namespace vehicle::hud
