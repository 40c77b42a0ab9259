// Builds the HUD of a ride, from the upper left to the lower right.

#include "game/vehicle/hud/RideHud.h"

#include "engine/scene/Scene.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/HandsText.h"
#include "game/ui/ride/HoldButton.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/BoardingScreenController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/CameraUIController.h"
#include "game/vehicle/hud/CityWelcome.h"
#include "game/vehicle/hud/CruiseControlManager.h"
#include "game/vehicle/hud/DriveOffHelp.h"
#include "game/vehicle/hud/DrivingControls.h"
#include "game/vehicle/hud/GPSInfoUI.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/MirrorController.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/RoundMap.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "game/vehicle/hud/TimerController.h"
#include "game/vehicle/mirrors/MirrorRefereces.h"

using namespace engine;
namespace colors = ui::colors;
using ui::ButtonKind;
using ui::Icon;

namespace vehicle {

// --- Shared by its parts ---

static constexpr float topGap = 16.0f;
static constexpr Vector2 topButtons{192, 88}; // for the view and the pause

Image& hud::AddBox(SceneObject& parent, Vector2 anchor, Vector2 position, Vector2 size, const BoxStyle& box,
                   Color color) {
    Image& image = parent.AddChild("Box").AddComponent<Image>();
    image.takesPointers = false;
    image.box = box;
    image.SetColor(color);
    image.GetComponent<RectTransform>()->Place(anchor, position, size).SetPivot({0.5f, 0.5f});
    return image;
}

void hud::SlideFrom(Component& panel, ui::originDirection edge) {
    constexpr float seconds = 0.25f;
    constexpr float distance = 160.0f;
    ui::UIElement& element = panel.GetObject().AddComponent<ui::UIElement>();
    element.origin = edge;
    element.outDistance = distance;
    element.movementDuration = seconds;
    element.alphaDuration = seconds;
}

void hud::SlidePanelsIn(SceneObject& screen) {
    ui::TweenBase::groupTransition(screen.GetComponentsInChildren<ui::UIElement>(true), ui::transitionType::moveIn);
}

Button& hud::AddSwitch(SceneObject& parent, HUDController& hud, const SwitchDesign& design) {
    Button& button = ui::AddIconButton(parent, design.icon, ButtonKind::Dark, switchSize);
    if (design.key) {
        ui::AddEdgeKeyCap(button.GetObject(), *design.key);
    }
    hud.AddSwitch(*button.GetObject().GetChild(0).GetComponent<Image>(), design.lit, design.isOn);
    NameSwitch(button, design.name);
    return button;
}

void hud::NameSwitch(Button& button, std::string name) {
    SceneObject& object = button.GetObject();
    const Ref<GridLayout> drawer = object.GetParent()->GetComponent<GridLayout>();
    if (!drawer) {
        ui::NameForRing(button, std::move(name));
        return;
    }
    constexpr float iconSize = 36.0f;
    LinearLayout& face = *button.GetComponent<LinearLayout>();
    face.isVertical = true;
    face.spacing = 0.0f;
    face.alignment = ChildAlignment::LowerCenter; // clear of the key cap on its edge
    ui::FixSize(*object.GetChild(0).GetComponent<Image>(), {iconSize, iconSize});
    Label& label = ui::AddLine(object, std::move(name), 23.0f, colors::snow, true, HorizontalAlignment::Center);
    ui::FixSize(label, {drawer->cellSize.x - 12.0f, 28.0f});
    ui::ShrinkToFit(label);
}

Button& hud::AddViewButton(SceneObject& parent, HUDController& hud) {
    Button& view = ui::AddIconButton(parent, Icon::Camera, ButtonKind::Dark);
    view.OnClicked.Add(&hud, [&hud] { hud.OnViewClicked.Raise(); });
    ui::AddEdgeKeyCap(view.GetObject(), ui::RideKey::View, ui::CapSide::Below);
    ui::AddHold(view, ui::RideKey::View);
    return view;
}

Button& hud::AddTopButton(SceneObject& screen, Icon icon, int place) {
    const float step = topButtons.y + topGap;
    Button& button = ui::AddIconButton(screen, icon, ButtonKind::Dark);
    button.GetComponent<RectTransform>()->Place(
        {1, 1}, {-margin - topButtons.x - topGap - step * static_cast<float>(place - 1), -topMargin},
        {topButtons.y, topButtons.y});
    SlideFrom(button, ui::originDirection::up);
    return button;
}

namespace {

// --- Upper edge ---

void AddNextStop(SceneObject& screen, BusHUDController& way) {
    constexpr float width = 800.0f;
    constexpr float inner = width - 64;
    LinearLayout& panel = ui::AddGlass(screen, "Next Stop", true, 0.0f, {32, 12, 32, 10});
    panel.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -hud::topMargin}, {width, 132});
    way._wayGroup = &panel.GetObject().AddComponent<CanvasGroup>();
    LinearLayout& names = ui::AddRow(panel.GetObject(), 18.0f);
    ui::FixSize(names, {inner, 62});
    hud::SlideFrom(panel, ui::originDirection::up);
    ui::AddIcon(names.GetObject(), Icon::Pin, 44.0f, colors::sun);
    way._currentDestinationTxt = &ui::FillRow(ui::AddLine(names.GetObject(), "", 44.0f, colors::snow));
    way._distanceTxt = &ui::AddLine(names.GetObject(), "", 50.0f, colors::sun);

