/*
 * Builds a panel for one bus and refreshes it late in each frame. AddToRides waits for a ride's
 * scene and its boot services, then Add creates the component and lets the Build methods fill it;
 * they hand the controls to the input provider and keep what the Show methods change later. The
 * Show methods read the state of the bus, so an icon tells what the bus does and not what was
 * pressed. ShowAdvice has to run after ShowSwitches, which would otherwise paint over its pulsing
 * engine icon.
 */
#include "game/street/DriverPanel.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/vehicle/OnScreenControls.h"
#include "engine/vehicle/VehicleController.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideBoot.h"
#include "game/ui/Theme.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"

#include <algorithm>
#include <array>

namespace street {

using namespace engine;
using vehicle::CustomMobileInputButton;
using vehicle::CustomMobileVehicleInputProvider;

COMPONENT_CODE(DriverPanel)

static constexpr float margin = 48.0f;
static constexpr float fastest = 100.0f; // km/h at which the ring is full

void DriverPanel::AddToRides() {
    // A static local is initialised once, so a second call adds no second listener.
    [[maybe_unused]] static const Token listener = Scenes::OnLoaded.Add([](Scene& scene, SceneLoadMode) {
        const Ref<gameflow::GameManager> ride = gameflow::GameManager::GetInstance();
        // Other scenes may be loaded while a ride exists; only the one that holds its GameManager
        // gets a panel.
        if (ride && ride->GetObject().GetScene() == &scene) {
            // The controller is asked for inside the callback, when the services boot, and not
            // already when the scene is loaded.
            ride->boot->OnRideBootServices.Add(&*ride,
                                               [&scene, ride] { Add(scene, *ride->bus->GetVehicleController()); });
        }
    });
}

// The order matters: the Build methods look up the input provider on this object and hang the
// wheel and pedals below _forFingers, so both have to exist before them.
DriverPanel& DriverPanel::Add(Scene& scene, VehicleController& bus) {
    SceneObject& object = scene.AddObject("Driver Panel");
    DriverPanel& panel = object.AddComponent<DriverPanel>();
    panel._bus = &bus;
    panel._lights = bus.GetComponent<VehicleLights>();
    object.AddComponent<CustomMobileVehicleInputProvider>();
    SceneObject& fingers = object.AddChild("For Fingers");
    fingers.AddComponent<RectTransform>().Stretch();
    panel._forFingers = &fingers.AddComponent<CanvasGroup>();
    panel.BuildSteeringWheel();
    panel.BuildPedals();
    panel.BuildSwitches();
    panel.BuildViewButton();
    panel.BuildAdvice();
    return panel;
}

// --- Building ---

// The gauge in the middle of the bottom edge, and on both sides of it what a driver switches.
void DriverPanel::BuildSwitches() {
    LinearLayout& row = ui::AddRow(GetObject(), 14.0f);
    row.GetComponent<RectTransform>()->Place({0.5f, 0.0f}, {0, 22}, {1000, 176});
    row.alignment = ChildAlignment::MiddleCenter;
    // isOn is a plain function pointer, so the lambdas given here can't capture anything and get
    // the panel as an argument instead.
    const auto add = [&](ui::Icon icon, Color lit, bool (*isOn)(const DriverPanel&)) {
        Button& button = ui::AddIconButton(row.GetObject(), icon, ui::ButtonKind::Dark);
        // The icon has to be the button's first child, for ShowSwitches colours the Image found
        // there.
        _switches.push_back({button.GetObject().GetChild(0).GetComponent<Image>(), isOn, lit});
        return Ref<OnScreenButton>(&button.GetObject().AddComponent<OnScreenButton>());
    };
    auto& provider = *GetComponent<CustomMobileVehicleInputProvider>();
    using Panel = const DriverPanel&;
    using ui::Icon;
    // The engine has to be added first, because ShowAdvice takes the front of _switches for its
    // icon.
    provider.engineStartStopButton =
        add(Icon::Engine, ui::colors::leaf, [](Panel panel) { return panel._bus->engine.IsIgnitionOn(); });
    provider.lowBeamLightsButton =
        add(Icon::Lamp, ui::colors::sun, [](Panel panel) { return panel._lights->lowBeams.IsOn(); });
    provider.leftBlinkerButton =
        add(Icon::TurnLeft, ui::colors::leaf, [](Panel panel) { return panel._lights->leftBlinkers.IsLit(); });
    // Built between the two blinker buttons, so that it stands between them in the row.
    BuildGauge(row.GetObject());
    provider.rightBlinkerButton =
        add(Icon::TurnRight, ui::colors::leaf, [](Panel panel) { return panel._lights->rightBlinkers.IsLit(); });
    provider.hornButton = add(Icon::Horn, ui::colors::sun, [](Panel panel) { return panel._bus->input.values.horn; });
    provider.handbrakeButton =
        add(Icon::Brake, ui::colors::berry, [](Panel panel) { return panel._bus->input.values.handbrake > 0.5f; });
}

void DriverPanel::BuildGauge(SceneObject& row) {
    const ui::Gauge gauge = ui::AddGauge(row, "km/h", 176.0f);
    BoxStyle& plate = gauge.object.GetComponent<Image>()->box; // nothing shines through what is read at a glance
    plate.top = ui::colors::night;
    plate.bottom = ui::Shade(ui::colors::night, 0.8f);
    gauge.unit.SetColor(ui::colors::snow);
    _speedRing = &gauge.ring;
    _speed = &gauge.number;
    // The number moves up and the unit a little down, which leaves the lower part of the gauge to
    // the gear.
    gauge.number.GetComponent<RectTransform>()->SetAnchoredPosition({0, 26});
    gauge.unit.GetComponent<RectTransform>()->SetAnchoredPosition({0, -12});
    Label& gear = ui::AddText(gauge.object, "N", ui::TextKind::Title, ui::colors::sun);
    gear.GetComponent<RectTransform>()->Place({0.5f, 0.0f}, {0, 24}, {60, 40});
    TextStyle style = gear.GetStyle();
    style.horizontal = HorizontalAlignment::Center;
    gear.SetStyle(style);
    _gear = &gear;
}

// A disc with a rim and three spokes, half transparent so that the road is seen through it.
void DriverPanel::BuildSteeringWheel() {
    constexpr float size = 340.0f;
    SceneObject& wheel = _forFingers->GetObject().AddChild("Steering Wheel");
    // The pivot moves from the corner to the middle, so that the wheel turns about its hub. The
    // position below is therefore that of the middle: 48 + 170 = 218 from the left and from the
    // bottom.
    wheel.AddComponent<RectTransform>().Place({0, 0}, {}, {size, size}).SetPivot({0.5f, 0.5f});
    wheel.GetComponent<RectTransform>()->SetAnchoredPosition({margin + size / 2, margin + size / 2});
    Image& disc = wheel.AddComponent<Image>(); // all of it can be touched
    disc.box.radius = size / 2;
    disc.SetColor(ui::colors::night.WithAlpha(0.28f));

    const Color rubber = ui::colors::night.WithAlpha(0.82f);
    const auto addPart = [&](float angle, Vector2 place, Vector2 extent, BoxStyle box) {
        SceneObject& part = wheel.AddChild("Part");
        Image& image = part.AddComponent<Image>();
        // The parts let pointers through, so that a touch on a spoke or the rim still reaches the
        // disc beneath, which belongs to the object that steers.
        image.takesPointers = false;
        image.box = box;
        image.SetColor(rubber);
        image.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, place, extent);
        part.SetLocalEulerAngles({0, 0, angle});
    };
    // This spoke is 136 long and centred 85 below the hub, so it runs from 17 to 153. Its ends
    // overlap the hub, with a radius of 58, and the rim, and leave no gap.
    addPart(0, {0, -size * 0.25f}, {44, size * 0.4f}, {.radius = 10});
    addPart(0, {-size * 0.25f, 12}, {size * 0.4f, 40}, {.radius = 10});
    addPart(0, {size * 0.25f, 12}, {size * 0.4f, 40}, {.radius = 10});
    addPart(0, {}, {size, size}, {.radius = size / 2, .ring = 40, .border = 3, .borderTop = Color::White()});
    addPart(0, {}, {116, 116}, {.radius = 58, .border = 3, .borderTop = Color::White()});
    ui::AddIcon(wheel, ui::Icon::Bus, 60.0f, ui::colors::softSnow);
    auto& steering = wheel.AddComponent<OnScreenSteeringWheel>();
    GetComponent<CustomMobileVehicleInputProvider>()->steeringWheel = &steering;
}

