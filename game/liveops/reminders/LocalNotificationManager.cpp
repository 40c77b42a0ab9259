#include "game/liveops/reminders/LocalNotificationManager.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/device/DesktopNotices.h"
#include "engine/device/Window.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/links/PublicLinks.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/foundation/time/TimerManager.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/reminders/EmojiConverter.h"
#include "game/services/ads/AdController.h"

#include <algorithm>

using namespace engine;
using career::DailyRewardSaveData;
using career::PlayerData;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;

namespace liveops {

COMPONENT_CODE(LocalNotificationManager)
DATA_ASSET_CODE(LocalNotificationTexts)

const LocalNotificationTexts& LocalNotificationTexts::Get() {
    return *Resources::Load<LocalNotificationTexts>("LiveOps/Reminders");
}

const LocalNotificationSO& LocalNotificationTexts::Draw(const Texts& texts) {
    return texts[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(texts.size())))];
}

void LocalNotificationManager::Initialize() {
    if (!_instance) {
        _instance = &foundation::MakePersistentService<LocalNotificationManager>("LocalNotificationManager");
    }
    _instance->ClearNotifications();
    if (!Window::IsHeadless()) {
        DesktopNotices::TakeBack();
    }
    foundation::GameDebug::Log("LocalNotificationManager initialized.");
}

void LocalNotificationManager::ClearNotifications() {
    DesktopNotices::CancelAll();
    _scheduledNotifications.clear();
}

void LocalNotificationManager::WhenPaused(bool isPaused) {
    if (isPaused && !services::AdController::IsFullscreenAdShowing()) {
        _askedFor = _scheduledNotifications;
        ScheduleGameDefaultNotification();
        _scheduledOnPause = true;
    } else if (!isPaused && std::exchange(_scheduledOnPause, false)) {
        ForgetAbsence();
    }
}

// He was hidden before that: all is scheduled.
void LocalNotificationManager::WhenQuitting() {
    if (!Window::IsHeadless()) { // whoever tests the game wants no reminders
        DesktopNotices::OutliveGame();
    }
}

void LocalNotificationManager::ForgetAbsence() {
    std::erase_if(_scheduledNotifications, [this](const auto& scheduled) {
        const auto& [id, number] = scheduled;
        const bool stillWaits = _askedFor.contains(id) && !DesktopNotices::WasShown(number);
        if (!stillWaits) {
            DesktopNotices::Cancel(number);
        }
        return !stillWaits;
    });
}

void LocalNotificationManager::SetNotification(const std::string& internalId, const LocalNotificationSO& notification,
                                               DateTime time) {
    const DesktopNotice notice{.title = Compose(notification.title), .text = Compose(notification.content)};
    const double seconds = std::max(0.0, (time.ToUtc() - WallClock::GetUtcNow()).GetTotalSeconds());
    const auto known = _scheduledNotifications.find(internalId);
    if (known == _scheduledNotifications.end()) {
        _scheduledNotifications[internalId] = DesktopNotices::Schedule(notice, seconds);
    } else if (!DesktopNotices::WasShown(known->second)) {
        DesktopNotices::Change(known->second, notice, seconds);
    }
}

void LocalNotificationManager::SetNotification(const LocalNotificationSO& notification) {
    SetNotification(std::string(ToText(notification.fireTime)), notification, GetTargetTime(notification));
}

DateTime LocalNotificationManager::GetTargetTime(const LocalNotificationSO& notification) {
    const DateTime now = WallClock::GetNow();
    if (notification.fireTime == FireTime::Custom) {
        return (now + notification.fireAfter).ToDateTime();
    }
    const int hour = static_cast<int>(notification.fireTime);
    const DateTime day = now.GetHour() <= hour ? now.GetDate() : now.GetDate().AddHours(24);
    return day.AddHours(hour).AddMinutes(Random::Shared().Range(10, 30));
}

static std::string GetMissionName(bool capitalise) {
    const career::MilestoneSO* mission = career::MilestoneManager::GetCurrentMilestone();
    return mission && !Trim(mission->displayName).empty() ? mission->displayName
           : capitalise                                   ? "Your Mission"
                                                          : "your mission";
}

std::string LocalNotificationManager::Compose(const std::string& text) {
    std::string composed = ReplaceAll(text, "{MissionName}", GetMissionName(text.starts_with("{MissionName}")));
    const int day = static_cast<int>(DailyRewardSaveData::Instance()->dayToBeClaimed);
    composed = ReplaceAll(composed, "{X}", std::to_string(day));
    return EmojiConverter::ReplaceEmojiNamesWithUnicodeEscapes(composed);
}

