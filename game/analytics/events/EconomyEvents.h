#pragma once
// Reports about money that comes and goes or is missing, levels, and places that open.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

// Like ResourceEventArgs, with the player's level.
struct CurrencyFlowEventArgs {
    bool isEarned = false;
    std::string currencyType = {};
    float amount = 0.0f;
    std::string itemType = {};
    std::string itemId = {};
    int masterLevel = 0;

    RECORD(CurrencyFlowEventArgs, isEarned, currencyType, amount, itemType, itemId, masterLevel)
};

struct InsufficientFundsEventArgs {
    std::string context = {};
    std::string currencyType = {};
    int cashBalance = 0;
    int shortfall = 0;
    int costGems = 0;
    int gemBalance = 0;
    int masterLevel = 0;

    RECORD(InsufficientFundsEventArgs, context, currencyType, cashBalance, shortfall, costGems, gemBalance, masterLevel)
};

struct ProgressionLockedEventArgs {
    std::string lockType = {};
    int requiredLevel = 0;
    int currentLevel = 0;
    int requiredHqLevel = 0;
    int levelGap = 0;
    std::string capacityType = {};
    int owned = 0;
    int totalSlots = 0;
    bool redirectOffered = false;
    std::string redirectTarget = {};
    int unlockCost = 0;
    std::string unlockCurrency = {};
    std::string context = {};
    std::string attemptedAction = {};
    std::string itemId = {};
    std::string itemType = {};

    RECORD(ProgressionLockedEventArgs, lockType, requiredLevel, currentLevel, requiredHqLevel, levelGap, capacityType,
           owned, totalSlots, redirectOffered, redirectTarget, unlockCost, unlockCurrency, context, attemptedAction,
           itemId, itemType)
};

struct LevelUpEventArgs {
    int newLevel = 0;
    std::string source = {};
    int daysSinceInstall = 0;
    int lifetimeRides = 0;

    RECORD(LevelUpEventArgs, newLevel, source, daysSinceInstall, lifetimeRides)
};

struct CityUnlockEventArgs {
    std::string eventType = {}; // "city_unlocked", "city_purchase_attempt" or "city_purchase_fail"
    std::string cityName = {};
    std::string tier = {};
    std::string source = {};
    int totalCitiesOwned = 0;
    std::string reason = {};
    int masterLevel = 0;

    RECORD(CityUnlockEventArgs, eventType, cityName, tier, source, totalCitiesOwned, reason, masterLevel)
};

struct StateUnlockedEventArgs {
    std::string stateId = {};
    int masterLevel = 0;
    std::string source = {};

    RECORD(StateUnlockedEventArgs, stateId, masterLevel, source)
};

struct HqUnlockedEventArgs {
    int hqLevel = 0;
    int cost = 0;

    RECORD(HqUnlockedEventArgs, hqLevel, cost)
};

} // namespace analytics
