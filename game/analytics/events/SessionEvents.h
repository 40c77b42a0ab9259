#pragma once
// Reports about how the game started, and what a session was like.

#include "engine/core/Fields.h"

#include <cstdint>
#include <string>

namespace analytics {

struct SessionStartContextEventArgs {
    int sessionNumber = 0;
    int daysSinceInstall = 0;
    int masterLevel = 0;
    int cashBalance = 0;
    int gemBalance = 0;
    int busCount = 0;
    int citiesUnlocked = 0; // branch offices bought
    int hqLevel = 0;
    int busSlotsOwned = 0;
    int driversOwned = 0;
    int daysSinceLastSession = 0;        // below 0 when the stored date is of no use
    std::string onboardingComplete = {}; // "true" or "false"
    std::string activeLiveEvent = {};    // "none"

    RECORD(SessionStartContextEventArgs, sessionNumber, daysSinceInstall, masterLevel, cashBalance, gemBalance,
           busCount, citiesUnlocked, hqLevel, busSlotsOwned, driversOwned, daysSinceLastSession, onboardingComplete,
           activeLiveEvent)
};

// Each time the game goes to the background.
struct SessionEndEventArgs {
    int durationSec = 0; // in the foreground
    int backgroundCount = 0;
    std::string exitReason = {}; // "backgrounded"
    bool endedMidRide = false;
    std::string lastScreen = {}; // "ride" during one
    int ridesCompletedThisSession = 0;
    int cashDelta = 0;

    RECORD(SessionEndEventArgs, durationSec, backgroundCount, exitReason, endedMidRide, lastScreen,
           ridesCompletedThisSession, cashDelta)
};

struct AppLoadCompleteEventArgs {
    std::int64_t loadMs = 0;
    std::string deviceTier = {};
    bool isFirstLaunch = false;
    bool cold = false;

    RECORD(AppLoadCompleteEventArgs, loadMs, deviceTier, isFirstLaunch, cold)
};

struct BootStepEventArgs {
    std::string step = {};
    std::string detail = {};
    std::int64_t tMs = 0;
    bool ok = false;
    int launch = 0; // of this version

    RECORD(BootStepEventArgs, step, detail, tMs, ok, launch)
};

} // namespace analytics
