/*
 * Prints and fills four stored settings, one each for a text, a float, a bool and an int. The
 * console commands look for the component when they run and make one if the scene has none, so its
 * key fields decide which settings are touched. The values themselves live in StoredSettings,
 * where printing finds what the example command wrote. Output goes straight to the engine's log,
 * so GameDebug's switch doesn't affect it.
 */
#include "game/foundation/logging/StoredSettingsLogger.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/scene/Scene.h"

namespace foundation {

using namespace engine;

COMPONENT_CODE(StoredSettingsLogger)

static void Print(const std::string& key, const FormatValue& value) {
    // HasKey tells a stored value from one that the getter gives for a missing key.
    Log::Info(FormatList("StoredSetting '{0}' Value {1} HasKey {2}", {key, value, StoredSettings::HasKey(key)}));
}

void StoredSettingsLogger::PrintStoredSettings() const {
    const std::string text = StoredSettings::GetText(stringStoredSettingKey);
    Print(stringStoredSettingKey, text);
    Print(floatStoredSettingKey, StoredSettings::GetFloat(floatStoredSettingKey));
    // A bool is stored as an int, and only 1 counts as true: a stored 2 prints as false.
    Print(boolStoredSettingKey, StoredSettings::GetInt(boolStoredSettingKey) == 1);
    Print(intStoredSettingKey, StoredSettings::GetInt(intStoredSettingKey));
}

// Overwrites whatever the four keys held before.
void StoredSettingsLogger::SetExampleStoredSettings() const {
    StoredSettings::SetText(stringStoredSettingKey, "Hello StoredSettings!");
    StoredSettings::SetFloat(floatStoredSettingKey, 3.14f);
    StoredSettings::SetInt(boolStoredSettingKey, 1);
    StoredSettings::SetInt(intStoredSettingKey, 42);
    StoredSettings::Save();
    Log::Info("Example StoredSettings set.");
}

static StoredSettingsLogger& GetOrMakeLogger() {
    const Ref<StoredSettingsLogger> found = Scenes::FindFirst<StoredSettingsLogger>();
    return found ? *found : SceneObject::Create("StoredSettingsLogger").AddComponent<StoredSettingsLogger>();
}

void StoredSettingsLogger::AddConsoleCommands() {
    Console::Add("PrintStoredSettings", "writes four stored settings to the log", [](const auto&) {
        GetOrMakeLogger().PrintStoredSettings();
        return std::string();
    });
    Console::Add("SetExampleStoredSettings", "stores an example of each kind of setting", [](const auto&) {
        GetOrMakeLogger().SetExampleStoredSettings();
        return std::string();
    });
}

} // namespace foundation
