#pragma once
// PerfSessionRecorder: writes one row for each frame into a table that any spreadsheet reads, below lines that tell on
// which machine and how it was measured. Rows go to the disk 64 at a time, so that writing doesn't change what is
// measured.
//
//   recorder.Start("Ride");
//   recorder.Write(collector.GetLatest()); // each frame
//   recorder.Stop();                       // recorder.GetCurrentPath() is where it stands

#include "game/devtools/analyzer/PerfSample.h"

#include "engine/core/Object.h"

#include <array>
#include <filesystem>
#include <fstream>

namespace engine {
class Scene;
}

namespace devtools {

class PerfCollector;

class PerfSessionRecorder {
public:
    const PerfCollector* Source = nullptr; // its last lines tell what this one could measure
    bool AutoCensus = true;                // with a census of each scene beside it

    PerfSessionRecorder() { _batch.reserve(14336); }
    ~PerfSessionRecorder() { Stop(); }
    PerfSessionRecorder(const PerfSessionRecorder&) = delete;
    PerfSessionRecorder& operator=(const PerfSessionRecorder&) = delete;

    bool Start(std::string_view label); // false with a warning in the log; ends the last one before
    void Write(const PerfSample& sample);
    void Stop();

    bool IsRecording() const { return _writer.is_open(); }
    int GetRowCount() const { return _rows; }
    const std::filesystem::path& GetCurrentPath() const { return _currentPath; } // of the last one, too
    static std::filesystem::path GetSessionFolder();

private:
    static constexpr std::size_t BatchSize = 64;

    void WriteHeader();
    void WriteFooter();
    void FlushRows();
    void Flush(); // throws std::runtime_error when the disk has refused anything
    void MarkSceneChange(const engine::Scene& scene);
    void WriteCensus();

    std::ofstream _writer;
    int _rows = 0;
    std::array<PerfSample, BatchSize> _pending;
    std::size_t _pendingCount = 0;
    std::string _batch;
    std::filesystem::path _currentPath;
    engine::ObjectId _scene = 0;
    std::string _sceneName; // the old scene is gone when its successor comes
};

} // namespace devtools
