/*
 * Hands log lines to the registered sinks and, when printing is on and the level is high enough,
 * to stderr. Sinks, their numbers and the error count are shared by the whole process behind one
 * lock, which is held while sinks run. LogRecorder is such a sink for as long as it lives.
 */
#include "engine/core/Log.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <mutex>

namespace engine {

namespace {

struct Sinks {
    std::recursive_mutex mutex; // a sink may log itself
    std::map<int, Log::Sink> all;
    int lastNumber = 0;
    int errorCount = 0;
};

Sinks& GetSinks() {
    static auto* sinks = new Sinks; // never destroyed: there is something to say until the process ends
    return *sinks;
}

} // namespace

void Log::WriteToSinks(LogLevel level, std::string_view text) {
    Sinks& sinks = GetSinks();
    const std::scoped_lock lock(sinks.mutex);
    sinks.errorCount += level == LogLevel::Error;

    const LogLine line{level, std::string(text)};
    // A sink may add or remove sinks while it runs, which would upset a loop over the map itself.
    // A sink added meanwhile gets its first line with the next one written.
    const std::map<int, Sink> snapshot = sinks.all;
    for (const auto& [number, sink] : snapshot) {
        sink(line);
    }
}

void Log::Write(LogLevel level, std::string_view text) {
    // Taken here as well, so that lines are printed in the order in which the sinks got them.
    // WriteToSinks locks again, which the recursive mutex allows.
    const std::scoped_lock lock(GetSinks().mutex);
    WriteToSinks(level, text);
    if (_isEnabled && level >= _lowestLevel) {
        std::fprintf(stderr, "%s%.*s\n",
                     level == LogLevel::Info      ? ""
                     : level == LogLevel::Warning ? "Warning: "
                                                  : "Error: ",
                     static_cast<int>(text.size()), text.data());
    }
}

// The error must not be null: rethrowing is the way to get at its type.
std::string Log::GetReason(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        return exception.what();
    } catch (...) { // whatever else was thrown has no text
        return "unknown error";
    }
}

void Log::Exception(std::string_view doing, std::exception_ptr error) {
    Error(std::string(doing) + ": " + GetReason(error));
}

int Log::AddSink(Sink sink) {
    Sinks& sinks = GetSinks();
    const std::scoped_lock lock(sinks.mutex);
    sinks.all[++sinks.lastNumber] = std::move(sink);
    return sinks.lastNumber;
}

// Waits while another thread hands out a line. Once this returns to a caller outside a sink, what
// the sink refers to may be destroyed.
void Log::RemoveSink(int number) {
    Sinks& sinks = GetSinks();
    const std::scoped_lock lock(sinks.mutex);
    sinks.all.erase(number);
}

int Log::GetErrorCount() {
    Sinks& sinks = GetSinks();
    const std::scoped_lock lock(sinks.mutex);
    return sinks.errorCount;
}

LogRecorder::LogRecorder() : _sink(Log::AddSink([this](const LogLine& line) { _lines.push_back(line); })) {}

LogRecorder::~LogRecorder() { Log::RemoveSink(_sink); }

bool LogRecorder::Contains(std::string_view text) const {
    return std::ranges::any_of(_lines,
                               [text](const LogLine& line) { return line.text.find(text) != std::string::npos; });
}

int LogRecorder::CountErrors() const {
    return static_cast<int>(std::ranges::count(_lines, LogLevel::Error, &LogLine::level));
}

} // namespace engine
