#include "game/gameflow/end/RideReport.h"

#include "engine/core/Json.h"
#include "engine/core/Text.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/analytics/events/RideEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/jobs/quick/QuickJobOverrides.h"
#include "game/liveops/stats/PlayerStats.h"

using analytics::AnalyticsManagerWrapper;
using career::PlayerData;
using engine::ToLower;
using engine::ToText;

namespace gameflow {

void ReportEndScreen(const std::string& action) {
    constexpr int lastReported = 50;
    const int rides = PlayerData::Instance()->noOfTripFinishCount;
    if (rides <= lastReported) {
        AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::CustomEventArgs::Log({"RideEndScreen", "Ride_" + std::to_string(rides), action}));
    }
}

std::string ResolveGameMode(const GameData* ride) {
    if (!ride) {
        return "unknown";
    }
    if (ride->gameType == GameType::Custom) {
        return "special";
    }
    if (ride->jobType == jobs::JobType::Freight) {
        return "freight";
    }
    return ride->curatedSOIndex < 0 ? "quick" : "curated";
}

static std::string GetRouteId(const PlayableRouteData& route) {
    return route.IsRouteSetFromSourceToDestination()
               ? ToLower(ToText(route.source)) + "_" + ToLower(ToText(route.destination))
               : "unknown";
}

static std::string GetJobWeather(const GameData& ride) {
    return std::string(ToText(ride.environmentInputData.environmentWeatherPreset));
}

// Which chances the stored board was made with.
static std::string GetLegVariant() {
    using jobs::QuickJobChanceOverride;
    using jobs::QuickJobChanceTarget;
    return "rest:" + QuickJobChanceOverride::GetActiveVariant(QuickJobChanceTarget::RestStop) +
           "|depot:" + QuickJobChanceOverride::GetActiveVariant(QuickJobChanceTarget::DepotSpawn);
}

static std::string GetLensRain() {
    return foundation::SettingsSaveData::Instance()->graphicsSaveData.isLensRainOff ? "off" : "on";
}

void ReportRideStart(const GameManager& ride) {
    liveops::PlayerStats::RecordRideStarted();
    const GameData& data = *ride._gameData;
    const PlayableRouteData& route = data.playableRouteData;
    const auto& build = data.vehicleSpawnData.truckBuildSaveData;
    const auto player = PlayerData::Instance();
    AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::RideStartEventArgs{
        .rideNum = player->noOfTripFinishCount + 1,
        .gameMode = ResolveGameMode(&data),
        .loopType = ToLower(ToText(data.gameType)),
        .busId = build ? std::string(ToText(build->truckID)) : "unknown",
        .masterLevel = player->gameLevel,
        .routeDistance = route.totalDistance / 1000.0f,
        .sourceTerrain = std::string(ToText(route.source)),
        .destTerrain = std::string(ToText(route.destination)),
        .weather = GetJobWeather(data),
        .routeDistanceType = ToLower(ToText(route.distanceType)),
        .bandVariant = jobs::QuickJobBandOverride::GetActiveVariant(),
        .curatedJobId = data.curatedSOIndex,
        .fuelPct = engine::RoundToInt(100.0f * ride.bus->TruckTransform->GetComponent<engine::FuelTank>()->GetShare()),
        .routeId = GetRouteId(route),
        .hasRestStop = route.needToVisitRestStop,
        .fromDepot = route.needToSpawnFromDepot,
        .legVariant = GetLegVariant(),
        .startWeather = ride.weather->GetStartWeatherLabel(),
        .loadSafeLevel = ride.weather->GetSafeLevel(),
        .lensRain = GetLensRain()});
}

