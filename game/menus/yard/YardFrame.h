#pragma once
// YardFrame: what screens about a bus have in common: it stands in the hall, with a carousel of cards below it and a
// paper beside it.

#include "game/ui/buttons/CardButtonsSelector.h"
#include "game/ui/screens/CanvasScreen.h"

namespace country {
class MapMenu;
}

namespace menus {

struct YardFrame {
    ui::CardButtonsSelector& cards; // without anything on its sample yet
    engine::SceneObject& paper;     // a column
};

// Papers and what stands on them are made for a screen of this height: on a lower one, all of it becomes smaller.
class PaperRoom : public engine::Component {
    COMPONENT(PaperRoom, Component)

public:
    static constexpr float lowest = 1080.0f;

private:
    void WhenEnabled() { EachLateFrame(); }
    void EachLateFrame();
};

// At the right edge, under the balances: a column.
engine::SceneObject& AddYardPaper(engine::SceneObject& root);
// The map of the country behind a screen with such a paper, in the part of the picture that it leaves free.
country::MapMenu& OpenMapBesidePaper(const ui::CanvasScreen& screen);
// What a screen is called, beside its way back, legible over bright houses.
engine::Label& AddYardTitle(engine::SceneObject& bar, std::string title);
// The night comes up from the foot of the yard; `strength` of 1 is as dark as it gets.
void AddNightfall(engine::SceneObject& root, float height, float strength);

// Both, with cards before the bus.
YardFrame AddYardFrame(ui::CanvasScreen& screen, engine::Vector2 cardSize);
// The part of the picture that it leaves free, in shares from its bottom left.
engine::Rect GetFreeRoom(const ui::CanvasScreen& screen);
// When such a screen opens. YardCamera::ShowYardWithOwnBus() is the way back.
void ShowBusInFrame(const ui::CanvasScreen& screen);

} // namespace menus
