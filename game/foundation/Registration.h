#pragma once
// Registration: what a folder of the game adds to the whole. Each folder has one, in its file Registration.cpp:
//
//   namespace traffic {
//   extern const foundation::Registration registration = {
//       .atRegistration = {STEP(RegisterScenes), STEP(AddConsoleCommands)},
//       .beforeFirstScene = {STEP(TrafficManager::Create)},
//       .channels = {foundation::CallOnRaise<GameEvent_Int, &Lights::ShowPhase>("Events/Traffic/Phase")},
//   };
//   }
//
// Scenes, templates and console commands are added by steps of the first wave. The folders themselves stand in their
// order in game/StartUp.cpp: within a wave all steps of one folder run before those of the next.

#include "game/foundation/events/ChannelRow.h"

#include <vector>

namespace foundation {

struct StartUpStep {
    const char* name; // for the log, when the step fails
    void (*run)();
};

#define STEP(function) {#function, &function}

struct Registration {
    // Static state is reset, and features make themselves known. Runs again for each game that a test starts.
    std::vector<StartUpStep> atRegistration = {};
    // What the log says from here on.
    std::vector<StartUpStep> beforeSplash = {};
    // Quality, stored data, and services that scenes count on.
    std::vector<StartUpStep> beforeFirstScene = {};
    // What needs a scene to work on.
    std::vector<StartUpStep> afterFirstScene = {};
    // Which methods are called when an event channel is raised.
    std::vector<ChannelRow> channels = {};
};

} // namespace foundation
