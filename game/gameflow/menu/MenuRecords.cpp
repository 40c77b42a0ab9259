/*
 * Brings the player's saved records into memory and then prepares what depends on them. Load runs
 * as one fixed sequence: player, company, drivers and garage are read first, the state of the
 * buses is matched against the drivers, and the start of the session is reported from those same
 * records. Permits, routes, milestones, skills and licences follow.
 */
#include "game/gameflow/menu/MenuRecords.h"

#include "engine/core/Guarded.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/SessionEvents.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/licences/LicenseInfo.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/StateSO.h"
#include "game/career/player/PlayerData.h"
#include "game/career/skills/SkillTree.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/segments/PlayerSegments.h"
#include "game/liveops/stats/PlayerStats.h"
#include "game/world/routes/RouteSaveData.h"

#include <utility>

using career::PlayerData;
using company::HeadQuartersSaveData;
using engine::Guarded;
using garage::GarageSaveData;

namespace gameflow {

// The two records may have been lost or restored one without the other: no bus stays away for good, and none is in two
// places.
static void FindBusesOfDrivers() {
    using State = garage::GarageItemAvailableState;
    // Becomes true as soon as one bus had to be corrected, and decides whether the garage is
    // written at all.
    bool hasFound = false;
    for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        // A driver's record found under the bus's own id means that the bus is out with him. The
        // drivers' side decides, and the state stored with the bus gives way.
        const bool isAway = company::EmployeeSaveData::TryGetEmployeeSaveData(bus->uniqueID) != nullptr;
        const State state = isAway ? State::NotAvailable : State::Available;
        // The exchange stores the new state and hands back the old one, so the comparison tells
        // whether anything changed. A bus stored as Available whose id has a driver becomes
        // NotAvailable and sets the flag; one that was right already leaves the flag as it was.
        hasFound |= std::exchange(bus->truckAvailableState, state) != state;
    }
    if (hasFound) {
        GarageSaveData::Save();
    }
}

void MenuRecords::Load() {
    PlayerData::Load();
    HeadQuartersSaveData::Load();
    company::EmployeeSaveData::Load();
    GarageSaveData::Load();
    // Needs both the drivers and the garage, so it has to stay below their two loads.
    FindBusesOfDrivers();
    Guarded("the report of this session's start", &MenuRecords::LogSessionStartContext);
    liveops::PlayerStats::RecordSessionStart();
    liveops::PlayerSegments::SnapshotForSession();
    career::StatePermitData::CreatePermitSaveData(career::StateSO::Get());
    world::RouteSaveData::Load();
    // A broken table of one of them keeps nobody out of the menu.
    Guarded("milestones", &career::MilestoneManager::Refresh);
    Guarded("skills", [] { career::SkillTreeInfoSO::Get().Initialize(); });
    Guarded("licences", [] { career::LicenseInfo::Get().Initialize(); });
}

void MenuRecords::LogSessionStartContext() {
    const int daysSinceLastSession = PlayerData::GetDaysSinceLastSession(); // before this one is recorded
    PlayerData::RecordSessionDate();
    const auto player = PlayerData::Instance();
    career::LiveEventSystemSO& liveEvent = career::LiveEventSystemSO::Get();
    // Comes before IsRunning is asked below, so that the report rests on the refreshed state of
    // the event.
    liveEvent.Refresh();
    // Designated initialisers must keep the order in which the struct declares its fields, so a
    // new figure goes in at its declared place.
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::SessionStartContextEventArgs{
        .sessionNumber = PlayerData::GetSessionNumber(),
        .daysSinceInstall = PlayerData::GetDaysSinceInstallForAnalytics(),
        .masterLevel = player->gameLevel,
        .cashBalance = player->cash,
        .gemBalance = player->gems,
        .busCount = static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size()),
        .citiesUnlocked = HeadQuartersSaveData::GetBoughtBranchOfficeCount(),
        .hqLevel = HeadQuartersSaveData::Instance()->currentLevel,
        .busSlotsOwned = GarageSaveData::GetNumberOfSlots(),
        .driversOwned = company::EmployeeSaveData::GetNoOfEmployeesBought(),
        .daysSinceLastSession = daysSinceLastSession,
        .onboardingComplete = player->isFirstTutorialFinished ? "true" : "false",
        .activeLiveEvent = liveEvent.IsRunning() ? career::LiveEventData::Instance()->eventName : "none"});
}

} // namespace gameflow
