#pragma once
// EndScreenInput: all that the end screen tells of a ride. EndScreenAnimationRewardData: what it hands back when the
// player takes the pay.

#include "engine/core/DateTime.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/JobTypes.h"

#include <algorithm>
#include <string>
#include <vector>

namespace gameflow {

// What one passenger says.
struct PassengerReview {
    std::string name;
    std::string quote;
    float stars = 0.0f;
};

struct EndScreenAnimationRewardData {
    int startingSkillPoint = 0;
    int skillPointAddOn = 0;
    int startingCash = 0;
    int cashAddOn = 0;
};

struct EndScreenInput {
    static constexpr int firstRidePay = 3'000; // the rest of what the first ride brings is a gift

    std::string startingPoint; // cities, as they are read
    std::string destinationPoint;
    float totalDistance = 0.0f; // metres
    engine::TimeSpan totalTimeSpan;
    std::string totalTime;             // the same to be read
    std::string startWeather = "none"; // for reports
    int passengerCount = 0;
    int totalSeats = 0; // of the bus
    garage::VehicleID tripVehicle = garage::VehicleID::None;
    jobs::JobType jobType = jobs::JobType::Quick;
    bool isOnline = false;
    bool isTutorial = false;

    float levelCashReward = 0.0f;
    float extraIncome = 0.0f; // earned on the way
    int moneySpentedInToll = 0;
    int moneySpentedInFuel = 0;
    int moneySpentedInWeightCheck = 0;
    float TotalPenaltyPaid = 0.0f;
    int rewardSkillPoints = 0; // experience
    bool showDoubleRewardCashAD = false;

    float reputation = 0.0f; // stars
    int eventPoint = 0;      // that they bring while an event runs
    std::vector<PassengerReview> reviews;
    float noOfCollisions = 0.0f;
    bool isOnTime = true;

    // The player's, before the pay.
    int playerCash = 0;
    int skillPoints = 0;

    int GetTotalExpenses() const { return moneySpentedInToll + moneySpentedInFuel + moneySpentedInWeightCheck; }
    int GetGift() const { return isTutorial ? std::max(static_cast<int>(levelCashReward) - firstRidePay, 0) : 0; }
    // Below 0 when the ride has cost more than it brought.
    int GetRemainingCash() const {
        return static_cast<int>(levelCashReward + extraIncome) - GetTotalExpenses() -
               static_cast<int>(TotalPenaltyPaid);
    }
    EndScreenAnimationRewardData GetRewardData() const {
        return {.startingSkillPoint = skillPoints,
                .skillPointAddOn = rewardSkillPoints,
                .startingCash = playerCash,
                .cashAddOn = GetRemainingCash()};
    }
};

} // namespace gameflow
