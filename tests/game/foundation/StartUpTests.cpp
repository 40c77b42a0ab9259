/*
 * Runs the start-up waves in the order of their enum, then checks that no error was logged, that a
 * TickManager exists and that the console's help lists four commands, each as a name followed by a
 * colon.
 */
#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/foundation/time/TickManager.h"

#include <gmock/gmock.h>

using namespace engine;

TEST(StartUpTest, GetsTheGameReadyWithoutAnError) {
    const LogRecorder log;
    for (const StartUpWave wave : EnumValues<StartUpWave>()) {
        StartUp::Run(wave);
    }
    EXPECT_EQ(log.CountErrors(), 0);
    EXPECT_TRUE(Scenes::FindFirst<foundation::TickManager>());

    std::string commands;
    EXPECT_TRUE(Console::Run("help", commands));
    for (const char* name : {"PrintStoredSettings", "SetExampleStoredSettings", "timer", "profile"}) {
        EXPECT_THAT(commands, testing::HasSubstr(std::string(name) + ": "));
    }
}