    LinearLayout& line = ui::AddRow(panel.GetObject(), 22.0f);
    ui::FixSize(line, {inner, 50});
    way._routeLine = &ui::AddRouteLine(line.GetObject(), 480.0f);
    way._routeLine->GetComponent<LayoutElement>()->flexibleSize.x = 1.0f; // up to the time, if there is one
    way._tripProgressTxt = &ui::AddLine(line.GetObject(), "0 %", 32.0f, colors::softSnow);
    way._tripTimerTxt = &ui::AddFact(line.GetObject(), Icon::Clock, "", colors::softSnow, colors::snow, 32.0f);
    way._timerObject = way._tripTimerTxt->GetObject().GetParent();
}

// The button for the view, which leads back from there, gives him the wheel, too: he knows before he presses it.
void AddFilmHint(SceneObject& screen, BusHUDController& way) {
    LinearLayout& chip = ui::AddGlass(screen, "Film Hint", false, 16.0f, {28, 12, 28, 12});
    chip.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    chip.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, hud::margin}, {700, 64});
    ui::AddIcon(chip.GetObject(), Icon::Steering, 36.0f, colors::sun);
    ui::SayForHands(ui::AddLine(chip.GetObject(), " ", 32.0f, colors::snow),
                    "Tap, steer or brake to take the wheel again",
                    "Steer, brake or press {View} to take the wheel again");
    way._filmHint = &chip.GetObject().AddComponent<CanvasGroup>();
    way._filmHint->ignoresParentGroups = true;
    way._filmHint->Show(false);
}

void AddTopButtons(SceneObject& screen, HUDController& hud) {
    LinearLayout& buttons = ui::AddRow(screen, topGap);
    buttons.GetComponent<RectTransform>()->Place({1, 1}, {-hud::margin, -hud::topMargin}, topButtons);
    hud::SlideFrom(buttons, ui::originDirection::up);
    hud::AddViewButton(buttons.GetObject(), hud);
    Button& pause = ui::AddIconButton(buttons.GetObject(), Icon::Pause, ButtonKind::Dark);
    pause.OnClicked.Add(&hud, [&hud] { hud.OnPauseClicked.Raise(); });
    ui::AddEdgeKeyCap(pause.GetObject(), ui::RideKey::Pause, ui::CapSide::Below);
}

// --- How the bus is; the card opens the seat map ---

void AddStatsBar(SceneObject& card, HUDController& hud, BusStatUIType type, Icon icon) {
    ui::ConditionBar& bar = ui::AddCondition(card, icon, 1.0f, 100.0f);
    BusStatsFillBar& stats = bar.GetObject().AddComponent<BusStatsFillBar>();
    stats.busStatUIType = type;
    hud._busStatsFillbars.push_back(&stats);
}

