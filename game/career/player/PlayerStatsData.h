#pragma once
// PlayerStatsData: what the player has done in all his time, as the statistics show it.

#include "game/foundation/saving/SaveRecord.h"

#include <cstdint>
#include <string>
#include <vector>

namespace career {

GAME_ENUM(OfferOutcome, std::int32_t, Shown, Taken)

struct PlayerStatsData : foundation::SaveRecord<PlayerStatsData> {
    static constexpr RecordFile file{Slot::PlayerStatsData, 2022};

    std::int32_t totalDistanceDriven = 0; // km
    std::int32_t noOfPassengerPicked = 0;
    float overAllMoneyEarned = 0.0f; // grows with what he spends

    // Tables of the services that choose what a player is offered, one column a list.
    std::vector<std::int32_t> statIds;
    std::vector<std::int64_t> statValues;
    std::vector<std::int32_t> dailyIds;
    std::vector<std::int32_t> dailyDays;
    std::vector<std::int64_t> dailyValues;
    std::vector<std::string> offerTypes;
    std::vector<std::string> offerIds;
    std::vector<std::int32_t> offerOutcomes;
    std::vector<std::int64_t> offerTicks;

    RECORD(PlayerStatsData, totalDistanceDriven, noOfPassengerPicked, overAllMoneyEarned, statIds, statValues, dailyIds,
           dailyDays, dailyValues, offerTypes, offerIds, offerOutcomes, offerTicks)

    static void UpdateTotalDistanceDriven(std::int32_t kilometres);
    static void UpdatePassengersPicked(std::int32_t count);
    static void UpdateMoneyEarned(float amount);
    // Now. The last two hundred are kept.
    static void LogOffer(const std::string& type, const std::string& id, OfferOutcome outcome);
    // Takes over what another device of the same player has reached. Null changes nothing.
    static void ValidateOnlineData(const PlayerStatsData* cloudCopy);
};

// How far the company may drive, in metres.
struct DriveDistanceSaveData : foundation::SaveRecord<DriveDistanceSaveData> {
    static constexpr RecordFile file{Slot::DriveDistanceSaveData, 2022};
    static constexpr std::int32_t step = 100'000;

    std::int32_t driveableDistanceInMeter = step;
    RECORD(DriveDistanceSaveData, driveableDistanceInMeter)

    void Check(foundation::RecordCheck& check) {
        check.Range("driveableDistanceInMeter", driveableDistanceInMeter, step);
    }

    static void AddDriveDistance();
    static void ValidateOnlineData(const DriveDistanceSaveData* cloudCopy);
};

} // namespace career
