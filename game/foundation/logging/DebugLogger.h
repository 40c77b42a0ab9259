#pragma once
// DebugLogger: messages by category, which the asset "DebugLoggerSettings" switches on and off. A category that it
// doesn't list is on.
//
//   DebugLogger::LogInfo("RouteInfo", "the route passes a closed border");      "[RouteInfo] the route passes ..."

#include "engine/core/Enum.h"
#include "engine/core/Object.h"

#include <string_view>

namespace foundation {

class DebugLoggerSettings;

class DebugLogger {
public:
    CLASS_ENUM(LogLevel, int, Info, Warning, Error, Performance)

    static void Log(std::string_view category, std::string_view message, LogLevel level = LogLevel::Info);
    static void LogInfo(std::string_view category, std::string_view message);
    static void LogError(std::string_view category, std::string_view message);

    // Loaded at first use; the defaults when there is no such asset.
    static engine::Ref<DebugLoggerSettings> GetSettings();
};

} // namespace foundation
