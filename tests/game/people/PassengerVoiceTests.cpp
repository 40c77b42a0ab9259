// Drives passengers as events tell it, and reads what they say.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "game/people/voices/PassengerVoiceSystem.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"

#include <gtest/gtest.h>

namespace people {
namespace {

using engine::SceneObject;
using vehicle::BusEvents;
using vehicle::ZELAreaType;

// A passenger with nothing of his own, just enough for the bridge to have somebody aboard.
class Listener : public engine::Component, public vehicle::IPassenger {
    COMPONENT(Listener, Component)
};

COMPONENT_CODE(Listener)

class PassengerVoiceTest : public testing::Test {
protected:
    // Builds a bus with one rider and a pack in which nearly every kind of reaction has a single
    // line, so that the text alone tells which event was answered. The pack must be in place
    // before the voices are initialized. What is spoken lands in said, in the order in which it
    // was triggered.
    PassengerVoiceTest() {
        SceneObject& object = SceneObject::Create("Bus");
        bridge = &object.AddComponent<vehicle::BusPassengerBridgeBase>();
        bus = &object.AddComponent<vehicle::BusController>();
        bus->busPassengerBridge = bridge;
        rider = &SceneObject::Create("Rider").AddComponent<Listener>();
        bridge->AddPassenger(rider);

        auto& pack = engine::CreateAsset<ReactionPack>("Pack");
        pack.accidentReactions = {{.subtitleText = "crash"}};
        pack.suddenBrakingReactions = {{.subtitleText = "brake"}};
        pack.overspeedReactions = {{.subtitleText = "speed"}};
        pack.cabinTooHotReactions = {{.subtitleText = "hot"}};
        pack.perfectTemperatureReactions = {{.subtitleText = "fine"}};
        pack.smoothRideReactions = {{.subtitleText = "smooth"}};
        // The two fillers differ by gender, so that a test can read from the text whether the
        // right person took up the talk again.
        pack.fillerReactions = {{.gender = PassengerGender::Man, .subtitleText = "his filler"},
                                {.gender = PassengerGender::Woman, .subtitleText = "her filler"}};
        pack.highwayConversations = {{"Talk",
                                      {{.gender = PassengerGender::Man, .subtitleText = "one"},
                                       {.gender = PassengerGender::Woman, .subtitleText = "two"}}}};
        // This one belongs to a place: it is told when its trigger is raised, and must not turn up
        // among the talks of the highway.
        pack.highwayConversations.push_back({.conversationID = "Toll",
                                             .lines = {{.subtitleText = "a toll"}},
                                             .category = ConversationCategory::ScenarioBased,
                                             .scenarioTriggerID = "TollPlaza"});
        pack.reststopConversations = {{"Tea", {{.subtitleText = "tea"}}}, {"Queue", {{.subtitleText = "queue"}}}};
        voices = &SceneObject::Create("Voices").AddComponent<PassengerVoiceSystem>();
        voices->reactionPack = &pack;
        voices->Initialize(*bus);
        PassengerVoiceSystem::OnDialogueTriggered.Add(
            voices.Get(), [this](const std::string& text, float /*seconds*/) { said.push_back(text); });
    }
    // The world is cleared while said still exists, as members are destroyed only after this body
    // has run.
    ~PassengerVoiceTest() override { engine::World::Clear(); }

