#include "engine/core/Files.h"

#include <gtest/gtest.h>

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
