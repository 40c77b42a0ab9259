// Signals, crossings and junctions: what they ask for, and when they change.

#include "engine/World.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "game/foundation/Layers.h"
#include "game/traffic/control/ClaimPriority.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/TrafficIntersection.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/UncontrolledIntersection.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <gtest/gtest.h>

namespace traffic {
namespace {

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using enum SignalPhase;

// The tests build the smallest world that a rule needs, such as one lane, a few signals or a
// crossing, and then let the clock run in small steps while they report who approaches. Signals
// get these reports, junctions and crossings turn them into phases and countdowns, and the tests
// read those back at chosen times. Path queries and rules come from shared instances, so each test
// begins and ends with a cleared world. Claims and boxes are checked directly, without any clock.
class TrafficRulesTest : public testing::Test {
protected:
    void SetUp() override { engine::World::Clear(); }
    void TearDown() override { engine::World::Clear(); }

    // A lane to the north with waypoints 10 m apart, the first one at the origin.
    static SceneObject& LayLane(int waypoints = 4) {
        auto& path = engine::CreateAsset<LocalPathAsset>("lane");
        for (int i = 0; i < waypoints; ++i) {
            path.waypoints.push_back(
                {.packedLocalId = i, .localPosition = {0, 0, 10 * static_cast<float>(i)}, .localEuler = {}});
        }
        SceneObject& root = SceneObject::Create("Lane");
        LocalPathCollection::RegisterPlacement(&path, &root);
        return root;
    }
    // Looks no further than 1 m around the point, so the caller has to name the place of a
    // waypoint and can't get its neighbour 10 m away by mistake.
    static int FindWaypoint(float z) {
        int id = noWaypoint;
        RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetNearestWaypoint({0, 0, z}, 1, id);
        return id;
    }
    static TrafficSignal& AddSignal(Vector3 place) {
        SceneObject& object = SceneObject::Create("Signal");
        object.SetPosition(place);
        return object.AddComponent<TrafficSignal>();
    }
    static TrafficRuleSystem& GetRules() { return *TrafficRuleSystem::GetInstance(); }
    static void Run(double seconds) {
        // The millisecond taken off absorbs rounding in the sum of steps: 0.6 s are 12 steps of
        // 0.05 s, and a sum just below 0.6 must not cause a thirteenth.
        const double end = engine::Time::GetNow() + seconds - 0.001;
        while (engine::Time::GetNow() < end) {
            engine::World::Step(0.05);
        }
    }
};

TEST_F(TrafficRulesTest, ASignalHoldsTheWaypointAtItsStopLineAsTilesComeAndGo) {
    // It stands 1 m beside and 1 m before the waypoint at 20, about 1.4 m from it, and has to bind
    // to that one once the lane is there.
    TrafficSignal& signal = AddSignal({1, 0, 19}); // before there is any road
    SceneObject& lane = LayLane();
    Run(0.6);
    const int before = FindWaypoint(10), line = FindWaypoint(20);
    TrafficRuleResult rule;
    struct Case {
        SignalPhase phase;
        RuleAction action;
    };
    for (const Case& each :
         {Case{Green, RuleAction::Proceed}, Case{Yellow, RuleAction::Prepare}, Case{Red, RuleAction::Stop}}) {
        SCOPED_TRACE(engine::ToText(each.phase));
        signal.SetPhase(each.phase);
        ASSERT_TRUE(GetRules().TryEvaluate(line, TrafficAgentKind::Vehicle, rule));
        EXPECT_EQ(rule.Action, each.action);
        // The same waypoint is asked for both kinds: what holds vehicles there must not stop
        // people on foot in any phase.
        ASSERT_TRUE(GetRules().TryEvaluate(line, TrafficAgentKind::Pedestrian, rule));
        EXPECT_FALSE(rule.RequiresStop());
    }
    EXPECT_FALSE(GetRules().TryGetControl(before));
    EXPECT_EQ(GetRules().TryGetSignalAhead({0, 0, 5}, Vector3::Forward(), 40), &signal);
    EXPECT_FALSE(GetRules().TryGetSignalAhead({0, 0, 35}, -Vector3::Forward(), 40))
        << "it is for those who come to him";

    // The road goes first and the signal stays, as when a tile is unloaded. The control must leave
    // the waypoint with the path and not wait until the signal itself is destroyed.
    lane.DestroyNow();
    RuntimePathMergeSystem::GetInstance()->UnregisterPath(GlobalWaypointIdUtility::UnpackPathId(line));
    EXPECT_FALSE(GetRules().TryGetControl(line));
    signal.GetObject().DestroyNow();
    EXPECT_TRUE(GetRules().GetControls().empty());
}

TEST_F(TrafficRulesTest, PeopleWalkWhileVehiclesStand) {
    LayLane();
    SceneObject& line = SceneObject::Create("Line");
    line.SetPosition({0, 0, 10});
    auto& crossing = SceneObject::Create("Crossing").AddComponent<Crosswalk>();
    // Exactly one side has green here. Yellow fits neither case, so the moment of change is
    // checked without this helper.
    const auto expect = [&](bool mayWalk) {
        EXPECT_EQ(crossing.GetPhase(TrafficAgentKind::Pedestrian), mayWalk ? Green : Red);
        EXPECT_EQ(crossing.GetPhase(TrafficAgentKind::Vehicle), mayWalk ? Red : Green);
    };
    // The times add up: vehicles have green at 9 s, people at 11 s, and vehicles again at 17 s.
    Run(9);
    expect(false);
    Run(2);
    expect(true);
    Run(6);
    expect(false);
    // From here on time alone changes nothing: 30 s would be enough for another walk in the cycle
    // above, but without a call vehicles keep green.
    crossing._walksOnCall = true;
    Run(30);
    expect(false);
    crossing.CallForWalk();
    Run(0.5f);
    EXPECT_EQ(crossing.GetPhase(TrafficAgentKind::Pedestrian), Red);
    EXPECT_EQ(crossing.GetPhase(TrafficAgentKind::Vehicle), Yellow) << "who is close can't halt any more";
    Run(3);
    expect(true);
    Run(6);
    expect(false);
    // The kerbs are 8 m apart on the x axis. The bus covers x from 0.75 to 3.25, so it stands
    // between them and holds back the walk that is called for, even after 20 s.
    crossing._pedEntryA = &SceneObject::Create("Kerb");
    crossing._pedEntryB = &SceneObject::Create("Other Kerb");
    crossing._pedEntryB->SetPosition({8, 0, 0});
    SceneObject& bus = SceneObject::Create("Bus"); // stands on the zebra
    bus.SetLayer(static_cast<int>(foundation::Layer::Player));
    bus.SetPosition({2, 0, 0});
    bus.AddComponent<engine::BoxCollider>().SetBox({0, 1.5f, 0}, {2.5f, 3, 2.5f});
    crossing.CallForWalk();
    Run(20);
    expect(false);
    bus.DestroyNow();
    Run(14);
    expect(true);
    Run(6);
    TrafficSignal& signal = AddSignal({0, 0, 10});
    crossing._roadSignal = &signal;
    // With a signal of the road the crossing no longer keeps its own time but follows that phase.
    // Only red lets people walk; at yellow they already have to wait, while the crossing itself
    // still answers green to vehicles.
    for (const SignalPhase phase : engine::EnumValues<SignalPhase>()) {
        signal.SetPhase(phase);
        expect(phase == Red);
    }
    signal.SetPhase(Red);
    // Red alone is not enough, its rest must also last for the way across: 12 s do for 8 m, 4 s
    // don't. Vehicles have red in both cases. The 8 in the check only tells the two cases apart.
    for (const int seconds : {12, 4}) { // for 8 m
        signal.SetTimer(static_cast<float>(seconds));
        EXPECT_EQ(crossing.GetPhase(TrafficAgentKind::Pedestrian), seconds > 8 ? Green : Red);
        EXPECT_EQ(crossing.GetPhase(TrafficAgentKind::Vehicle), Red);
    }
    // The loop above leaves 4 s, too few to walk. With 12 s again, only the distance of the player
    // decides.
    signal.SetTimer(12);
    for (const float metres : {100.0f, 10.0f}) {
        signal.ReportApproach(1, metres, true, true, engine::Time::GetNow());
        EXPECT_EQ(crossing.GetPhase(TrafficAgentKind::Pedestrian), metres > 40 ? Green : Red)
            << "only right before the player nobody sets out";
    }
}

// Two roads, each with one signal.
class JunctionTest : public TrafficRulesTest {
protected:
    void SetUp() override {
        TrafficRulesTest::SetUp();
        LayLane();
        SceneObject& object = SceneObject::Create("Junction");
        // Kept inactive so that the junction starts only in Begin(). Until then tests can still
        // add groups and change its mode and times.
        object.SetActive(false);
        junction = &object.AddComponent<TrafficIntersection>();
        for (const float z : {0.0f, 20.0f}) {
            signals.push_back(&AddSignal({0, 0, z}));
            junction->_groups.push_back({{signals.back()}});
        }
    }
    void Begin() { junction->GetObject().SetActive(true); }

