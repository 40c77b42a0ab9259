#include "game/gameflow/menu/MenuRecords.h"

#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/SessionEvents.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/StateSO.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/world/routes/RouteSaveData.h"

using career::PlayerData;
using company::HeadQuartersSaveData;
using garage::GarageSaveData;

namespace gameflow {

void MenuRecords::Load() {
    PlayerData::Load();
    HeadQuartersSaveData::Load();
    GarageSaveData::Load();
    LogSessionStartContext();
    career::StatePermitData::CreatePermitSaveData(career::StateSO::Get());
    world::RouteSaveData::Load();
}

void MenuRecords::LogSessionStartContext() {
    const int daysSinceLastSession = PlayerData::GetDaysSinceLastSession(); // before this one is recorded
    PlayerData::RecordSessionDate();
    const auto player = PlayerData::Instance();
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::SessionStartContextEventArgs{
        .sessionNumber = PlayerData::GetSessionNumber(),
        .daysSinceInstall = PlayerData::GetDaysSinceInstallForAnalytics(),
        .masterLevel = player->gameLevel,
        .cashBalance = player->cash,
        .gemBalance = player->gems,
        .busCount = static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size()),
        .citiesUnlocked = HeadQuartersSaveData::GetBoughtBranchOfficeCount(),
        .hqLevel = HeadQuartersSaveData::Instance()->currentLevel,
        .busSlotsOwned = GarageSaveData::Instance()->noOfTruckCanBuy2,
        .daysSinceLastSession = daysSinceLastSession,
        .onboardingComplete = player->isFirstTutorialFinished ? "true" : "false",
        .activeLiveEvent = "none"});
}

} // namespace gameflow
