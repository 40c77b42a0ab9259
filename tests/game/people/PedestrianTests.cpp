// People of the street: they stroll, and wait at the kerb while vehicles have green.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/people/figures/RandomAnimationPlayer.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/TrafficIntersection.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "game/world/dressing/LandmarkModifier.h"
#include "game/world/tiles/TileTemplates.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

namespace people {
namespace {

using engine::Ref;
using engine::Scenes;
using engine::Vector3;

class PedestrianTest : public testing::Test {
protected:
    void SetUp() override {
        // A fixed seed makes the choices drawn from the shared source the same in each run, as the
        // limits in these tests are tight.
        engine::Random::Shared().Seed(4);
        engine::Instantiate(world::TileTemplates::Prepare("city"));
        engine::World::Step();
        junction = Scenes::FindFirst<traffic::TrafficIntersection>();
    }
    void TearDown() override { engine::World::Clear(); }

    // Steps in frames of 0.033 seconds until the clock of the world has passed the end, so it
    // overshoots by less than a frame: 0.1 seconds take four steps.
    static void Run(double seconds) {
        for (const double end = engine::Time::GetNow() + seconds; engine::Time::GetNow() < end;) {
            engine::World::Step(0.033);
        }
    }

    // Around a player who stands in the middle of the road.
    static traffic::TrafficSpawnSystem& FillStreet() {
        engine::SceneObject& player = engine::SceneObject::Create("Player");
        player.SetPosition({-7, 0, -60});
        auto& spawner = *engine::Instantiate(*engine::Resources::LoadTemplate("Traffic/Pedestrian Spawner"))
                             .GetComponent<traffic::TrafficSpawnSystem>();
        // The spawner fills the street around its player, so it has to know him before the first
        // bunch.
        spawner.SetPlayer(&player);
        // Not an ASSERT, because that returns without a value and can't stand in a function that
        // returns one.
        EXPECT_GT(spawner.SpawnInitialBunch(true), 40);
        return spawner;
    }

