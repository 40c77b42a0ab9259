#pragma once
// ABTestingManager: values that may be set from afar, by key. Only stands in for that: a few features are switched on
// here, and every other answer is the caller's own default.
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
    bool TryGetValue(std::string_view key, T& value, const std::type_identity_t<T>& defaultValue) const {
        value = defaultValue;
        if constexpr (std::is_same_v<T, bool>) {
            value |= IsSwitchedOn(key);
            return IsSwitchedOn(key);
        }
        return false;
    }

private:
    static bool IsSwitchedOn(std::string_view key) { return key == "zel_ff_road_events_enabled"; }
};

} // namespace services
