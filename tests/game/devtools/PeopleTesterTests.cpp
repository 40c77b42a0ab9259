// The tools that try people of the street, on the footpaths of a city.

#include "engine/World.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/devtools/people/PedActionTests.h"
#include "game/devtools/people/PedStressTester.h"
#include "game/devtools/people/PedestrianSystemTester.h"
#include "game/world/tiles/TileTemplates.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace devtools {
namespace {

using namespace engine;

class PeopleTesters : public testing::Test {
protected:
    void SetUp() override { Random::Shared().Seed(4); }
    void TearDown() override { World::Clear(); }

    static void BuildCity() {
        Instantiate(world::TileTemplates::Prepare("city"));
        SceneObject& camera = SceneObject::Create("Camera");
        camera.SetTag("MainCamera");
        camera.AddComponent<Camera>();
        camera.SetPosition({-2, 12, -62});
        World::Step();
    }

    static PedestrianSystemTester& AddTester() {
        return SceneObject::Create("Tester").AddComponent<PedestrianSystemTester>();
    }

    static std::vector<std::string> RunSelfTest(PedestrianSystemTester& tester) {
        tester.StartSelfTest();
        World::StepFor(20, [&] { return !tester.IsTestRunning(); });
        std::vector<std::string> failed;
        for (const PedestrianSystemTester::Result& result : tester.GetResults()) {
            if (!result.pass) {
                failed.push_back(result.name + ": " + result.detail);
            }
        }
        return failed;
    }
};

TEST_F(PeopleTesters, SomebodyLivesAndWhatHeLacksIsFound) {
    PedestrianSystemTester& lost = AddTester();
    EXPECT_THAT(RunSelfTest(lost), testing::SizeIs(1)) << "no footpaths, and nothing else is tried";
    EXPECT_EQ(lost.GetResults().size(), 1u);

    BuildCity();
    PedestrianSystemTester& tester = AddTester();
    EXPECT_THAT(RunSelfTest(tester), testing::IsEmpty());
    EXPECT_EQ(tester.GetResults().size(), 12u);
    EXPECT_EQ(tester.GetCrowd().GetCount(), 0) << "they are gone again";

    people::PedSensorManager::GetInstance()->_batchSize = 0; // nobody looks around any more
    EXPECT_THAT(RunSelfTest(tester), testing::ElementsAre(testing::StartsWith("Sensor detects nearby NPC")));
}

TEST_F(PeopleTesters, TheSelectedOneDoesAllThatPeopleDo) {
    BuildCity();
    PedestrianSystemTester& tester = AddTester();
    EXPECT_FALSE(tester.ForceSelected(0)) << "nobody is there";
    tester.GetCrowd().Spawn(1);
    World::StepFor(0.5);
    const std::span<const PedActionTest> tests = GetPedActionTests();
    EXPECT_EQ(tests.size(), 26u);
    for (std::size_t i = 0; i < tests.size(); ++i) {
        EXPECT_TRUE(tester.ForceSelected(static_cast<int>(i))) << tester.GetLastForce();
        World::Step();
    }
    EXPECT_FALSE(tester.ForceSelected(26));
}

TEST_F(PeopleTesters, TheSelectionStaysWithThoseWhoAreThere) {
    BuildCity();
    TestCrowd crowd;
    crowd.SetSelectedIndex(3);
    EXPECT_EQ(crowd.GetSelectedIndex(), -1);
    crowd.Spawn(4);
    EXPECT_EQ(crowd.GetSelectedIndex(), 0);
    crowd.SetSelectedIndex(10);
    EXPECT_EQ(crowd.GetSelectedIndex(), 3);
    crowd.Despawn(crowd.GetSelectedPed());
    EXPECT_EQ(crowd.GetSelectedIndex(), 2);
    crowd.DespawnNewest(50);
    EXPECT_EQ(crowd.GetCount(), 0);
    EXPECT_FALSE(crowd.GetSelectedPed());

    crowd.Spawn(2);
    for (const TestCrowd::Ped& ped : crowd.GetPeds()) {
        ped->GetObject().DestroyNow(); // as with their scene
    }
    crowd.DespawnAll();
    EXPECT_EQ(crowd.GetCount(), 0);
}

TEST_F(PeopleTesters, PeopleComeForAsLongAsTheFrameRateHolds) {
    BuildCity();
    PedStressTester& tester = SceneObject::Create("Tester").AddComponent<PedStressTester>();
    const auto run = [&](double seconds, float fps, float busyMs) {
        for (double passed = 0; passed < seconds; passed += 1 / static_cast<double>(fps)) {
            tester.TakeFrame(1 / fps, busyMs);
        }
    };
    run(2.1, 50, 4);
    EXPECT_NEAR(tester.GetAverageFps(), 50, 0.1f);
    EXPECT_LT(tester.GetCostOfOne(), 0) << "nobody is there";
    tester._autoRamp = true;
    run(4.1, 50, 4);
    EXPECT_EQ(tester.GetCrowd().GetCount(), 20);
    tester._autoRamp = false;
    run(3, 50, 6);
    EXPECT_NEAR(tester.GetCostOfOne(), 2.0f / 20, 0.001f);
    tester._autoRamp = true;
    run(4.1, 29, 6);
    EXPECT_EQ(tester.GetCrowd().GetCount(), 20);
    EXPECT_FALSE(tester._autoRamp) << "for good";
}

} // namespace
} // namespace devtools
