#include "game/gameflow/tutorial/GearSelectionScreen.h"

#include "engine/ui/UiTweens.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;
using foundation::SettingsSaveData;
using foundation::TransmissionMode;

namespace gameflow {

COMPONENT_CODE(GearSelectionScreen)

static GearSelectionScreen::Card AddCard(SceneObject& row, TransmissionMode mode, Icon icon, const char* name,
                                         const char* text) {
    constexpr Vector2 size{440, 440};
    GearSelectionScreen::Card card;
    card.mode = mode;
    Image& panel = AddPanel(row, name, PanelKind::Card);
    FixSize(panel, size);
    SceneObject& object = panel.GetObject();
    card.button = &object.AddComponent<Button>();
    Image& ring = object.AddChild("Chosen").AddComponent<Image>();
    ring.takesPointers = false;
    ring.box = {.radius = panel.box.radius + 8, .ring = 9};
    ring.SetColor(colors::sun);
    ring.GetComponent<RectTransform>()->Stretch(-8, -8, -8, -8);
    card.ring = &ring.GetObject();
    AddIcon(object, icon, 150, colors::sky).GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -46}, {150, 150});
    AddLine(object, name, 44, colors::ink, true, HorizontalAlignment::Center)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0}, {0, 140}, {size.x - 40, 60});
    Label& words = AddText(object, text, TextKind::Body, colors::softInk);
    TextStyle style = words.GetStyle();
    style.horizontal = HorizontalAlignment::Center;
    style.size = 30;
    words.SetStyle(style);
    words.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 34}, {size.x - 60, 96});
    return card;
}

void GearSelectionScreen::Build(SceneObject& root) {
    GearSelectionScreen& screen = root.AddComponent<GearSelectionScreen>();
    Image& shade = root.AddChild("Shade").AddComponent<Image>();
    shade.GetComponent<RectTransform>()->Stretch();
    shade.SetColor(colors::night.WithAlpha(0.6f));
    AddLine(root, "How do you like to drive?", 60, colors::snow, true, HorizontalAlignment::Center)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0.5f}, {0, 330}, {1200, 80});
    LinearLayout& cards = AddRow(root, 48);
    cards.alignment = ChildAlignment::MiddleCenter;
    cards.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 20}, {1000, 460});
    screen._gearOptionSelector = {AddCard(cards.GetObject(), TransmissionMode::Manual, Icon::Wrench, "Manual",
                                          "You push the knob forward and back yourself"),
                                  AddCard(cards.GetObject(), TransmissionMode::Automatic, Icon::Engine, "Automatic",
                                          "The bus changes its gears for you")};
    screen._confirmBtn = &AddButton(root, "Confirm", ButtonKind::Primary, Icon::Check);
    screen._confirmBtn->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, -310}, {420, 104});
    AddMenuKey(*screen._confirmBtn, MenuKey::Yes);
}

void GearSelectionScreen::OnInit() {
    CanvasScreen::OnInit();
    for (const Card& card : _gearOptionSelector) {
        card.button->OnClicked.Add(this, [this, mode = card.mode] { Choose(mode); });
    }
    _confirmBtn->OnClicked.Add(this, &GearSelectionScreen::Confirm);
}

// The present gearbox is chosen at first: a newcomer who just confirms keeps one that changes its gears itself.
void GearSelectionScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    Choose(SettingsSaveData::Instance()->transmissionMode);
}

void GearSelectionScreen::Choose(TransmissionMode mode) {
    _chosen = mode;
    for (const Card& card : _gearOptionSelector) {
        const bool isChosen = card.mode == mode;
        card.ring->SetActive(isChosen);
        ScaleTo(card.button->GetObject(), Vector3::One() * (isChosen ? 1.1f : 1.0f), 0.25f)
            .SetEase(isChosen ? Ease::InBack : Ease::OutBack)
            .SetUnscaled();
    }
}

void GearSelectionScreen::Confirm() {
    SettingsSaveData::Change([this](SettingsSaveData& settings) { settings.transmissionMode = _chosen; });
    Leave();
}

} // namespace gameflow
