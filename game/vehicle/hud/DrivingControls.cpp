#include "game/vehicle/hud/DrivingControls.h"

#include "engine/assets/Resources.h"
#include "engine/vehicle/OnScreenControls.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/FoldsAway.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/AmenitiesOptionsUI.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/CabinLightController.h"
#include "game/vehicle/hud/CruiseControlManager.h"
#include "game/vehicle/hud/GearKnob.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/HudSpriteLoader.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SettingsMenuReference.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/vehicle/input/AcceleratorInputController.h"
#include "game/vehicle/input/BrakeFoot.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"

using namespace engine;
namespace colors = ui::colors;
using ui::ButtonKind;
using ui::Icon;

namespace vehicle {

namespace {

using hud::AddSwitch;
using hud::SwitchDesign;
using hud::switchSize;
constexpr float switchGap = 16.0f;
constexpr float switchFoot = 24.0f; // above the lower edge of the screen
constexpr float wheelSize = 340.0f;

Ref<VehicleLights> GetLights(VehicleController& bus) { return bus.GetComponent<VehicleLights>(); }

// --- Speed ---

void AddSpeed(SceneObject& row, HUDController& hud, BusHUDController& way) {
    constexpr float size = 204.0f;
    const ui::Gauge gauge = ui::AddGauge(row, "km/h", size);
    Image& plate = *gauge.object.GetComponent<Image>();
    ui::FixSize(plate, {size, size});
    plate.box.top = colors::night; // nothing shines through what is read at a glance
    plate.box.bottom = ui::Shade(colors::night, 0.8f);
    plate.box.shadowSize = 16.0f;
    Image& revolutions = gauge.object.AddChild("Revolutions").AddComponent<Image>();
    revolutions.GetComponent<RectTransform>()->Stretch(4, 4, 4, 4); // around the ring of the speed
    revolutions.takesPointers = false;
    revolutions.box = {.radius = size / 2, .ring = 7.0f};
    revolutions.kind = ImageKind::Filled;
    revolutions.fillMethod = FillMethod::Radial;
    hud._rpmFillbar = &revolutions;
    const auto place = [](Label& label, float textSize, float height) {
        TextStyle style = label.GetStyle();
        style.size = textSize;
        label.SetStyle(style);
        label.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, height}, {size, textSize * 1.25f});
    };
    place(gauge.number, 82.0f, 22.0f);
    place(gauge.unit, 27.0f, -28.0f);
    Label& gear = ui::AddLine(gauge.object, "N", 34.0f, colors::sun, true, HorizontalAlignment::Center);
    place(gear, 34.0f, -62.0f);
    ui::SpeedSign& sign = ui::AddSpeedSign(gauge.object, 0, 78.0f);
    sign.GetComponent<RectTransform>()->Place({1, 1}, {16, 10}, {78, 78});
    hud._speedText = &gauge.number;
    hud._speedRing = &gauge.ring;
    hud._gearNumberTxt = &gear;
    way._speedLimitSign = &sign;
    way._speedometerHighLighter = &gauge.ring;
}

// --- Switches ---

// One that the bus itself reads, as it reads keys.
Ref<OnScreenButton> AddDrivingSwitch(SceneObject& parent, HUDController& hud, const SwitchDesign& design) {
    return &AddSwitch(parent, hud, design).GetObject().AddComponent<OnScreenButton>();
}

// One for what others do, who may have a question then.
Button& AddRequest(SceneObject& drawer, Icon icon, const char* name, ui::RideKey key, Event<>& request) {
    Button& button = ui::AddIconButton(drawer, icon, ButtonKind::Dark, switchSize);
    ui::AddEdgeKeyCap(button.GetObject(), key);
    hud::NameSwitch(button, name);
    button.OnClicked.Add(&button, &ui::FocusArea::Expect);
    button.OnClicked.Add(&button, [&request] { request.Raise(); });
    return button;
}

SceneObject& AddDrawerGlass(SceneObject& screen) {
    constexpr Vector2 cell{116, 88};   // with room for names, and beside the wheel for thumbs
    constexpr Vector2 between{12, 32}; // with room for key caps
    constexpr Vector4 padding{18, 18, 18, 34};
    constexpr float right = -174.0f; // of the screen's middle, where the cruise control is set
    Image& glass = ui::AddPanel(screen, "Drawer", ui::PanelKind::Glass);
    RectTransform& place = *glass.GetComponent<RectTransform>();
    place.Place({0.5f, 0}, {}, {}).SetPivot({1, 0});
    place.SetAnchoredPosition({right, switchFoot + switchSize + 44});
    SizeFitter& fitter = glass.GetObject().AddComponent<SizeFitter>();
    fitter.fitsWidth = fitter.fitsHeight = true;
    GridLayout& grid = glass.GetObject().AddComponent<GridLayout>();
    grid.cellSize = cell;
    grid.spacing = between;
    grid.columns = 3;
    grid.padding = padding;
    return glass.GetObject();
}

