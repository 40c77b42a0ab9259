#pragma once
// GameDebug: the game's own log, in front of the engine's. Players' builds switch it off; what it is told then reaches
// only the log's sinks (the log file, tests), not the screen.
//
//   GameDebug::LogWarning("[JobBoard] no jobs left for the city " + name);

#include "engine/core/Object.h"

#include <exception>
#include <string_view>

namespace foundation {

class GameDebug {
public:
    static inline bool EnableLogs = true;

    // `context` is the object that the line is about; its name is added.
    static void Log(std::string_view message, const engine::Object* context = nullptr);
    static void LogWarning(std::string_view message, const engine::Object* context = nullptr);
    static void LogError(std::string_view message, const engine::Object* context = nullptr);

    // Inside a catch block without an argument: what was caught.
    static void LogException(std::exception_ptr exception = std::current_exception());

    // Logs an error when `condition` doesn't hold. Does nothing in release builds.
    static void Assert(bool condition, std::string_view message = {}, const engine::Object* context = nullptr);
};

} // namespace foundation