void DriverPanel::BuildPedals() {
    // `first` is what the foot gives at once, and `rise` how much it adds a second.
    const auto add = [this](const char* name, float right, Vector2 size, Color color, float first, float rise) {
        SceneObject& pedal = _forFingers->GetObject().AddChild(name);
        pedal.AddComponent<RectTransform>().Place({1, 0}, {-right, margin}, size);
        Image& plate = pedal.AddComponent<Image>();
        plate.box = ui::MakePanelStyle(ui::PanelKind::Glass);
        constexpr int ridges = 4;
        for (int i = 0; i < ridges; ++i) {
            Image& ridge = pedal.AddChild("Ridge").AddComponent<Image>();
            ridge.takesPointers = false;
            ridge.box.radius = 6.0f;
            ridge.SetColor(color.WithAlpha(0.7f));
            // Four ridges stand at 0.2, 0.4, 0.6 and 0.8 of the pedal's height.
            const float height = (static_cast<float>(i) + 1.0f) / (ridges + 1);
            ridge.GetComponent<RectTransform>()->SetAnchors({0.2f, height}, {0.8f, height}).SetSizeDelta({0, 12});
        }
        auto& button = pedal.AddComponent<CustomMobileInputButton>();
        button.useCurveForInput = true;
        // The time to full is what is left divided by the rise, so rise must not be 0. The
        // throttle goes from 0.1 to 1 in 0.9 / 3 = 0.3 seconds, the brake from 0.2 to 1 in 0.8 /
        // 1.6 = 0.5.
        button.inputCurve = Curve::Linear(0.0f, first, (1.0f - first) / rise, 1.0f);
        return Ref<CustomMobileInputButton>(&button);
    };
    auto& provider = *GetComponent<CustomMobileVehicleInputProvider>();
    provider.throttleButton = add("Throttle", margin, {130, 260}, ui::colors::leaf, 0.1f, 3.0f);
    // The throttle covers 48 to 178 from the right edge, so a brake that begins at 208 leaves 30
    // between them.
    provider.brakeButton = add("Brake", margin + 160, {190, 180}, ui::colors::berry, 0.2f, 1.6f);
}