    using Lines = std::vector<std::string>;
    Lines said;
    engine::Ref<vehicle::BusController> bus;
    engine::Ref<vehicle::BusPassengerBridgeBase> bridge;
    engine::Ref<vehicle::IPassenger> rider;
    engine::Ref<PassengerVoiceSystem> voices;
};

TEST_F(PassengerVoiceTest, WhatMattersMoreCutsTheRestShort) {
    // Speed is said first, and braking cuts it short. The second two events come while the brake
    // line is still being spoken: one matters less and the other just as much, so neither is
    // heard.
    BusEvents::OnOverspeed.Raise();
    BusEvents::OnSuddenBrake.Raise();
    BusEvents::OnOverspeed.Raise();
    BusEvents::OnSuddenBrake.Raise();
    EXPECT_EQ(said, (Lines{"speed", "brake"}));
    // Long enough for a line to end, so that the next event finds silence.
    engine::World::StepFor(2.5);
    BusEvents::OnSpeedMaintained.Raise();
    BusEvents::OnAccident.Raise();
    engine::World::StepFor(2.5);
    // The crash line is over by now, so it isn't somebody speaking that holds this praise back,
    // but the praise given a moment ago.
    BusEvents::OnSpeedMaintained.Raise();
    EXPECT_EQ(said, (Lines{"speed", "brake", "smooth", "crash"})) << "praise is rare";
    bridge->RemovePassenger(rider);
    BusEvents::OnAccident.Raise();
    EXPECT_EQ(said.size(), 4u) << "nobody is aboard";
}

TEST_F(PassengerVoiceTest, WhatNobodyCouldSayIsNotTakenForSaid) {
    // Two lines that take turns. In each round the second event falls on deaf ears; if it used up
    // a line all the same, the next round would come back to the first one and both texts would be
    // equal.
    voices->reactionPack->suddenBrakingReactions = {{.subtitleText = "my tea"}, {.subtitleText = "my hat"}};
    for (int i = 0; i < 2; ++i) {
        BusEvents::OnSuddenBrake.Raise();
        BusEvents::OnSuddenBrake.Raise(); // somebody speaks
        engine::World::StepFor(2.5);
    }
    ASSERT_EQ(said.size(), 2u);
    EXPECT_NE(said[0], said[1]);
}

TEST_F(PassengerVoiceTest, NobodyPraisesTheDriverRightAfterACrash) {
    BusEvents::OnAccident.Raise();
    // The same praise is tried 35 and 70 seconds after the crash: the first time it is swallowed,
    // the second time it is spoken.
    for (const Lines& expected : {Lines{"crash"}, Lines{"crash", "smooth"}}) {
        engine::World::StepFor(35);
        BusEvents::OnSpeedMaintained.Raise();
        EXPECT_EQ(said, expected);
    }
}

TEST_F(PassengerVoiceTest, HeatIsSaidAtOnceAndAgainWhileItLasts) {
    // Five seconds after each change are enough for its line to end, so nothing is missed because
    // somebody was still speaking.
    const auto feel = [](vehicle::CabinTemperatureStatus status) {
        BusEvents::OnCabinTemperatureStatusChanged.Raise(status);
        engine::World::StepFor(5);
    };
    feel(vehicle::CabinTemperatureStatus::Normal);
    feel(vehicle::CabinTemperatureStatus::TooHot);
    feel(vehicle::CabinTemperatureStatus::Warm);
    feel(vehicle::CabinTemperatureStatus::Normal);
    EXPECT_EQ(said, (Lines{"hot"})) << "nobody notices that it gets from warm to normal";
    // Relief needs real heat before it: from hot to normal gives "fine", while from warm to normal
    // gave nothing above.
    feel(vehicle::CabinTemperatureStatus::Hot);
    feel(vehicle::CabinTemperatureStatus::Normal);
    EXPECT_EQ(said, (Lines{"hot", "hot", "fine"}));
    // Fifteen reports in 150 seconds add two lines to the three said so far. The heat is repeated
    // while it lasts, but at long intervals.
    for (int i = 0; i < 15; ++i) {
        BusEvents::OnCabinTooHot.Raise(40.0f);
        engine::World::StepFor(10);
    }
    EXPECT_EQ(said.size(), 5u) << "twice in two and a half minutes";
}

TEST_F(PassengerVoiceTest, AConversationGoesOnAfterAnInterruptionButNotInTown) {
    // The bus has not entered any area yet, and without one no conversation starts by itself.
    engine::World::StepFor(50);
    EXPECT_TRUE(said.empty());
    BusEvents::OnAreaChanged.Raise(ZELAreaType::Highway);
    // Stops as soon as the second line has begun, so that the brake comes in the middle of it.
    engine::World::StepFor(60, [this] { return said.size() == 2; });
    BusEvents::OnSuddenBrake.Raise();
    engine::World::StepFor(10);
    // After the brake the woman, whose line was cut, says a filler and then her whole line again.
    // The man's line was finished and isn't repeated.
    EXPECT_EQ(said, (Lines{"one", "two", "brake", "her filler", "two"}));
    engine::World::StepFor(100);
    EXPECT_EQ(said.size(), 5u) << "each is told once";
}

TEST_F(PassengerVoiceTest, AConversationEndsWhereTheHighwayEnds) {
    BusEvents::OnAreaChanged.Raise(ZELAreaType::Highway);
    engine::World::StepFor(60, [this] { return said.size() == 1; });
    BusEvents::OnSuddenBrake.Raise();
    // The area changes while the conversation is interrupted, so it must be dropped there and not
    // be taken up again after the brake line.
    BusEvents::OnAreaChanged.Raise(ZELAreaType::CitySmall);
    engine::World::StepFor(20);
    EXPECT_EQ(said, (Lines{"one", "brake"}));
}

TEST_F(PassengerVoiceTest, AfterAConversationAllAreSilentForAMoment) {
    // With both limits equal the pause between chats isn't random any more. It is also short, so
    // the longer silence measured below comes from the end of a conversation.
    voices->minTimeBetweenChats = voices->maxTimeBetweenChats = 1.0f;
    BusEvents::OnAreaChanged.Raise(ZELAreaType::RestStop);
    engine::World::StepFor(10, [this] { return said.size() == 1; });
    engine::World::StepFor(5); // 2 of them for the line
    EXPECT_EQ(said.size(), 1u);
    // The event adds a line of its own, the second. A third within 6 seconds would mean that the
    // finished conversation was taken up again or that the silence was forgotten; within 8 seconds
    // the other conversation has to begin.
    BusEvents::OnSuddenBrake.Raise();
    engine::World::StepFor(6);
    EXPECT_EQ(said.size(), 2u) << "nothing is left to go on with, nor has another begun";
    engine::World::StepFor(2);
    EXPECT_EQ(said.size(), 3u);
}

TEST_F(PassengerVoiceTest, PeopleTalkAtARestStopAndAboutAPlaceOnTheWay) {
    BusEvents::OnAreaChanged.Raise(ZELAreaType::CitySmall);
    // No conversation has this trigger, so nothing is said and nothing is used up.
    BusEvents::OnScenarioTriggered.Raise("Bridge");
    BusEvents::OnScenarioTriggered.Raise("TollPlaza");
    engine::World::StepFor(10);
    BusEvents::OnScenarioTriggered.Raise("TollPlaza");
    engine::World::StepFor(10);
    EXPECT_EQ(said, (Lines{"a toll"})) << "once a game";
    BusEvents::OnAreaChanged.Raise(ZELAreaType::RestStop);
    engine::World::StepFor(6);
    ASSERT_EQ(said.size(), 2u) << "before all have got out";
    BusEvents::OnCabinTemperatureStatusChanged.Raise(vehicle::CabinTemperatureStatus::TooHot);
    EXPECT_EQ(said.size(), 2u) << "heat cuts nobody short here";
    engine::World::StepFor(50);
    EXPECT_GE(said.size(), 3u);
    // Which of the two comes first is left to chance, so either will do, but the one after it has
    // to be the other.
    EXPECT_TRUE(said[1] == "tea" || said[1] == "queue");
    EXPECT_NE(said[2], said[1]);
    bus->AddBusState(vehicle::BusState::ReadyToLeaveReststop);
    engine::World::StepFor(10);
    // Counted only after 10 seconds, so that a line begun before the bus was ready may still end.
    // From then on the number must not grow.
    const std::size_t count = said.size();
    engine::World::StepFor(120);
    EXPECT_EQ(said.size(), count) << "all are back, and wait for the driver";
}

TEST_F(PassengerVoiceTest, AJokeIsToldAgainOnlyAfterAllOthers) {
    ReactionPack& pack = *voices->reactionPack;
    // Empty conversations will do, as only the choice is looked at and nobody speaks.
    pack.reststopConversations = {{"Tea", {}}, {"Queue", {}}, {"Legs", {}}, {"Bags", {}}};
    engine::Random random;
    std::vector<const Conversation*> told;
    for (std::size_t i = 0; i < 12; ++i) {
        told.push_back(pack.GetRandomRestStopConversation(random));
        // A window over the last four choices: at i = 5 it holds numbers 2 to 5. Four in a row
        // must all differ, and with four conversations that means each returns exactly after the
        // other three.
        const std::set lastFour(told.begin() + static_cast<std::ptrdiff_t>(i < 4 ? 0 : i - 3), told.end());
        EXPECT_EQ(lastFour.size(), std::min<std::size_t>(i + 1, 4)) << i;
    }
}

} // namespace
} // namespace people