void AddBusCard(SceneObject& screen, HUDController& hud, BusHUDController& way) {
    constexpr Vector2 size{192, 206};
    constexpr float belowButtons = 154.0f; // and their key caps
    LinearLayout& card = ui::AddGlass(screen, "Bus", true, 10.0f, {22, 18, 22, 14});
    card.GetComponent<RectTransform>()->Place({1, 1}, {-hud::margin, -belowButtons}, size);
    hud::SlideFrom(card, ui::originDirection::right);
    way._passengersTxt = &ui::AddFact(card.GetObject(), Icon::People, "", colors::snow, colors::snow, 31.0f);
    AddStatsBar(card.GetObject(), hud, BusStatUIType::Fuel, Icon::Fuel);
    AddStatsBar(card.GetObject(), hud, BusStatUIType::Health, Icon::Wrench);
    AddStatsBar(card.GetObject(), hud, BusStatUIType::Comfort, Icon::Star);
    Button& button = card.GetObject().AddComponent<Button>();
    button.disabledColor = button.normalColor; // it tells how the bus is whether it leads anywhere or not
    way._passengerContainerButton = &button;
    button.OnClicked.Add(&way, &BusHUDController::TogglePassengerDetails);
    ui::AddEdgeKeyCap(card.GetObject(), ui::RideKey::Seats, ui::CapSide::Below);
    ui::AnswerKeys(button, ui::RideKey::Seats);

    Image& paper = ui::AddPanel(screen, "Seat Map", ui::PanelKind::Card);
    paper.GetComponent<RectTransform>()->Place({1, 1}, {-hud::margin, -belowButtons - size.y - 40}, {560, 227});
    paper.GetObject().AddComponent<LinearLayout>().padding = {20, 20, 20, 20};
    way._passengerDetailsController = &AddSeatMap(paper.GetObject(), 520.0f);
    way._passengerDetailsController->panel = &SlideInOptionsUI::Add(paper.GetObject(), {80, 0});
    way._passengerDetailsController->panel->AnswerWayOut(button);
}

// --- Before the ride ---

void AddIgnition(SceneObject& screen, HUDController& hud) {
    SceneObject& place = screen.AddChild("Ignition");
    place.AddComponent<RectTransform>().Place({0.5f, 0}, {0, 72}, {520, 120});
    hud._engineStartContainer = &place.AddComponent<CanvasGroup>();
    Button& start = ui::AddButton(place, "Start engine", ButtonKind::Primary, Icon::Engine);
    start.GetComponent<RectTransform>()->Stretch();
    ui::AddKeyCap(start.GetObject(), ui::RideKey::Engine); // the bus itself obeys these
    ui::AnswerKeys(start, Key::Enter, GamepadButton::South);
    start.OnClicked.Add(&hud, &HUDController::StartEngine);
}

SceneObject& AddGroup(SceneObject& parent, const char* name, Ref<CanvasGroup>& group) {
    SceneObject& object = parent.AddChild(name);
    object.AddComponent<RectTransform>().Stretch();
    group = &object.AddComponent<CanvasGroup>();
    return object;
}

} // namespace

HUDController& AddRideHud(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Ride HUD");
    canvas.AddComponent<Canvas>();
    HUDController& hud = canvas.AddComponent<HUDController>();
    BusHUDController& way = canvas.AddComponent<BusHUDController>();
    canvas.AddComponent<DriveOffHelp>();
    hud._container = &canvas.AddComponent<CanvasGroup>();
    SceneObject& safe = ui::AddSafeArea(canvas);

    SceneObject& road = AddGroup(safe, "Driving", way._canvasGroup);
    SceneObject& screen = AddGroup(road, "Controls", hud._hudCanvasGroup);
    screen.AddComponent<ui::FocusArea>().kind = ui::AreaKind::Aside; // from the drawer gamepads reach all of it
    hud::SlideFrom(AddRoundMap(screen), ui::originDirection::left);
    AddNextStop(screen, way);
    AddFilmHint(screen, way);
    AddTopButtons(screen, hud);
    AddBusCard(screen, hud, way);
    const HudPlaces places{hud, screen, AddDrivingControls(screen, hud, way)};
    MirrorController::Add(places);
    CameraUIController::Add(places);
    OnRideHudMade.Raise(places);

    AddIgnition(safe, hud);
    way._boardingScreenController = &BoardingScreenController::Add(safe, hud);
    AddCityWelcome(canvas, safe);
    canvas.AddComponent<TimerController>();
    hud.SetHUDStatus(HUDStatus::HideAll);
    return hud;
}

void BeginRide(HUDController& hud, VehicleController& bus, const RideInfo& ride) {
    hud.Init(bus);
    hud.GetComponent<CruiseControlManager>()->Init(bus);
    hud.GetComponent<MirrorController>()->Initialize(*bus.GetComponent<PlayerVehicleManager>()->mirrorReference);
    hud.GetComponent<BusHUDController>()->Initialize(ride);
    hud.GetComponentInChildren<GPSInfoUI>(true)->Init(
        {.from = ride.source, .destination = ride.destination, .currentCash = ride.cash});
}

} // namespace vehicle
