#pragma once
// BeginNewGame: what an earlier test saved, bought or unlocked reaches no later one, and the day on which it runs
// decides nothing. The calendar follows the frames.

#include "engine/HeadlessPace.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/core/StoredSettings.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/company/PreparedCompany.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "tests/game/ui/Player.h"

#include <filesystem>

namespace rides {

// The first scene is still to be loaded.
inline void BeginNewGame(std::uint64_t seed) {
    using namespace engine;
    World::Clear();
    HeadlessPace::frame = HeadlessPace::ofRides;
    std::filesystem::remove_all(Files::GetDataFolder());
    foundation::saving::SaveTextFile::Reset();
    StoredSettings::DeleteAll();
    menus::NewJobMenu::s_JobPlayed = false;
    WallClock::Set(DateTime::FromDate(2026, 5, 4, 12, 0, 0, ClockKind::Utc));
    player::KeepGreetingsAway();
    Random::Shared().Seed(seed);
    foundation::DeviceTierManager::Init(); // chooses the quality, as the settings are new
    StartUp::Run(StartUpWave::BeforeFirstScene);
    career::PreparePlayer();
    company::PrepareCompany();
}

} // namespace rides