void DriverPanel::BuildViewButton() {
    Button& button = ui::AddIconButton(GetObject(), ui::Icon::Camera, ui::ButtonKind::Dark);
    button.GetComponent<RectTransform>()->Place({1, 1}, {-margin, -margin}, {ui::controlHeight, ui::controlHeight});
    button.OnClicked.Add(this, [] {
        // Looked up at each click, so nothing is held on to; without a bridge the click does
        // nothing.
        if (const auto bridge = Scenes::FindFirst<cameras::SimCameraLegacyBridge>()) {
            bridge->SetNextCameraAngle();
        }
    });
}

void DriverPanel::BuildAdvice() {
    Image& advice = ui::AddPanel(GetObject(), "Advice", ui::PanelKind::Glass);
    advice.takesPointers = false;
    advice.GetComponent<RectTransform>()->Place({0.5f, 1.0f}, {0, -margin}, {760, 84});
    Label& text = ui::AddText(advice.GetObject(), "", ui::TextKind::Body, ui::colors::snow);
    TextStyle style = text.GetStyle();
    style.horizontal = HorizontalAlignment::Center;
    text.SetStyle(style);
    text.GetComponent<RectTransform>()->Stretch(24, 0, 24, 0);
    _advice = &advice.GetObject();
    _adviceText = &text;
}

