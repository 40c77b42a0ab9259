// The traffic around the player, and what signals notice of him.

#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "game/foundation/Layers.h"
#include "game/traffic/control/PlayerTrafficParticipant.h"
#include "game/traffic/control/TrafficSignalCrossingChecker.h"
#include "game/traffic/control/UncontrolledIntersection.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointBlocker.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

namespace traffic {
namespace {

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

// Stands where it was put.
class StandingAgent : public engine::Component, public IAgent, public IStuckDespawn {
    COMPONENT(StandingAgent, Component)

public:
    int GetAgentType() const override { return 1; }
    void OnSpawned(const RuntimeWaypoint&, Ref<SceneObject>) override { ++lives; }
    // Agents are used again after they are despawned, so the wish to go must be cleared, or the
    // next life would end as it begins. The count of lives is kept on purpose, to show the reuse.
    void OnDespawned() override { isStuck = false; }
    bool WantsDespawn() const override { return isStuck; }

    bool isStuck = false; // made at run time
    int lives = 0;        // made at run time
};

COMPONENT_CODE(StandingAgent)

class SpawningTest : public testing::Test {
protected:
    void SetUp() override {
        // The sample is detached and owned by the fixture. It is a pattern for the spawner to copy
        // and is not itself found among the traffic.
        sample = SceneObject::CreateDetached("Agent");
        sample->AddComponent<StandingAgent>();
        player = &SceneObject::Create("Player");
    }
    void TearDown() override { engine::World::Clear(); }

    // A lane to the north from 400 m behind the origin to 400 m ahead, open to everybody; or to the south, with 180.
    static void LayRoad(int agentsPerCell, WaypointType type = WaypointType::Vehicle, float heading = 0) {
        auto& path = engine::CreateAsset<LocalPathAsset>("road");
        path.waypointType = type;
        path.globalDefaultMaxPeds = agentsPerCell;
        // The 101 waypoints are 8 m apart: number 0 is at z = -400, number 50 at 0 and number 100
        // at 400. Each is linked only from the one before it, so the lane is one-way and ends at
        // the last.
        for (int i = 0; i < 101; ++i) {
            path.waypoints.push_back({.packedLocalId = i,
                                      .localPosition = {0, 0, 8 * static_cast<float>(i) - 400},
                                      .localEuler = {},
                                      .isSpawnPoint = true,
                                      .speedLimitKmh = 50});
            if (i > 0) {
                path.localLinks.push_back({i - 1, i});
            }
        }
        SceneObject& road = SceneObject::Create("Road");
        // Turning the root by 180 degrees turns the places and the direction together: number 0
        // then lies at z = 400 and the lane leads south over the same ground.
        road.SetRotation(engine::Quaternion::Euler(0, heading, 0));
        LocalPathCollection::RegisterPlacement(&path, &road);
    }

    static void Close(float z) {
        SceneObject& barrier = SceneObject::Create("Barrier");
        barrier.SetPosition({0, 0, z});
        barrier.AddComponent<WaypointBlocker>();
    }

    TrafficSpawnSystem& AddSpawner(int most, std::vector<SpawnEntry> entries = {},
                                   WaypointType type = WaypointType::Vehicle) {
        SceneObject& object = SceneObject::Create("Spawner");
        // All settings and the player are in place before the spawner wakes. The step at the end
        // already lets it work, so tests that change settings later call DespawnAll to be rid of
        // those who came under the old ones.
        object.SetActive(false);
        auto& spawner = object.AddComponent<TrafficSpawnSystem>();
        spawner._spawnEntries = entries.empty() ? std::vector<SpawnEntry>{{.prefab = sample.get()}} : entries;
        spawner._spawnPointType = type;
        spawner._maxAgents = most;
        // The radii count cells of 20 m: ahead of the player agents may appear in cells 10 to 15,
        // and behind him in cells 4 to 7.
        spawner._innerGridRadius = 9;
        spawner._outerGridRadius = 15;
        spawner._backInnerGridRadius = 3;
        spawner._backGridRadius = 7;
        // One frame of Run is just as long, so the spawner can try again in about every frame and
        // five seconds are enough to fill the ring.
        spawner._spawnInterval = spawner._retryDelay = 0.05f;
        spawner._minAgentLifetime = 1.0f;
        spawner._minAgentSpacing = 6.0f;
        spawner.SetPlayer(player);
        object.SetActive(true);
        engine::World::Step();
        return spawner;
    }
    static void Run(double seconds) {
        // The loop goes by the clock of the world and not by a count of frames; five seconds take
        // about 100 steps.
        for (const double end = engine::Time::GetNow() + seconds; engine::Time::GetNow() < end;) {
            engine::World::Step(0.05);
        }
    }
    static std::vector<float> FindPlaces(const TrafficSpawnSystem& spawner) {
        std::vector<float> places;
        for (const ActiveAgent& agent : spawner.GetActiveAgents()) {
            places.push_back(agent.obj->GetPosition().z);
        }
        // In order from south to north, neighbours in the list are neighbours on the road, which
        // the test of towed trailers relies on.
        std::ranges::sort(places);
        return places;
    }

