#pragma once
// ABTestingManager: values that may be set from afar, by key. Only stands in for that: every answer is the caller's own
// default.
//
//   int mostJobs;
//   ABTestingManager::Instance().TryGetValue("max_quick_job_count", mostJobs, 4);

#include <string_view>
#include <type_traits>

namespace services {

class ABTestingManager {
public:
    static ABTestingManager& Instance();
    static void AnnounceStandIn();

    // Whether there is such a value; when not, `value` becomes `defaultValue`.
    template <class T>
    bool TryGetValue(std::string_view /*key*/, T& value, const std::type_identity_t<T>& defaultValue) const {
        value = defaultValue;
        return false;
    }
};

} // namespace services