// --- While driving ---

void DriverPanel::EachLateFrame() {
    if (!_bus) {
        return;
    }
    ShowSpeed();
    ShowSwitches();
    ShowAdvice();
    ShowControlsForFingers();
}

void DriverPanel::ShowAdvice() {
    constexpr float pullsAway = 1.5f; // m/s
    // Once set, it stays set for the life of the panel: a driver who stops again isn't told how to
    // drive off. The advice to start the engine does come back whenever the ignition is off.
    _hasDriven |= _bus->GetSpeed() > pullsAway;
    const bool isOff = !_bus->engine.IsIgnitionOn();
    _advice->SetActive(isOff || !_hasDriven);
    _adviceText->SetText(isOff ? "Start the engine: <b>E</b> or <sprite name=Engine>"
                               : "Drive off: hold <b>W</b> or the green pedal");
    if (isOff) { // its button asks to be pressed
        // The sine is shifted into 0..1, and one pulse takes about 1.26 seconds. Unscaled time
        // keeps it going while the game's time is slowed or stopped.
        const float share = 0.5f + 0.5f * std::sin(static_cast<float>(Time::GetUnscaledNow()) * 5.0f);
        _switches.front().icon->SetColor(Lerp(ui::colors::snow, ui::colors::sun, share));
    }
}

void DriverPanel::ShowSpeed() {
    // From m/s to km/h: 10 m/s show as 36 and fill 0.36 of the ring.
    const float speed = _bus->GetSpeed() * 3.6f;
    _speed->SetText(std::to_string(static_cast<int>(std::lround(speed))));
    _speedRing->SetFillAmount(speed / fastest);
    _gear->SetText(_bus->transmission.GetGearName());
}

void DriverPanel::ShowSwitches() {
    // Each icon is coloured anew in every frame, which also removes the pulse once the engine is
    // on.
    for (const Switch& item : _switches) {
        item.icon->SetColor(item.isOn(*this) ? item.color : ui::colors::snow);
    }
}

// Keys don't count while text is typed. The trigger has to pass 0.1, so one that rests slightly
// off zero isn't taken for driving.
static bool IsDrivingByHand() {
    constexpr std::array keys{Key::W, Key::A, Key::S, Key::D, Key::Up, Key::Down, Key::Left, Key::Right};
    return (!Input::isTyping && std::ranges::any_of(keys, Input::IsKeyHeld)) ||
           Input::GetAxis(GamepadAxis::RightTrigger) > 0.1f;
}

void DriverPanel::ShowControlsForFingers() {
    constexpr float seconds = 0.4f;  // to appear or go
    constexpr float patience = 5.0f; // seconds in which a pointer only looks around for one who drives by keys
    // It starts at infinity and stays there until the first key, so at the beginning a pointer
    // needs no patience.
    _timeWithoutKeys = IsDrivingByHand() ? 0.0f : _timeWithoutKeys + Time::GetUnscaledDelta();
    const bool steersByPointer = GetComponent<CustomMobileVehicleInputProvider>()->steeringWheel->IsHeld();
    // Asked before the keys, so whoever holds the wheel by pointer keeps the controls even with a
    // key down. Otherwise a click 3 seconds after the last key changes nothing, and one after 6
    // seconds brings them back.
    if (Input::IsPointerDown() && (steersByPointer || _timeWithoutKeys > patience)) {
        _wantsFingers = true;
    } else if (_timeWithoutKeys == 0.0f) {
        _wantsFingers = false;
    }
    // Switches at once, while the alpha below needs 0.4 seconds: controls that are fading out no
    // longer catch pointers.
    _forFingers->blocksPointers = _wantsFingers;
    _forFingers->alpha =
        MoveTowards(_forFingers->alpha, _wantsFingers ? 1.0f : 0.0f, Time::GetUnscaledDelta() / seconds);
}

} // namespace street