    Ref<traffic::TrafficIntersection> junction;
};

TEST_F(PedestrianTest, SomebodyWaitsAtRedAndThenWalksToTheOtherSide) {
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Ref<traffic::Crosswalk> crossing = Scenes::FindFirst<traffic::Crosswalk>();
    const std::vector<int>& kerbs = crossing->GetBoundWaypointIds();
    ASSERT_EQ(kerbs.size(), 2u);
    const Vector3 near = roads->TryGetWaypoint(kerbs[0])->worldPosition;
    const Vector3 far = roads->TryGetWaypoint(kerbs[1])->worldPosition;

    // The vehicles that wait before him have green for as long as the test likes.
    const auto group = std::ranges::find_if(junction->_groups, [&](const traffic::PhaseGroup& each) {
        return std::ranges::find(each.signals, crossing->_roadSignal) != each.signals.end();
    });
    // The place of the group in the list is the number of its phase, which is what SetRoadToGreen
    // takes.
    const int phase = static_cast<int>(group - junction->_groups.begin());
    junction->SetRoadToGreen(phase);

    auto& walker = engine::Instantiate(*engine::Resources::LoadTemplate("People/Street/Clerk"), near, {});
    UtilityPedestrian& pedestrian = *walker.GetComponent<UtilityPedestrian>();
    // The order matters: spawning sets him up at his kerb, and only then is his own will taken
    // from him. Otherwise he might replace the path that the test gives him.
    pedestrian.OnSpawned(*roads->TryGetWaypoint(kerbs[0]), nullptr);
    pedestrian.DeInitialize(); // he decides nothing
    pedestrian.SetPath({kerbs[0], kerbs[1]});
    Run(10);
    EXPECT_LT(Distance(walker.GetPosition(), near), 2.5f) << "he waits";
    EXPECT_EQ(pedestrian.GetContext()->TryGet<PedestrianContextElement>()->CurrentWaypointId, kerbs[0])
        << "who has something else to do goes on from this side of the road, not straight to the other one";
    // Any other phase will do, as it takes the green from the vehicles before him. With phase 3
    // the remainder wraps round to 0.
    junction->SetRoadToGreen((phase + 1) % 4);
    Run(5);
    EXPECT_GT(Distance(walker.GetPosition(), near), 4.0f) << "he walks";
    // After 5 seconds he is somewhere on the road. The new path leaves out the kerb he came from,
    // as when a new decision is made halfway.
    pedestrian.SetPath({kerbs[1]});
    Run(0.1);
    EXPECT_TRUE(pedestrian.IsOnRoad()) << "drivers still see who changes his mind";
    // The vehicles get green again while he is still on the crossing. He has to finish the way and
    // not wait where he stands.
    junction->SetRoadToGreen(phase);
    Run(20);
    EXPECT_LT(Distance(walker.GetPosition(), far), 2.5f) << "nobody stops in the middle of a road";
}

// Whoever set out again from where the two had met would go straight there, over all roads in between.
TEST_F(PedestrianTest, WhoPartsFromAFriendGoesOnFromThere) {
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    int start;
    // Both start from this footpath waypoint, the nearest one within 20 metres. The last checks
    // measure how far they have got from it.
    ASSERT_TRUE(roads->TryGetNearestWaypoint({-12, 0, -60}, 20, start, traffic::WaypointType::Pedestrian));
    const traffic::RuntimeWaypoint& kerb = *roads->TryGetWaypoint(start);
    const auto add = [&]() -> UtilityPedestrian& {
        auto& object =
            engine::Instantiate(*engine::Resources::LoadTemplate("People/Street/Clerk"), kerb.worldPosition, {});
        auto& person = *object.GetComponent<UtilityPedestrian>();
        person.OnSpawned(kerb, nullptr);
        person.DeInitialize(); // decides nothing
        return person;
    };
    UtilityPedestrian &leader = add(), &friendly = add();
    // The two join before the leader gets his path, so the friend walks it only by following and
    // never has one of his own.
    ASSERT_TRUE(leader.TryTakeCompanion(&friendly));
    ASSERT_TRUE(leader.GetContext()->TryGet<PedestrianMovementElement>()->TrySetRandomPath(start, 20, 20));
    Run(40);
    // Called by hand to part them. The friend stays in the world and has to find his own place in
    // the network.
    leader.OnDespawned();
    ASSERT_GT(Distance(friendly.GetCurrentPosition(), kerb.worldPosition), 20);
    const int next = friendly.GetContext()->TryGet<PedestrianContextElement>()->CurrentWaypointId;
    // He is more than 20 metres from the start, so a waypoint left over from there could not lie
    // within 12 metres of him. This proves that his waypoint was renewed on the way.
    EXPECT_LT(Distance(friendly.GetCurrentPosition(), roads->TryGetWaypoint(next)->worldPosition), 12);
}

// Nobody knows all that may bring somebody there, so neither his way nor what he does counts.
TEST_F(PedestrianTest, WhoStandsOnARoadIsSeenByDriversAndWalksOffIt) {
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const auto add = [&](Vector3 place) -> UtilityPedestrian& {
        int waypoint;
        EXPECT_TRUE(roads->TryGetNearestWaypoint(place, 30, waypoint, traffic::WaypointType::Pedestrian));
        auto& person = *engine::Instantiate(*engine::Resources::LoadTemplate("People/Street/Clerk"))
                            .GetComponent<UtilityPedestrian>();
        person.OnSpawned(*roads->TryGetWaypoint(waypoint), nullptr);
        // Moved only after he has spawned: his waypoint is on the footpath while he himself stands
        // on the road, as if something had pushed him there.
        person.GetObject().SetPosition(place);
        return person;
    };
    UtilityPedestrian &first = add({-7, 0, -60}), &second = add({-6, 0, -62});
    Run(0.1);
    for (UtilityPedestrian* each : {&first, &second}) {
        EXPECT_TRUE(each->IsOnRoad());
        EXPECT_EQ(each->GetObject().GetLayer(), static_cast<int>(foundation::Layer::Pedestrian));
    }
    PedSensorResult company;
    // A sensor result made by hand that puts the second one next to the first. With company at
    // hand, it is the road that has to forbid the talk.
    company.HasNearbyNPC = true;
    company.NearestNPCTransform = &second.GetObject();
    first.OnSensorUpdate(company);
    EXPECT_FALSE(first.ForceAction("ped_convo"));
    for (UtilityPedestrian* each : {&first, &second}) {
        each->DeInitialize(); // has nothing else to do
        // Without decisions and without a path nothing is left that could lead them away by
        // chance, so leaving the road must work by itself.
        each->ClearPath();
    }
    Run(15);
    for (UtilityPedestrian* each : {&first, &second}) {
        EXPECT_FALSE(each->IsOnRoad()) << each->GetCurrentPosition().x << " " << each->GetCurrentPosition().z;
    }
}

TEST_F(PedestrianTest, FootpathsAroundThePlayerFillWithPeopleWhoStayOnThem) {
    const Ref<traffic::TrafficSpawnSystem> spawner = &FillStreet();
    // Whoever is on the road gets off it, but for those who wait for a vehicle to pass.
    std::map<engine::ObjectId, int> standing; // seconds
    int longest = 0;
    // One look each second. A count grows while somebody stands still on the road and falls back
    // to 0 when he moves or is off it; whoever is new begins at 0. Standing for 3 seconds, walking
    // on and standing for 2 more makes 3, not 5.
    for (int second = 0; second < 90; ++second) {
        Run(1);
        for (const traffic::ActiveAgent& agent : spawner->GetActiveAgents()) {
            const UtilityPedestrian& person = *agent.obj->GetComponent<UtilityPedestrian>();
            int& seconds = standing[agent.obj.GetId()];
            seconds = person.IsOnRoad() && person.GetVelocity().Length() < 0.1f ? seconds + 1 : 0;
            longest = std::max(longest, seconds);
        }
    }
    // Up to 7 seconds in a row are allowed, which leaves time for a vehicle to pass.
    EXPECT_LT(longest, 8);
    EXPECT_GT(spawner->GetActiveAgentCount(), 40);
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    int walking = 0;
    for (const traffic::ActiveAgent& agent : spawner->GetActiveAgents()) {
        const Vector3 place = agent.obj->GetPosition();
        int waypoint;
        // A footpath waypoint has to be within 14 metres of everybody, and the height below shows
        // whether somebody has fallen through the ground.
        EXPECT_TRUE(roads->TryGetNearestWaypoint(place, 14, waypoint, traffic::WaypointType::Pedestrian))
            << place.x << " " << place.z;
        EXPECT_GT(place.y, -1.0f);
        // Adds 1 for whoever is faster than half a metre a second. Of 45 people at least 16 must
        // walk, so a street full of people who merely stand doesn't pass.
        walking += agent.obj->GetComponent<UtilityPedestrian>()->GetVelocity().Length() > 0.5f;
    }
    EXPECT_GT(walking, spawner->GetActiveAgentCount() / 3);
}

// Also those who go in pairs, from the moment in which the second one comes.
TEST_F(PedestrianTest, NobodyInTheStreetWalksThroughAnybody) {
    const std::vector<traffic::ActiveAgent>& people = FillStreet().GetActiveAgents();
    float nearest = engine::infinity;
    int pairs = 0;
    for (const double end = engine::Time::GetNow() + 40; engine::Time::GetNow() < end;) {
        engine::World::Step(0.033);
        for (std::size_t i = 0; i < people.size(); ++i) {
            // Counts a pair again in each frame, so the sum tells only that there were some.
            // Without any, the distance below would say nothing about people who go together.
            pairs += static_cast<bool>(people[i].obj->GetComponent<UtilityPedestrian>()->GetWard());
            // Stays below i, so that each two are measured once and nobody against himself: 45
            // people make 990 distances.
            for (std::size_t j = 0; j < i; ++j) {
                nearest = std::min(nearest, Distance(people[i].obj->GetPosition(), people[j].obj->GetPosition()));
            }
        }
    }
    EXPECT_GT(pairs, 0);
    EXPECT_GT(nearest, 0.3f) << "shoulders may touch";
}

// What the bank of a river has depends on the part of the country: it comes when a tile is dressed.
static engine::SceneObject& DressBanks(const engine::SceneObject& tile, const world::TilePlan& plan) {
    // The banks get the position of the tile, because the test measures feet from the origin of
    // the tile wherever the people come from. They belong to the world, which TearDown clears.
    engine::SceneObject& banks = engine::SceneObject::Create("Banks");
    banks.SetPosition(tile.GetPosition());
    const world::GOModifierInputData input;
    world::TilePlacer placer(banks, 1);
    world::LandmarkModifier modifier(placer, input, plan);
    for (const world::TileLandmark& landmark : plan.description.landmarks) {
        // Other landmarks are skipped here, as the test takes the people who are already in the
        // template from the tile itself.
        if (landmark.kind == world::LandmarkKind::Ghats) {
            modifier.PlaceLandmark(landmark);
        }
    }
    return banks;
}

// Bathers stand in the water to their hips, and tea pickers on the slope.
TEST_F(PedestrianTest, PeopleAtLandmarksStandWhereTheyBelong) {
    struct Place {
        const char* tile;
        int pastime;
        // Positive means that the feet are below the surface. Bathers at 0.9 fit between 0.75 and
        // 1.05, while on dry ground 5 centimetres either way are allowed.
        float least, most; // metres of the water, or else of the ground, above his feet
        int count;
    };
    const Place places[] = {{"river", animations::bathe, 0.75f, 1.05f, 12},
                            {"river", animations::wash, 0.3f, 0.5f, 8},
                            {"ghat", animations::pick, -0.05f, 0.05f, 8}};
    for (const Place& place : places) {
        const engine::SceneObject& tile = world::TileTemplates::Prepare(place.tile);
        const world::TilePlan& plan = *tile.GetComponent<world::PlannedTile>()->plan;
        auto people = tile.GetComponentsInChildren<RandomAnimationPlayer>(true);
        // People of the template and those of the dressed banks are put in one list, so the count
        // below is for both together.
        std::ranges::copy(DressBanks(tile, plan).GetComponentsInChildren<RandomAnimationPlayer>(true),
                          std::back_inserter(people));
        int count = 0;
        for (const auto& busy : people) {
            // Whoever doesn't have this pastime among his clips is passed over. The same tile is
            // looked at once for each pastime, with other depths.
            if (std::ranges::count(busy->clipList, place.pastime) == 0) {
                continue;
            }
            ++count;
            const engine::Vector3 feet = busy->GetObject().GetPosition() - tile.GetPosition();
            // With water in the plan, the level of its first water counts for everybody. Without
            // any, the ground is asked for right under these feet, since a slope has another
            // height at each place.
            const float surface = plan.description.waters.empty() ? plan.GetGroundHeight(FromAbove(feet))
                                                                  : plan.description.waters.front().level;
            EXPECT_GE(surface - feet.y, place.least) << place.tile << " " << busy->GetObject().GetName();
            EXPECT_LE(surface - feet.y, place.most) << place.tile << " " << busy->GetObject().GetName();
        }
        // Without this a tile on which nobody was found would pass, as the loop would have checked
        // nothing.
        EXPECT_GE(count, place.count) << place.tile;
    }
}

} // namespace
} // namespace people
