#include "game/foundation/Registration.h"

#include "engine/core/Files.h"
#include "engine/core/LogFile.h"
#include "engine/core/Profiler.h"
#include "engine/render/Stills.h"
#include "game/foundation/ai/AgentCommands.h"
#include "game/foundation/device/DeviceProfiles.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/device/GpuResidentDrawerBootstrap.h"
#include "game/foundation/device/LowRamBudget.h"
#include "game/foundation/device/RenderFeatureGate.h"
#include "game/foundation/events/EventBus.h"
#include "game/foundation/logging/LogPolicyBootstrap.h"
#include "game/foundation/logging/StoredSettingsLogger.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/foundation/saving/SaveableInitializer.h"
#include "game/foundation/scene/MenuReturn.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/foundation/time/TickManager.h"
#include "game/foundation/time/TimerManager.h"

#include <malloc.h>

namespace foundation {

static void OpenLogFile() { static const engine::LogFile file(engine::Files::GetDataFolder() / "log.txt"); }

// Large blocks go back to the system when they are freed. Otherwise the game would keep for good what loading a scene
// takes for a moment, some 50 MB.
static void KeepMemorySmall() {
    mallopt(M_MMAP_THRESHOLD, 256 * 1024);
    // Setting the one fixes the other at 128 kB. A software renderer then gives memory back and asks for it again with
    // every tree that it draws, or, below some 30 MB, with every picture of a rainy city.
    mallopt(M_TRIM_THRESHOLD, 64 * 1024 * 1024);
    // What one thread makes another one often frees. A heap for each of them would keep some MB of holes.
    mallopt(M_ARENA_MAX, 2);
}

extern const Registration registration = {
    .atRegistration =
        {
            STEP(KeepMemorySmall),
            STEP(OpenLogFile),
            STEP(EventBus::ResetStatics),
            STEP(StoredSettingsLogger::AddConsoleCommands),
            STEP(TimerManager::AddConsoleCommands),
            STEP(saving::SaveTextFile::AddConsoleCommands),
            STEP(SettingsSaveData::AddConsoleCommands),
            STEP(SaveSystem::ResetStatics),
            STEP(SaveableInitializer::RegisterTemplate),
            STEP(engine::Profiler::AddConsoleCommand),
            STEP(engine::Stills::AddConsoleCommands),
            STEP(AddAgentCommands),
            STEP(profiles::DeviceProfiles::ResetStatics),
            STEP(MenuReturn::Hook),
        },
    .beforeSplash = {STEP(LogPolicyBootstrap::Apply), STEP(DeviceTierManager::Init)},
    .beforeFirstScene =
        {
            STEP(profiles::DeviceProfiles::ResolveAtBoot),
            STEP(RenderFeatureGate::ApplyDrawBatcherFlag),
            STEP(GpuResidentDrawerBootstrap::Init),
            STEP(profiles::LowRamBudget::ApplyAtBoot),
            STEP(SaveableInitializer::Initialize),
            STEP(TickManager::Init),
        },
};

} // namespace foundation
