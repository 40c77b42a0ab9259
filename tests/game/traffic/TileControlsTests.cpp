// What tiles bring along for those who drive and walk in them.

#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/StartUp.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/TrafficIntersection.h"
#include "game/traffic/control/TrafficLightVisualWrapper.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/world/tiles/TileTemplates.h"

#include <gtest/gtest.h>

#include <set>

namespace traffic {
namespace {

using engine::Ref;
using engine::Scenes;

class TileControlsTest : public testing::Test {
protected:
    static void SetUpTestSuite() { StartUp::Run(StartUpWave::Registration); }
    void SetUp() override { engine::World::Clear(); }
    void TearDown() override { engine::World::Clear(); }
};

TEST_F(TileControlsTest, EachLaneOfACityHasASignalThatShowsWhatItSays) {
    const int warnings = engine::Log::GetErrorCount();
    engine::Instantiate(world::TileTemplates::Prepare("city"), {2048, 0, 1024}, engine::Quaternion::Euler(0, 90, 0));
    engine::World::Step();
    EXPECT_EQ(engine::Log::GetErrorCount(), warnings) << "a signal has no lane, or two have the same";

    const Ref<TrafficIntersection> junction = Scenes::FindFirst<TrafficIntersection>();
    ASSERT_TRUE(junction);
    ASSERT_EQ(junction->_groups.size(), 4u) << "one for each approach";
    std::set<int> lanes;
    for (std::size_t i = 0; i < junction->_groups.size(); ++i) {
        const std::vector<Ref<TrafficSignal>>& signals = junction->_groups[i].signals;
        ASSERT_EQ(signals.size(), 2u) << "one for each lane";
        for (const Ref<TrafficSignal>& signal : signals) {
            EXPECT_EQ(signal->GetPhase(), i == 0 ? SignalPhase::Green : SignalPhase::Red);
            lanes.insert(signal->GetBoundWaypointIds().at(0));
        }
    }
    EXPECT_EQ(lanes.size(), 8u);
    EXPECT_EQ(Scenes::FindAll<Crosswalk>().size(), 4u);

    const auto isLit = [](const LampObjects& lamps) {
        return lamps.at(0)->GetComponentInChildren<engine::MeshRenderer>()->IsEnabled();
    };
    for (const Ref<TrafficLightVisual>& visual : Scenes::FindAll<TrafficLightVisual>()) {
        const SignalVisual& head = *visual->GetComponent<SignalVisual>();
        const SignalPhase phase = visual->_signal->GetPhase();
        EXPECT_EQ(isLit(head.red), phase == SignalPhase::Red);
        EXPECT_FALSE(isLit(head.yellow));
        EXPECT_EQ(isLit(head.green), phase == SignalPhase::Green);
        EXPECT_FALSE(head.timer.at(0)->digits[1]->isForcedOff) << "it counts down";
    }
}

} // namespace
} // namespace traffic