    // Somebody is before a signal for this long, one report after the other.
    void RunWith(double seconds, int group, int agents, bool stand, bool isPlayer = false) {
        for (double end = engine::Time::GetNow() + seconds - 0.001; engine::Time::GetNow() < end;) {
            for (int agent = 0; agent < agents; ++agent) {
                // Each group has its own range of ids, so agents at different signals are never
                // taken for the same one. The report is repeated before each step because a signal
                // forgets those who fall silent.
                signals[static_cast<std::size_t>(group)]->ReportApproach(100 * group + agent, 10, stand, isPlayer,
                                                                         engine::Time::GetNow());
            }
            engine::World::Step(0.05);
        }
    }

    Ref<TrafficIntersection> junction;
    std::vector<Ref<TrafficSignal>> signals;
};

TEST_F(JunctionTest, GroupsGetGreenInTurn) {
    Begin();
    EXPECT_EQ(signals[0]->GetTimerSeconds(), 8);
    // 8 s of green, 2 s of yellow and 1 s of red for all make 11 s until the other road's turn.
    EXPECT_EQ(signals[1]->GetTimerSeconds(), 11);
    struct Case {
        double until;
        SignalPhase first, second;
    };
    double now = 0;
    // The looks lie between the changes: yellow from 8 s, red for all from 10, the second road's
    // green from 11, its yellow from 19, and the first road's green again at 22.
    for (const Case& each : {Case{7.5, Green, Red}, Case{9.5, Yellow, Red}, Case{10.5, Red, Red},
                             Case{18.5, Red, Green}, Case{20.5, Red, Yellow}, Case{22.5, Green, Red}}) {
        Run(each.until - now);
        now = each.until;
        EXPECT_EQ(signals[0]->GetPhase(), each.first) << now;
        EXPECT_EQ(signals[1]->GetPhase(), each.second) << now;
    }
    junction->SetRoadToGreen(5);
    EXPECT_TRUE(signals[0]->HasTimer()) << "there is no such road";
    junction->SetRoadToGreen(1);
    // Far longer than a whole cycle of 22 s. A green that was set by hand does not end, and so it
    // shows no countdown.
    Run(60);
    EXPECT_EQ(signals[1]->GetPhase(), Green);
    EXPECT_FALSE(signals[1]->HasTimer());
}

TEST_F(JunctionTest, GreenGoesWhereItIsNeeded) {
    junction->_mode = ActuationMode::Actuated;
    Begin();
    // The road that has green gets no report while one agent comes up to the other, so green ends
    // well before its 8 s.
    RunWith(3.3, 1, 1, false);
    EXPECT_EQ(signals[0]->GetPhase(), Yellow) << "nobody was left";
    RunWith(4, 1, 1, false);
    EXPECT_EQ(signals[1]->GetPhase(), Green);
    // It was green before these 9 s and still is after them, so the queue has stretched it past
    // the 8 s of the fixed cycle. The next 4 s show that there is a limit, although nobody reports
    // at the first road.
    RunWith(9, 1, 4, true);
    EXPECT_EQ(signals[1]->GetPhase(), Green) << "its queue is long";
    RunWith(4, 1, 4, true);
    EXPECT_NE(signals[1]->GetPhase(), Green) << "it ends all the same";
}

// A driver who reads "2" gets green in two seconds, not after somebody else.
TEST_F(JunctionTest, TheCountdownTellsWhoseTurnItIs) {
    signals.push_back(&AddSignal({0, 0, 40}));
    junction->_groups.push_back({{signals.back()}});
    junction->_mode = ActuationMode::Actuated;
    junction->_playerMaxWait = 0;
    Begin();
    for (int i = 0; i < 20; ++i) {
        signals[0]->ReportApproach(1, 10, false, false, engine::Time::GetNow());
        signals[1]->ReportApproach(2, 10, true, false, engine::Time::GetNow());
        RunWith(0.1, 2, 5, true);
    }
    // After 2 s the first green has 6 s left; with 2 s of yellow and 1 s of red the next turn
    // comes in 9 s. The five who stand here get it before the single one at signal 1, who waits
    // for another 8 + 3 s, so 20.
    EXPECT_NEAR(signals[2]->GetTimerSeconds(), 9, 1);
    EXPECT_NEAR(signals[1]->GetTimerSeconds(), 20, 1);
}

// Queues stand on all sides. His green is stretched for him; and when he has just missed it, his turn is the one after
// the next, and that green ends early.
TEST_F(JunctionTest, ThePlayerReadsHowLongGreenAndRedReallyLast) {
    signals.push_back(&AddSignal({0, 0, 40}));
    junction->_groups.push_back({{signals.back()}});
    junction->_mode = ActuationMode::Actuated;
    junction->_greenTime = 15;
    junction->_playerMaxWait = 12;
    Begin();
    for (const SignalPhase phase : {Green, Yellow, Red}) {
        std::vector<std::pair<double, int>> read; // when, and what
        // The limit is 100 s of readings, so a phase that doesn't end fails the checks below
        // instead of hanging the test.
        while (signals[0]->GetPhase() == phase && read.size() < 1000) {
            // The countdown is read before this round's report and step, so the first reading
            // can't know of the player yet.
            read.emplace_back(engine::Time::GetNow(), signals[0]->GetTimerSeconds());
            signals[1]->ReportApproach(1, 10, true, false, engine::Time::GetNow());
            signals[2]->ReportApproach(2, 10, true, false, engine::Time::GetNow());
            RunWith(0.1, 0, 1, phase != Green, true);
        }
        ASSERT_GT(read.size(), 10);
        read.erase(read.begin()); // he had only just come
        for (const auto& [when, seconds] : read) {
            // The loop has just seen the phase end, so the time from a reading until now is what
            // it should have said. It is in whole seconds and the looks are 0.1 s apart, hence the
            // tolerance of a little more than a second.
            EXPECT_NEAR(seconds, engine::Time::GetNow() - when, 1.2) << engine::ToText(phase) << " at " << when;
        }
    }
}

// He has driven on, and others wait.
TEST_F(JunctionTest, TheCountdownOfHisGreenRunsOnBehindThePlayer) {
    junction->_mode = ActuationMode::Actuated;
    junction->_greenTime = 15;
    Begin();
    std::vector<std::pair<double, int>> read; // when, and what
    while (signals[0]->GetPhase() == Green && read.size() < 1000) {
        // Fifty readings are 5 s; after that only the three on the other road report.
        if (read.size() < 50) {
            signals[0]->ReportApproach(1, 10, false, true, engine::Time::GetNow());
        }
        read.emplace_back(engine::Time::GetNow(), signals[0]->GetTimerSeconds());
        RunWith(0.1, 1, 3, true);
    }
    // More than 60 readings mean that green went on for at least a second after the player's last
    // report, so the part without him is checked too.
    ASSERT_GT(read.size(), 60);
    read.erase(read.begin()); // he had only just come
    for (const auto& [when, seconds] : read) {
        EXPECT_NEAR(seconds, engine::Time::GetNow() - when, 1.2) << "at " << when;
    }
}

// The others' green ends earlier for him. Wherever he halts and however he rolls up to the line, he reads from afar how
// long red really lasts; also when those who have green are soon gone.
TEST_F(JunctionTest, TheCountdownRunsEvenlyHoweverThePlayerComesAndWaits) {
    constexpr float speed = 8.0f; // m/s
    signals.push_back(&AddSignal({0, 0, 40}));
    junction->_groups.push_back({{signals.back()}});
    junction->_mode = ActuationMode::Actuated;
    junction->_greenTime = 15;
    Begin();
    // Nobody reports for 200 s, so the first arrivals below meet roads that have long been empty.
    Run(200);
    struct Case {
        float begin;              // seconds of the others' green, when he comes
        std::vector<float> halts; // metres before the line
        float othersStay;         // seconds
    };
    for (const Case& each : {Case{0, {8}, 60}, Case{6, {8}, 60}, Case{0, {70}, 60}, Case{6, {70, 50, 30, 8}, 60},
                             Case{0, {40, 8}, 9}, Case{10, {25}, 60}}) {
        SCOPED_TRACE(engine::Format("{0} s, {1} m, {2} s", each.begin, each.halts.front(), each.othersStay));
        // Brings each case to the same start, with green on the second road. It is released at
        // once, since a forced green would neither end nor count down.
        junction->SetRoadToGreen(1);
        junction->ClearForcedGreen();
        RunWith(each.begin + 0.1, 1, 1, true);
        std::vector<std::pair<double, int>> read; // when, and what
        float distance = 100.0f, waited = 0.0f, others = 0.0f;
        for (std::size_t halt = 0; signals[0]->GetPhase() == Red && read.size() < 1000;) {
            // He drives until the current halt is reached. With a halt at 70 m he covers 0.8 m per
            // step from 100 m and stops after 38 steps, at 69.6 m.
            const bool stands = distance <= each.halts[halt];
            signals[0]->ReportApproach(9, distance, stands, true, engine::Time::GetNow());
            if ((others += 0.1f) < each.othersStay) {
                signals[1]->ReportApproach(1, 10, true, false, engine::Time::GetNow());
            }
            read.emplace_back(engine::Time::GetNow(), signals[0]->GetTimerSeconds());
            if (others > 5.0f) { // the first one there for a long time
                signals[2]->ReportApproach(2, 10, true, false, engine::Time::GetNow());
            }
            engine::World::Step(0.1);
            distance -= stands ? 0.0f : 0.1f * speed;
            waited = stands ? waited + 0.1f : 0.0f;
            // After more than 1.5 s he rolls on to the next halt. At the last one the index stays
            // where it is, so he stands there until green and no halt is read past the end.
            halt += waited > 1.5f && halt + 1 < each.halts.size() ? 1 : 0;
        }
        read.erase(read.begin()); // before he came
        for (const auto& [when, seconds] : read) {
            EXPECT_NEAR(seconds, engine::Time::GetNow() - when, 1.2) << "at " << when;
        }
        // Long enough for the signals to forget everybody from this case, so the next one starts
        // without old queues.
        Run(3);
    }
}

TEST_F(JunctionTest, ThePlayerDoesNotWaitLong) {
    junction->_mode = ActuationMode::Actuated;
    Begin();
    for (int i = 0; i < 40; ++i) { // 4 s with traffic on both roads
        signals[0]->ReportApproach(1, 10, false, false, engine::Time::GetNow());
        RunWith(0.1, 1, 1, true, true);
    }
    // Without the player this green would last 8 s; it has ended within 4 because he stands at the
    // other road.
    EXPECT_EQ(signals[0]->GetPhase(), Yellow);
    // Asks for a time 1.6 s ahead instead of letting it pass. The agent's last report is then too
    // old to count, although he was only 10 m away.
    EXPECT_EQ(signals[0]->CountApproaching(40, engine::Time::GetNow() + 1.6).agents, 0) << "silent for too long";
    const auto queueOnBothRoads = [&](double seconds) {
        for (double end = engine::Time::GetNow() + seconds; engine::Time::GetNow() < end;) {
            for (int agent = 0; agent < 5; ++agent) {
                signals[0]->ReportApproach(agent, 10, true, false, engine::Time::GetNow());
            }
            RunWith(0.1, 1, 1, true, true);
        }
    };
    // That is 16.5 s after the start. Yellow had begun by 4 s, so with 3 s of change his green
    // began by 7 s and has lasted at least 9.5 s, against five who wait on the other road.
    queueOnBothRoads(12.5);
    EXPECT_EQ(signals[1]->GetPhase(), Green) << "he would just miss it";
    queueOnBothRoads(4);
    EXPECT_NE(signals[1]->GetPhase(), Green) << "he has parked there";
}

TEST_F(JunctionTest, RedLastsUntilTheMiddleIsClear) {
    Begin();
    const auto stand = [&](double seconds) {
        for (double end = engine::Time::GetNow() + seconds - 0.001; engine::Time::GetNow() < end;) {
            // Agent 7 stands 2 m from the middle and says so before each step, so he counts as
            // being there all the time.
            junction->GetCoordinator()->Report(7, {2, 0, 0}, 0, engine::Time::GetNow());
            engine::World::Step(0.05);
        }
    };
    Run(9);
    // Now it is 13.5 s, and the second road should have had green since 11 s. One more second
    // brings it to 14.5 s, so the junction waits for the middle for more than 2.5 s but at most
    // 3.5 s.
    stand(4.5); // 11 s are over since 2.5 s
    EXPECT_EQ(signals[1]->GetPhase(), Red);
    stand(1);
    EXPECT_EQ(signals[1]->GetPhase(), Green) << "nobody waits for ever";
}

TEST_F(TrafficRulesTest, ABoxKnowsWhoIsInTheWay) {
    IntersectionCoordinator box({0, 0, 0}, 10);
    const Vector3 from{0, 0, -15}, exit{0, 0, 10};
    struct Case {
        Vector3 place;
        float speed;
        bool blocks;
    };
    // The way runs along z from -15 to 10. Somebody on it blocks at 1 m/s but not at 1.5, when he
    // is driving off. Those 6.5 m to the side, 11 m past the exit or behind the start don't count.
    for (const Case& each : {Case{{0, 0, 5}, 1.0f, true}, Case{{0, 0, 5}, 1.5f, false}, Case{{6.5f, 0, 5}, 0, false},
                             Case{{0, 0, 21}, 0, false}, Case{{0, 0, -16}, 0, false}}) {
        // The same agent each time, so his new report replaces the one before and the cases don't
        // add up.
        box.Report(1, each.place, each.speed, 0);
        EXPECT_EQ(box.ExitBlocked(2, from, exit), each.blocks) << each.place.x << " " << each.place.z;
    }
    EXPECT_FALSE(box.ExitBlocked(1, from, exit)) << "nobody is in his own way";
    box.Report(1, {0, 0, 5}, 0, 1);
    // He has moved by half a metre in 20.5 s, which counts as standing still, so he is left out of
    // the occupants. The next report, with 2 m/s and 2.5 m further on, brings him back in.
    box.Report(1, {0, 0, 5.5f}, 0, 21.5);
    EXPECT_EQ(box.OtherOccupants(2), 0) << "stands there for good";
    box.Report(1, {0, 0, 8}, 2, 22);
    EXPECT_EQ(box.OtherOccupants(2), 1);
    // His last report is 6.5 s old by then.
    box.Expire(28.5);
    EXPECT_EQ(box.OtherOccupants(2), 0);
}

TEST_F(TrafficRulesTest, WhoComesFirstAtAJunctionGoesFirst) {
    // North through the middle, from the south; and west to east.
    const ClaimPriority north{5, 1, false, {0, 0, -10}, {0, 0, 10}, true};
    const ClaimPriority east{6, 2, false, {-10, 0, 0}, {10, 0, 0}, true};
    EXPECT_TRUE(ClaimPriority::Conflicts(north, east));
    EXPECT_TRUE(north.IsHigherThan(east));
    ClaimPriority arrived = east;
    arrived.Arrived = true;
    EXPECT_TRUE(arrived.IsHigherThan(north));
    ClaimPriority twin = north;
    twin.AgentId = 3;
    // The two claims differ only in the agent. Exactly one has to win, or both would drive or both
    // would wait.
    EXPECT_NE(north.IsHigherThan(twin), twin.IsHigherThan(north));
    ClaimPriority fromSide = arrived;
    fromSide.FromSideStreet = true;
    EXPECT_TRUE(north.IsHigherThan(fromSide)) << "the main road goes first";
    // North came at 1, so the one from the side street has now waited 41 s longer, which outweighs
    // the main road. This holds only while he has arrived, as the next change shows.
    fromSide.ArrivalTime = -40;
    EXPECT_TRUE(fromSide.IsHigherThan(north)) << "nobody waits for ever";
    EXPECT_FALSE(north.IsHigherThan(fromSide));
    fromSide.Arrived = false;
    EXPECT_TRUE(north.IsHigherThan(fromSide)) << "behind somebody else he can't drive in";
    EXPECT_FALSE(fromSide.IsHigherThan(north));
    struct Case {
        const char* name;
        Vector3 entry, exit;
        bool conflicts;
    };
    // The claim to the north runs along x = 0. The cases start about 3 m from its entry, end about
    // 2 m from its exit, run 8 m beside it the other way, or have no length at all. The last has
    // to count as a conflict, since its way can't be compared.
    for (const Case& each : {Case{"right behind", {3, 0, -11}, {-10, 0, 0}, false},
                             Case{"into the same road", {10, 0, 3}, {2, 0, 11}, true},
                             Case{"the other way", {8, 0, 10}, {8, 0, -10}, false},
                             Case{"nobody knows where", {10, 0, 0}, {10, 0, 0}, true}}) {
        const ClaimPriority other{9, 4, false, each.entry, each.exit, true};
        EXPECT_EQ(ClaimPriority::Conflicts(north, other), each.conflicts) << each.name;
        // Asked both ways round, because each of the two drivers decides for himself and they must
        // come to the same answer.
        EXPECT_EQ(ClaimPriority::Conflicts(other, north), each.conflicts) << each.name;
    }
}

TEST_F(TrafficRulesTest, BoxesReachToTheNearestStopLine) {
    // The nearest line is at 3 m, but a box is never smaller than 5.
    EXPECT_EQ(MeasureBox({}, {{0, 0, 3}, {20, 0, 0}}), 5);
    EXPECT_EQ(MeasureBox({}, {{0, 0, 0.2f}, {12, 5, 0}}), 12);
    // Both lines are beyond the upper limit of 18. Without any line, as in the next check, the
    // size is 8.
    EXPECT_EQ(MeasureBox({}, {{0, 0, 25}, {30, 0, 0}}), 18);
    EXPECT_EQ(MeasureBox({}, {}), 8);
}

} // namespace
} // namespace traffic
