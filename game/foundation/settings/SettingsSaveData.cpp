#include "game/foundation/settings/SettingsSaveData.h"

#include "engine/core/Console.h"
#include "engine/core/Json.h"
#include "engine/input/Input.h"

#include <stdexcept>
#include <utility>

using engine::Json;

namespace foundation {

void SettingsSaveData::Check(RecordCheck& check) {
    check.Range("volume", volume, 0.0f, 1.0f);
    check.Range("radioVolume", radioVolume, 0.0f, 1.0f);
    check.Member("controllerType", controllerType, ControllerType::Steering);
    check.Member("layOutType", layOutType, LayOutType::Layout1);
    check.Member("transmissionMode", transmissionMode, TransmissionMode::Automatic);
    check.Range("tiltSensitivity", tiltSensitivity, 0.1f, 10.0f);
    check.Range("steeringSensitivity", steeringSensitivity, 10.0f, 1000.0f);
    check.Range("steeringSensitivityPercent", steeringSensitivityPercent, 0.0f, 1.0f);
    check.Range("transparencyValue", transparencyValue, 0.5f, 1.0f);
    check.Member("GraphicsType", graphicsSaveData.GraphicsType, GraphicsType::Low);
    check.Member("Preset", graphicsSaveData.Preset, QualityPreset::Low);
    check.Member("SavedDeviceCategory", graphicsSaveData.SavedDeviceCategory, DeviceCategory::VeryLow);
    check.Range("AICount", graphicsSaveData.AICount, 0);
}

ControllerType SettingsSaveData::GetSteering() const {
    const bool canTilt = engine::Input::HasAccelerometer();
    return controllerType == ControllerType::Tilt && !canTilt ? ControllerType::Steering : controllerType;
}

void SettingsSaveData::Change(const std::function<void(SettingsSaveData& settings)>& change) {
    const auto settings = Instance();
    SettingsSaveData changed = *settings;
    change(changed);
    RecordCheck check("SettingsSaveData");
    changed.Check(check);
    *settings = std::move(changed);
    Save();
    OnChanged.Raise(*settings);
}

static std::string SetByName(const std::vector<std::string>& arguments) {
    if (arguments.size() != 2) {
        throw std::invalid_argument("it needs a setting and its value, as: settings.set volume 0.5");
    }
    if (!SettingsSaveData::GetRecordInfo().HasField(arguments[0])) {
        throw std::invalid_argument("there is no \"" + arguments[0] + "\"; settings.show lists all");
    }
    const std::string name = "{\"" + arguments[0] + "\": ";
    Json value;
    std::string error;
    if (!Json::TryParse(name + arguments[1] + "}", value, error) &&
        !Json::TryParse(name + "\"" + arguments[1] + "\"}", value, error)) { // the name of a choice
        throw std::invalid_argument(error);
    }
    SettingsSaveData changed = *SettingsSaveData::Instance();
    if (!engine::FromJson(value, changed, error)) {
        throw std::invalid_argument(error);
    }
    SettingsSaveData::Change([&](SettingsSaveData& settings) { settings = changed; });
    return "";
}

void SettingsSaveData::AddConsoleCommands() {
    engine::Console::Add("settings.show", "shows all settings",
                         [](const std::vector<std::string>&) { return engine::ToJson(*Instance()).Print(2); });
    engine::Console::Add("settings.set", "NAME VALUE: changes a setting", SetByName);
}

} // namespace foundation