// What is rarely used, above the switch that opens it. First comes what a gamepad must reach soon, as the bus rolls on
// meanwhile: all others have it on the screen.
CanvasGroup& AddDrawer(SceneObject& screen, HUDController& hud, CustomMobileVehicleInputProvider& provider,
                       Button& opener) {
    SceneObject& drawer = AddDrawerGlass(screen);
    AddRequest(drawer, Icon::Fuel, "Way to fuel", ui::RideKey::WayToFuel, hud.OnFuelClicked);
    AddRequest(drawer, Icon::Food, "Way to rest", ui::RideKey::WayToRest, hud.OnRestClicked);
    provider.engineStartStopButton =
        AddDrivingSwitch(drawer, hud,
                         {Icon::Engine, "Engine", ui::RideKey::Engine, colors::leaf,
                          [](VehicleController& bus) { return bus.engine.IsIgnitionOn(); }});
    AddSwitch(drawer, hud,
              {Icon::Brake, "Handbrake", ui::RideKey::Handbrake, colors::berry,
               [](VehicleController& bus) { return bus.input.values.handbrake > 0.5f; }})
        .OnClicked.Add(&hud, &HUDController::ToggleHandbrake);
    provider.cruiseControlButton = AddDrivingSwitch(
        drawer, hud, {Icon::Speed, "Cruise", ui::RideKey::Cruise, colors::leaf, [](VehicleController& bus) {
                          const Ref<CruiseControl> cruise = bus.GetComponent<CruiseControl>();
                          return cruise && cruise->IsOn();
                      }});
    Button& cabin = ui::AddIconButton(drawer, Icon::Sun, ButtonKind::Dark, switchSize);
    ui::AddEdgeKeyCap(cabin.GetObject(), ui::RideKey::CabinLight);
    ui::AnswerKeys(cabin, ui::RideKey::CabinLight).opener = &opener;
    hud::NameSwitch(cabin, "Cabin light");
    hud.cabinLight = &CabinLightController::Add(cabin);
    Button& wipers =
        AddSwitch(drawer, hud, {Icon::Wiper, "Wipers", ui::RideKey::Wipers, colors::sun, [](VehicleController& bus) {
                                    return bus.GetComponent<PlayerVehicleManager>()->wiperReference->IsOn();
                                }});
    ui::AnswerKeys(wipers, ui::RideKey::Wipers).opener = &opener;
    hud.GetObject().AddComponent<WiperController>()._buttons.emplace_back(&wipers);
    provider.hazardLightsButton =
        AddDrivingSwitch(drawer, hud,
                         {Icon::Warning, "Hazards", ui::RideKey::Hazards, colors::berry,
                          [](VehicleController& bus) { return GetLights(bus)->AreHazardLightsOn(); }});
    Button& tow = AddRequest(drawer, Icon::Wrench, "Tow", ui::RideKey::Tow, hud.OnTowClicked);
    ui::AnswerKeys(tow, ui::RideKey::Tow).opener = &opener;
    Button& wash = AddRequest(drawer, Icon::Wash, "Way to wash", ui::RideKey::WayToWash, hud.OnWashClicked);
    ui::AnswerKeys(wash, ui::RideKey::WayToWash).opener = &opener;
    drawer.AddComponent<ui::FocusArea>().kind = ui::AreaKind::Drawer;
    return drawer.AddComponent<CanvasGroup>();
}

// And close it again, by the key that closes everything, too.
void LetOpen(Button& opener, CanvasGroup& drawer) {
    SlideInOptionsUI& options = SlideInOptionsUI::Add(drawer.GetObject(), {0, -80});
    ui::AddEdgeKeyCap(opener.GetObject(), ui::RideKey::Drawer);
    const std::string wayOut = ui::GetPrint(ui::RideKey::Close, ui::Hands::Gamepad);
    SceneObject& wayOutCap = ui::AddEdgeKeyCap(opener.GetObject(), "", wayOut).GetObject();
    wayOutCap.SetActive(false);
    ui::AnswerKeys(opener, ui::RideKey::Drawer);
    options.AnswerWayOut(opener);
    opener.OnClicked.Add(&options, &SlideInOptionsUI::Toggle);
    options.OnToggled.Add(&options, [&wayOutCap](bool isOpen) { wayOutCap.SetActive(isOpen); });
    ui::FoldAway(drawer, opener);
}

