#pragma once
// Log: what the game has to say. The game switches the log off when it starts, as players need none; the sinks get
// every line all the same, so that tests, the log file and the developer see what went wrong.

#include "engine/core/Enum.h"

#include <atomic>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

GAME_ENUM(LogLevel, int, Info, Warning, Error)

struct LogLine {
    LogLevel level;
    std::string text;
};

class Log {
public:
    static void Info(std::string_view text) { Write(LogLevel::Info, text); }
    static void Warning(std::string_view text) { Write(LogLevel::Warning, text); }
    static void Error(std::string_view text) { Write(LogLevel::Error, text); }

    // What was thrown, with what was being done.
    static void Exception(std::string_view doing, std::exception_ptr error);
    static std::string GetReason(std::exception_ptr error);

    // Whether lines are printed, and from which level on. Sinks don't ask.
    static bool IsEnabled() { return _isEnabled; }
    static void SetEnabled(bool enabled) { _isEnabled = enabled; }
    static LogLevel GetLowestLevel() { return _lowestLevel; }
    static void SetLowestLevel(LogLevel level) { _lowestLevel = level; }

    // Every line goes to every sink, from any thread, one at a time. Returns the sink's number.
    using Sink = std::function<void(const LogLine&)>;
    static int AddSink(Sink sink);
    static void RemoveSink(int number);

    // Lines of level Error since the start.
    static int GetErrorCount();

    static void Write(LogLevel level, std::string_view text);
    // To the sinks alone: for loggers with a switch of their own.
    static void WriteToSinks(LogLevel level, std::string_view text);

private:
    static inline std::atomic<bool> _isEnabled = true;
    static inline std::atomic<LogLevel> _lowestLevel = LogLevel::Info;
};

// Keeps all lines written while it exists.
class LogRecorder {
public:
    LogRecorder();
    ~LogRecorder();
    LogRecorder(const LogRecorder&) = delete;
    LogRecorder& operator=(const LogRecorder&) = delete;
    const std::vector<LogLine>& GetLines() const { return _lines; }
    bool Contains(std::string_view text) const;
    int CountErrors() const;
    void Clear() { _lines.clear(); }

private:
    std::vector<LogLine> _lines;
    int _sink;
};

} // namespace engine
