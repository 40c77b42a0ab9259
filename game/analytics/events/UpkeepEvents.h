/*
 * Holds the data for reports on refuelling, repairs, towing and washing, mostly in pairs: one
 * record for the prompt that was shown and one for what came of it. EventCatalogue::Describe turns
 * the fields into parameters by name. Flags such as cashShort go out as the texts "true" and
 * "false", not as numbers.
 */
#pragma once
// Reports about what keeping a bus on the road takes: fuel, repairs, towing, washing.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct RefuelPromptShownEventArgs {
    std::string promptType = {};
    float fuelLevelPct = 0.0f;
    int cashBalance = 0;
    int rideNum = 0;
    // Skipped by the catalogue, here and in RefuelActionEventArgs, since the level is among the
    // standard parameters.
    int masterLevel = 0;
    std::string jobType = {};
    int busesOwned = 0;

    RECORD(RefuelPromptShownEventArgs, promptType, fuelLevelPct, cashBalance, rideNum, masterLevel, jobType, busesOwned)
};

struct RefuelActionEventArgs {
    std::string action = {};
    std::string tankAmount = {};
    std::string fuelMode = {};
    std::string promptType = {};
    int cost = 0;
    int cashBalance = 0;
    int rideNum = 0;
    int masterLevel = 0;
    std::string jobType = {};
    int busesOwned = 0;

    RECORD(RefuelActionEventArgs, action, tankAmount, fuelMode, promptType, cost, cashBalance, rideNum, masterLevel,
           jobType, busesOwned)
};

struct SinkPromptShownEventArgs {
    // An empty sinkType is reported as "repair", so any other kind has to be named.
    std::string sinkType = {};
    int meterLevel = 0;
    std::string trigger = {};
    bool canRepair = false;
    int cashCost = 0;
    int cashBalance = 0;
    int rideNum = 0;
    bool cashShort = false;
    std::string adPlacement = {};

    RECORD(SinkPromptShownEventArgs, sinkType, meterLevel, trigger, canRepair, cashCost, cashBalance, rideNum,
           cashShort, adPlacement)
};

// Two texts may be left empty: paymentMethod is then reported as "none" and partType as "all". An
// empty outcome, trigger or adPlacement goes out as it is.
struct RepairActionEventArgs {
    std::string outcome = {};
    std::string paymentMethod = {};
    std::string trigger = {};
    std::string partType = {};
    int cost = 0;
    int healthBefore = 0;
    int healthAfter = 0;
    std::string busId = {};
    bool rideOnly = false;
    int rideNum = 0;
    bool cashShort = false;
    bool adUsed = false;
    std::string adPlacement = {};

    RECORD(RepairActionEventArgs, outcome, paymentMethod, trigger, partType, cost, healthBefore, healthAfter, busId,
           rideOnly, rideNum, cashShort, adUsed, adPlacement)
};

struct TowActionEventArgs {
    // The catalogue passes this text on unchanged, so its wording is what the reports show.
    std::string action = {}; // "offered", "cancelled", or what was taken
    int cost = 0;
    bool canRespawn = false;
    bool canRecover = false;
    bool toRepairBay = false;
    int busCondition = 0;
    int rideNum = 0;
    int timeIntoRideSec = 0;

    RECORD(TowActionEventArgs, action, cost, canRespawn, canRecover, toRepairBay, busCondition, rideNum,
           timeIntoRideSec)
};

struct WashPromptShownEventArgs {
    int dirtPct = 0;
    int cashCost = 0;
    int cashBalance = 0;
    bool cashShort = false;
    bool adOffered = false;
    bool rideOnly = false;
    int rideNum = 0;

    RECORD(WashPromptShownEventArgs, dirtPct, cashCost, cashBalance, cashShort, adOffered, rideOnly, rideNum)
};

struct WashActionEventArgs {
    std::string outcome = {};
    // Has no default, unlike the field of the same name in RepairActionEventArgs: left empty, it
    // is reported empty.
    std::string paymentMethod = {};
    int cost = 0;
    int dirtPct = 0;
    bool rideOnly = false;
    int rideNum = 0;
    bool cashShort = false;
    std::string adPlacement = {};

    RECORD(WashActionEventArgs, outcome, paymentMethod, cost, dirtPct, rideOnly, rideNum, cashShort, adPlacement)
};

} // namespace analytics
