/*
 * Keeps a list of markers that enter themselves on construction, and reports those with calls
 * since the last switch-on. SetEnabled clears the sums only on the way from off to on, so they can
 * still be read afterwards. The console command relies on this: its second call switches off first
 * and then prints.
 */
#include "engine/core/Profiler.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"

#include <algorithm>

namespace engine {

ProfilerMarker::ProfilerMarker(std::string name) : _name(std::move(name)) { Profiler::GetAll().push_back(this); }

std::vector<ProfilerMarker*>& Profiler::GetAll() {
    // Made on first use, so it exists even when a static marker of another source file is
    // constructed before this file's statics.
    static std::vector<ProfilerMarker*> all;
    return all;
}

void Profiler::SetEnabled(bool enabled) {
    if (enabled && !_isEnabled) {
        for (ProfilerMarker* marker : GetAll()) {
            marker->_time = {};
            marker->_callCount = 0;
        }
    }
    _isEnabled = enabled;
}

std::vector<const ProfilerMarker*> Profiler::GetMarkers() {
    std::vector<const ProfilerMarker*> hit;
    std::ranges::copy_if(GetAll(), std::back_inserter(hit),
                         [](const ProfilerMarker* marker) { return marker->GetCallCount() > 0; });
    std::ranges::stable_sort(hit, std::greater(), &ProfilerMarker::GetSeconds);
    return hit;
}

std::string Profiler::Report() {
    std::string report;
    for (const ProfilerMarker* marker : GetMarkers()) {
        // GetMarkers leaves out markers without calls, so this never divides by zero.
        const double microseconds = marker->GetSeconds() * 1e6 / static_cast<double>(marker->GetCallCount());
        report += Format("{0,-48} {1,10:F2} ms {2,9} calls {3,10:F2} us a call\n", marker->GetName(),
                         marker->GetSeconds() * 1e3, marker->GetCallCount(), microseconds);
    }
    return report;
}

void Profiler::AddConsoleCommand() {
    Console::Add("profile", "measures where the time goes until it is called again", [](const auto&) -> std::string {
        SetEnabled(!IsEnabled());
        return IsEnabled() ? "Measuring." : Report();
    });
}

} // namespace engine
