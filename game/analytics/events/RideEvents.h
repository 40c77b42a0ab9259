/*
 * Carries the data of the reports that follow a ride: loading, start, checkpoints, and its
 * completion or failure, with summaries of quality and of features used. The records hold no
 * logic; EventCatalogue::Describe reads their fields by name, drops or renames some, and replaces
 * certain empty texts. A renamed field therefore also needs a look at the tables there. In
 * RideFeatureSummaryEventArgs even the order of the fields matters.
 */
#pragma once
// Reports about a ride from its loading to its end.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

// Not all of this reaches the report: loopType, weather and curatedJobId are left out, and
// masterLevel is skipped because the level comes with the standard parameters. Empty texts in
// bandVariant, legVariant and startWeather are replaced by defaults from the catalogue.
struct RideStartEventArgs {
    int rideNum = 0; // finished rides + 1
    std::string gameMode = {};
    std::string loopType = {};
    // The catalogue has no default for this one, so "unknown" must be filled in by whoever makes
    // the record.
    std::string busId = {}; // "unknown" without one
    int masterLevel = 0;
    float routeDistance = 0.0f; // km
    std::string sourceTerrain = {};
    std::string destTerrain = {};
    std::string weather = {};
    std::string routeDistanceType = {};
    std::string bandVariant = {};
    int curatedJobId = 0;
    int fuelPct = 0; // 0..100
    std::string routeId = {};
    bool hasRestStop = false;
    bool fromDepot = false;
    std::string legVariant = {};
    std::string startWeather = {};
    int loadSafeLevel = 0;
    std::string lensRain = {};

    RECORD(RideStartEventArgs, rideNum, gameMode, loopType, busId, masterLevel, routeDistance, sourceTerrain,
           destTerrain, weather, routeDistanceType, bandVariant, curatedJobId, fuelPct, routeId, hasRestStop, fromDepot,
           legVariant, startWeather, loadSafeLevel, lensRain)
};

// The report leaves out startWeather and lensRain, which ride_start does carry, and gains a
// "segments" parameter at its end. Unlike at the start of a ride, curatedJobId is reported here.
struct RideCompleteEventArgs {
    int rideNum = 0;
    std::string gameMode = {};
    std::string busId = {};
    int masterLevel = 0;
    int durationSec = 0;
    int earningsCash = 0;
    int profit = 0;
    int ticketPrice = 0;
    int filledSeats = 0;
    int totalSeats = 0;
    bool doubleCashUsed = false;
    int cashCredited = 0;
    bool adJob = false;
    int curatedJobId = 0;
    std::string routeId = {};
    std::string routeDistanceType = {};
    float starRating = 0.0f;
    bool isLate = false;
    std::string startWeather = {};
    std::string lensRain = {};

    RECORD(RideCompleteEventArgs, rideNum, gameMode, busId, masterLevel, durationSec, earningsCash, profit, ticketPrice,
           filledSeats, totalSeats, doubleCashUsed, cashCredited, adJob, curatedJobId, routeId, routeDistanceType,
           starRating, isLate, startWeather, lensRain)
};

struct RideFailEventArgs {
    int rideNum = 0;
    std::string gameMode = {};
    int masterLevel = 0;
    std::string failReason = {};
    int timeIntoRideSec = 0;
    std::string routeDistanceType = {};
    int curatedJobId = 0;
    std::string routeId = {};
    // When empty, it is reported as "none".
    std::string lastCheckpoint = {};
    int checkpointsReached = 0;
    std::string crumbs = {};

    RECORD(RideFailEventArgs, rideNum, gameMode, masterLevel, failReason, timeIntoRideSec, routeDistanceType,
           curatedJobId, routeId, lastCheckpoint, checkpointsReached, crumbs)
};

struct RideCheckpointEventArgs {
    // Reported under the shorter name "checkpoint" instead of checkpoint_type.
    std::string checkpointType = {};
    int levelId = 0;
    std::string cityId = {};
    int rideNum = 0;
    std::string gameMode = {};
    std::string loopType = {};
    int timeIntoRideSec = 0;
    int stopIndex = 0;
    std::string routeDistanceType = {};

    RECORD(RideCheckpointEventArgs, checkpointType, levelId, cityId, rideNum, gameMode, loopType, timeIntoRideSec,
           stopIndex, routeDistanceType)
};

