#pragma once
// AnalyticsManagerWrapper: takes what the game reports about how it is played. Only stands in for that: the reports end
// in the log.

#include <string>

namespace analytics {

// A step of the player through the menus. Each event uses only some of the fields.
struct PostOnboardingJourneyEventArgs {
    std::string eventName = {};
    std::string screenName = {};
    bool ownsBus = false;
    std::string tile = {};
    std::string mode = {};
    bool redirectOffered = false;
    std::string redirectTarget = {};
    int costGems = 0;
    int gemBalance = 0;
    std::string target = {};
    int cashBalance = 0;
};

class IAnalyticsManager {
public:
    virtual void LogEvent(const PostOnboardingJourneyEventArgs& event) = 0;

protected:
    ~IAnalyticsManager() = default;
};

class AnalyticsManagerWrapper {
public:
    static IAnalyticsManager& GetInstance();
};

} // namespace analytics
