#pragma once
// EventFile: writes the reports of all events into events.jsonl in the data folder: one JSON object a line, with its
// time. Each line is on its way to the disk when the call returns, so that nothing is missing after a crash.
//
//   {"time":"2026-12-22T10:30:05.1234567Z","event":"level_up","session_number":2, ... "new_level":2,"source":"xp"}

#include "game/analytics/IAnalyticsManager.h"

#include <cstdio>
#include <filesystem>

namespace analytics {

class EventFile final : public IAnalyticsBackend, public IAnalyticsLogger<AnyEvent> {
public:
    // A file that has grown larger than this is kept as events.jsonl.old when the game starts, in place of an older
    // one.
    static constexpr std::uintmax_t largestSize = 5'000'000; // bytes

    explicit EventFile(const std::filesystem::path& path);
    ~EventFile() override;
    EventFile(const EventFile&) = delete;
    EventFile& operator=(const EventFile&) = delete;

    void LogEvent(const AnyEvent& event) override;

private:
    std::FILE* _file = nullptr; // none when it can't be written
};

} // namespace analytics
