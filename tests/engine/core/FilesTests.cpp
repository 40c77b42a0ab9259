#include "engine/core/Files.h"

#include <gtest/gtest.h>

#include <fstream>
#include <stdexcept>

using engine::Files;

TEST(Files, OnlyOneGamePlaysInADataFolder) {
    const std::filesystem::path usual = Files::GetDataFolder();
    Files::SetDataFolder(usual / "one/game");
    Files::ClaimDataFolder();
    EXPECT_THROW(Files::ClaimDataFolder(), std::runtime_error);
    Files::SetDataFolder(usual / "another");
    Files::ClaimDataFolder();
    Files::SetDataFolder("/proc/nowhere");
    EXPECT_THROW(Files::ClaimDataFolder(), std::runtime_error);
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
