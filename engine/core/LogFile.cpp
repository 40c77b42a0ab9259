/*
 * Registers a sink that writes log lines with their time and level to a file, until the size limit
 * is passed or the object goes. Without a file no sink is added.
 */
#include "engine/core/LogFile.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

#include <cstdio>

namespace engine {

LogFile::LogFile(const std::filesystem::path& path) {
    std::error_code ignored;
    std::filesystem::create_directories(path.parent_path(), ignored);
    // Fails when there is no earlier file, which is fine.
    std::filesystem::rename(path, path.string() + ".old", ignored);
    _file = std::fopen(path.c_str(), "w");
    if (!_file) {
        Log::Warning("the log can't be written to " + path.string());
        return;
    }
    _sink = Log::AddSink([this](const LogLine& line) {
        // The line that passes the limit is still written whole, followed by the note; later ones
        // end here.
        if (_size > largestSize) {
            return;
        }
        const std::string text = Format("{0,9:F3} {1,-7} {2}\n", Time::GetRealNow(), line.level, line.text);
        _size += text.size();
        std::fputs(text.c_str(), _file);
        std::fputs(_size > largestSize ? "The rest is left out.\n" : "", _file);
        std::fflush(_file); // the last lines before a crash are the ones that count
    });
}

LogFile::~LogFile() {
    if (_file) {
        // Before closing, as the sink writes to _file.
        Log::RemoveSink(_sink);
        std::fclose(_file);
    }
}

} // namespace engine