void AddDoorSwitch(SceneObject& row, BusHUDController& way) {
    DoorButton& door = AddDoorButton(row, switchSize);
    ui::AddEdgeKeyCap(door.GetObject(), ui::RideKey::Doors);
    ui::AnswerKeys(*door.GetComponent<Button>(), ui::RideKey::Doors);
    door.GetComponent<Button>()->OnClicked.Add(&way, &BusHUDController::OnDoorButtonClicked);
    way._doorBtn = &door;
    way._doorBtnEvent = Resources::Load<foundation::GameEventSO>("Events/Ride/Door");
}

// Returns the drawer.
SceneObject& AddSwitches(SceneObject& screen, HUDController& hud, BusHUDController& way,
                         CustomMobileVehicleInputProvider& provider) {
    LinearLayout& line = ui::AddRow(screen, switchGap);
    line.alignment = ChildAlignment::LowerCenter;
    line.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, switchFoot}, {1000, 204});
    SceneObject& row = line.GetObject();
    hud::SlideFrom(line, ui::originDirection::down);

    Button& more = ui::AddIconButton(row, Icon::Menu, ButtonKind::Dark, switchSize);
    CanvasGroup& drawer = AddDrawer(screen, hud, provider, more);
    LetOpen(more, drawer);
    provider.lowBeamLightsButton = AddDrivingSwitch(
        row, hud, {Icon::Lamp, "Headlights", ui::RideKey::Lights, colors::sun, [](VehicleController& bus) {
                       return GetLights(bus)->lowBeams.IsOn() || GetLights(bus)->highBeams.IsOn();
                   }});
    provider.leftBlinkerButton =
        AddDrivingSwitch(row, hud,
                         {Icon::TurnLeft, "Left indicator", ui::RideKey::LeftIndicator, colors::leaf,
                          [](VehicleController& bus) { return GetLights(bus)->BlinksLeft(); }});
    AddSpeed(row, hud, way);
    provider.rightBlinkerButton =
        AddDrivingSwitch(row, hud,
                         {Icon::TurnRight, "Right indicator", ui::RideKey::RightIndicator, colors::leaf,
                          [](VehicleController& bus) { return GetLights(bus)->BlinksRight(); }});

    AddDoorSwitch(row, way);

    // Also without air conditioning speed stays in the middle.
    SceneObject& comfort = row.AddChild("Comfort");
    ui::FixSize(comfort.AddComponent<RectTransform>(), {switchSize, switchSize});
    AmenitiesOptionsUI& amenities = hud.GetObject().AddComponent<AmenitiesOptionsUI>();
    amenities._comfort = &comfort;
    amenities._content = drawer.GetComponent<GridLayout>();
    amenities._opener = &more;
    return drawer.GetObject();
}

// Above the air conditioning, at the right end of the switches.
void AddGearKnob(SceneObject& screen, HUDController& hud) {
    Button& button = ui::AddIconButton(screen, Icon::Up, ButtonKind::Dark, switchSize);
    button.GetComponent<RectTransform>()->Place({0.5f, 0}, {380, switchFoot + switchSize + 44},
                                                {switchSize, switchSize});
    button.GetObject().GetChild(0).SetActive(false); // a letter says more
    GearKnob& knob = hud.GetObject().AddComponent<GearKnob>();
    knob._gearText = &ui::AddLine(button.GetObject(), "D", 52.0f, colors::snow, true, HorizontalAlignment::Center);
    knob._gearChangeButton = &button;
    button.OnClicked.Add(&knob, &GearKnob::GearModeChange);
    ui::AddEdgeKeyCap(button.GetObject(), ui::RideKey::GearDown);
    ui::AnswerKeys(button, ui::RideKey::GearDown);
    button.GetObject().SetActive(false);
}

// --- For thumbs ---

SceneObject& AddWheel(SceneObject& hands, CustomMobileVehicleInputProvider& provider) {
    constexpr float size = wheelSize;
    constexpr Vector2 extent{size, size};
    constexpr Vector2 middle{0.5f, 0.5f};
    SceneObject& wheel = hands.AddChild("Steering Wheel");
    wheel.AddComponent<RectTransform>().Place({0, 0}, {}, extent).SetPivot(middle);
    wheel.GetComponent<RectTransform>()->SetAnchoredPosition(Vector2{hud::margin, hud::margin} + extent * 0.5f);
    Image& disc = wheel.AddComponent<Image>(); // all of it can be touched
    disc.box.radius = size / 2;
    disc.SetColor(colors::night.WithAlpha(0.2f));
    provider.steeringWheel = &wheel.AddComponent<OnScreenSteeringWheel>();

    // Over the wheel, not on it: it doesn't turn, and a press on it doesn't steer.
    SceneObject& hub = hands.AddChild("Horn");
    Image& horn = hub.AddComponent<Image>();
    constexpr float hubSize = 128.0f;
    horn.GetComponent<RectTransform>()->Place({0, 0}, {}, {hubSize, hubSize}).SetPivot(middle);
    horn.GetComponent<RectTransform>()->SetAnchoredPosition(Vector2{hud::margin, hud::margin} + extent * 0.5f);
    horn.box = {.top = colors::lightNight,
                .bottom = ui::Shade(colors::lightNight, 0.8f),
                .radius = hubSize / 2,
                .border = 3,
                .borderTop = colors::snow.WithAlpha(0.4f),
                .borderBottom = colors::snow.WithAlpha(0.1f)};
    ui::AddIcon(hub, Icon::Horn, 68.0f).GetComponent<RectTransform>()->Place(middle, {}, {68, 68});
    hub.AddComponent<Button>();
    provider.hornButton = &hub.AddComponent<OnScreenButton>();
    return wheel;
}

