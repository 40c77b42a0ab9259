#include "game/StartUp.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/LogFile.h"
#include "engine/core/Profiler.h"
#include "game/ChannelListeners.h"
#include "game/foundation/events/EventBus.h"
#include "game/foundation/logging/StoredSettingsLogger.h"
#include "game/foundation/time/TickManager.h"
#include "game/foundation/time/TimerManager.h"

#include <string>
#include <vector>

using namespace foundation;

namespace {

struct Step {
    const char* name;
    void (*run)();
};

void OpenLogFile() { static const engine::LogFile file(engine::Files::GetDataFolder() / "log.txt"); }

#define STEP(function) {#function, &function}

// Static state is set to its beginning, and everything says what it is.
const std::vector<Step> registration = {
    STEP(OpenLogFile),
    STEP(EventBus::ResetStatics),
    STEP(ChannelListeners::ConnectWhatIsBuilt),
    STEP(StoredSettingsLogger::AddConsoleCommands),
    STEP(TimerManager::AddConsoleCommands),
    STEP(engine::Profiler::AddConsoleCommand),
};

const std::vector<Step> beforeSplash = {};

const std::vector<Step> beforeFirstScene = {
    STEP(TickManager::Init),
};

const std::vector<Step> afterFirstScene = {};

const std::vector<Step>& GetSteps(StartUpWave wave) {
    switch (wave) {
    case StartUpWave::Registration:
        return registration;
    case StartUpWave::BeforeSplash:
        return beforeSplash;
    case StartUpWave::BeforeFirstScene:
        return beforeFirstScene;
    case StartUpWave::AfterFirstScene:
        break;
    }
    return afterFirstScene;
}

} // namespace

void StartUp::Run(StartUpWave wave) {
    for (const Step& step : GetSteps(wave)) {
        try {
            step.run();
        } catch (...) {
            engine::Log::Exception(std::string("at start-up, ") + step.name, std::current_exception());
        }
    }
}
