/*
 * Filters messages by category and hands the rest to GameDebug. LogInfo and LogError go through
 * Log, which asks the settings from GetSettings before it puts the category in front of the text.
 * The settings are loaded once and shared by all callers.
 */
#include "game/foundation/logging/DebugLogger.h"

#include "engine/assets/Resources.h"
#include "game/foundation/logging/DebugLoggerSettings.h"
#include "game/foundation/logging/GameDebug.h"

namespace foundation {

engine::Ref<DebugLoggerSettings> DebugLogger::GetSettings() {
    static engine::Ref<DebugLoggerSettings> settings;
    if (settings) {
        return settings;
    }
    settings = engine::Resources::Load<DebugLoggerSettings>("DebugLoggerSettings");
    if (!settings) {
        // The made settings stay in the static variable, so later calls neither search for the
        // asset again nor lose changes made to them.
        settings = &engine::CreateAsset<DebugLoggerSettings>("DebugLoggerSettings");
        settings->InitializeDefaultCategories();
    }
    return settings;
}

void DebugLogger::Log(std::string_view category, std::string_view message, LogLevel level) {
    const DebugLoggerSettings& settings = *GetSettings();
    if (!settings.globalLoggingEnabled || !settings.GetCategoryEnabled(category)) {
        return;
    }
    const std::string text = "[" + std::string(category) + "] " + std::string(message);
    switch (level) {
    case LogLevel::Info:
        GameDebug::Log(text);
        break;
    case LogLevel::Warning:
        GameDebug::LogWarning(text);
        break;
    case LogLevel::Error:
        GameDebug::LogError(text);
        break;
    // GameDebug has no such level, so these lines go out as plain ones and only the colour tag
    // tells them apart.
    case LogLevel::Performance:
        GameDebug::Log("<color=cyan>" + text + "</color>");
        break;
    }
}

void DebugLogger::LogInfo(std::string_view category, std::string_view message) {
    Log(category, message, LogLevel::Info);
}

void DebugLogger::LogError(std::string_view category, std::string_view message) {
    Log(category, message, LogLevel::Error);
}

} // namespace foundation
