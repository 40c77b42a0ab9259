#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/device/Device.h"
#include "game/foundation/logging/DebugLogger.h"
#include "game/foundation/logging/DebugLoggerSettings.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/logging/StoredSettingsLogger.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace foundation;

namespace log_tests {

class GameLogTest : public testing::Test {
protected:
    ~GameLogTest() override { GameDebug::EnableLogs = true; }

    // What the player would see of this.
    static std::string Print(const std::function<void()>& write) {
        testing::internal::CaptureStderr();
        write();
        return testing::internal::GetCapturedStderr();
    }
};

TEST_F(GameLogTest, TheSwitchSilencesTheScreenButNotTheSinks) {
    const auto writeAll = [] {
        GameDebug::Log("one");
        GameDebug::LogWarning("two");
        GameDebug::LogError("three");
        try {
            throw std::runtime_error("four");
        } catch (...) {
            GameDebug::LogException();
        }
    };
    EXPECT_EQ(Print(writeAll), "one\nWarning: two\nError: three\nError: four\n");

    GameDebug::EnableLogs = false;
    const LogRecorder log;
    EXPECT_EQ(Print(writeAll), "");
    EXPECT_EQ(log.GetLines().size(), 4u);
    EXPECT_TRUE(log.Contains("four"));
}

TEST_F(GameLogTest, AssertionsSpeakInDebugBuildsOnly) {
    const DeviceFacts device = Device::Get();
    DeviceFacts changed = device;
    const LogRecorder log;
    for (const bool isDebugBuild : {false, true}) {
        changed.isDebugBuild = isDebugBuild;
        Device::Override(changed);
        GameDebug::Assert(true, "fine");
        GameDebug::Assert(false, "no route");
        EXPECT_EQ(log.CountErrors(), isDebugBuild ? 1 : 0);
    }
    Device::Override(device);
}

TEST_F(GameLogTest, CategoriesAreSwitchedByTheirSettings) {
    DebugLogger::Log("RouteInfo", "12 cities", DebugLogger::LogLevel::Warning); // makes the settings
    auto& settings = *DebugLogger::GetSettings();
    const auto print = [](std::string category) {
        return Print([&] { DebugLogger::Log(category, "slow", DebugLogger::LogLevel::Performance); });
    };
    EXPECT_EQ(print("RouteInfo"), "<color=cyan>[RouteInfo] slow</color>\n");
    EXPECT_EQ(print("JobGenome"), "");
    EXPECT_EQ(print("EvolutionEngine"), "<color=cyan>[EvolutionEngine] slow</color>\n");

    settings.SetCategoryEnabled("RouteInfo", false);
    settings.AddCategory("RouteInfo", true);
    EXPECT_EQ(print("RouteInfo"), "");
    settings.globalLoggingEnabled = false;
    EXPECT_EQ(print("EvolutionEngine"), "");
    settings.ResetToDefaults();
    EXPECT_EQ(print("RouteInfo"), "<color=cyan>[RouteInfo] slow</color>\n");
}

TEST_F(GameLogTest, TheConsoleShowsStoredSettings) {
    World::Clear();
    StoredSettings::DeleteAll();
    StoredSettingsLogger::AddConsoleCommands();
    const LogRecorder log;
    std::string output;
    EXPECT_TRUE(Console::Run("PrintStoredSettings", output));
    EXPECT_TRUE(log.Contains("StoredSetting 'IntStoredSetting' Value 0 HasKey False"));
    EXPECT_TRUE(Console::Run("SetExampleStoredSettings", output));
    EXPECT_TRUE(Console::Run("PrintStoredSettings", output));
    EXPECT_TRUE(log.Contains("StoredSetting 'StringStoredSetting' Value Hello StoredSettings! HasKey True"));
    EXPECT_TRUE(log.Contains("StoredSetting 'FloatStoredSetting' Value 3.14 HasKey True"));
    EXPECT_TRUE(log.Contains("StoredSetting 'BoolStoredSetting' Value True HasKey True"));
    EXPECT_TRUE(log.Contains("StoredSetting 'IntStoredSetting' Value 42 HasKey True"));
}

} // namespace log_tests
