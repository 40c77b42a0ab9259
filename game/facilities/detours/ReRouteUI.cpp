#include "game/facilities/detours/ReRouteUI.h"

#include "engine/scene/Scene.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/FoldsAway.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace colors = ui::colors;
using ui::ButtonKind;
using ui::Icon;

namespace facilities {

COMPONENT_CODE(ReRouteUI)

static std::string GetName(ReRouteType type) {
    switch (type) {
    case ReRouteType::FuelStation:
        return "Fuel Station";
    case ReRouteType::RestStop:
        return "Rest Stop";
    case ReRouteType::WeightCheck:
        return "Weighbridge";
    case ReRouteType::Wash:
        return "Wash";
    default:
        return "";
    }
}

// Choosing the same way once more calls it off.
static std::string GetGamepadKey(ReRouteType type) {
    const ui::RideKey key = type == ReRouteType::FuelStation ? ui::RideKey::WayToFuel
                            : type == ReRouteType::RestStop  ? ui::RideKey::WayToRest
                                                             : ui::RideKey::WayToWash;
    return ui::GetPrint(key, ui::Hands::Gamepad);
}

void ReRouteUI::Initialize(ReRouteType reRouteType, const std::string& message) {
    _selectedReRouteType = reRouteType;
    _description->SetText(message);
    _container->Show(true);
    ShowWay(_way);
}

void ReRouteUI::ShowWay(ReRouteType way) {
    _way = way;
    _navigatingToText->SetText(GetName(way));
    _cancelKey->SetButton(GetGamepadKey(way));
    _cancelContainer->Show(way != ReRouteType::None && !IsAsking());
}

void ReRouteUI::Close() {
    _container->Show(false);
    ShowWay(_way);
}

void ReRouteUI::Confirm() {
    Close();
    OnReRoute.Raise(_selectedReRouteType);
}

namespace {

constexpr float width = 452.0f;

// Between the state of the bus and the pedals, so far from the top.
LinearLayout& AddCard(SceneObject& screen, const char* name, float top, float height, Ref<CanvasGroup>& group) {
    LinearLayout& card = ui::AddGlass(screen, name, true, 16.0f, {24, 18, 24, 20});
    card.GetComponent<RectTransform>()->Place({1, 1}, {-vehicle::hud::margin, -top}, {width, height});
    group = &card.GetObject().AddComponent<CanvasGroup>();
    group->Show(false);
    return card;
}

void AddQuestion(SceneObject& screen, ReRouteUI& prompt) {
    SceneObject& card = AddCard(screen, "Question", 390.0f, 232.0f, prompt._container).GetObject();
    prompt._description = &ui::AddText(card, "", ui::TextKind::Body, colors::snow);
    ui::FixSize(*prompt._description, {width - 48, 88});
    LinearLayout& answers = ui::AddRow(card, 16.0f);
    answers.expandsWidth = true;
    ui::FixSize(answers, {width - 48, ui::controlHeight});
    Button& yes = ui::AddButton(answers.GetObject(), "Yes", ButtonKind::Primary);
    ui::AddMenuKey(yes, ui::MenuKey::Yes);
    yes.OnClicked.Add(&prompt, &ReRouteUI::Confirm);
    Button& no = ui::AddButton(answers.GetObject(), "No", ButtonKind::Dark);
    ui::AddMenuKey(no, ui::MenuKey::No);
    no.OnClicked.Add(&prompt, &ReRouteUI::Close);
    constexpr float toAnswer = 10.0f; // seconds, as he drives meanwhile
    ui::FoldAway(*prompt._container, no, toAnswer);
    vehicle::hud::FitButtons(answers.GetObject());
}

void AddCancelBar(SceneObject& screen, ReRouteUI& prompt) {
    constexpr float belowMirror = 492.0f;
    LinearLayout& bar = AddCard(screen, "Detour", belowMirror, 126.0f, prompt._cancelContainer);
    LinearLayout& row = ui::AddRow(bar.GetObject(), 16.0f);
    row.alignment = ChildAlignment::MiddleLeft;
    ui::FixSize(row, {width - 48, ui::controlHeight});
    ui::AddIcon(row.GetObject(), Icon::Route, 44.0f, colors::sun);
    prompt._navigatingToText = &ui::FillRow(ui::AddLine(row.GetObject(), "", 36.0f, colors::snow));
    Button& cancel = ui::AddIconButton(row.GetObject(), Icon::Close, ButtonKind::Dark);
    cancel.OnClicked.Add(&prompt, &ReRouteUI::RerouteCancel);
    ui::AnswerKeys(cancel, ui::RideKey::CancelWay);
    prompt._cancelKey = &ui::AddEdgeKeyCap(cancel.GetObject(), ui::RideKey::CancelWay);
}

} // namespace

ReRouteUI& ReRouteUI::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Detours");
    canvas.AddComponent<Canvas>().order = 5; // over the HUD
    auto& prompt = canvas.AddComponent<ReRouteUI>();
    prompt._screen = &canvas.AddComponent<CanvasGroup>();
    SceneObject& safe = ui::AddSafeArea(canvas);
    safe.AddComponent<ui::FocusArea>().kind = ui::AreaKind::Aside;
    AddQuestion(safe, prompt);
    AddCancelBar(safe, prompt);
    return prompt;
}

} // namespace facilities
