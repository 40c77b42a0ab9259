/*
 * Runs the start-up steps of all folders, one wave for each call. The FOLDERS list is the single
 * source of the order: it declares each folder's registration and fills the table that Run and
 * ConnectChannels walk through. A wave passes through all folders before Run returns, so the
 * caller sets the order of the waves and the list sets the order within them. Nothing here
 * remembers which waves have run: a second call with the same wave runs its steps again.
 */
#include "game/StartUp.h"

#include "engine/core/Guarded.h"
#include "game/foundation/Registration.h"
#include "game/foundation/events/ChannelListeners.h"

#include <string>
#include <utility>

using foundation::ChannelRow;
using foundation::Registration;
using foundation::StartUpStep;

// All folders of the game, in the order in which their steps run. What they do stands in their Registration.cpp.
#define FOLDERS(FOLDER)                                                                                                \
    FOLDER(foundation)                                                                                                 \
    FOLDER(sky)                                                                                                        \
    FOLDER(ui)                                                                                                         \
    FOLDER(career)                                                                                                     \
    FOLDER(analytics)                                                                                                  \
    FOLDER(services)                                                                                                   \
    FOLDER(company)                                                                                                    \
    FOLDER(garage)                                                                                                     \
    FOLDER(world)                                                                                                      \
    FOLDER(vehicle)                                                                                                    \
    FOLDER(cameras)                                                                                                    \
    FOLDER(traffic)                                                                                                    \
    FOLDER(ai_vehicles)                                                                                                \
    FOLDER(people)                                                                                                     \
    FOLDER(facilities)                                                                                                 \
    FOLDER(jobs)                                                                                                       \
    FOLDER(country)                                                                                                    \
    FOLDER(gameflow)                                                                                                   \
    FOLDER(menus)                                                                                                      \
    FOLDER(liveops)                                                                                                    \
    FOLDER(weather)                                                                                                    \
    FOLDER(weatherfx)                                                                                                  \
    FOLDER(rendering)                                                                                                  \
    FOLDER(devtools)                                                                                                   \
    FOLDER(radio)                                                                                                      \
    FOLDER(older)

// For sky this makes namespace sky { extern const Registration registration; }. The extern
// matters, as a const at namespace scope is otherwise private to its source file. A folder that is
// listed but defines no such object fails at link time.
#define DECLARE(folder)                                                                                                \
    namespace folder {                                                                                                 \
    extern const Registration registration;                                                                            \
    }
// The same list is expanded again below for the table of addresses, so a new folder needs just one
// new line in FOLDERS. The table holds pointers and copies nothing: it doesn't matter whether the
// registrations have been constructed yet when it is filled, only that they are when Run reads
// them.
FOLDERS(DECLARE)

#define ADDRESS_OF(folder) &folder::registration,
static const Registration* const folders[] = {FOLDERS(ADDRESS_OF)};

// Returns a reference to the folder's own list, which lives as long as the registration does. The
// switch has no default, so that compilers can warn when a wave is added and not handled.
static const std::vector<StartUpStep>& GetSteps(const Registration& folder, StartUpWave wave) {
    switch (wave) {
    case StartUpWave::Registration:
        return folder.atRegistration;
    case StartUpWave::BeforeSplash:
        return folder.beforeSplash;
    case StartUpWave::BeforeFirstScene:
        return folder.beforeFirstScene;
    case StartUpWave::AfterFirstScene:
        // Leaves the switch for the return below it, which gives the function a result on every
        // path.
        break;
    }
    return folder.afterFirstScene;
}

// Joins the channel rows of all folders into one table, in the order of the folders and, within a
// folder, in the order of its own rows. They are handed over together in one call, which is why
// they are collected first.
static void ConnectChannels() {
    std::vector<ChannelRow> rows;
    for (const Registration* folder : folders) {
        rows.insert(rows.end(), folder->channels.begin(), folder->channels.end());
    }
    foundation::ChannelListeners::ConnectWhatIsBuilt(std::move(rows));
}

void StartUp::Run(StartUpWave wave) {
    // Happens in the first wave only, and before its steps, so that even the first folder's step
    // runs with the channels already handed over.
    if (wave == StartUpWave::Registration) {
        ConnectChannels();
    }
    for (const Registration* folder : folders) {
        for (const StartUpStep& step : GetSteps(*folder, wave)) {
            // Each step is guarded by itself, so one that fails costs neither the rest of its
            // folder nor the folders after it. If foundation has steps A and B in this wave and ui
            // has C, they run as A, B, C, and C still runs when A throws. The name goes into the
            // text that tells where it happened.
            engine::Guarded(std::string("at start-up, ") + step.name, step.run);
        }
    }
}