void ReportRideFail(const GameManager& ride, const std::string& reason) {
    const GameData& data = *ride._gameData;
    const auto player = PlayerData::Instance();
    const std::vector<std::string>& checkpoints = ride.stops->GetCheckpoints();
    AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::RideFailEventArgs{.rideNum = player->noOfTripFinishCount + 1,
                                     .gameMode = ResolveGameMode(&data),
                                     .masterLevel = player->gameLevel,
                                     .failReason = reason,
                                     .timeIntoRideSec = ride.stops->GetSecondsIntoRide(),
                                     .routeDistanceType = ToLower(ToText(data.playableRouteData.distanceType)),
                                     .curatedJobId = data.curatedSOIndex,
                                     .routeId = GetRouteId(data.playableRouteData),
                                     .lastCheckpoint = checkpoints.empty() ? "" : checkpoints.back(),
                                     .checkpointsReached = static_cast<int>(checkpoints.size()),
                                     .crumbs = analytics::RideBreadcrumbs::Snapshot()});
}

void ReportTerrainLoad(const GameManager& ride, analytics::ProgressionStatus status, int tile) {
    constexpr int lastReportedRide = 50;
    constexpr int lastReportedOfItsKind = 25;
    const auto player = PlayerData::Instance();
    const GameType type = ride._gameData->gameType;
    const std::string kind(ToText(type));
    const std::string scene = "Scene_" + std::to_string(tile);
    if (player->noOfTripFinishCount <= lastReportedRide) {
        AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::ProgressionEventArgs::Log(status, "TerrainLoad", kind, scene));
    }
    const int finished = type == GameType::Custom ? player->noOfCustomTripFinished : player->noOfJobFinished;
    if (type != GameType::Any && finished <= lastReportedOfItsKind) {
        AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::CustomEventArgs::Log({"TerrainLoad", kind, std::string(ToText(status)), scene,
                                             "Total_Terrain_" + std::to_string(ride.route->GetFullRoute().size())}));
    }
}

void ReportFinishedRides() {
    constexpr int lastReported = 10;
    const int rides = PlayerData::Instance()->noOfTripFinishCount;
    if (rides <= lastReported) {
        AnalyticsManagerWrapper::GetInstance().LogEvent(
            analytics::ConversionEventArgs::Log("ride_complete_" + std::to_string(rides)));
    }
}

std::string DescribeRideComplete(const EndScreenInput& result) {
    const GameData& ride = *GameData::Load();
    const analytics::RideCompleteEventArgs report{
        .rideNum = PlayerData::Instance()->noOfTripFinishCount,
        .gameMode = ResolveGameMode(&ride),
        .busId = result.tripVehicle == garage::VehicleID::None ? "unknown" : std::string(ToText(result.tripVehicle)),
        .durationSec = static_cast<int>(result.totalTimeSpan.GetTotalSeconds()),
        .earningsCash = static_cast<int>(result.levelCashReward),
        .profit = result.GetRemainingCash() - static_cast<int>(result.extraIncome),
        .ticketPrice = ride.ticketPrice,
        .filledSeats = result.passengerCount,
        .totalSeats = result.totalSeats,
        .adJob = ride.isAdJob,
        .curatedJobId = ride.curatedSOIndex,
        .routeId = GetRouteId(ride.playableRouteData),
        .routeDistanceType = ToLower(ToText(ride.playableRouteData.distanceType)),
        .starRating = result.reputation,
        .isLate = !result.isOnTime,
        .startWeather = result.startWeather,
        .lensRain = GetLensRain()};
    return engine::ToJson(report).Print();
}

void ReportRideComplete(const std::string& report, bool doubleCashUsed, int cashCredited) {
    engine::Json json;
    std::string error;
    analytics::RideCompleteEventArgs ride;
    if (!engine::Json::TryParse(report, json, error) || !engine::FromJson(json, ride, error)) {
        return;
    }
    ride.masterLevel = PlayerData::Instance()->gameLevel;
    ride.doubleCashUsed = doubleCashUsed;
    ride.cashCredited = cashCredited;
    AnalyticsManagerWrapper::GetInstance().LogEvent(ride);
}

} // namespace gameflow
