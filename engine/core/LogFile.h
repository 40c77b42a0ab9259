#pragma once
// LogFile: writes down what the log says while it exists, also what is not printed. The file of the run before stays
// beside it, with ".old" added.

#include <filesystem>

namespace engine {

class LogFile {
public:
    // A run that says more than this is cut off: no fault may fill the disk.
    static constexpr std::size_t largestSize = 10'000'000; // bytes

    // Logs a warning and stays without a file when it can't be written.
    explicit LogFile(const std::filesystem::path& path);
    ~LogFile();
    LogFile(const LogFile&) = delete;
    LogFile& operator=(const LogFile&) = delete;

private:
    std::FILE* _file = nullptr;
    std::size_t _size = 0;
    int _sink = 0;
};

} // namespace engine
