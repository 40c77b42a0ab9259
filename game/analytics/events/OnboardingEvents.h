#pragma once
// Reports about the first steps of a new player, and later ones through the menus.

#include "engine/core/Fields.h"

#include <string>

namespace analytics {

struct OnboardingStepEventArgs {
    std::string stepName = {};
    int timeSinceInstallSec = 0;

    RECORD(OnboardingStepEventArgs, stepName, timeSinceInstallSec)
};

struct TutorialCompleteEventArgs {
    int timeSinceInstallSec = 0;
    std::string hqState = {};
    std::string cloudSaveChoice = {};

    RECORD(TutorialCompleteEventArgs, timeSinceInstallSec, hqState, cloudSaveChoice)
};

struct TutorialRideStartEventArgs {
    int timeSinceInstallSec = 0;

    RECORD(TutorialRideStartEventArgs, timeSinceInstallSec)
};

struct TutorialRideCompleteEventArgs {
    int durationSec = 0;
    int timeSinceInstallSec = 0;

    RECORD(TutorialRideCompleteEventArgs, durationSec, timeSinceInstallSec)
};

struct LevelZeroCheckpointEventArgs {
    std::string eventName = {};
    int stepIndex = 0;
    int timeSinceInstallSec = 0;

    RECORD(LevelZeroCheckpointEventArgs, eventName, stepIndex, timeSinceInstallSec)
};

// A step of the player through the menus. Each event uses only some of the fields.
struct PostOnboardingJourneyEventArgs {
    std::string eventName = {};
    std::string screenName = {};
    bool ownsBus = false;
    std::string tile = {};
    std::string mode = {};
    bool redirectOffered = false;
    std::string redirectTarget = {};
    int costGems = 0;
    int gemBalance = 0;
    std::string target = {};
    int cashBalance = 0;

    RECORD(PostOnboardingJourneyEventArgs, eventName, screenName, ownsBus, tile, mode, redirectOffered, redirectTarget,
           costGems, gemBalance, target, cashBalance)
};

} // namespace analytics
