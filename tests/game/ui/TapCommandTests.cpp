// Whole plays are trusted because they can fail: what they waited for and never saw is an error.

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Theme.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(TapCommand, WhatStillWaitsWhenTheGameEndsIsAnError) {
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    ui::AddText(canvas, "Jobs");
    const LogRecorder log;
    std::string output;
    for (const char* command : {"see Jobs", "see Nonsense", "then help"}) {
        ASSERT_TRUE(Console::Run(command, output)) << output;
    }
    World::StepFor(5.0);
    EXPECT_TRUE(log.Contains("seen: Jobs"));
    EXPECT_EQ(log.CountErrors(), 0) << "it may still come";
    World::Clear();
    EXPECT_TRUE(log.Contains("see Nonsense"));
    EXPECT_EQ(log.CountErrors(), 2) << "nor was the command run that waited for it";
}

TEST(TapCommand, WhatFollowsThenIsDoneInItsOrderAlsoWhenItWaitsItself) {
    std::string order, output;
    const auto note = [&order](const std::vector<std::string>& words) { return order += words.at(0), std::string(); };
    Console::Add("note", "writes down a word", note);
    for (const char* command : {"then wait 1", "then note a", "then wait 1", "then note b"}) {
        ASSERT_TRUE(Console::Run(command, output)) << output;
    }
    World::StepFor(1.5);
    EXPECT_EQ(order, "a") << "b waits for the second wait";
    World::StepFor(1.5);
    EXPECT_EQ(order, "ab");
    Console::Remove("note");
}
