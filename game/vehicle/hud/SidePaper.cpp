#include "game/vehicle/hud/SidePaper.h"

#include "engine/scene/Scene.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"

using namespace engine;

namespace vehicle {

static constexpr float titleHeight = 72.0f;

SceneObject& hud::AddSidePaper(SceneObject& canvas, const SidePaper& look) {
    Image& panel = ui::AddPanel(ui::AddSafeArea(canvas), "Paper", ui::PanelKind::Window);
    panel.GetComponent<RectTransform>()->Place(look.anchor, look.position, look.size);
    SlideFrom(panel, look.anchor.x > 0.5f ? ui::originDirection::right : ui::originDirection::left);
    SceneObject& paper = panel.GetObject();
    paper.AddComponent<ui::FocusArea>().kind = ui::AreaKind::OverRoad;
    LinearLayout& column = paper.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = look.spacing;
    column.padding = look.padding;
    return paper;
}

hud::PaperTitle hud::AddPaperTitle(SceneObject& paper, std::string text) {
    LinearLayout& row = ui::AddRow(paper, 16.0f);
    row.alignment = ChildAlignment::MiddleLeft;
    ui::FixHeight(row, titleHeight);
    Label& title = ui::FillRow(ui::AddLine(row.GetObject(), std::move(text), 50.0f, ui::colors::ink));
    return {title, AddCloseButton(row.GetObject())};
}

Button& hud::AddCloseButton(SceneObject& row) {
    ui::AddKeyCap(row, ui::RideKey::Close);
    Button& close = ui::AddIconButton(row, ui::Icon::Close, ui::ButtonKind::Quiet, titleHeight);
    ui::AnswerKeys(close, ui::RideKey::Close);
    return close;
}

hud::FoldedPaper hud::AddFoldedPaper(Scene& scene, const char* text, std::optional<ui::Icon> icon) {
    constexpr int order = 9; // over the HUD, below the pause
    SceneObject& place = scene.AddObject(text);
    place.AddComponent<Canvas>().order = order;
    CanvasGroup& group = place.AddComponent<CanvasGroup>();
    Button& unfold = ui::AddButton(ui::AddSafeArea(place), text, ui::ButtonKind::Dark, icon);
    ui::AnswerKeys(unfold, ui::RideKey::ReopenOffer).isAnswer = true;
    ui::AddKeyCap(unfold.GetObject(), ui::RideKey::ReopenOffer);
    unfold.OnClicked.Add(&unfold, &ui::FocusArea::Expect);
    PlaceFoldedPaper(group, true);
    group.Show(false);
    return {group, unfold};
}

void hud::PlaceFoldedPaper(const CanvasGroup& folded, bool isOnTheRoad) {
    constexpr Vector2 size{360.0f, ui::controlHeight};
    constexpr float overPedals = 316.0f;
    RectTransform& button = *folded.GetComponentInChildren<Button>(true)->GetComponent<RectTransform>();
    isOnTheRoad ? button.Place({1, 0}, {-margin, overPedals}, size) : button.Place({0, 0}, {margin, margin}, size);
}

Label& hud::AddPurse(SceneObject& canvas) {
    const ui::Counter cash = ui::AddCounter(ui::AddSafeArea(canvas), ui::Icon::Cash, "0");
    cash.object.GetComponent<RectTransform>()->Place({0, 1}, {margin, -topMargin}, {300, 72});
    cash.object.AddComponent<LayoutElement>().smallestSize.x = 300;
    cash.object.AddComponent<SizeFitter>().fitsWidth = true; // a rich company needs more room
    return cash.amount;
}

SceneObject& hud::AddPaperButtons(SceneObject& paper, float height) {
    LinearLayout& row = ui::AddRow(paper, 16.0f);
    row.expandsWidth = true;
    ui::FixHeight(row, height);
    return row.GetObject();
}

void hud::FitButtons(SceneObject& buttons) {
    for (const Ref<Button>& button : buttons.GetComponentsInChildren<Button>(true)) {
        ui::FitIntoRow(*button);
    }
}

} // namespace vehicle
