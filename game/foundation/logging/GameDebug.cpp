/*
 * Passes the game's messages on to the engine's log. The public methods for the levels all end in
 * Write, which adds the context's name and lets EnableLogs choose between the whole log and its
 * sinks alone. Switching logs off therefore loses no message for the sinks.
 */
#include "game/foundation/logging/GameDebug.h"

#include "engine/core/Log.h"
#include "engine/device/Device.h"

namespace foundation {

static void Write(engine::LogLevel level, std::string_view message, const engine::Object* context) {
    std::string text(message);
    if (context) {
        text.append(" (").append(context->GetDisplayName()).append(")");
    }
    if (GameDebug::EnableLogs) {
        engine::Log::Write(level, text);
    } else {
        engine::Log::WriteToSinks(level, text);
    }
}

void GameDebug::Log(std::string_view message, const engine::Object* context) {
    Write(engine::LogLevel::Info, message, context);
}

void GameDebug::LogWarning(std::string_view message, const engine::Object* context) {
    Write(engine::LogLevel::Warning, message, context);
}

void GameDebug::LogError(std::string_view message, const engine::Object* context) {
    Write(engine::LogLevel::Error, message, context);
}

void GameDebug::LogException(std::exception_ptr exception) { LogError(engine::Log::GetReason(exception)); }

void GameDebug::Assert(bool condition, std::string_view message, const engine::Object* context) {
    // A failed assertion is only logged; the caller runs on and must cope with the broken
    // condition itself.
    if (!condition && engine::Device::Get().isDebugBuild) {
        LogError("Assertion failed. " + std::string(message), context);
    }
}

} // namespace foundation
