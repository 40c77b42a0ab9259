#pragma once
// SettingsSaveData: how the player likes to play: sound, driving, graphics. The record of this device; it isn't copied
// to others.
//
//   if (SettingsSaveData::Instance()->showGuideArrows) ...
//   SettingsSaveData::Change([](SettingsSaveData& settings) { settings.volume = 0.5f; });
//
// Code that must act on a change listens to OnChanged.

#include "game/foundation/saving/SaveRecord.h"

namespace foundation {

GAME_ENUM(ControllerType, int, Steering, Button, Tilt)
GAME_ENUM(LayOutType, int, Layout1, Layout2)
GAME_ENUM(TransmissionMode, int, Automatic, Manual)
GAME_ENUM(GraphicsType, int, Low, Medium, High, UltraHigh)
GAME_ENUM(QualityPreset, int, Low, Mid, High, Ultra)
GAME_ENUM(DeviceCategory, int, VeryLow, Low, Mid, High, Ultra, Flagship) // how capable a machine is

struct GraphicsSaveData {
    foundation::GraphicsType GraphicsType = foundation::GraphicsType::Low; // what older versions chose by
    std::int32_t AICount = 30;                                             // traffic: 10, 20, or 30, which is all
    bool isShadowsOn = false;
    bool IsFirstTime = true; // until the quality was chosen for this machine
    QualityPreset Preset = QualityPreset::Low;
    DeviceCategory SavedDeviceCategory = DeviceCategory::VeryLow; // for which the preset was chosen
    bool migrated = false;
    bool presetClamped = false;
    bool isLensRainOff = false;
    bool shadowToggleSynced = false;
    bool isReflectionsOn = false;
    RECORD(GraphicsSaveData, GraphicsType, AICount, isShadowsOn, IsFirstTime, Preset, SavedDeviceCategory, migrated,
           presetClamped, isLensRainOff, shadowToggleSynced, isReflectionsOn)
};

struct SettingsSaveData : SaveRecord<SettingsSaveData> {
    static constexpr RecordFile file{Slot::SettingsData, 2022, "default settings"};

    float volume = 1.0f; // 0..1, 0 is off
    float radioVolume = 1.0f;
    bool vibration = true;
    bool notifications = true;
    ControllerType controllerType = ControllerType::Steering;
    LayOutType layOutType = LayOutType::Layout1;
    TransmissionMode transmissionMode = TransmissionMode::Automatic;
    float tiltSensitivity = 1.05f;
    float steeringSensitivity = 175.0f;      // degrees of the wheel on the screen, in older versions
    float steeringSensitivityPercent = 0.5f; // 0..1, 0.5 is as the bus has it
    float transparencyValue = 1.0f;          // of the driver's buttons, 0.5..1
    bool isTransparentHUD = false;           // of wheel and pedals only the edges
    bool useArrowNavigation = true;          // unused; older versions stored it
    bool showGuideArrows = true;
    bool cinematicCamera = true; // by holding the button for the next view
    bool cinematicIntroSeen = false;
    bool mirrorsOn = false;
    GraphicsSaveData graphicsSaveData;
    RECORD(SettingsSaveData, volume, radioVolume, vibration, notifications, controllerType, layOutType,
           transmissionMode, tiltSensitivity, steeringSensitivity, steeringSensitivityPercent, transparencyValue,
           isTransparentHUD, useArrowNavigation, showGuideArrows, cinematicCamera, cinematicIntroSeen, mirrorsOn,
           graphicsSaveData)

    void Check(RecordCheck& check);

    // What he steers by on the screen: the wheel, too, where nothing feels how the device is tilted.
    ControllerType GetSteering() const;

    // Changes the record, saves it and raises OnChanged. When `change` throws, nothing has changed; a value that can't
    // be is put right.
    static void Change(const std::function<void(SettingsSaveData& settings)>& change);
    static inline engine::Event<const SettingsSaveData&> OnChanged;

    // "settings.show" and "settings.set NAME VALUE".
    static void AddConsoleCommands();
};

} // namespace foundation
