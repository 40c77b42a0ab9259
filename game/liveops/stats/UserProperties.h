#pragma once
// UserProperties: what is true of the player, such as how many buses he has. Each is reported when the records of the
// game are there, and again when it has changed by the next event.

#include "game/analytics/IAnalyticsManager.h"

#include <map>
#include <string>

namespace liveops {

class UserProperties final : public analytics::IAnalyticsBackend,
                             public analytics::IAnalyticsLogger<analytics::AnyEvent> {
public:
    static void Create(); // for each game

    void LogEvent(const analytics::AnyEvent& event) override;

private:
    void Report();
    void Send(std::string_view name, const std::string& value); // once for each value

    bool _hasRecords = false;
    bool _isReporting = false;
    std::map<std::string_view, std::string> _sentUserProperties;
};

} // namespace liveops