void LocalNotificationManager::AskNotificationPermission(const std::function<void(bool isGranted)>& callback) {
    const bool isGranted = foundation::SettingsSaveData::Instance()->notifications;
    StoredSettings::SetInt("NOTIFICATIONS", isGranted ? 1 : 0);
    callback(isGranted);
}

void LocalNotificationManager::SetRandom(const std::string& internalId, const LocalNotificationTexts::Texts& texts,
                                         int first, int last, float leastSeconds) {
    if (texts.empty()) {
        return;
    }
    const double seconds = std::max(3600.0 * Random::Shared().Range(first, last + 1), double{leastSeconds});
    SetNotification(internalId, LocalNotificationTexts::Draw(texts), WallClock::GetNow().AddSeconds(seconds));
}

static bool CanFollow() {
    return std::ranges::any_of(career::PublicLinks::Get()._socialMedias, [](const career::SocialData& media) {
        return media.isEnabled && !career::PublicLinks::IsAllreadyinSavelist(media.mediaName);
    });
}

static bool CanAffordBus() {
    return PlayerData::Instance()->cash >=
           garage::GarageInfo::Get().truckInfo->GetLowestPrice(garage::BusType::Economy);
}

// Seconds until the first one is back with his pay; 0 when nobody is away.
static float GetSecondsToReturn() {
    float first = 0.0f;
    for (const EmployeeSaveItem& driver : EmployeeSaveData::Instance()->employeeSaveDatas) {
        if (driver.IsDriving()) {
            const float left = foundation::TimerManager::GetInstance()->GetSecondsLeft(driver.GetTimerID());
            first = first > 0.0f ? std::min(first, left) : left;
        }
    }
    return first;
}

// The first kind that fits his situation, the rarest first.
void LocalNotificationManager::ScheduleGameDefaultNotification() {
    if (!foundation::SettingsSaveData::Instance()->notifications) {
        ClearNotifications();
        return;
    }
    const LocalNotificationTexts& texts = LocalNotificationTexts::Get();
    const auto player = PlayerData::Instance();
    const bool hasBus = garage::GarageSaveData::HasTrucks();
    const DateTime now = WallClock::GetNow();
    if (!player->IsTutorialRunning && player->noOfTripFinishCount <= 1) {
        SetRandom("aftertutorial", texts.afterTutorial, 6, 6);
    } else if (!hasBus && CanAffordBus()) {
        SetRandom("firstbus_4to6", texts.firstBus, 4, 6);
        SetRandom("firstbus_24", texts.firstBus, 4, 6);
    } else if (!hasBus && CanFollow()) {
        SetRandom("socialfollow_6to24", texts.socialFollowReward, 6, 24);
    } else if (hasBus && player->GetFinishedContracts() == 0) {
        SetRandom("contractjobunlockedbutplayed_24", texts.contractJobUnlockedButPlayed, 24, 24);
    } else if (const float seconds = GetSecondsToReturn(); seconds > 0.0f) {
        SetRandom("driverreturned_3to6", texts.driverReturned, 3, 5, seconds);
    } else if (DailyRewardSaveData::CanClaim() && !texts.dailyReward.empty()) {
        SetNotification("dailyrewardnotification", LocalNotificationTexts::Draw(texts.dailyReward),
                        now.GetDate().AddHours(24 + 9));
    } else if (career::MilestoneManager::GetCurrentMilestone()) {
        SetRandom("milestoneandmissionreward", texts.milestoneAndMissionReward, 24, 24);
    } else {
        SetRegular();
    }
}

void LocalNotificationManager::SetRegular() {
    const LocalNotificationTexts& texts = LocalNotificationTexts::Get();
    const int draw = Random::Shared().Range(0, 4);
    const auto& drivers = EmployeeSaveData::Instance()->employeeSaveDatas;
    if (draw == 3) {
        return; // not every day
    }
    if (draw == 1 &&
        std::ranges::count(drivers, company::EmployeeState::Bought, &EmployeeSaveItem::employeeState) > 0) {
        SetRandom("assigndriver", texts.assignDriver, 24, 24);
    } else if (draw == 2 && PlayerData::Instance()->remainingSpinCount > 0) {
        SetRandom("regularspinner", texts.regularSpinner, 24, 24);
    } else {
        SetRandom("genericreengagement", texts.genericReEngagement, 24, 24);
    }
}

} // namespace liveops
