// Whole plays are trusted because they can fail: what they waited for and never saw is an error.

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Theme.h"
#include "game/ui/console/TapCommand.h"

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

TEST(TapCommand, OfTwoScreensThatSayTheSameTheUpperOneIsTapped) {
    const auto addScreen = [](int order) {
        SceneObject& screen = SceneObject::Create("Screen");
        screen.AddComponent<Canvas>().order = order;
        return Ref<Label>(&ui::AddText(screen, "Jobs"));
    };
    const Ref<Label> upper = addScreen(1);
    addScreen(0);
    EXPECT_EQ(ui::FindShownText("Jobs"), upper);
    const Ref<Label> later = addScreen(1);
    EXPECT_EQ(ui::FindShownText("Jobs"), later) << "of two equal ones that made later is drawn over the other";
}
