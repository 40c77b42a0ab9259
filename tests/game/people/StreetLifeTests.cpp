// What people of the street know and decide, without a street around them.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/navigation/NavAgent.h"
#include "game/people/street/PedActionTable.h"
#include "game/people/street/PedBlackboard.h"
#include "game/people/street/PedConversationBoard.h"
#include "game/people/street/PedElements.h"
#include "game/people/street/PedPoiMarker.h"
#include "game/people/street/PedProfile.h"
#include "game/people/street/PedSensorManager.h"
#include "game/people/street/PedVoice.h"
#include "game/people/street/UtilityPedestrian.h"

#include <gtest/gtest.h>

#include <map>

namespace people {
namespace {

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using foundation::AIContext;

struct Onlooker : engine::Component, IPedSensorTarget {
    COMPONENT(Onlooker, Component)

public:
    PedSensorResult seen; // made at run time

    int GetMoverId() const override { return static_cast<int>(GetObject().GetId()); }
    void SetDistanceToPlayerSqr(float) override {}
    Vector3 GetSensorPosition() const override { return GetObject().GetPosition(); }
    SceneObject& GetSensorTransform() const override { return GetObject(); }
    void OnSensorUpdate(const PedSensorResult& result) override { seen = result; }
    void OnThreat(float, Vector3) override {}
};
COMPONENT_CODE(Onlooker)

class StreetLifeTest : public testing::Test {
protected:
    void SetUp() override { PedBlackboard::ResetStatics(); }
    void TearDown() override { engine::World::Clear(); }
};

TEST_F(StreetLifeTest, WhoIsAskedToStepAsideKnowsTheLastAskerForThreeSeconds) {
    constexpr int crowd = 130;
    for (int id = 1; id <= crowd; ++id) {
        PedBlackboard::RequestYield(id, id + 1, {static_cast<float>(id), 0, 0});
    }
    PedBlackboard::RequestYield(5, 99, {-5, 0, 0});
    PedBlackboard::RequestYield(7, 7, {-7, 0, 0}); // nobody blocks himself
    PedBlackboard::RequestYield(0, 7, {-7, 0, 0});
    PedBlackboard::Clear(64);
    PedYieldRequest request;
    for (int id = 1; id <= crowd; ++id) {
        ASSERT_EQ(PedBlackboard::TryGetRequest(id, request), id != 64) << id;
        EXPECT_EQ(request.RequesterPosition.x, id == 64 ? 0 : id == 5 ? -5 : static_cast<float>(id));
    }
    engine::World::StepFor(2.9);
    EXPECT_TRUE(PedBlackboard::TryGetRequest(1, request));
    engine::World::StepFor(0.2);
    EXPECT_FALSE(PedBlackboard::TryGetRequest(1, request));
}

TEST_F(StreetLifeTest, EachConsiderationReadsWhatItSays) {
    AIContext context(SceneObject::Create("Somebody"));
    const auto judge = [&](const char* name) {
        const auto& asset = engine::CreateAsset(*engine::TypeInfo::Find(name), name);
        return static_cast<const foundation::Consideration&>(asset).Evaluate(context);
    };
    const char* const all[] = {"HungerCons",          "IdleTimeCons",   "IsBlockingSomeoneCons", "SocialUrgeCons",
                               "IsNotThreatenedCons", "HighStressCons", "NearbyBenchCons",       "JobTypeCons"};
    for (const char* name : all) {
        EXPECT_EQ(judge(name), 0) << name << " of somebody who knows nothing";
    }
    const auto mind = std::make_shared<PedestrianContextElement>(context, 8, 1);
    const auto needs = std::make_shared<PedestrianNeedsElement>(context);
    const auto around = std::make_shared<PedestrianThreatElement>(context);
    context.Set(mind);
    context.Set(needs);
    context.Set(around);
    const std::pair<float, float> stress[] = {{0.3f, 0}, {0.5f, 0}, {0.75f, 0.5f}, {1, 1}};
    for (const auto& [level, value] : stress) {
        needs->Stress = level;
        EXPECT_FLOAT_EQ(judge("HighStressCons"), value);
    }
    EXPECT_EQ(judge("IsNotThreatenedCons"), 1);
    EXPECT_EQ(judge("NearbyBenchCons"), 0);
    around->NearbyBenchWaypointId = 0;
    EXPECT_EQ(judge("NearbyBenchCons"), 1);

    // A long time at once, as far from the player, goes no further than the ends.
    context.Update(1000);
    EXPECT_EQ(judge("HungerCons"), 1);
    EXPECT_EQ(judge("LowEnergyCons"), 1);
    EXPECT_EQ(judge("IdleTimeCons"), 1);
    const float urge = around->SocialUrge = 0.4f;
    around->IsInConversation = true;
    mind->State = PedState::Idle | PedState::InConversation;
    context.Update(10);
    EXPECT_EQ(around->SocialUrge, urge);
    EXPECT_EQ(judge("IdleTimeCons"), 0);
}

TEST_F(StreetLifeTest, ProfilesAreDrawnByTheirShareAndSpeakWithTheRightVoice) {
    auto& set = engine::CreateAsset<PedProfileSet>("Set");
    EXPECT_FALSE(set.GetRandom());
    std::map<engine::ObjectId, int> drawn;
    std::vector<Ref<PedProfile>> profiles;
    for (const int percent : {100, 50, 0, 500}) {
        profiles.emplace_back(&engine::CreateAsset<PedProfile>("Profile"));
        set.profiles.push_back({profiles.back(), percent, percent == 500});
    }
    for (int i = 0; i < 6000; ++i) {
        ++drawn[set.GetRandom().GetId()];
    }
    EXPECT_NEAR(drawn[profiles[0].GetId()], 4000, 250);
    EXPECT_NEAR(drawn[profiles[1].GetId()], 2000, 250);
    EXPECT_GT(drawn[profiles[2].GetId()], 5) << "nothing counts as one";
    EXPECT_EQ(drawn[profiles[3].GetId()], 0) << "ignored";

    const auto addBank = [&](PedGender gender, PedLineCategory category, const char* text) {
        auto& bank = engine::CreateAsset<PedDialogueBank>("Bank");
        bank.gender = gender;
        bank.category = category;
        if (text) {
            bank.lines.push_back({text, nullptr});
        }
        profiles[0]->dialogueBanks.emplace_back(&bank);
    };
    addBank(PedGender::Female, PedLineCategory::Gossip, "hers");
    addBank(PedGender::Unspecified, PedLineCategory::Gossip, "anybody's");
    addBank(PedGender::Male, PedLineCategory::SmallTalk, "his");
    addBank(PedGender::Male, PedLineCategory::Greet, nullptr);
    PedLine line;
    for (int i = 0; i < 20; ++i) {
        ASSERT_TRUE(profiles[0]->TryGetLine(PedGender::Male, PedLineCategory::Gossip, line));
        EXPECT_EQ(line.text, "anybody's");
    }
    EXPECT_FALSE(profiles[0]->TryGetLine(PedGender::Male, PedLineCategory::Greet, line));
    EXPECT_EQ(line.text, "");
}

TEST_F(StreetLifeTest, FarFromThePlayerNobodyRemembersWhatWasNearHim) {
    auto& sensors = SceneObject::Create("Sensors").AddComponent<PedSensorManager>();
    SceneObject& player = SceneObject::Create("Bus");
    sensors.SetPlayerTransform(&player);
    auto& first = SceneObject::Create("First").AddComponent<Onlooker>();
    auto& second = SceneObject::Create("Second").AddComponent<Onlooker>();
    sensors.Register(&first);
    sensors.Register(&second);
    engine::World::StepFor(0.1);
    EXPECT_TRUE(first.seen.HasNearbyNPC);
    EXPECT_TRUE(first.seen.IsPlayerNearby);
    player.SetPosition({0, 0, sensors._cullDistance + 1});
    engine::World::StepFor(0.1);
    EXPECT_FALSE(first.seen.HasNearbyNPC);
    EXPECT_FALSE(first.seen.IsPlayerNearby);
}

TEST_F(StreetLifeTest, ABusIsADangerWhereItSoonComesTooNear) {
    const struct {
        const char* name;
        Vector3 person;
        float speed;
        bool isDanger;
    } cases[] = {
        {"on the footpath, as always", {-3.4f, 0, 8}, 12, false},
        {"wheels at the kerb", {-2.0f, 0, 10}, 12, true},
        {"right before it", {0, 0, 15}, 12, true},
        {"far ahead", {0, 0, 40}, 12, false},
        {"behind it", {0, 0, -8}, 12, false},
        {"it rolls into its bay", {-1.8f, 0, 4}, 3, false},
        {"on a bridge above", {0, 6, 10}, 12, false},
    };
    for (const auto& each : cases) {
        const float danger = PedSensorManager::JudgeDanger(each.person, {}, {0, 0, each.speed});
        EXPECT_EQ(danger >= 0.5f, each.isDanger) << each.name << " " << danger;
    }
}

TEST_F(StreetLifeTest, NobodyTakesTheSeatOfAPassenger) {
    SceneObject& bench = SceneObject::Create("Bench");
    bench.SetActive(false);
    auto& seats = bench.AddComponent<PedPoiMarker>();
    seats.PoiType = PedPoiType::Bench;
    seats.places = {{{-0.33f, 0, 0}, 0}, {{0.33f, 0, 0}, 0}};
    bench.SetActive(true);
    SceneObject& passenger = SceneObject::Create("Passenger");
    passenger.SetPosition({-0.33f, 0, 0});
    passenger.AddComponent<engine::NavAgent>();
    Vector3 seat;
    engine::Quaternion facing;
    ASSERT_TRUE(seats.TryTakePlace(1, seat, facing));
    EXPECT_GT(seat.x, 0.3f);
    EXPECT_FALSE(seats.TryTakePlace(2, seat, facing));
}

TEST_F(StreetLifeTest, GirlsGoWithWomen) {
    EXPECT_FALSE(UtilityPedestrian::GenderMayLead(PedGender::Male, PedGender::Female));
    EXPECT_TRUE(UtilityPedestrian::GenderMayLead(PedGender::Male, PedGender::Male));
    EXPECT_TRUE(UtilityPedestrian::GenderMayLead(PedGender::Female, PedGender::Female));
}

TEST_F(StreetLifeTest, AGroupStandsInACircleTakesTurnsAndEndsWhenOneIsLeft) {
    PedConversationBoard::ResetStatics();
    const Vector3 self{}, other{4, 0, 0}, centre{2, 0, 0};
    PedConversation& group =
        PedConversationBoard::Create(1, centre, 0, PedConversationBoard::AngleFromCentre(centre, self));
    Vector3 slot;
    EXPECT_TRUE(group.TryGetSlot(1, slot));
    EXPECT_NEAR(slot.x, 1, 0.01f) << "on his own side";
    EXPECT_EQ(PedConversationBoard::TryFindNear(other, 4), &group);
    EXPECT_TRUE(PedConversationBoard::Join(&group, 2));
    EXPECT_TRUE(group.TryGetSlot(2, slot));
    EXPECT_NEAR(slot.x, 3, 0.01f) << "opposite";
    PedConversationBoard::Tick(4.5);
    PedConversationBoard::Tick(4.5); // others ask in the same frame
    EXPECT_EQ(group.CurrentSpeakerId, 2);
    EXPECT_TRUE(PedConversationBoard::Join(&group, 3));
    EXPECT_TRUE(PedConversationBoard::Join(&group, 4));
    EXPECT_FALSE(PedConversationBoard::Join(&group, 5));
    EXPECT_FALSE(PedConversationBoard::TryFindNear(other, 4)) << "full";
    PedConversationBoard::Leave(2);
    EXPECT_EQ(group.CurrentSpeakerId, 1);
    PedConversationBoard::Leave(3);

    PedConversationBoard::LeaveSoon(4, 10);
    PedConversationBoard::Tick(11);
    EXPECT_TRUE(PedConversationBoard::TryGetForPed(4)) << "may still gossip";
    PedConversationBoard::Tick(12.5);
    EXPECT_FALSE(PedConversationBoard::TryGetForPed(4));
    PedConversationBoard::Tick(13);
    EXPECT_TRUE(PedConversationBoard::TryGetForPed(1));
    PedConversationBoard::Tick(18.5);
    EXPECT_FALSE(PedConversationBoard::TryGetForPed(1)) << "nobody came";
}

TEST_F(StreetLifeTest, NobodyRepeatsALineBeforeAllOthersWereSaid) {
    auto& bank = engine::CreateAsset<PedDialogueBank>("Bank");
    bank.lines = {{"a", nullptr}, {"b", nullptr}, {"c", nullptr}, {"d", nullptr}};
    std::vector<std::string> said;
    for (PedLine line; said.size() < 3 * bank.lines.size(); said.push_back(line.text)) {
        ASSERT_TRUE(bank.TryGetRandomLine(line));
        const std::size_t others = std::min(said.size(), bank.lines.size() - 1);
        EXPECT_EQ(std::count(said.end() - static_cast<std::ptrdiff_t>(others), said.end(), line.text), 0) << line.text;
    }
}

TEST_F(StreetLifeTest, ThreeSpeakAtMostAndOnlyWhatIsNearIsRead) {
    PedVoiceBudget::ResetStatics();
    auto& bank = engine::CreateAsset<PedDialogueBank>("Bank");
    auto& profile = engine::CreateAsset<PedProfile>("Profile");
    profile.dialogueBanks.emplace_back(&bank);
    bank.lines.push_back({"Hello", nullptr});
    SceneObject::Create("Feed").AddComponent<PedDialogueFeed>();
    std::vector<int> shown;
    const auto listener =
        PedDialogueFeed::OnDisplayLine.Add([&](const PedSpokenLine& line) { shown.push_back(line.PedId); });
    std::vector<PedVoice*> voices;
    for (int id = 1; id <= 4; ++id) {
        SceneObject& person = SceneObject::Create("Person");
        person.SetPosition({id == 1 ? 40.0f : 10.0f - static_cast<float>(id), 0, 0});
        voices.push_back(&person.AddComponent<PedVoice>());
        voices.back()->Bind(id, &profile, PedGender::Male);
        EXPECT_EQ(voices.back()->Say(PedLineCategory::SmallTalk), id < 4) << id;
    }
    EXPECT_EQ(shown, (std::vector{2, 3})) << "the nearer one takes over, and nobody hears the first";
    voices[1]->GetObject().SetActive(false);
    EXPECT_TRUE(voices[3]->Say(PedLineCategory::SmallTalk)) << "who leaves makes room";
    engine::World::StepFor(7);
    EXPECT_FALSE(voices[2]->Say(PedLineCategory::SmallTalk)) << "not so soon again";
    engine::World::StepFor(1.5);
    EXPECT_TRUE(voices[2]->Say(PedLineCategory::SmallTalk));
    PedDialogueFeed::OnDisplayLine.Remove(listener);
}

} // namespace
} // namespace people
