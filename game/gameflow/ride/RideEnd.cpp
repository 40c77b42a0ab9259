#include "game/gameflow/ride/RideEnd.h"

#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/end/RideReport.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/gameflow/end/SessionInfo.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideFeatureAnalytics.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/score/ReputationScoreSO.h"
#include "game/gameflow/score/RideScore.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/garage/record/RatingSystem.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/records/SpecialJobSaveData.h"
#include "game/liveops/stats/PlayerStats.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/TimerController.h"
#include "game/world/builders/BusBuilder.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using career::MilestoneManager;
using career::PlayerData;
using career::TaskType;
using foundation::GameDebug;
using garage::GarageSaveData;

namespace gameflow {

COMPONENT_CODE(RideEnd)

void RideEnd::Bind() { GetRide().stops->OnArrived.Add(this, &RideEnd::OpenEndScreen); }

void RideEnd::Unbind() { GetRide().stops->OnArrived.Remove(this, &RideEnd::OpenEndScreen); }

float RideEnd::GetAllowedTime() const {
    const float onTheWay = GetRide()._gameData->rideDuration;
    return onTheWay > 0.0f ? onTheWay + TimedDestinationData::GetTime(DestinationType::BusStop) : 0.0f;
}

void RideEnd::Keep(CheckPointSaveDataItem& left) const {
    left.soFar.penalty = _totalPenalty;
    left.soFar.collisions = CountCollisions();
}

void RideEnd::Resume(const CheckPointSaveDataItem& left) {
    _totalPenalty = left.soFar.penalty;
    _collisionsBefore = left.soFar.collisions;
    _secondsBefore = left.soFar.seconds;
    GetRide().hudController->GetComponent<vehicle::BusHUDController>()->SetTimeLeft(GetAllowedTime() -
                                                                                    left.soFar.seconds);
}

bool RideEnd::TakesFines() { return PlayerData::Instance()->noOfTripFinishCount > 0; }

void RideEnd::AddRidePenalty(int amount) {
    if (amount < 1) {
        return;
    }
    _totalPenalty += amount;
    GameDebug::Log(Format("[GameManager.EndScreenSystem] Penalty +{0}, ride total {1}.", amount, _totalPenalty));
}

int RideEnd::CountCollisions() const {
    const auto bus = GetRide().bus->TruckTransform->GetComponent<vehicle::PlayerVehicleManager>();
    return _collisionsBefore + bus->playerCollisionCounter->GetCollisionCount();
}

void RideEnd::OpenEndScreen() {
    if (GetRide().GetState() == GameState::RideCompleted) {
        GameDebug::LogWarning("[GameManager.EndScreenSystem] End screen already opened for this ride; ignoring a "
                              "second open.");
        return;
    }
    GetRide().SetState(GameState::RideCompleted);
    StartRoutine(EndRide());
}

// What is written is written before anything is shown: a player who closes the game there has finished his ride.
Routine RideEnd::EndRide() {
    GetRide().BeginStep("the end of the ride", 10);
    GetRide().bus->GetVehicleController()->engine.Stop();
    GetRide().care->PlayerBusConditionTracker->EndRide();
    EndScreenInput result = BuildInput();
    Guarded("judging the ride", [&] { GetRide().score->Complete(result); }); // the pay comes all the same
    Guarded("the event's points",
            [&] { result.eventPoint = career::LiveEventSystemSO::Get().GetPointsFor(result.reputation); });
    // With the stars that he has got, and before the ride is counted.
    Guarded("the report of the ride", [&] { GetRide().features->LogRideSummary("completed"); });
    Guarded("the records of the ride", [&] { SaveRecords(result); });
    ReportTerrainLoad(GetRide(), analytics::ProgressionStatus::Complete, GetRide().checkPoints->GetTerrainIDIndex());
    ReportFinishedRides();
    co_await GetRide().camera->PlayEndOfRideCameraSweep();
    co_await rewards->ShowArrivalAd();
    GetRide().BeginStep("the player to take the pay", GameManager::noLimit);
    rewards->ShowEndScreen(result);
}

// --- The result ---

static float GetBaseCash(const GameData& ride) {
    const LevelRewardData& reward = ride.levelRewardData;
    if (ride.jobType == jobs::JobType::Freight) {
        return ride.levelEndReward;
    }
    return ride.IsTutorial() ? reward.baseCash : reward.baseCash * (1.0f + reward.revenuePecentage) + reward.rewardCash;
}

EndScreenInput RideEnd::BuildInput() const {
    constexpr float highestPenalty = 0.3f; // of the pay
    const GameData& ride = *GetRide()._gameData;
    const PlayableRouteData& route = ride.playableRouteData;
    const auto player = PlayerData::Instance();
    const auto bus = GetRide().bus->TruckTransform->GetComponent<vehicle::PlayerVehicleManager>();
    const auto timer = GetRide().stops->GetTimer();

    EndScreenInput result;
    result.startingPoint = jobs::GetPlainName(ToText(route.source));
    result.destinationPoint = jobs::GetPlainName(ToText(route.destination));
    result.totalDistance = GetRide().route->GetDistance();
    result.totalTimeSpan = TimeSpan::FromSeconds(_secondsBefore + Time::GetRealNow() - GetRide().GetRideStartTime());
    result.totalTime = timer ? timer->GetTotalElapsedTime() : "";
    result.startWeather = GetRide().weather->GetStartWeatherLabel();
    result.passengerCount = ride.passengerCount;
    result.totalSeats = bus->model ? static_cast<int>(bus->model->seats.size()) : 0;
    result.tripVehicle = ride.vehicleSpawnData.truckBuildSaveData ? ride.vehicleSpawnData.truckBuildSaveData->truckID
                                                                  : garage::VehicleID::None;
    result.jobType = ride.jobType;
    result.isOnline = ride.gameMode == GameMode::Online;
    result.isTutorial = ride.IsTutorial();
    result.levelCashReward = GetBaseCash(ride);
    result.extraIncome = ride.levelRewardData.extraIncome;
    result.moneySpentedInToll = ride.roadCharges.toll;
    result.moneySpentedInWeightCheck = ride.roadCharges.weightCheck;
    result.TotalPenaltyPaid =
        TakesFines() ? std::min(static_cast<float>(_totalPenalty), highestPenalty * result.levelCashReward) : 0.0f;
    result.rewardSkillPoints = ride.levelRewardData.rewardSkillPoints;
    result.showDoubleRewardCashAD = player->gameLevel > 0;
    const bool countsCollisions = !result.isTutorial && !ride.levelRewardData.isNoFinesPayablePassEquipped;
    result.noOfCollisions = countsCollisions ? static_cast<float>(CountCollisions()) : 0.0f;
    result.isOnTime = GetAllowedTime() <= 0.0f || !timer || timer->GetTotalTimeInSeconds() <= GetAllowedTime();
    result.playerCash = player->cash;
    result.skillPoints = player->skillPoints;
    return result;
}

// --- The records ---

// Whenever the game is killed, the ride has either been paid, or can be gone on with.
void RideEnd::SaveRecords(const EndScreenInput& result) const {
    PlayerData::InOneWriteWith<GarageSaveData, CheckPointSaveData>([&] {
        CountRide(result);
        Guarded("the bus of the ride", [&] { SaveBus(result); });
        Guarded("the checkpoint of the ride", [this] { GetRide().checkPoints->ClearCheckPointSaveData(); });
        Guarded("what the ride counts for", [&] { CountForCareer(result); });
        Guarded("the job of the ride", [&] { SaveJob(result); });
    });
}

static void CountSpecialJob(const GameData& ride) {
    if (ride.levelRewardData.rewardSkillPoints != 0) {
        jobs::SpecialJobSaveData::OnSpecialJobCompleted();
    } else if (jobs::SpecialJobSaveData::Instance()->specialJobLevelType == jobs::SpecialJobLevelType::PlayThreeJobs) {
        jobs::SpecialJobSaveData::AddJobsCount();
    }
}

void RideEnd::CountForCareer(const EndScreenInput& result) const {
    constexpr float longRide = 400'000.0f; // metres
    liveops::PlayerStats::RecordRideCompleted(static_cast<float>(result.totalTimeSpan.GetTotalSeconds()));
    if (result.totalDistance >= longRide) {
        StoredSettings::SetInt("zel_long_rides_count", StoredSettings::GetInt("zel_long_rides_count") + 1);
    }
    career::PlayerStatsData::UpdateTotalDistanceDriven(
        static_cast<int>(std::nearbyint(result.totalDistance / 1000.0f)));
    career::PlayerStatsData::UpdatePassengersPicked(result.passengerCount);
    CountSpecialJob(*GetRide()._gameData);
    CompleteTasks(result);
}

void RideEnd::SaveJob(const EndScreenInput& result) const {
    const GameData& ride = *GetRide()._gameData;
    if (result.jobType == jobs::JobType::Quick) {
        if (auto* lent = jobs::JobSaveData::TryGetQuickJobSkinAndVehicleData(result.tripVehicle, ride.liveryType)) {
            lent->isPlayed = true;
        }
    }
    jobs::JobSaveData& board = *jobs::JobSaveData::Instance();
    if (ride.curatedSOIndex >= 0 && std::ranges::count(board.finishedCuratedJob, ride.curatedSOIndex) == 0) {
        board.finishedCuratedJob.push_back(ride.curatedSOIndex);
    }
    if (ride.IsContract()) {
        jobs::JobSaveData::AskToReplace(*ride.job); // without it there the whole board is filled
    }
    jobs::JobSaveData::RemoveJob(ride.jobID);
    jobs::JobSaveData::Save();
}

void RideEnd::SaveBus(const EndScreenInput& result) const {
    constexpr int lastLevelWithoutWear = 2;
    const std::string& id = GetRide()._gameData->vehicleSpawnData.uniqueID;
    const auto own = GarageSaveData::TryGetTruckSaveData(id);
    if (!own) {
        if (result.jobType == jobs::JobType::Freight) {
            GarageSaveData::CompleteRent();                         // it was for one ride
            jobs::JobSaveData::SetRefreshTimerToForceRefreshJobs(); // others come for the buses that he has
        }
        return;
    }
    const FuelTank& tank = *GetRide().bus->TruckTransform->GetComponent<FuelTank>();
    GarageSaveData::SetNormalizedFuelPercent(id, tank.amount / tank.capacity);
    garage::RatingSystem::ApplyTripRating(id, result.reputation);
    const float km = result.totalDistance / 1000.0f;
    own->kilometersDriven += km;
    ++own->tripCount;
    if (PlayerData::Instance()->gameLevel > lastLevelWithoutWear) {
        GarageSaveData::ApplyDamage(id, km, own->kilometersDriven);
    }
    GarageSaveData::Save();
}

void RideEnd::CountRide(const EndScreenInput& result) const {
    const GameData& ride = *GetRide()._gameData;
    const auto player = PlayerData::Instance();
    const bool isQuick = result.jobType == jobs::JobType::Quick;
    player->isFirstTime = false;
    player->isWeightCheckCertificateBought = false;
    ++player->noOfTripFinishCount;
    ++SessionInfo::PlayedLevelsCount;
    if (!result.isTutorial) {
        player->noOfCustomTripFinished += ride.gameType == GameType::Custom ? 1 : 0;
        player->noOfJobFinished += ride.gameType == GameType::Job ? 1 : 0;
        player->noOfQuickJobsFinished += ride.gameType == GameType::Job && isQuick ? 1 : 0;
    }
    RideRewards::KeepUntilTaken(result);
    PlayerData::UpdateTripCount();
}

void RideEnd::CompleteTasks(const EndScreenInput& result) const {
    const int km = static_cast<int>(std::nearbyint(result.totalDistance / 1000.0f));
    MilestoneManager::OnTaskCompleted.Raise(TaskType::PickUpPassenger, result.passengerCount);
    MilestoneManager::OnTaskCompleted.Raise(TaskType::CompleteJob, 1);
    MilestoneManager::OnTaskCompleted.Raise(TaskType::DriveDistance, km);
    if (result.noOfCollisions == 0.0f && !result.isTutorial) {
        MilestoneManager::OnTaskCompleted.Raise(TaskType::DriveWithoutDamage, 1);
    }
    if (_totalPenalty == 0 && !result.isTutorial) {
        MilestoneManager::OnTaskCompleted.Raise(TaskType::DriveWithoutPenalty, 1);
    }
    const auto stations = GetRide().stations;
    if (stations && stations->GetMoneySpentedInFuel() == 0) {
        MilestoneManager::OnTaskCompleted.Raise(TaskType::DrivewithoutRefuel, km);
    }
    MilestoneManager::OnTaskCompleted.Raise(
        result.jobType == jobs::JobType::Quick ? TaskType::CompleteQuickJob : TaskType::CompleteFreightJob, 1);
    career::LiveEventSystemSO::Get().AddEventPoints(result.eventPoint);
}

} // namespace gameflow
