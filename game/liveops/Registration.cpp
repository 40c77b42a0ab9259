/*
 * Ties the live operations code to the rest of the game at startup. Steps are listed for two
 * moments: at registration, static state is reset and listeners and callbacks are attached; before
 * the first scene, the longer-lived services are created. The two helper functions connect
 * analytics and career events to the player's records.
 */
#include "game/foundation/Registration.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/reports/EventCatalogue.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/ads/AdReports.h"
#include "game/liveops/cloud/AccountTab.h"
#include "game/liveops/cloud/CloudRecords.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/liveops/experiments/ExperimentReports.h"
#include "game/liveops/facts/Requirements.h"
#include "game/liveops/reminders/LocalNotificationManager.h"
#include "game/liveops/segments/PlayerSegments.h"
#include "game/liveops/stats/PlayerStats.h"
#include "game/liveops/stats/UserProperties.h"

namespace liveops {

static void AnswerReports() {
    // Analytics gets function pointers here and so can ask about segments and buses by itself.
    analytics::EventCatalogue::askSegments = &PlayerSegments::AnalyticsCompact;
    analytics::AnalyticsHelper::askOwnsBus = &garage::GarageSaveData::HasTrucks;
}

static void CountLevelUps() {
    // Being static, the token is created once, so a second call would not count each level twice.
    // The level passed in is ignored: each event counts as one level gained.
    [[maybe_unused]] static const engine::Token listener =
        career::LevelSystemSO::OnLevelCompleted.Add([](int) { PlayerStats::RecordLevelUp(); });
}

// A const at namespace scope is visible only within its own source file by default; extern lets
// other code link to it.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(PlayerStats::ResetStatics), STEP(PlayerSegments::ResetStatics),
                       STEP(ExperimentReports::Listen), STEP(AdReports::Listen), STEP(AddAccountTab),
                       STEP(AnswerReports), STEP(CountLevelUps), STEP(CloudRecords::FollowLosses),
                       STEP(CloudSaveService::AddConsoleCommands), STEP(Requirements::AddConsoleCommands)},
    .beforeFirstScene = {STEP(UserProperties::Create), STEP(CloudSaveService::Create),
                         STEP(LocalNotificationManager::Initialize)},
};

} // namespace liveops