// For whoever steers with buttons: on both sides of the horn.
SceneObject& AddSteeringButtons(SceneObject& hands, CustomMobileVehicleInputProvider& provider) {
    constexpr Vector2 size{100, 240};
    SceneObject& buttons = hands.AddChild("Steering Buttons");
    buttons.AddComponent<RectTransform>().Place({0, 0}, {hud::margin, hud::margin}, {wheelSize, wheelSize});
    const auto add = [&](Icon icon, float share) {
        Image& plate = ui::AddPanel(buttons, std::string(ToText(icon)), ui::PanelKind::Glass);
        plate.GetComponent<RectTransform>()->Place({share, 0.5f}, {}, size);
        RectTransform& face = *ui::AddIcon(plate.GetObject(), icon, 76.0f).GetComponent<RectTransform>();
        face.Place({0.5f, 0.5f}, {}, {76, 76});
        CustomMobileInputButton& button = plate.GetObject().AddComponent<CustomMobileInputButton>();
        button.SetFace(face);
        return Ref(&button);
    };
    provider.steerLeftButton = add(Icon::TurnLeft, 0.0f);
    provider.steerRightButton = add(Icon::TurnRight, 1.0f);
    return buttons;
}

struct PedalDesign {
    const char* name;
    float right; // from the edge of the screen
    Vector2 size;
    Curve foot; // what it gives over the seconds that it is held
};

Ref<CustomMobileInputButton> AddPedal(SceneObject& hands, const PedalDesign& design) {
    Image& plate = ui::AddPanel(hands, design.name, ui::PanelKind::Glass);
    plate.GetComponent<RectTransform>()->Place({1, 0}, {-design.right, hud::margin}, design.size);
    CustomMobileInputButton& pedal = plate.GetObject().AddComponent<CustomMobileInputButton>();
    pedal.useCurveForInput = true;
    pedal.inputCurve = design.foot;
    return &pedal;
}

} // namespace

SceneObject& AddDrivingControls(SceneObject& screen, HUDController& hud, BusHUDController& way) {
    auto& provider = hud.GetObject().AddComponent<CustomMobileVehicleInputProvider>();
    SceneObject& hands = screen.AddChild("For Fingers");
    hands.AddComponent<RectTransform>().Stretch();
    hud._forFingers = &hands.AddComponent<CanvasGroup>();
    hud::SlideFrom(*hud._forFingers, ui::originDirection::down);
    hands.GetComponent<ui::UIElement>()->animationType = ui::UIElement::AnimationType::simpleMove;
    hud.steeringGameobject = &AddWheel(hands, provider);
    hud.rightLeftController = &AddSteeringButtons(hands, provider);
    provider.throttleButton =
        AddPedal(hands, {"Throttle", hud::margin, {140, 276}, Curve::Linear(0.0f, 0.1f, 0.3f, 1.0f)});
    provider.throttleButton->GetObject().AddComponent<AcceleratorInputController>();
    provider.brakeButton = AddPedal(hands, {"Brake", hud::margin + 164, {190, 190}, MakeBrakeFoot()});
    HudSpriteLoader& look = hud.GetObject().AddComponent<HudSpriteLoader>();
    look._steeringWheelImage = hud.steeringGameobject->GetComponent<Image>();
    look._acceleratorImage = provider.throttleButton->GetComponent<Image>();
    look._brakeImage = provider.brakeButton->GetComponent<Image>();
    auto& settings = hud.GetObject().AddComponent<SettingsMenuReference>();
    settings.mobileVehicleInputProvider = &provider;
    for (SceneObject* control : std::initializer_list<SceneObject*>{
             &*hud.steeringGameobject, &provider.hornButton->GetObject(), &*hud.rightLeftController,
             &provider.throttleButton->GetObject(), &provider.brakeButton->GetObject()}) {
        settings.AddMirrored(*control->GetComponent<RectTransform>());
    }
    SceneObject& drawer = AddSwitches(screen, hud, way, provider);
    AddGearKnob(screen, hud);
    CruiseControlManager::Add(hud.GetObject(), screen);
    return drawer;
}

} // namespace vehicle