// Has no entry among the catalogue's differences, so all eighteen fields go out under their
// snake-case names, zeros included. A secSince field that nobody filled is reported as 0.
struct RideQualityEventArgs {
    std::string outcome = {};
    int rideNum = 0;
    float starRating = 0.0f;
    int penaltyCount = 0;
    int collisions = 0;
    int signalsCrossed = 0;
    int harshEvents = 0;
    int indicatorErrors = 0;
    int reroutes = 0;
    int secSinceReroute = 0;
    int towOffered = 0;
    int towAccepted = 0;
    int secSinceTow = 0;
    int secSinceCollision = 0;
    int secSinceLowFuel = 0;
    int fuelPct = 0;
    int stuckEvents = 0;
    int secSinceStuck = 0;

    RECORD(RideQualityEventArgs, outcome, rideNum, starRating, penaltyCount, collisions, signalsCrossed, harshEvents,
           indicatorErrors, reroutes, secSinceReroute, towOffered, towAccepted, secSinceTow, secSinceCollision,
           secSinceLowFuel, fuelPct, stuckEvents, secSinceStuck)
};

// What was used on a ride, and how often or how long.
struct RideFeatureSummaryEventArgs {
    std::string outcome = {};
    int rideNum = 0;
    // Decides whether a second report, ride_route_summary, is made. The flag itself is taken out
    // of both.
    bool routeUsed = false;
    int cruiseEngages = 0;
    int autopilotEngages = 0;
    int autopilotSec = 0;
    int autopilotRefusals = 0;
    int cameraTaps = 0;
    int cinematicEntries = 0;
    int cinematicSec = 0;
    int gearTaps = 0;
    int hornPresses = 0;
    int indicatorTaps = 0;
    int lightTaps = 0;
    int highBeamSec = 0;
    int wiperTaps = 0;
    int wiperSec = 0;
    int nightSec = 0;
    int rainSec = 0;
    // The catalogue cuts the record here: this field and all that RECORD lists after it go to
    // ride_route_summary, those before it stay in the feature report. A new field must be placed
    // on the right side of this one, in RECORD above all.
    int intermediateStops = 0;
    int interPaxAccepted = 0;
    int interPaxRefused = 0;
    int interSkips = 0;
    int interIncome = 0;
    int restCommission = 0;
    int busConditionStart = 0;
    int busConditionEnd = 0;
    int repairs = 0;
    int tows = 0;
    int refuelStops = 0;
    int refuelPaid = 0;
    int refuelDismissed = 0;
    int emptyTanks = 0;
    int washes = 0;
    int roadEvents = 0;
    int roadEventDelaySec = 0;

    RECORD(RideFeatureSummaryEventArgs, outcome, rideNum, routeUsed, cruiseEngages, autopilotEngages, autopilotSec,
           autopilotRefusals, cameraTaps, cinematicEntries, cinematicSec, gearTaps, hornPresses, indicatorTaps,
           lightTaps, highBeamSec, wiperTaps, wiperSec, nightSec, rainSec, intermediateStops, interPaxAccepted,
           interPaxRefused, interSkips, interIncome, restCommission, busConditionStart, busConditionEnd, repairs, tows,
           refuelStops, refuelPaid, refuelDismissed, emptyTanks, washes, roadEvents, roadEventDelaySec)
};

// Reported field by field without defaults, so an empty lastPhase or reason goes out as an empty
// text.
struct RideLoadIssueEventArgs {
    std::string reason = {};
    int safeLevel = 0;
    int loadSec = 0;
    std::string qualityPreset = {};
    std::string deviceCategory = {};
    std::string lastPhase = {};
    int lastPhaseMs = 0;

    RECORD(RideLoadIssueEventArgs, reason, safeLevel, loadSec, qualityPreset, deviceCategory, lastPhase, lastPhaseMs)
};

// When each phase of loading a ride was over, in milliseconds; -1 for one that did not happen.
struct RideLoadTimingEventArgs {
    bool isTutorial = false;
    int rideNum = 0;
    std::string qualityPreset = {};
    std::string deviceCategory = {};
    // The phases start at 0, not -1. Whoever fills the record must set -1 for a phase that did not
    // happen, or it reads as one that was over at 0 ms.
    int sceneLoadedMs = 0;
    int bootStartMs = 0;
    int busSpawnedMs = 0;
    int busReadyMs = 0;
    int firstTerrainMs = 0;
    int screenMinMs = 0;
    int weatherMs = 0;
    int busOnRoadMs = 0;
    int splinesMs = 0;
    int totalMs = 0;

    RECORD(RideLoadTimingEventArgs, isTutorial, rideNum, qualityPreset, deviceCategory, sceneLoadedMs, bootStartMs,
           busSpawnedMs, busReadyMs, firstTerrainMs, screenMinMs, weatherMs, busOnRoadMs, splinesMs, totalMs)
};

} // namespace analytics
