#include "game/ui/settings/NewSettingsScreen.h"

#include "engine/input/Input.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/ui/buttons/ButtonLooks.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <utility>

using namespace engine;
using foundation::ControllerType;
using foundation::DeviceTierManager;
using foundation::SettingsSaveData;

namespace ui {

COMPONENT_CODE(NewSettingsScreen)

// As the screen's own tabs stand side by side.
static constexpr std::array tabIds{SettingsID::SystemTab, SettingsID::ControlTab, SettingsID::GraphicsTab};

// --- How it looks ---

SceneObject& AddSetting(SceneObject& panel, Icon icon, std::string name) {
    LinearLayout& row = AddRow(panel);
    row.GetObject().AddComponent<LayoutElement>().preferredSize.y = 102.0f;
    AddIcon(row.GetObject(), icon, 48.0f, colors::sky);
    AddText(row.GetObject(), std::move(name), TextKind::Title);
    AddSpace(row.GetObject());
    return row.GetObject();
}

class ShareText : public Component {
    COMPONENT(ShareText, Component)

public:
    Ref<Slider> slider;
    FIELDS(slider)

private:
    void EachLateFrame() {
        GetComponent<Label>()->SetText(std::to_string(std::lrint(slider->GetValue() * 100.0f)) + " %");
    }
};

COMPONENT_CODE(ShareText)

Slider& AddShare(SceneObject& setting, float lowest) {
    Label& text = AddLine(setting, "", 34.0f, colors::ink, true, HorizontalAlignment::Right);
    FixSize(text, {120, 50});
    Slider& slider = AddSlider(setting, lowest, 1.0f, 1.0f);
    text.GetObject().AddComponent<ShareText>().slider = &slider;
    return slider;
}

void NewSettingsScreen::Build(SceneObject& root) {
    NewSettingsScreen& screen = root.AddComponent<NewSettingsScreen>();
    const ScreenFrame frame = AddScreenFrame(screen, "Settings", 1340.0f);
    FitToContent(frame);
    SceneObject& tabs = AddRow(frame.content, 0.0f).GetObject(); // keeps them from growing
    std::vector<std::string> names = {"Sound and display", "Driving", "Graphics"};
    for (const SettingsTab& tab : _tabsOfOthers) {
        names.push_back(tab.name);
    }
    screen._tabs = &AddNamedTabs(tabs, names);
    screen._tabs->OnChosen.AddAuthored(&screen, &NewSettingsScreen::ShowTab);
    const auto addPanel = [&]() -> SceneObject& {
        LinearLayout& panel = AddColumn(frame.content, smallGap);
        panel.expandsWidth = true;
        screen._panels.emplace_back(&panel.GetObject());
        return panel.GetObject();
    };
    SceneObject& display = addPanel();
    screen._sound = &AddToggle(AddSetting(display, Icon::Sound, "Sound"));
    screen._volume = &AddShare(AddSetting(display, Icon::Sound, "Volume"));
    screen._guideArrows = &AddToggle(AddSetting(display, Icon::TurnRight, "Arrows on the road"));
    screen._cinematicRow = &AddSetting(display, Icon::Camera, "Hold the camera button to be filmed");
    screen._cinematicCamera = &AddToggle(*screen._cinematicRow);
    screen._notifications = &AddToggle(AddSetting(display, Icon::Mail, "Reminders"));
    screen._vibration = &AddToggle(AddSetting(display, Icon::Steering, "Vibration"));

    SceneObject& driving = addPanel();
    LinearLayout& forFingers = AddColumn(driving, smallGap);
    forFingers.expandsWidth = true;
    SceneObject& onScreen = forFingers.GetObject();
    screen._forFingers = &onScreen;
    std::vector<std::string> steering = {"Wheel", "Buttons"};
    if (Input::HasAccelerometer()) {
        steering.emplace_back("Tilt");
    }
    screen._steering = &AddDropdown(AddSetting(onScreen, Icon::Steering, "Steering by"), steering);
    screen._sensitivityRow = &AddSetting(onScreen, Icon::Speed, "Steering sensitivity");
    screen._sensitivity = &AddShare(*screen._sensitivityRow);
    screen._layout = &AddDropdown(AddSetting(onScreen, Icon::Brake, "Pedals on the"), {"Right", "Left"});
    screen._opacity = &AddShare(AddSetting(onScreen, Icon::Eye, "Opacity of the controls"), 0.5f);
    screen._onlyEdges = &AddToggle(AddSetting(onScreen, Icon::Steering, "Only the edges of wheel and pedals"));
    screen._gearbox = &AddDropdown(AddSetting(driving, Icon::Engine, "Gearbox"), {"Automatic", "Manual"});

    SceneObject& graphics = addPanel();
    SceneObject& details = AddSetting(graphics, Icon::Camera, "Details");
    AddHelpButton(details, "Fewer details make the game run more smoothly.");
    screen._quality = &AddDropdown(details, {"Low", "Medium", "High", "Ultra"});
    screen._shadows = &AddToggle(AddSetting(graphics, Icon::Sun, "Shadows"));
    screen._reflectionsRow = &AddSetting(graphics, Icon::Mirror, "Reflections");
    screen._reflections = &AddToggle(*screen._reflectionsRow);
    screen._traffic = &AddDropdown(AddSetting(graphics, Icon::Bus, "Traffic"), {"Light", "Medium", "Heavy"});

    for (const SettingsTab& tab : _tabsOfOthers) {
        tab.build(addPanel());
    }
}

void NewSettingsScreen::AddTab(SettingsTab tab) {
    if (std::ranges::find(_tabsOfOthers, tab.id, &SettingsTab::id) == _tabsOfOthers.end()) {
        _tabsOfOthers.push_back(std::move(tab));
    }
}

// --- What it does ---

// Stores each change of a control.
template <class Value, class Store>
static void Connect(NewSettingsScreen& screen, Event<Value>& changed, Store store) {
    changed.Add(&screen, [store](Value value) {
        SettingsSaveData::Change([&](SettingsSaveData& settings) { store(settings, value); });
    });
}

static constexpr int trafficStep = 10; // from one choice to the next

// What the slider of the sensitivity spans for whoever tilts.
static constexpr float calmestTilt = 0.1f;
static constexpr float liveliestTilt = 2.0f;

static void SetSensitivity(SettingsSaveData& settings, float share) {
    if (settings.GetSteering() == ControllerType::Tilt) {
        settings.tiltSensitivity = Lerp(calmestTilt, liveliestTilt, share);
    } else {
        settings.steeringSensitivityPercent = share;
    }
}

static float GetSensitivity(const SettingsSaveData& settings) {
    return settings.GetSteering() == ControllerType::Tilt
               ? InverseLerp(calmestTilt, liveliestTilt, settings.tiltSensitivity)
               : settings.steeringSensitivityPercent;
}

static void ExplainCinematicCamera() {
    if (const Ref<CommonPopup> popup = CommonPopup::GetInstance()) {
        popup->GetConfirmationScreen()->InitializeOkay(
            "Cinematic Camera",
            "On the road, hold the camera button for five seconds: the bus drives on by itself, and you are filmed.\n\n"
            "Steer or brake to take the wheel again.",
            "Got it");
    }
}

void NewSettingsScreen::OnInit() {
    CanvasScreen::OnInit();
    using Settings = SettingsSaveData;
    Connect(*this, _sound->OnChanged, [this](Settings& settings, bool isOn) {
        if (!isOn) {
            _lastGameVolume = settings.volume;
        }
        settings.volume = isOn ? _lastGameVolume : 0.0f;
    });
    Connect(*this, _volume->OnChanged, [this](Settings& settings, float value) {
        constexpr float quietest = 0.1f; // less is only passed on the way to silence
        _lastGameVolume = value >= quietest ? value : _lastGameVolume;
        settings.volume = value;
    });
    Connect(*this, _guideArrows->OnChanged, [](Settings& settings, bool isOn) { settings.showGuideArrows = isOn; });
    Connect(*this, _cinematicCamera->OnChanged, [](Settings& settings, bool isOn) {
        settings.cinematicCamera = isOn;
        if (isOn && !std::exchange(settings.cinematicIntroSeen, true)) {
            ExplainCinematicCamera();
        }
    });
    Connect(*this, _notifications->OnChanged, [](Settings& settings, bool isOn) { settings.notifications = isOn; });
    Connect(*this, _vibration->OnChanged, [](Settings& settings, bool isOn) { settings.vibration = isOn; });
    Connect(*this, _steering->OnChanged,
            [](Settings& settings, int choice) { settings.controllerType = static_cast<ControllerType>(choice); });
    Connect(*this, _sensitivity->OnChanged, &SetSensitivity);
    Connect(*this, _layout->OnChanged,
            [](Settings& settings, int choice) { settings.layOutType = static_cast<foundation::LayOutType>(choice); });
    Connect(*this, _opacity->OnChanged, [](Settings& settings, float value) { settings.transparencyValue = value; });
    Connect(*this, _onlyEdges->OnChanged, [](Settings& settings, bool isOn) { settings.isTransparentHUD = isOn; });
    Connect(*this, _gearbox->OnChanged, [](Settings& settings, int choice) {
        settings.transmissionMode = static_cast<foundation::TransmissionMode>(choice);
    });
    Connect(*this, _quality->OnChanged, [](Settings& settings, int choice) {
        settings.graphicsSaveData.Preset = static_cast<foundation::QualityPreset>(choice);
        settings.graphicsSaveData.GraphicsType = static_cast<foundation::GraphicsType>(choice);
    });
    Connect(*this, _shadows->OnChanged,
            [](Settings& settings, bool isOn) { settings.graphicsSaveData.isShadowsOn = isOn; });
    Connect(*this, _reflections->OnChanged,
            [](Settings& settings, bool isOn) { settings.graphicsSaveData.isReflectionsOn = isOn; });
    Connect(*this, _traffic->OnChanged,
            [](Settings& settings, int choice) { settings.graphicsSaveData.AICount = trafficStep * (choice + 1); });
    SettingsSaveData::OnChanged.Add(this, &NewSettingsScreen::Show);
}

void NewSettingsScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    Show(*SettingsSaveData::Instance());
    std::vector<SettingsID> ids(tabIds.begin(), tabIds.end());
    std::ranges::transform(_tabsOfOthers, std::back_inserter(ids), &SettingsTab::id);
    const auto asked = std::ranges::find(ids, std::exchange(_pendingTab, {}).value_or(ids.front()));
    const int tab = asked == ids.end() ? 0 : static_cast<int>(asked - ids.begin());
    _tabs->ChooseSilently(tab);
    ShowTab(tab);
}

