/*
 * Turns the texts of RemoteConfigReceiver into numbers and switches for TryGetValue. Text that
 * can't be read as the wanted type gives nullopt, which makes the caller's default count.
 */
#include "game/services/remote/ABTestingManager.h"

#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "game/services/remote/RemoteConfigReceiver.h"

#include <limits>
#include <set>

namespace services {

ABTestingManager& ABTestingManager::Instance() {
    static ABTestingManager instance;
    return instance;
}

std::string ABTestingManager::ReadText(const std::string& key) {
    return RemoteConfigReceiver::Get().TryGetText(key).value_or("");
}

std::optional<double> ABTestingManager::ParseNumber(const std::string& text) {
    // " 1,000 " becomes "1000", and below "+5" becomes "5".
    std::string digits = engine::ReplaceAll(std::string(engine::Trim(text)), ",", "");
    digits = digits.starts_with('+') ? digits.substr(1) : digits;
    const std::optional<double> number = engine::ParseNumber<double>(digits);
    // Numbers beyond 2147483647 either way are refused, so that the cast to int in Read stays in
    // range: "3000000000" gives the default. NaN fails the comparison too.
    const bool fits = number && std::abs(*number) <= std::numeric_limits<int>::max();
    return fits ? number : std::nullopt;
}

std::optional<bool> ABTestingManager::ParseSwitch(const std::string& text) {
    static const std::set<std::string> on = {"1", "true", "t", "yes", "y", "on"};
    static const std::set<std::string> off = {"0", "false", "f", "no", "n", "off", ""};
    const std::string word = engine::ToLower(text);
    // A word in neither set, such as "maybe", counts as no answer, not as off.
    return on.contains(word) ? std::optional(true) : off.contains(word) ? std::optional(false) : std::nullopt;
}

} // namespace services
