#include "engine/core/Files.h"
#include "engine/core/StoredSettings.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <fstream>
#include <stdexcept>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

using engine::Files;
using namespace std::chrono_literals;

TEST(Files, OnlyOneGamePlaysInADataFolder) {
    const std::filesystem::path usual = Files::GetDataFolder();
    Files::SetDataFolder(usual / "one/game");
    Files::ClaimDataFolder();
    EXPECT_THROW(Files::ClaimDataFolder(0ms), std::runtime_error);
    Files::SetDataFolder(usual / "another");
    Files::ClaimDataFolder();
    Files::SetDataFolder("/proc/nowhere");
    EXPECT_THROW(Files::ClaimDataFolder(), std::runtime_error);
    Files::SetDataFolder(usual);
}

TEST(Files, AGameThatIsJustEndingIsWaitedFor) {
    const std::filesystem::path usual = Files::GetDataFolder();
    Files::SetDataFolder(usual / "ending");
    std::filesystem::create_directories(Files::GetDataFolder());
    const int lock = open((Files::GetDataFolder() / "lock").c_str(), O_RDWR | O_CREAT, 0644);
    ASSERT_EQ(flock(lock, LOCK_EX), 0);
    std::jthread game([lock] {
        std::this_thread::sleep_for(100ms);
        close(lock);
    });
    EXPECT_NO_THROW(Files::ClaimDataFolder(60s));
    Files::SetDataFolder(usual);
}

// Neither ends, nor fits into memory.
TEST(Files, WhatCantBeAFileOfTheGameIsNotRead) {
    const std::filesystem::path huge = Files::GetDataFolder() / "huge";
    std::filesystem::create_directories(huge.parent_path());
    std::ofstream(huge).close();
    std::filesystem::resize_file(huge, 300'000'000);
    for (const std::filesystem::path& path : {huge, std::filesystem::path("/dev/null")}) {
        bool isMissing = true;
        EXPECT_FALSE(Files::Read(path, isMissing)) << path;
        EXPECT_FALSE(isMissing) << path;
    }
    std::filesystem::remove(huge);
}

TEST(Files, SettingsOutliveTheirFile) {
    const std::filesystem::path file = engine::Files::GetDataFolder() / "settings.json";
    engine::StoredSettings::SetInt("kept", 7);
    engine::StoredSettings::Save();
    for (const bool isLost : {false, true}) {
        std::ofstream(file) << "{\"kept\"";
        if (isLost) {
            std::filesystem::remove(file);
        }
        engine::StoredSettings::Reload();
        EXPECT_EQ(engine::StoredSettings::GetInt("kept"), 7);
        engine::StoredSettings::Save();
        EXPECT_TRUE(std::filesystem::exists(file));
    }
}
