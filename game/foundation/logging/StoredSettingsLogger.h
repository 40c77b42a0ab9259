#pragma once
// StoredSettingsLogger: prints four stored settings and fills them with examples, for developers. The console commands
// PrintStoredSettings and SetExampleStoredSettings ask the one in the scene.

#include "engine/scene/Component.h"

#include <string>

namespace foundation {

class StoredSettingsLogger : public engine::Component {
    COMPONENT(StoredSettingsLogger, Component)

public:
    std::string stringStoredSettingKey = "StringStoredSetting";
    std::string floatStoredSettingKey = "FloatStoredSetting";
    std::string boolStoredSettingKey = "BoolStoredSetting";
    std::string intStoredSettingKey = "IntStoredSetting";

    FIELDS(stringStoredSettingKey, floatStoredSettingKey, boolStoredSettingKey, intStoredSettingKey)

    void PrintStoredSettings() const;
    void SetExampleStoredSettings() const;

    // At start-up.
    static void AddConsoleCommands();
};

} // namespace foundation
