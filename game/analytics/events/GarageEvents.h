#pragma once
// Reports about buses and what is fitted to them.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct BusPreviewedEventArgs {
    std::string busId = {};
    std::string busType = {};
    int cashBalance = 0;
    bool locked = false;

    RECORD(BusPreviewedEventArgs, busId, busType, cashBalance, locked)
};

struct ShowroomVisitEventArgs {
    std::string entry = {};
    int busesViewed = 0;
    int lockedViewed = 0;
    std::string lastBus = {};
    std::string purchasedBus = {};
    int durationSec = 0;
    int cashBalance = 0;

    RECORD(ShowroomVisitEventArgs, entry, busesViewed, lockedViewed, lastBus, purchasedBus, durationSec, cashBalance)
};

struct BusPurchasedEventArgs {
    std::string busId = {};
    std::string busType = {};
    int price = 0;
    std::string currencyType = {};
    std::string source = {};
    int totalBusesOwned = 0;

    RECORD(BusPurchasedEventArgs, busId, busType, price, currencyType, source, totalBusesOwned)
};

struct BusPurchaseFailEventArgs {
    std::string busName = {};
    std::string busType = {};
    std::string reason = {};
    std::string segmentGrind = {}; // "strong" or "weak"
    int earlyRides = 0;
    int earlyAdWatched = 0;
    int shortfallCash = 0;
    std::string deviceTier = {};

    RECORD(BusPurchaseFailEventArgs, busName, busType, reason, segmentGrind, earlyRides, earlyAdWatched, shortfallCash,
           deviceTier)
};

struct SlotPurchasedEventArgs {
    int cost = 0;
    std::string currencyType = {};
    int slotIndex = 0;
    int totalSlots = 0;

    RECORD(SlotPurchasedEventArgs, cost, currencyType, slotIndex, totalSlots)
};

struct CustomizationPurchaseSuccessEventArgs {
    std::string category = {};
    std::string itemId = {};
    std::string busId = {};

    RECORD(CustomizationPurchaseSuccessEventArgs, category, itemId, busId)
};

struct CustomizationPurchaseFailEventArgs {
    std::string category = {};
    std::string itemId = {};
    std::string busId = {};
    std::string reason = {};

    RECORD(CustomizationPurchaseFailEventArgs, category, itemId, busId, reason)
};

struct AmenityPurchaseEventArgs {
    std::string amenityId = {};
    std::string category = {};
    std::string busId = {};
    double cost = 0.0;

    RECORD(AmenityPurchaseEventArgs, amenityId, category, busId, cost)
};

} // namespace analytics
