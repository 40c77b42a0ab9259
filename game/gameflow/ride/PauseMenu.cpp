#include "game/gameflow/ride/PauseMenu.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/settings/NewSettingsScreen.h"
#include "game/vehicle/hud/BusHUDController.h"

using namespace engine;
namespace colors = ui::colors;
using ui::ButtonKind;
using ui::Icon;

namespace gameflow {

COMPONENT_CODE(PauseMenu)

// The settings lie over the veil, as a pop-up.
static constexpr const char* pauseScreens = "Pause";

void RegisterPauseScreens() {
    ui::RegisterScreens({.name = pauseScreens,
                         .defaultScreen = ui::screens::settings,
                         .popUp = ui::screens::settings,
                         .screens = {{ui::screens::settings, &ui::NewSettingsScreen::Build}}});
}

bool PauseMenu::IsShowingSettings() const {
    return ui::GetScreenController(pauseScreens)->IsScreenOpened(ui::screens::settings);
}

void PauseMenu::OpenSettings() { OpenSettings(ui::SettingsID::ControlTab); }

void PauseMenu::OpenSettings(ui::SettingsID tab) {
    ui::NewSettingsScreen::RequestTab(tab);
    ui::GetScreenController(pauseScreens)->UpdateScreen(ui::screens::settings, ui::ScreenParameter::OpenAdditive());
}

void PauseMenu::LeaveSettings() {
    ui::GetScreenController(pauseScreens)->UpdateScreen(ui::screens::settings, ui::ScreenParameter::CloseAdditive());
}

static constexpr Vector2 choiceSize{520, ui::controlHeight};

static Button& AddChoice(SceneObject& column, const char* text, ButtonKind kind, Icon icon, Event<>& event) {
    Button& button = ui::AddButton(column, text, kind, icon);
    ui::FixSize(button, choiceSize);
    button.OnClicked.Add(&button, [&event] { event.Raise(); });
    return button;
}

PauseMenu& PauseMenu::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Pause");
    canvas.AddComponent<Canvas>().order = 25; // over all that a ride shows, below pop-ups
    PauseMenu& menu = canvas.AddComponent<PauseMenu>();
    canvas.AddComponent<ui::FocusArea>();
    menu._container = &canvas.AddComponent<CanvasGroup>();
    Image& veil = canvas.AddChild("Veil").AddComponent<Image>();
    menu._veil = &veil;
    veil.GetComponent<RectTransform>()->Stretch();

    LinearLayout& column = ui::AddColumn(canvas, ui::gap);
    column.alignment = ChildAlignment::MiddleCenter;
    column.GetComponent<RectTransform>()->Stretch();
    SceneObject& choices = column.GetObject();
    menu._choices = &choices.AddComponent<CanvasGroup>();
    ui::AddText(choices, "Paused", ui::TextKind::Display, colors::snow);
    menu._wayTxt = &ui::AddLine(choices, "", 34.0f, colors::softSnow, false, HorizontalAlignment::Center);
    menu._routeLine = &ui::AddRouteLine(choices, 700.0f);

    ui::AddMenuKey(AddChoice(choices, "Drive on", ButtonKind::Primary, Icon::Play, menu.OnResume), ui::MenuKey::Yes);
    Button& settings = ui::AddButton(choices, "Settings", ButtonKind::Dark, Icon::Settings);
    ui::FixSize(settings, choiceSize);
    settings.OnClicked.Add(&menu, [&menu] { menu.OpenSettings(); });
    AddChoice(choices, "Back to the road", ButtonKind::Dark, Icon::Route, menu.OnRescue);
    AddChoice(choices, "Start again", ButtonKind::Dark, Icon::Refresh, menu.OnReload);
    AddChoice(choices, "Give up the ride", ButtonKind::Dark, Icon::Home, menu.OnExit);
    ui::AddScreenHolders(canvas, pauseScreens);
    menu._container->Show(false);
    return menu;
}

void PauseMenu::Open(const vehicle::BusHUDController& ride) {
    std::string way = ride._currentDestinationTxt->GetText();
    if (const std::string& distance = ride._distanceTxt->GetText(); distance != "0 m") { // else he is there
        way += " in " + distance;
    }
    if (ride._timerObject->IsActiveSelf()) {
        way += " · " + ride._tripTimerTxt->GetText() + " left";
    }
    _wayTxt->SetText(way);
    _routeLine->SetStops(ride._routeLine->GetStops());
    _routeLine->SetShare(ride._routeLine->GetShare());
    _container->Show(true);
}

void PauseMenu::Close() {
    _container->interactable = false;
    _container->blocksPointers = false;
}

void PauseMenu::EachFrame() {
    constexpr float perSecond = 4.0f;
    const bool isSetting = IsShowingSettings();
    _choices->alpha = isSetting ? 0.0f : 1.0f;                          // they would shine through
    _veil->SetColor(colors::night.WithAlpha(isSetting ? 0.0f : 0.78f)); // he sees what he sets
    if (!_container->blocksPointers) {
        _container->alpha = MoveTowards(_container->alpha, 0.0f, perSecond * Time::GetUnscaledDelta());
    }
}

} // namespace gameflow