    std::unique_ptr<SceneObject> sample;
    Ref<SceneObject> player;
};

TEST_F(SpawningTest, AgentsAppearInTheRingAndFollowThePlayer) {
    LayRoad(1);
    const TrafficSpawnSystem& spawner = AddSpawner(60);
    Run(5);
    const std::vector<float> places = FindPlaces(spawner);
    ASSERT_FALSE(places.empty());
    std::set<int> cells;
    for (const float z : places) {
        // Cell n reaches from 20n - 10 to 20n + 10. Cells 4 to 7 behind therefore cover -150 to
        // -70, and cells 10 to 15 ahead 190 to 310; each limit has a metre to spare.
        EXPECT_TRUE((z > -151 && z < -69) || (z > 189 && z < 311)) << z;
        EXPECT_TRUE(cells.insert(engine::RoundToInt(z / 20)).second) << "one for each cell";
    }
    EXPECT_EQ(cells.size(), 10u) << "cells 4 to 7 behind and 10 to 15 ahead";

    player->SetPose({0, 0, 100}, engine::Quaternion::Euler(0, 180, 0)); // and looks back
    Run(5);
    for (const float z : FindPlaces(spawner)) {
        // Ahead is now south: 100 - 310 gives -210, and behind him 100 + 150 gives 250. Who stood
        // beyond that, say at 300, must have gone. The gap near him isn't checked, as those
        // already there may stay.
        EXPECT_TRUE(z > -211 && z < 251) << z;
    }
}

// Behind him the road always ends where its tiles have gone: those who come towards him are gone before they get there.
TEST_F(SpawningTest, NobodyComesWhoWouldWaitAtABarrierNearThePlayer) {
    LayRoad(1);
    // At 380 the barrier lies beyond the ring, which ends at 310, so it must not cost a single
    // agent.
    Close(380);
    TrafficSpawnSystem& spawner = AddSpawner(60);
    Run(5);
    EXPECT_EQ(spawner.GetActiveAgentCount(), 10) << "as on any road";
    Close(250);
    Run(0.1); // all hear of it in the next frame
    // Those who came before the road was closed may stand anywhere, so only agents chosen with the
    // new barrier in place are left to be judged.
    spawner.DespawnAll();
    Run(5);
    ASSERT_GT(spawner.GetActiveAgentCount(), 0);
    for (const float z : FindPlaces(spawner)) {
        // The lane leads north, so whoever appeared south of 250 would end up waiting at the
        // barrier. Only the part of the ring behind it remains.
        EXPECT_GT(z, 250);
    }
}

TEST_F(SpawningTest, HalfOfThemComeTowardsThePlayer) {
    LayRoad(3);
    sample->AddComponent<engine::Body>().SetKinematic(true);
    TrafficSpawnSystem& spawner = AddSpawner(12);
    // Half of 12 is 6, so one lane can fill only that many places, although it has room for three
    // in each cell. The road laid below leads the other way and takes the other six.
    spawner._mostOneWay = 0.5f;
    Run(5);
    EXPECT_EQ(spawner.GetActiveAgentCount(), 6) << "there is only one way";
    LayRoad(3, WaypointType::Vehicle, 180);
    Run(5);
    EXPECT_EQ(spawner.GetActiveAgentCount(), 12);
}

TEST_F(SpawningTest, TheFirstBunchIsAsDenseEverywhere) {
    LayRoad(3);
    // A limit of 0 keeps the step inside AddSpawner from creating anybody, so that the bunch is
    // the first to appear.
    TrafficSpawnSystem& spawner = AddSpawner(0);
    spawner.SetMaxAgents(30);
    spawner._initialBunchCount = 20;
    EXPECT_EQ(spawner.SpawnInitialBunch(true), 20);
    std::map<int, int> cells;
    for (const float z : FindPlaces(spawner)) {
        // The road would take three in a cell, but the bunch may put only one in each, so its 20
        // agents need 20 different cells. A new key starts at 0, and the first agent makes it 1.
        EXPECT_LE(++cells[engine::RoundToInt(z / 20)], 1);
    }
}

// Some trucks tow a trailer, and nobody may appear on it or be standing there already.
TEST_F(SpawningTest, WhatSomebodyTowsNeedsRoomToo) {
    constexpr float towedAt = 8;
    LayRoad(1);
    TrafficSpawnSystem& spawner = AddSpawner(60, {{.prefab = sample.get(), .towedAt = towedAt}});
    spawner.SpawnInitialBunch(true);
    Run(5);
    const std::vector<float> places = FindPlaces(spawner);
    ASSERT_GT(places.size(), 5u);
    for (std::size_t i = 1; i < places.size(); ++i) {
        // All head north, so what is towed is 8 m south of its agent. From there to the next agent
        // behind, the spacing of 6 m must remain, less a little for rounding. Agents at 16 and 0
        // leave 8 m and pass; at 8 and 0 the trailer would be on top of the other.
        EXPECT_GT(places[i] - towedAt - places[i - 1], 5.9f);
    }
}

TEST_F(SpawningTest, NobodyAppearsOrVanishesBeforeThePlayersEyes) {
    LayRoad(1);
    auto& camera = player->AddComponent<engine::Camera>();
    camera.farClip = 1500;
    player->SetTag("MainCamera");
    TrafficSpawnSystem& spawner = AddSpawner(60);
    // The setting is a share of the far clip distance: 250 / 1500, which gives 250 m again when
    // multiplied by it.
    spawner._spawnViewDistanceRatio = 250.0f / camera.farClip;
    spawner._despawnHiddenBeyond = spawner._exitDespawnVisibleBeyond = 250;
    spawner.DespawnAll();
    Run(5);
    for (const float z : FindPlaces(spawner)) {
        // He looks north, so behind him any place will do, while ahead only the part of the ring
        // from 250 m on is far enough away.
        EXPECT_TRUE(z < 0 || z >= 250) << z;
    }
    const auto seen = [&] {
        return std::ranges::count_if(FindPlaces(spawner), [](float z) { return z > 0 && z < 300; });
    };
    ASSERT_GT(seen(), 0);
    spawner.SetMaxAgents(0);          // no others
    // Those between 250 and 300 are now 150 to 200 m away, well within the distance at which
    // nobody may vanish before his eyes.
    player->SetPosition({0, 0, 100}); // now they are near
    const auto before = seen();
    const auto giveUp = [&] {
        for (const ActiveAgent& agent : spawner.GetActiveAgents()) {
            agent.obj->GetComponent<StandingAgent>()->isStuck = true;
        }
    };
    giveUp();
    Run(2);
    EXPECT_EQ(seen(), before) << "gave up, but he looks at them";
    player->SetRotation(engine::Quaternion::Euler(0, 180, 0));
    Run(0.6);
    EXPECT_LT(seen(), before);

    player->SetPose({}, {});
    Run(1);
    spawner.SetMaxAgents(60);
    spawner.SpawnInitialBunch(true);
    // The bunch is there and nobody may follow it, so from here the count can only fall.
    spawner.SetMaxAgents(0);
    spawner._longestFarewell = 4.0f; // he may be wedged in behind them
    giveUp();
    // The limit of 4 s is tried from both sides: after 3 s in his sight somebody must remain, and
    // after 5 s nobody may.
    Run(3);
    EXPECT_GT(spawner.GetActiveAgentCount(), 0);
    Run(2);
    EXPECT_EQ(spawner.GetActiveAgentCount(), 0);
}

TEST_F(SpawningTest, PeopleComeFromFarAheadAndStayWhileSomebodySeesThem) {
    constexpr float sight = 225, reach = 280; // metres
    LayRoad(1, WaypointType::Pedestrian);
    // The camera is on an object of its own, so the test can turn the view without turning the
    // player and, with him, the ring.
    auto& eye = SceneObject::Create("Eye");
    TrafficSpawnSystem& spawner = AddSpawner(60, {}, WaypointType::Pedestrian);
    spawner.SetSpawnCamera(&eye.AddComponent<engine::Camera>());
    spawner._innerGridRadius = spawner._backInnerGridRadius = 2;
    spawner._outerGridRadius = 6;
    spawner._backGridRadius = 3;
    // With cells of 20 m, 280 m make 14 cells. The last of them ends at 290, which is why the
    // check below allows 10 m more than the reach.
    spawner._roadGridRadius = static_cast<int>(reach) / SpawnRing::cellSize;
    spawner._noSpawnInViewDistance = spawner._despawnHiddenBeyond = sight;
    spawner.DespawnAll();
    Run(3);
    const int count = spawner.GetActiveAgentCount();
    EXPECT_GE(count, 2);
    for (const float z : FindPlaces(spawner)) {
        EXPECT_TRUE(z > sight && z < reach + 10) << z;
    }
    spawner.SetMaxAgents(0); // no others
    // The people at 225 to 290 are now 90 to 155 m behind him, outside the three cells kept there.
    // Only the eye that looks back holds them, and once it turns away they have to go.
    player->SetPosition({0, 0, 380});
    eye.SetPose(player->GetPosition(), engine::Quaternion::Euler(0, 180, 0));
    Run(3);
    EXPECT_EQ(spawner.GetActiveAgentCount(), count) << "he looks back at them";
    eye.SetRotation({});
    Run(3);
    EXPECT_EQ(spawner.GetActiveAgentCount(), 0);
}

TEST_F(SpawningTest, TheNextOneIsOfTheKindThatWasAskedFor) {
    constexpr int car = 1, bus = 2;
    LayRoad(3);
    const auto rare = SceneObject::CreateDetached("Bus");
    rare->AddComponent<StandingAgent>();
    // With weights of a million to one, a bus among four agents by mere chance is next to
    // impossible, so the one that appears must come from the request.
    TrafficSpawnSystem& spawner = AddSpawner(4, {{.prefab = sample.get(), .pedType = car, .weight = 1e6f},
                                                 {.prefab = rare.get(), .pedType = bus, .weight = 1}});
    spawner.AskFor(bus);
    Run(5);
    ASSERT_EQ(spawner.GetActiveAgentCount(), 4);
    // Index 1 is the second entry, the bus. Exactly one is expected: a request is used up by the
    // first bus and doesn't turn the others into buses.
    EXPECT_EQ(std::ranges::count(spawner.GetActiveAgents(), 1, &ActiveAgent::poolIndex), 1);
}

TEST_F(SpawningTest, WhoIsAskedForFindsRoomThatWasKeptForHim) {
    LayRoad(3);
    TrafficSpawnSystem& spawner = AddSpawner(6);
    spawner._reservedAgentSlots = 2;
    spawner.DespawnAll();
    Run(5);
    // Two of the six places are kept back, so the spawner stops at four by itself. TrySpawnAt may
    // use the others.
    EXPECT_EQ(spawner.GetActiveAgentCount(), 4);
    int waypoint;
    ASSERT_TRUE(RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetNearestWaypoint({0, 0, 0}, 5, waypoint));
    const Ref<SceneObject> first = spawner.TrySpawnAt(sample.get(), waypoint);
    ASSERT_TRUE(first);
    EXPECT_FALSE(spawner.TrySpawnAt(sample.get(), waypoint)) << "somebody stands there";
    EXPECT_FALSE(spawner.TrySpawnAt(player, waypoint)) << "is no road user";

    EXPECT_TRUE(spawner.Despawn(first));
    // Only the first call succeeds. The object is switched off and kept, not destroyed, which is
    // why it can still be asked whether it is active.
    EXPECT_FALSE(spawner.Despawn(first));
    EXPECT_FALSE(first->IsActive());
    // Ten rounds leave time for the first object's turn to come again, whatever order the idle
    // ones are taken in.
    for (int i = 0; i < 10; ++i) {
        const Ref<SceneObject> again = spawner.TrySpawnAt(sample.get(), waypoint);
        ASSERT_TRUE(again);
        spawner.Despawn(again);
    }
    EXPECT_GT(first->GetComponent<StandingAgent>()->lives, 1) << "is used again";
}

TEST_F(SpawningTest, WhoCouldntStopGoesWhenThePlayerIsPutBeforeHim) {
    LayRoad(3);
    sample->AddComponent<engine::Body>().usesGravity = false;
    TrafficSpawnSystem& spawner = AddSpawner(6);
    // With all six places kept back, the spawner adds nobody of its own, and only the five placed
    // by hand are on the road.
    spawner._reservedAgentSlots = 6;
    spawner.DespawnAll();
    // Places have to be multiples of 8, where waypoints are, since the agent is put on the nearest
    // waypoint and the result is compared exactly.
    const auto add = [&](float place, float speed) {
        int waypoint;
        RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetNearestWaypoint({0, 0, place}, 5, waypoint);
        spawner.TrySpawnAt(sample.get(), waypoint)->GetComponent<engine::Body>()->SetVelocity({0, 0, speed});
    };
    add(-80, 16);
    add(-48, 16);
    add(-40, 5);
    add(16, 0); // stands in his place
    add(32, 16);
    spawner.MakeRoomForPlayer({});
    // At 16 m/s, 80 m are enough to stop before the player and 48 m aren't. At 5 m/s 40 m will do,
    // and the one at 32 is already past him and drives away. No step is run, so nobody has moved.
    EXPECT_EQ(FindPlaces(spawner), (std::vector<float>{-80, -40, 32}));
}

// --- The player ---

class PlayerAtSignalTest : public SpawningTest {
protected:
    void SetUp() override {
        SpawningTest::SetUp();
        LayRoad(1);
        SceneObject& object = SceneObject::Create("Signal"); // its line is at the origin
        signal = &object.AddComponent<TrafficSignal>();
        player->SetPosition({0.5f, 0, -30});
        Run(0.1);
    }
    void DriveTo(float z) {
        while (std::fabs(player->GetPosition().z - z) > 0.01f) {
            // Half a metre in each frame of 0.05 s makes 10 m/s, so the line is reached in small
            // steps and not jumped over. He keeps his heading, so going to a smaller z is
            // reversing while he faces north.
            player->SetPosition({0.5f, 0, engine::MoveTowards(player->GetPosition().z, z, 0.5f)});
            engine::World::Step(0.05);
        }
    }
    Ref<TrafficSignal> signal;
};

TEST_F(PlayerAtSignalTest, ACrossedLineCountsOnceWithWhatTheSignalShowsThen) {
    auto& checker = player->AddComponent<TrafficSignalCrossingChecker>();
    std::vector<SignalPhase> crossed;
    checker.OnSignalCrossed.Add(&checker, [&](SignalPhase phase) { crossed.push_back(phase); });
    using enum SignalPhase;
    DriveTo(5);
    EXPECT_TRUE(crossed.empty()) << "nobody checks yet";
    DriveTo(-10);
    checker.SetChecking(true);
    DriveTo(-1);
    // The phase changes when he is one metre before the line. What counts is the light at the
    // moment of crossing and not the one he approached.
    signal->SetPhase(Green); // a bus that waited before the line goes on
    DriveTo(20);
    EXPECT_EQ(crossed, std::vector{Green});
    // He rolls back over the line while still facing along the lane. That must not count, but it
    // makes the line ready to be crossed again.
    DriveTo(-5);
    signal->SetPhase(Red);
    DriveTo(5);
    EXPECT_EQ(crossed, (std::vector{Green, Red}));
    player->SetRotation(engine::Quaternion::Euler(0, 180, 0));
    // Facing south he crosses the line once forwards and once in reverse, and neither may be added
    // to the two from before.
    DriveTo(-10);
    DriveTo(10);
    EXPECT_EQ(crossed.size(), 2u) << "he drives against the lane";
}

TEST_F(PlayerAtSignalTest, WhoHaltsOnTheLineAtRedHasntCrossedIt) {
    using enum SignalPhase;
    auto& checker = player->AddComponent<TrafficSignalCrossingChecker>();
    checker._crossedAtRedDistance = 2;
    checker.SetChecking(true);
    std::vector<SignalPhase> crossed;
    checker.OnSignalCrossed.Add(&checker, [&](SignalPhase phase) { crossed.push_back(phase); });
    signal->SetPhase(Red);
    // At 1.5 m he is past the line but within the 2 m granted at red, so nothing is reported yet.
    // Further on it counts as one crossing at red.
    DriveTo(1.5f);
    EXPECT_TRUE(crossed.empty());
    DriveTo(5);
    EXPECT_EQ(crossed, std::vector{Red});
    DriveTo(-5);
    signal->SetPhase(Yellow);
    // Under yellow the crossing counts as soon as he is over the line, and the red that follows
    // while he is still close must not add a second one.
    DriveTo(1);
    signal->SetPhase(Red);
    DriveTo(5);
    EXPECT_EQ(crossed, (std::vector{Red, Yellow})) << "he may go on";
}

// At the end of a queue he can't start as soon as it is green.
TEST_F(PlayerAtSignalTest, APlayerWhoLetsGreenPassTwiceHasParked) {
    player->AddComponent<PlayerTrafficParticipant>();
    const auto isAwaited = [this] { return signal->CountApproaching(40, engine::Time::GetNow()).player; };
    signal->SetPhase(SignalPhase::Green);
    // He stands 30 m before the line the whole time, within the 40 m asked about. After 14 s of
    // green he still counts; after 22 s he doesn't, so the signal no longer waits for him.
    Run(14);
    EXPECT_TRUE(isAwaited());
    Run(8);
    EXPECT_FALSE(isAwaited());
    signal->SetPhase(SignalPhase::Red);
    // A long red makes up for one missed green, but not for a second: after the next 22 s of green
    // the same red no longer brings him back.
    Run(30);
    EXPECT_TRUE(isAwaited()) << "somebody stood in his way";
    signal->SetPhase(SignalPhase::Green);
    Run(22);
    signal->SetPhase(SignalPhase::Red);
    Run(30);
    EXPECT_FALSE(isAwaited());
}

TEST_F(PlayerAtSignalTest, SignalsAndJunctionsNoticeThePlayer) {
    player->AddComponent<PlayerTrafficParticipant>();
    Run(3);
    const TrafficSignal::Demand demand = signal->CountApproaching(40, engine::Time::GetNow());
    EXPECT_TRUE(demand.player);
    EXPECT_NEAR(demand.playerWait, 3, 0.4f);

    SceneObject& object = SceneObject::Create("Junction");
    // The stop lines are given while the junction is inactive, so it knows them when it wakes.
    object.SetActive(false);
    object.SetPosition({0, 0, -10});
    auto& junction = object.AddComponent<UncontrolledIntersection>();
    SceneObject& line = SceneObject::Create("Line");
    line.SetPosition({0, 0, -15});
    junction._approachStopLines = {&line};
    object.SetActive(true);
    Run(0.1);
    ASSERT_EQ(junction.Contest.receivers.size(), 1u);
    // The junction has only just noticed him, so he refuses to give way at first. After two more
    // seconds without moving he lets others go.
    EXPECT_FALSE(junction.Contest.receivers[0]->ConfirmRequest({}));
    Run(2);
    EXPECT_TRUE(junction.Contest.receivers[0]->ConfirmRequest({})) << "he has stood there for long";
    player->SetActive(false);
    // No step is run between, so he has to leave the junction at the moment he is switched off.
    EXPECT_TRUE(junction.Contest.receivers.empty());
}

TEST_F(PlayerAtSignalTest, AJunctionMindsThePlayerFromBeforeHisLineUntilHeIsThrough) {
    player->AddComponent<PlayerTrafficParticipant>();
    SceneObject& object = SceneObject::Create("Junction");
    object.SetActive(false);
    auto& junction = object.AddComponent<UncontrolledIntersection>();
    // The second line belongs to a street from the west that he doesn't use. It must not make him
    // count twice.
    for (const Vector3 place : {Vector3{0, 0, -20}, Vector3{-18, 0, 2}}) { // of the road and of a street
        SceneObject& line = SceneObject::Create("Line");
        line.SetPosition(place);
        junction._approachStopLines.push_back(&line);
    }
    object.SetActive(true);
    DriveTo(-25);
    // He goes from 5 m before his line to 16 m past the middle, metre by metre. One receiver at
    // each stop means that there is no gap when he passes the line, and no second entry.
    for (float z = -25; z < 17; ++z) {
        DriveTo(z);
        EXPECT_EQ(junction.Contest.receivers.size(), 1u) << z;
    }
    DriveTo(25);
    EXPECT_TRUE(junction.Contest.receivers.empty());
}

} // namespace
} // namespace traffic
