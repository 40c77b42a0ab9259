#pragma once
// RewardGiven: the places in the game where an advertisement can be seen. Reports and stored settings use the names.

#include "engine/core/Enum.h"

namespace services {

GAME_ENUM(RewardGiven, int, None, DoubleCashEndScreen, AdReFuel, ContinueBtnInterstitial, AdTollPay, AdWeightCheckPay,
          AdRestStopEat, AdRestStopSleep, SpecialJobAdSkip, Spinner, EmployeeHire, AdRefuel2, JobRefresh,
          DoubleSkillPointEndScreen, MultiplayerGameOpen, RentTruck, CustomModeJob, Store_Gem, Store_Key, Store_Cash,
          AdJob, ChestReward, Store_AdCard, RestStopInterstitial, TripStartInterstitial, NormalQuickJob,
          BusConditionRepair, BusConditionEmergency, BusTowRecover, BusWash, DriverTimeSkip)

} // namespace services
