#pragma once
// A player without a file yet, in a game that has just been started.

#include "engine/World.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "game/StartUp.h"
#include "game/career/player/PlayerData.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <system_error>

namespace career {

class CareerTest : public testing::Test {
protected:
    CareerTest() {
        [[maybe_unused]] static const bool isRegistered = [] {
            const engine::LogRecorder log;
            StartUp::Run(StartUpWave::Registration);
            EXPECT_EQ(log.CountErrors(), 0) << "two scenes may have the same build index: the log says it";
            return true;
        }();
        StartAnew();
    }
    ~CareerTest() override { StartAnew(); }

    static void StartAnew() {
        engine::World::Clear();
        std::error_code busy;
        do { // a photograph may still be written there
            std::filesystem::remove_all(engine::Files::GetDataFolder(), busy);
        } while (busy == std::errc::directory_not_empty);
        engine::StoredSettings::Reload();
        Restart();
    }
    // What was only in memory is gone.
    static void Restart() { foundation::saving::SaveTextFile::Reset(); }
};

} // namespace career
