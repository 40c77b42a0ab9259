// What tiles bring along for those who drive and walk in them.

#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/JunctionObstacle.h"
#include "game/traffic/control/LoopBlink.h"
#include "game/traffic/control/TrafficIntersection.h"
#include "game/traffic/control/TrafficLightVisualWrapper.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/tiles/SignalHead.h"
#include "game/world/tiles/TileTemplates.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace traffic {
namespace {

using engine::Ref;
using engine::Scenes;

// These tests put whole tiles or a few single objects into an empty world, step it so that the
// controls can set themselves up, and then look at the outcome: a rendered pixel, the phases of
// signals, the waypoints that crossings hold, or the ways that random walks find. The world is
// shared by all of them and searched as a whole, so each test starts from a cleared one and clears
// it again at its end.
class TileControlsTest : public testing::Test {
protected:
    void SetUp() override { engine::World::Clear(); }
    void TearDown() override { engine::World::Clear(); }
};

TEST_F(TileControlsTest, ALampThatTheViewPassesDoesNotFillThePicture) {
    engine::SceneObject& lamp = engine::SceneObject::Create("Lamp");
    AddGlowingLamp(lamp, {}, engine::Quaternion::Euler(0, 180, 0), 1.7f, engine::Color{0, 1, 0});
    engine::SceneObject& eye = engine::SceneObject::Create("Camera");
    eye.SetTag("MainCamera");
    eye.AddComponent<engine::Camera>();
    // Puts the camera this far before the lamp, steps the world once and reads the pixel in the
    // middle of the picture. Red is taken off green, so a white or grey pixel counts as 0 however
    // bright it is.
    const auto getGreen = [&](float away) {
        eye.SetPosition({0, 0, -away});
        engine::World::Step();
        const engine::Color color = engine::Renderer::TakePicture(64, 64).GetPixel(32, 32);
        return color.g - color.r;
    };
    EXPECT_GT(getGreen(10), 0.5f);
    EXPECT_LT(getGreen(1.2f), 0.1f);
}

TEST_F(TileControlsTest, EachLaneOfACityHasASignalThatShowsWhatItSays) {
    // Taken before the tile is built, so that only what is logged while it is placed and first
    // stepped counts.
    const int warnings = engine::Log::GetErrorCount();
    // Far from the origin and turned by 90 degrees, so signals that ignored the placement of their
    // tile would not find their lanes.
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
            // Four groups of two signals put in eight waypoints. The set drops repeats, so fewer
            // than 8 at the end mean that two signals hold the same one.
            lanes.insert(signal->GetBoundWaypointIds().at(0));
        }
    }
    EXPECT_EQ(lanes.size(), 8u);
    EXPECT_EQ(Scenes::FindAll<Crosswalk>().size(), 4u);

    const auto isLit = [](const LampObjects& lamps) {
        return lamps.at(0)->GetComponentInChildren<engine::MeshRenderer>()->IsEnabled();
    };
    for (const Ref<TrafficLightVisual>& visual : Scenes::FindAll<TrafficLightVisual>()) {
        // The signal says what the phase is, the head what can be seen of it. The loop above has
        // found only green and red so soon after the start, so yellow has to be dark on each head.
        const SignalVisual& head = *visual->GetComponent<SignalVisual>();
        const SignalPhase phase = visual->_signal->GetPhase();
        EXPECT_EQ(isLit(head.red), phase == SignalPhase::Red);
        EXPECT_FALSE(isLit(head.yellow));
        EXPECT_EQ(isLit(head.green), phase == SignalPhase::Green);
        EXPECT_FALSE(head.timer.at(0)->digits[1]->isForcedOff) << "it counts down";
    }
}

// All lanes stop at the same time, or those of the next one drive through whoever walks.
TEST_F(TileControlsTest, ZebrasAwayFromSignalsHoldAllLanes) {
    for (const auto& [tile, lanes] : {std::pair("small-town", 4), {"hill-town", 6}, {"village", 2}}) {
        SCOPED_TRACE(tile);
        // The fixture clears the world only once per test. Without this the crossings of the tile
        // before would be found again and measured against the wrong number of lanes.
        engine::World::Clear();
        engine::Instantiate(world::TileTemplates::Prepare(tile));
        engine::World::Step();
        // Counted because the loop below would also pass if the tile had no crossing that works on
        // call.
        int zebras = 0;
        for (const Ref<Crosswalk>& crosswalk : Scenes::FindAll<Crosswalk>()) {
            if (crosswalk->_walksOnCall) {
                ++zebras;
                // One waypoint for each lane and one for each of the two kerbs: 6 in small-town, 8
                // in hill-town and 4 in village.
                EXPECT_EQ(crosswalk->GetBoundWaypointIds().size(), static_cast<std::size_t>(2 + lanes))
                    << "both kerbs and the lanes, those of a stand included";
            }
        }
        EXPECT_GT(zebras, 0);
    }
}

