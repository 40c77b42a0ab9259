#include "game/services/remote/ABTestingManager.h"

#include "engine/core/Text.h"
#include "game/services/remote/RemoteConfigReceiver.h"

#include <charconv>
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
    std::string digits = engine::ReplaceAll(std::string(engine::Trim(text)), ",", "");
    digits = digits.starts_with('+') ? digits.substr(1) : digits;
    double number = 0.0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    const bool fits = std::abs(number) <= std::numeric_limits<int>::max(); // and no infinity
    return error == std::errc() && end == digits.data() + digits.size() && fits ? std::optional(number) : std::nullopt;
}

std::optional<bool> ABTestingManager::ParseSwitch(const std::string& text) {
    static const std::set<std::string> on = {"1", "true", "t", "yes", "y", "on"};
    static const std::set<std::string> off = {"0", "false", "f", "no", "n", "off", ""};
    const std::string word = engine::ToLower(text);
    return on.contains(word) ? std::optional(true) : off.contains(word) ? std::optional(false) : std::nullopt;
}

} // namespace services