void NewSettingsScreen::EachFrame() { _forFingers->SetActive(GetHands() == Hands::Fingers); }

void NewSettingsScreen::ShowTab(int tab) {
    for (std::size_t i = 0; i < _panels.size(); ++i) {
        _panels[i]->SetActive(static_cast<int>(i) == tab);
    }
}

void NewSettingsScreen::Show(const SettingsSaveData& settings) {
    _sound->SetOnSilently(settings.volume > 0.0f);
    _volume->SetValueSilently(settings.volume);
    _guideArrows->SetOnSilently(settings.showGuideArrows);
    _cinematicRow->SetActive(askIsCinematicOffered());
    _cinematicCamera->SetOnSilently(settings.cinematicCamera);
    _notifications->SetOnSilently(settings.notifications);
    _vibration->SetOnSilently(settings.vibration);
    _steering->SetValueSilently(static_cast<int>(settings.GetSteering()));
    _sensitivityRow->SetActive(settings.GetSteering() != ControllerType::Button);
    _sensitivity->SetValueSilently(GetSensitivity(settings));
    _layout->SetValueSilently(static_cast<int>(settings.layOutType));
    _opacity->SetValueSilently(settings.transparencyValue);
    _onlyEdges->SetOnSilently(settings.isTransparentHUD);
    _gearbox->SetValueSilently(static_cast<int>(settings.transmissionMode));
    _quality->SetValueSilently(static_cast<int>(settings.graphicsSaveData.Preset));
    _shadows->SetOnSilently(settings.graphicsSaveData.isShadowsOn);
    _reflectionsRow->SetActive(DeviceTierManager::AllowsReflections(DeviceTierManager::GetCurrentCategory(),
                                                                    settings.graphicsSaveData.Preset));
    _reflections->SetOnSilently(settings.graphicsSaveData.isReflectionsOn);
    _traffic->SetValueSilently(settings.graphicsSaveData.AICount / trafficStep - 1);
}

} // namespace ui
