#include "game/facilities/care/TowServiceUI.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace colors = ui::colors;
using ui::ButtonKind;
using ui::Icon;

namespace facilities {

COMPONENT_CODE(TowServiceUI)

void TowServiceUI::WhenCreated() {
    _respawnCard.button->OnClicked.Add(this, [this] { Choose(TowChoice::Respawn); });
    _recoverCard.button->OnClicked.Add(this, [this] { Choose(TowChoice::RecoverCash); });
    _recoverAdButton->OnClicked.Add(this, [this] { Choose(TowChoice::RecoverAd); });
}

static void EnableCard(const TowServiceUI::Card& card, bool isEnabled) {
    constexpr float disabledAlpha = 0.45f;
    card.group->alpha = isEnabled ? 1.0f : disabledAlpha;
    card.group->interactable = isEnabled;
}

void TowServiceUI::Open(const Options& options) {
    _respawnCard.body->SetText(options.canRespawn ? "Put the bus back on the nearest safe road, facing the right way."
                                                  : "No road nearby.");
    options.respawnCost < 1 ? ui::SetOffer(*_respawnCard.button, "FREE TOW")
                            : SetOffer(*_respawnCard.button, "", ui::Cost{Icon::Cash, options.respawnCost});
    const bool canRecover = options.recoverRefusal.empty();
    _recoverCard.body->SetText(canRecover
                                   ? Format("Take the bus to the nearest Fuel / Repair station, {0}.", options.station)
                                   : options.recoverRefusal);
    SetOffer(*_recoverCard.button, "", ui::Cost{Icon::Cash, options.recoverCost});
    EnableCard(_respawnCard, options.canRespawn);
    EnableCard(_recoverCard, canRecover);
    _recoverAdButton->GetObject().SetActive(options.recoverAdAvailable);
    _isOpen = true;
    _container->Show(true);
}

void TowServiceUI::Choose(TowChoice choice) {
    if (std::exchange(_isOpen, false)) {
        _container->Show(false);
        OnChosen.Raise(choice);
    }
}

void TowServiceUI::Close() {
    if (std::exchange(_isOpen, false)) {
        _container->Show(false);
        OnClosed.Raise();
    }
}

namespace {

constexpr Vector2 window{1172.0f, 660.0f};
constexpr Vector2 cardSize{530.0f, 396.0f};
constexpr float inner = cardSize.x - 56.0f;

// With a row for its buttons.
SceneObject& AddCard(SceneObject& row, TowServiceUI::Card& card, const char* name, Icon icon, Color color,
                     ButtonKind kind) {
    Image& panel = ui::AddPanel(row, name, ui::PanelKind::Card);
    ui::FixSize(panel, cardSize);
    card.group = &panel.GetObject().AddComponent<CanvasGroup>();
    LinearLayout& column = panel.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 14.0f;
    column.padding = {28, 26, 28, 28};
    LinearLayout& title = ui::AddRow(panel.GetObject(), 18.0f);
    title.alignment = ChildAlignment::MiddleLeft;
    ui::FixSize(title, {inner, 84});
    ui::AddIcon(title.GetObject(), icon, 76.0f, color);
    ui::FillRow(ui::AddLine(title.GetObject(), name, 46.0f, colors::ink));
    card.body = &ui::AddText(panel.GetObject(), "", ui::TextKind::Body, colors::softInk);
    ui::AddSpace(panel.GetObject());
    LinearLayout& buttons = ui::AddRow(panel.GetObject(), 14.0f);
    buttons.expandsWidth = true;
    ui::FixSize(buttons, {inner, 100.0f});
    SceneObject& foot = buttons.GetObject();
    card.button =
        &ui::AddButton(foot, "0", kind, kind == ButtonKind::Primary ? std::optional(Icon::Cash) : std::nullopt);
    return foot;
}

} // namespace

TowServiceUI& TowServiceUI::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Tow Screen");
    canvas.AddComponent<Canvas>().order = 10; // over the HUD, below the pause
    auto& screen = canvas.AddComponent<TowServiceUI>();
    canvas.AddComponent<ui::FocusArea>().kind = ui::AreaKind::OverRoad;
    screen._container = &canvas.AddComponent<CanvasGroup>();
    Image& shade = canvas.AddChild("Shade").AddComponent<Image>();
    shade.SetColor(colors::night.WithAlpha(0.6f));
    shade.GetComponent<RectTransform>()->Stretch();
    SceneObject& safe = ui::AddSafeArea(canvas);

    Image& paper = ui::AddPanel(safe, "Paper", ui::PanelKind::Window);
    paper.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, window);
    LinearLayout& column = paper.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 22.0f;
    column.padding = {44, 32, 44, 44};
    vehicle::hud::AddPaperTitle(paper.GetObject(), "Tow service").close.OnClicked.Add(&screen, &TowServiceUI::Close);

    LinearLayout& cards = ui::AddRow(paper.GetObject(), 24.0f);
    ui::FixSize(cards, {window.x - 88, cardSize.y});
    AddCard(cards.GetObject(), screen._respawnCard, "Respawn", Icon::Route, colors::leaf, ButtonKind::Good);
    SceneObject& recover =
        AddCard(cards.GetObject(), screen._recoverCard, "Recover", Icon::Wrench, colors::sky, ButtonKind::Primary);
    screen._recoverAdButton = &ui::AddButton(recover, "Free", ButtonKind::Info, Icon::Ad);
    screen._recoverAdButton->GetObject().SetSiblingIndex(0); // on the way from the free tow to the price
    ui::AddText(paper.GetObject(), "Towing does not change Bus Condition.", ui::TextKind::Body, colors::softInk);
    ui::AddMenuKey(*screen._respawnCard.button, ui::MenuKey::Yes);
    screen._container->Show(false);
    return screen;
}

} // namespace facilities
