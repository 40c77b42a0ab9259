#pragma once
// A player without a file yet, in a game that has just been started.

#include "engine/World.h"
#include "engine/core/Files.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Workers.h"
#include "game/career/player/PlayerData.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace career {

class CareerTest : public testing::Test {
protected:
    ~CareerTest() override { engine::World::Clear(); }

    static void StartAnew() {
        engine::World::Clear();
        engine::WaitForBackgroundWork(); // a photograph may still be written there
        std::filesystem::remove_all(engine::Files::GetDataFolder());
        engine::StoredSettings::Reload();
        Restart();
    }
    // What was only in memory is gone.
    static void Restart() { foundation::saving::SaveTextFile::Reset(); }
};

} // namespace career
