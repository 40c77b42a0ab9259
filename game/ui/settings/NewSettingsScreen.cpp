#include "game/ui/settings/NewSettingsScreen.h"

#include "game/foundation/settings/SettingsSaveData.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using foundation::SettingsSaveData;

namespace ui {

COMPONENT_CODE(NewSettingsScreen)

// --- How it looks ---

static SceneObject& AddSetting(SceneObject& panel, Icon icon, std::string name) {
    LinearLayout& row = AddRow(panel);
    row.GetObject().AddComponent<LayoutElement>().preferredSize.y = 102.0f;
    AddIcon(row.GetObject(), icon, 48.0f, colors::sky);
    AddText(row.GetObject(), std::move(name), TextKind::Title);
    AddSpace(row.GetObject());
    return row.GetObject();
}

void NewSettingsScreen::Build(SceneObject& root) {
    NewSettingsScreen& screen = root.AddComponent<NewSettingsScreen>();
    const ScreenFrame frame = AddScreenFrame(screen, "Settings", 1000.0f);
    FitToContent(frame);
    SceneObject& tabs = AddRow(frame.content, 0.0f).GetObject(); // keeps them from growing
    screen._tabs = &AddNamedTabs(tabs, {"Sound and display", "Driving", "Graphics"});
    screen._tabs->OnChosen.AddAuthored(&screen, &NewSettingsScreen::ShowTab);
    const auto addPanel = [&]() -> SceneObject& {
        LinearLayout& panel = AddColumn(frame.content, smallGap);
        panel.expandsWidth = true;
        screen._panels.emplace_back(&panel.GetObject());
        return panel.GetObject();
    };
    SceneObject& display = addPanel();
    screen._volume = &AddSlider(AddSetting(display, Icon::Sound, "Volume"), 0.0f, 1.0f, 1.0f);
    screen._guideArrows = &AddToggle(AddSetting(display, Icon::TurnRight, "Arrows on the road"));

    SceneObject& driving = addPanel();
    screen._steering = &AddDropdown(AddSetting(driving, Icon::Steering, "Steering by"), {"Wheel", "Buttons", "Tilt"});
    screen._sensitivity = &AddSlider(AddSetting(driving, Icon::Speed, "Steering sensitivity"), 0.0f, 1.0f, 0.5f);
    screen._opacity = &AddSlider(AddSetting(driving, Icon::Eye, "Opacity of the controls"), 0.5f, 1.0f, 1.0f);
    screen._gearbox = &AddDropdown(AddSetting(driving, Icon::Engine, "Gearbox"), {"Automatic", "Manual"});

    SceneObject& graphics = addPanel();
    screen._quality = &AddDropdown(AddSetting(graphics, Icon::Camera, "Details"), {"Low", "Medium", "High", "Ultra"});
    screen._shadows = &AddToggle(AddSetting(graphics, Icon::Sun, "Shadows"));
}

// --- What it does ---

// Stores each change of a control.
template <class Value, class Store>
static void Connect(NewSettingsScreen& screen, Event<Value>& changed, Store store) {
    changed.Add(&screen, [store](Value value) {
        SettingsSaveData::Change([&](SettingsSaveData& settings) { store(settings, value); });
    });
}

void NewSettingsScreen::OnInit() {
    CanvasScreen::OnInit();
    using Settings = SettingsSaveData;
    Connect(*this, _volume->OnChanged, [](Settings& settings, float value) { settings.volume = value; });
    Connect(*this, _guideArrows->OnChanged, [](Settings& settings, bool isOn) { settings.showGuideArrows = isOn; });
    Connect(*this, _steering->OnChanged, [](Settings& settings, int choice) {
        settings.controllerType = static_cast<foundation::ControllerType>(choice);
    });
    Connect(*this, _sensitivity->OnChanged,
            [](Settings& settings, float value) { settings.steeringSensitivityPercent = value; });
    Connect(*this, _opacity->OnChanged, [](Settings& settings, float value) { settings.transparencyValue = value; });
    Connect(*this, _gearbox->OnChanged, [](Settings& settings, int choice) {
        settings.transmissionMode = static_cast<foundation::TransmissionMode>(choice);
    });
    Connect(*this, _quality->OnChanged, [](Settings& settings, int choice) {
        settings.graphicsSaveData.Preset = static_cast<foundation::QualityPreset>(choice);
        settings.graphicsSaveData.GraphicsType = static_cast<foundation::GraphicsType>(choice);
    });
    Connect(*this, _shadows->OnChanged,
            [](Settings& settings, bool isOn) { settings.graphicsSaveData.isShadowsOn = isOn; });
}

void NewSettingsScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    Load();
    ShowTab(_tabs->GetChosen());
}

void NewSettingsScreen::ShowTab(int tab) {
    for (std::size_t i = 0; i < _panels.size(); ++i) {
        _panels[i]->SetActive(static_cast<int>(i) == tab);
    }
}

void NewSettingsScreen::Load() {
    const SettingsSaveData& settings = *SettingsSaveData::Instance();
    _volume->SetValueSilently(settings.volume);
    _guideArrows->SetOnSilently(settings.showGuideArrows);
    _steering->SetValueSilently(static_cast<int>(settings.controllerType));
    _sensitivity->SetValueSilently(settings.steeringSensitivityPercent);
    _opacity->SetValueSilently(settings.transparencyValue);
    _gearbox->SetValueSilently(static_cast<int>(settings.transmissionMode));
    _quality->SetValueSilently(static_cast<int>(settings.graphicsSaveData.Preset));
    _shadows->SetOnSilently(settings.graphicsSaveData.isShadowsOn);
}

} // namespace ui