TEST_F(TileControlsTest, BothLampsOfAZebraBlinkInTurn) {
    engine::Instantiate(world::TileTemplates::Prepare("village"));
    std::set<bool> seen;
    for (int i = 0; i < 10; ++i) {
        engine::World::StepFor(0.25);
        std::map<const engine::SceneObject*, int> lit; // by their signs
        for (const Ref<LoopBlink>& lamp : Scenes::FindAll<LoopBlink>()) {
            const bool isLit = lamp->GetComponentInChildren<engine::MeshRenderer>()->IsEnabled();
            // A dark lamp adds 0 but still makes the entry for its sign. So a sign with both lamps
            // dark stays at 0 and fails below, just as one with both lit does at 2.
            lit[&*lamp->GetObject().GetParent()] += isLit ? 1 : 0;
            seen.insert(isLit);
        }
        ASSERT_FALSE(lit.empty());
        EXPECT_TRUE(std::ranges::all_of(lit, [](const auto& sign) { return sign.second == 1; })) << "after look " << i;
    }
    EXPECT_EQ(seen.size(), 2u);
}

// Where walks that begin at the stop lines of the junction leave it; noWaypoint for those that end in its middle.
std::set<std::pair<int, int>> FindWaysThrough() {
    const Ref<IPathQueryService> roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Ref<WaypointSystemDefinition> system = WaypointSystemRegistry::Get("Vehicle");
    const int obstructed = system->TagBit("Obstructed"), end = system->TagBit("JunctionEnd");
    std::set<std::pair<int, int>> ways;
    std::vector<int> lines;
    roads->GetWaypointsInRadius({}, 100, lines,
                                {.typeMask = WaypointType::Vehicle, .tagsMask = system->TagBit("JunctionStart")});
    for (const int line : lines) {
        // A walk picks its branches at random and shows a single way, so each line gets twenty
        // tries; the set keeps each way once.
        for (int i = 0; i < 20; ++i) {
            std::vector<int> walk;
            roads->TryFillRandomPathFromWaypoint(line, 25, 25, walk, obstructed);
            // The first waypoint with the end tag is where the walk leaves the junction; whatever
            // comes after it is of no interest.
            const auto out =
                std::ranges::find_if(walk, [&](int id) { return (roads->TryGetWaypoint(id)->tags & end) != 0; });
            ways.insert({line, out != walk.end() ? *out : noWaypoint});
        }
    }
    return ways;
}

TEST_F(TileControlsTest, WhoeverCanTurnsOffBeforeABusThatStandsInTheJunction) {
    // At the origin this time, because FindWaysThrough looks for stop lines within 100 m of it.
    engine::Instantiate(world::TileTemplates::Prepare("city"), {}, {});
    engine::World::Step();
    EXPECT_EQ(FindWaysThrough().size(), 16u) << "from each lane straight on or off to its side";

    engine::SceneObject& bus = engine::SceneObject::Create("Bus");
    bus.SetPosition({-7.25f, 0, 0});
    bus.AddComponent<engine::Body>().SetKinematic(true);
    // With its place this covers x from -8.5 to -6 and z from -6 to 6, so the bus stands along the
    // z axis, to one side of the middle.
    bus.AddComponent<engine::BoxCollider>().SetBox({0, 1.5f, 0}, {2.5f, 2.5f, 12});
    bus.SetLayerOfTree(static_cast<int>(foundation::Layer::Player));
    bus.AddComponent<JunctionObstacle>();
    const auto wait = [](float seconds) {
        for (float time = 0; time < seconds; time += 0.1f) {
            engine::World::Step(0.1f);
        }
    };
    wait(3);
    EXPECT_EQ(FindWaysThrough().size(), 16u) << "it may only have stopped";
    // Eight seconds in all since the bus came; by now it has to count as an obstacle, which it
    // must not after three.
    wait(5);
    std::map<int, int> open, blocked; // ways by lane
    for (const auto& [lane, out] : FindWaysThrough()) {
        // Each way goes to one of the two maps by whether its walk got out. A lane found in both
        // would be one where some walks get through and others end in the middle.
        ++(out == noWaypoint ? blocked : open)[lane];
    }
    EXPECT_EQ(open.size(), 7u) << "only who comes from the left in the fast lane can't turn off before it";
    for (const auto& [lane, count] : blocked) {
        EXPECT_FALSE(open.contains(lane)) << "nobody begins a turn that he can't end";
    }

    // 60 m further on it is out of the junction, and one second has to be enough to open all 16
    // ways again.
    bus.SetPosition({-7.25f, 0, 60});
    wait(1);
    EXPECT_EQ(FindWaysThrough().size(), 16u);
}

} // namespace
} // namespace traffic
