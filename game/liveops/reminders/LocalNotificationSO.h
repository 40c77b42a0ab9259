#pragma once
// LocalNotificationSO: what a reminder on the player's desktop says, and when. content/LiveOps/Reminders.json has those
// of each kind; of several, one is drawn.

#include "engine/assets/DataAsset.h"
#include "game/foundation/time/TimeClass.h"

#include <string>
#include <vector>

namespace liveops {

// The hour of the day, or after a while.
GAME_ENUM(FireTime, int, Custom, Morning = 8, Afternoon = 12, Evening = 16, Night = 20)

struct LocalNotificationSO {
    std::string title; // both may hold "{MissionName}", "{X}" for the day of the gifts, and emoji as ":bus:"
    std::string content;
    liveops::FireTime fireTime = liveops::FireTime::Custom;
    foundation::TimeClass fireAfter{1, 0, 0.0f}; // counts for Custom
    RECORD(LocalNotificationSO, title, content, fireTime, fireAfter)
};

class LocalNotificationTexts : public engine::DataAsset {
    DATA_ASSET(LocalNotificationTexts, DataAsset)

public:
    using Texts = std::vector<LocalNotificationSO>;

    Texts afterTutorial;
    Texts socialFollowReward;
    Texts firstBus;
    Texts contractJobUnlockedButPlayed;
    Texts driverReturned;
    Texts firstGift; // once he wants to be reminded of them
    Texts dailyReward;
    Texts milestoneAndMissionReward;
    Texts genericReEngagement;
    Texts assignDriver;
    Texts regularSpinner;
    FIELDS(afterTutorial, socialFollowReward, firstBus, contractJobUnlockedButPlayed, driverReturned, firstGift,
           dailyReward, milestoneAndMissionReward, genericReEngagement, assignDriver, regularSpinner)

    static const LocalNotificationTexts& Get();
    static const LocalNotificationSO& Draw(const Texts& texts); // one of them; there must be any
};

} // namespace liveops
