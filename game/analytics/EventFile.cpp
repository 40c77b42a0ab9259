#include "game/analytics/EventFile.h"

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/reports/EventCatalogue.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <iterator>

using engine::Json;
using engine::Log;

namespace analytics {

EventFile::EventFile(const std::filesystem::path& path) {
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    if (const auto size = std::filesystem::file_size(path, error); !error && size > largestSize) {
        std::filesystem::rename(path, path.string() + ".old", error);
    }
    _file = std::fopen(path.c_str(), "ae");
    if (!_file) {
        Log::Warning("[Analytics] " + path.string() + " can't be written: " + std::strerror(errno));
    }
}

EventFile::~EventFile() {
    if (_file) {
        std::fclose(_file);
    }
}

void EventFile::LogEvent(const AnyEvent& event) {
    if (!_file) {
        return;
    }
    for (Report& report : EventCatalogue::Describe(event)) {
        if (&event.type == &ErrorEventArgs::GetRecordInfo()) {
            if (const auto caught = static_cast<const ErrorEventArgs*>(event.record)->exception) {
                report.parameters.emplace_back("exception", Log::GetReason(caught));
            }
        }
        Json::Members line = {{"time", engine::WallClock::GetUtcNow().ToIsoText()}, {"event", std::move(report.name)}};
        std::ranges::move(report.parameters, std::back_inserter(line));
        const std::string text = Json(std::move(line)).Print() + "\n";
        std::fwrite(text.data(), 1, text.size(), _file);
    }
    std::fflush(_file);
}

} // namespace analytics
