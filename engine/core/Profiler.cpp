#include "engine/core/Profiler.h"

#include <algorithm>

namespace engine {

ProfilerMarker::ProfilerMarker(std::string name) : _name(std::move(name)) { Profiler::GetAll().push_back(this); }

ProfilerMarker::~ProfilerMarker() { std::erase(Profiler::GetAll(), this); }

std::vector<ProfilerMarker*>& Profiler::GetAll() {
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

} // namespace engine
