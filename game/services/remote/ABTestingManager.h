#pragma once
// ABTestingManager: reads the values that RemoteConfigReceiver has, by key. A key that is in none of its documents
// gives the caller's own default, but switches are off then: whoever adds one lists it in
// content/LiveOps/RemoteValues.json.
//
//   int mostJobs;
//   ABTestingManager::Instance().TryGetValue("max_quick_job_count", mostJobs, 4);

#include <optional>
#include <string>
#include <type_traits>

namespace services {

class ABTestingManager {
public:
    static ABTestingManager& Instance();

    // Always true: `value` is what was found, or `defaultValue`.
    template <class T>
    bool TryGetValue(const std::string& key, T& value, const std::type_identity_t<T>& defaultValue) const {
        value = Read<T>(key).value_or(defaultValue);
        return true;
    }

    // The number at the start and end of which only blanks stand: "-3", "12.7", "1,000", "2e3".
    static std::optional<double> ParseNumber(const std::string& text);
    // "yes", "On", "0" and the like; nothing is no.
    static std::optional<bool> ParseSwitch(const std::string& text);

private:
    template <class T>
    static std::optional<T> Read(const std::string& key) {
        if constexpr (std::is_same_v<T, bool>) {
            return ParseSwitch(ReadText(key));
        } else if constexpr (std::is_arithmetic_v<T>) {
            const std::optional<double> number = ParseNumber(ReadText(key));
            return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
        } else {
            const std::string text = ReadText(key);
            return text.empty() ? std::nullopt : std::optional<T>(text);
        }
    }

    static std::string ReadText(const std::string& key);
};

} // namespace services
