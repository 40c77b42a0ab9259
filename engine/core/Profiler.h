#pragma once
// Profiler: where the time goes, by name. While it is off a sample costs one test.
//
//   static ProfilerMarker marker("GPS.FindRoute");
//   const ProfilerSample sample(marker);             // until the end of the block

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

namespace engine {

class ProfilerMarker {
    friend class Profiler;
    friend class ProfilerSample;

public:
    // Markers must live until the process ends: they are static, or kept by something that is.
    explicit ProfilerMarker(std::string name);
    ProfilerMarker(const ProfilerMarker&) = delete;
    ProfilerMarker& operator=(const ProfilerMarker&) = delete;

    const std::string& GetName() const { return _name; }
    // Since the profiler was switched on; with the samples taken inside.
    double GetSeconds() const { return std::chrono::duration<double>(_time).count(); }
    std::int64_t GetCallCount() const { return _callCount; }

private:
    std::string _name;
    std::chrono::steady_clock::duration _time{};
    std::int64_t _callCount = 0;
};

class Profiler {
    friend class ProfilerMarker;

public:
    static bool IsEnabled() { return _isEnabled; }
    // Switching it on starts all markers anew.
    static void SetEnabled(bool enabled);

    // Those that were hit, the most expensive first.
    static std::vector<const ProfilerMarker*> GetMarkers();
    // One line a marker: name, milliseconds, calls, microseconds a call.
    static std::string Report();
    // "profile" switches it on, and off again with a report.
    static void AddConsoleCommand();

private:
    static std::vector<ProfilerMarker*>& GetAll();

    static inline bool _isEnabled = false;
};

// Main thread only.
class ProfilerSample {
public:
    explicit ProfilerSample(ProfilerMarker& marker) : _marker(Profiler::IsEnabled() ? &marker : nullptr) {
        if (_marker) {
            _start = std::chrono::steady_clock::now();
        }
    }

    ~ProfilerSample() {
        if (_marker) {
            _marker->_time += std::chrono::steady_clock::now() - _start;
            ++_marker->_callCount;
        }
    }

    ProfilerSample(const ProfilerSample&) = delete;
    ProfilerSample& operator=(const ProfilerSample&) = delete;

private:
    ProfilerMarker* _marker;
    std::chrono::steady_clock::time_point _start;
};

} // namespace engine
