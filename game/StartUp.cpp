#include "game/StartUp.h"

#include "engine/core/Files.h"
#include "engine/core/Guarded.h"
#include "engine/core/LogFile.h"
#include "engine/core/Profiler.h"
#include "engine/render/Stills.h"
#include "game/ChannelListeners.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/cameras/LookAround.h"
#include "game/cameras/RideCamera.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/ai/AgentCommands.h"
#include "game/foundation/events/EventBus.h"
#include "game/foundation/logging/StoredSettingsLogger.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/foundation/saving/SaveableInitializer.h"
#include "game/foundation/time/TickManager.h"
#include "game/foundation/time/TimerManager.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameManager.h"
#include "game/garage/GarageInfo.h"
#include "game/rendering/DeviceTierManager.h"
#include "game/services/ads/AdController.h"
#include "game/square/SquareScene.h"
#include "game/street/StreetScene.h"
#include "game/ui/Icons.h"
#include "game/ui/console/DeveloperConsole.h"
#include "game/ui/demo/DemoScene.h"
#include "game/ui/fades/UIFadeController.h"
#include "game/ui/gallery/Gallery.h"
#include "game/ui/gallery/RewardGallery.h"
#include "game/ui/guards/BackButtonInputHandler.h"
#include "game/ui/guards/UIRaycasterGate.h"
#include "game/ui/messages/RideMessages.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/rewards/FlyAnimationController.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/sounds/InterfaceSounds.h"
#include "game/vehicle/BusSounds.h"

#include <malloc.h>
#include <string>
#include <vector>

using namespace foundation;

namespace {

struct Step {
    const char* name;
    void (*run)();
};

void OpenLogFile() { static const engine::LogFile file(engine::Files::GetDataFolder() / "log.txt"); }

// Large blocks go back to the system when they are freed. Otherwise the game would keep for good what loading a scene
// takes for a moment, some 50 MB.
void KeepMemorySmall() { mallopt(M_MMAP_THRESHOLD, 256 * 1024); }

#define STEP(function) {#function, &function}

// Static state is reset, and features make themselves known.
const std::vector<Step> registration = {
    STEP(KeepMemorySmall),
    STEP(OpenLogFile),
    STEP(EventBus::ResetStatics),
    STEP(ChannelListeners::ConnectWhatIsBuilt),
    STEP(StoredSettingsLogger::AddConsoleCommands),
    STEP(TimerManager::AddConsoleCommands),
    STEP(saving::SaveTextFile::AddConsoleCommands),
    STEP(SaveSystem::ResetStatics),
    STEP(SaveableInitializer::RegisterTemplate),
    STEP(engine::Profiler::AddConsoleCommand),
    STEP(engine::Stills::AddConsoleCommands),
    STEP(cameras::AddConsoleCommands),
    STEP(vehicle::RegisterBusSounds),
    STEP(ui::RegisterIcons),
    STEP(ui::RegisterInterfaceSounds),
    STEP(ui::AddScreenCommands),
    STEP(ui::AddMessageCommands),
    STEP(ui::RegisterFlyAnimations),
    STEP(ui::RegisterGallery),
    STEP(ui::RegisterRewardGallery),
    STEP(ui::RegisterDemo),
    STEP(street::RegisterScenes),
    STEP(square::RegisterScene),
    STEP(AddAgentCommands),
    STEP(analytics::AnalyticsHelper::AnnounceStandIn),
    STEP(rendering::DeviceTierManager::AnnounceStandIn),
    STEP(career::PlayerData::AnnounceStandIn),
    STEP(company::HeadQuartersSaveData::AnnounceStandIn),
    STEP(services::AdController::AnnounceStandIn),
    STEP(garage::GarageInfo::AnnounceStandIn),
    STEP(gameflow::GameManager::AnnounceStandIn),
    STEP(cameras::LookAround::AnnounceStandIn),
};

// What the log says from here on.
const std::vector<Step> beforeSplash = {};

// Quality, stored data, and services that scenes count on.
const std::vector<Step> beforeFirstScene = {
    STEP(SaveableInitializer::Initialize),
    STEP(TickManager::Init),
    STEP(ui::CreateSoundManagers),
};

// What needs a scene to work on.
const std::vector<Step> afterFirstScene = {
    STEP(ui::CommonPopup::Create),
    STEP(ui::DeveloperConsole::Create),
    STEP(ui::UIFadeController::Create),
    STEP(ui::UIRaycasterGate::Bootstrap),
    STEP(gameflow::BundleSceneLoader::Create),
    STEP(ui::BackButtonInputHandler::Create),
};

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
        engine::Guarded(std::string("at start-up, ") + step.name, step.run);
    }
}
