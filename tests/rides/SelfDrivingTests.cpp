// How a bus that drives itself gets on with others. The road is empty but for whoever is put beside it.

#include "engine/core/Console.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/ai_vehicles/boards/MergeRequests.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/control/TrafficIntersection.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

// Gives the tests their ride and the others on the road. Whoever AddVehicle makes has no driver:
// the test moves him, often anew in each step. Places come in two kinds, as metres along a BusWay
// copied from the driver, or as seen from the bus, where x is to the right and z ahead. Distances
// between middles become gaps by taking off half the sizes: 0.9 m of his width and 1.3 m of the
// bus make 2.2 m.
class SelfDriving : public WholeRide {
protected:
    // The first piece of the way gives the direction. Each later one may differ from it by 1
    // degree at most, until 150 m are added up without the first. A way that ends sooner isn't
    // straight, even without a bend: with pieces of 50 m it takes four of them.
    static bool IsStraight(const gameflow::RideDriver& driver) {
        const std::span<const Vector3> way = driver.GetWayAhead();
        float length = 0.0f;
        for (std::size_t i = 2; i < way.size() && length < 150.0f; ++i) {
            length += Distance(way[i - 1], way[i]);
            if (Angle(way[i] - way[i - 1], way[1] - way[0]) > 1.0f) {
                return false;
            }
        }
        return length >= 150.0f;
    }

    // Being on the tile is not enough: forces don't move a kinematic body, so whoever wants to
    // drive from here has to wait until that is over, too.
    static void VisitTile(int tile) {
        std::string answer;
        EXPECT_TRUE(Console::Run("ride.visit Tile " + std::to_string(tile), answer)) << answer;
        Await("the tile is there", 60, [tile] {
            return Ride().checkPoints->GetTerrainIDIndex() == tile && !Bus().GetComponent<Body>()->IsKinematic();
        });
    }

    // A ride whose bus drives itself, alone on the road, from so many metres into a tile.
    static const gameflow::RideDriver& DriveOnFrom(int tile, int metres) {
        // The order matters: the metres count within the tile, so the tile is visited first, and
        // the road is emptied last, when the bus is at its place.
        const gameflow::RideDriver& driver = SetOut("ride.curated 5");
        std::string answer;
        VisitTile(tile);
        EXPECT_TRUE(Console::Run("ride.visit Way " + std::to_string(metres), answer)) << answer;
        EmptyRoad();
        return driver;
    }

    static SceneObject& AddWall(Vector3 place, Quaternion rotation, Vector3 size) {
        SceneObject& wall = SceneObject::Create("Wall");
        wall.SetLayer(static_cast<int>(foundation::Layer::Environment));
        wall.SetPose(place, rotation);
        wall.AddComponent<BoxCollider>().SetBox({}, size);
        return wall;
    }

    // He is 1.8 m wide and 5 m long, from where the 0.9 m and 2.5 m in the sums of the tests come.
    // Without gravity he stays at the height at which he was put.
    static Body& AddVehicle() {
        SceneObject& other = SceneObject::Create("Somebody");
        other.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
        other.AddComponent<BoxCollider>().SetBox({}, {1.8f, 1.0f, 5.0f});
        Body& body = other.AddComponent<Body>();
        body.usesGravity = false;
        return body;
    }

    // So far along a way and to the right of it, and on at that speed.
    static void Put(Body& vehicle, const gameflow::BusWay& way, float distance, float aside, float speed) {
        // The direction is that of the next metre of the way. The cross product of up and ahead
        // points to the right, so a negative aside is to the left. His middle is raised by 1 m,
        // and as his box is 1 m high, its underside keeps half a metre from the way. The velocity
        // goes with the direction, so that he doesn't seem to stand while he is moved on.
        const Vector3 place = way.GetPlace(distance);
        const Vector3 ahead = (way.GetPlace(distance + 1.0f) - place).Normalized();
        vehicle.GetObject().SetPose(place + Cross(Vector3::Up(), ahead) * aside + Vector3{0, 1, 0},
                                    Quaternion::LookRotation(ahead));
        vehicle.SetVelocity(ahead * speed);
    }

    // The one to the right of a way, so many metres along it.
    static void EndLaneBeside(const gameflow::BusWay& way, float end) {
        // Asks for a lane every 4 m over 200 m, 50 times, and disables what it finds 3.5 m to the
        // right. The event comes after the loop, so that its listeners find the whole stretch
        // closed and not one piece after the other.
        traffic::RuntimePathMergeSystem& roads = *traffic::RuntimePathMergeSystem::GetInstance();
        for (float distance = end; distance < end + 200.0f; distance += 4.0f) {
            const Vector3 ahead = (way.GetPlace(distance + 1.0f) - way.GetPlace(distance)).Normalized();
            const Vector3 beside = way.GetPlace(distance) + Cross(Vector3::Up(), ahead) * 3.5f;
            roads.GetPathQuery()->Disable(gameflow::FindLane(beside));
        }
        roads.RuntimePathRefreshCompleted.Raise();
    }

    // The brake that it uses while somebody moves like that; places and speeds as seen from the bus when it begins.
    static float MeasureBrake(Vector3 place, Vector3 velocity, double seconds) {
        // Place and direction are fixed when it begins, so he goes straight on however the bus
        // steers. His velocity is set again in each step, or a push would change it. The step
        // returns false, as the hardest brake may come at the very end. The 5 seconds after he is
        // gone let the bus recover for the next measurement.
        const SceneObject& bus = Bus().GetObject();
        Body& body = AddVehicle();
        SceneObject& other = body.GetObject();
        other.SetPose(bus.TransformPoint(place + Vector3{0, 1, 0}), bus.GetRotation());
        const Vector3 way = bus.TransformDirection(velocity);
        float hardest = 0.0f;
        World::StepFor(seconds, [&] {
            body.SetVelocity(way);
            hardest = std::max(hardest, Ride().bus->GetVehicleController()->input.GetBrake());
            return false;
        });
        other.Destroy();
        World::StepFor(5);
        return hardest;
    }
};

TEST_F(SelfDriving, LetsInWhoPullsInBeforeItAndMindsNobodyWhoOnlyComesAlong) {
    gameflow::RideDriver& driver = SetOutOnJob();
    EmptyRoad();
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    // Everybody below is placed as seen from the bus and moves in a straight line. Only on a
    // straight way does 3.4 m to the right stay the lane beside.
    Await("the bus is fast, and its way straight", 400,
          [&] { return bus.GetForwardSpeed() > 12.5f && IsStraight(driver); });
    const float speed = bus.GetForwardSpeed();
    // Oncoming at 11 m/s, he drifts from 3.4 m to 2.74 m in 1.2 seconds. Less 2.2 m for both half
    // widths, that still leaves half a metre, so the brake has to stay below 0.36.
    EXPECT_LT(MeasureBrake({3.4f, 0, 30}, {-0.55f, 0, -11}, 1.2), 0.36f) << "somebody in his own lane comes along";
    EXPECT_LT(MeasureBrake({-3.4f, 0, 14}, {0.4f, 0, 1.5f}, 0.8), 0.36f) << "somebody steers round a bus at its stop";
    EXPECT_GT(MeasureBrake({2.8f, 0, 3}, {-0.5f, 0, speed + 5}, 0.8), 0.4f) << "somebody overtakes and pulls in";
    // He comes from 4.6 m to 3.88 m in 0.8 seconds and hardly moves on meanwhile. A bus at 12.5
    // m/s covers 10 m in that time, so of the 30 m about 20 m are left.
    EXPECT_GT(MeasureBrake({-4.6f, 0, 30}, {0.9f, 0, 1}, 0.8), 0.4f) << "a bus leaves its stop";
}

TEST_F(SelfDriving, OvertakesWhoIsSlowerAsSoonAsNobodyIsBesideIt) {
    constexpr float slowly = 7.0f;                            // m/s
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 12.5f; });
    // Copied once, because the driver's own way changes as it drives, and the metres of those who
    // are put on it have to keep their meaning.
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};

    Body& slow = AddVehicle();
    Body& beside = AddVehicle();
    float distance = 50.0f; // along the way
    float farthestAside = 0.0f;
    float closest = infinity; // metres between the two
    // Moves the slow one on and gives how far he is before the bus, so it has to be called in each
    // step. Two boxes are apart when they are apart along one axis, so the larger gap counts: side
    // by side at 3.5 m it is 1.3 m, although the one lengthwise is -8.5 m.
    const auto drive = [&] {
        distance += slowly * Time::GetDelta();
        Put(slow, way, distance, 0.0f, slowly);
        const Vector3 place = bus.GetObject().InverseTransformPoint(slow.GetObject().GetPosition());
        closest = std::min(closest, std::max(std::abs(place.x) - 2.2f, std::abs(place.z) - 8.5f));
        return place.z;
    };
    World::StepFor(20, [&] {
        // The distance of the slow one less his lead is where the bus itself is. Somebody is thus
        // held right beside it at its own speed, and the lane to the right doesn't get free during
        // these 20 seconds.
        Put(beside, way, distance - drive(), 3.5f, bus.GetForwardSpeed());
        farthestAside = std::max(farthestAside, std::abs(driver.GetDistanceOffCourse()));
        return false;
    });
    EXPECT_LT(farthestAside, 0.5f);

    constexpr float fast = 14.0f;       // m/s
    float passing = distance - drive(); // along the way
    Await("the bus is about to overtake behind whoever passes", 6, [&] {
        drive();
        passing += fast * Time::GetDelta();
        Put(beside, way, passing, 3.5f, fast);
        return Bus().GetComponent<VehicleLights>()->BlinksRight();
    });
    beside.GetObject().Destroy();
    // Given back while it indicates but has not yet moved over, the change has to be dropped.
    // After 4.5 seconds, with the slow one still ahead, it must be found in its own lane.
    gameflow::RideDriver::TakeWheel().GiveBack();
    World::StepFor(4.5, [&] {
        drive();
        return false;
    });
    EXPECT_LT(driver.GetDistanceOffCourse(), 0.5f) << "the player would find himself between two lanes";
    gameflow::RideDriver::TakeWheel();

    bool hasIndicated = false;
    Await("the bus has left its lane", 10, [&] {
        drive();
        hasIndicated |= Bus().GetComponent<VehicleLights>()->BlinksRight();
        return driver.GetDistanceOffCourse() > 0.5f;
    });
    EXPECT_TRUE(hasIndicated);
    // Now it is already more than half a metre out of its lane, and the change has to be finished
    // although the player wants the wheel. After 6 seconds it should be 3.5 m aside, one lane
    // over, give or take half a metre.
    gameflow::RideDriver::TakeWheel().GiveBack();
    Input::InjectKey(Key::W, true);
    World::StepFor(6, [&] {
        drive();
        return false;
    });
    Input::InjectKey(Key::W, false);
    EXPECT_NEAR(driver.GetDistanceOffCourse(), 3.5f, 0.5f) << "the player would find himself between two lanes";
    gameflow::RideDriver::TakeWheel();
    Await("it is back before him", 60, [&] { return drive() < -10.0f && driver.GetDistanceOffCourse() < 0.5f; });
    EXPECT_GT(closest, 0.3f);
}

TEST_F(SelfDriving, IsBesideItsLaneBeforeSomebodyWhoNearlyStandsSlowsItDown) {
    constexpr float slowly = 2.0f;                            // m/s
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 14.0f; });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    Body& other = AddVehicle();
    // GetDistance and the way needn't count from the same point. What has been driven since this
    // moment can be compared with metres along the way that was just copied.
    const float begun = driver.GetDistance();
    float distance = 150.0f; // along the way
    float slowest = infinity;
    Await("the bus has passed him", 60, [&] {
        distance += slowly * Time::GetDelta();
        Put(other, way, distance, 0.0f, slowly);
        slowest = std::min(slowest, bus.GetForwardSpeed());
        // He is 150 m ahead at 2 m/s: a bus that kept 14 m/s would reach him after 12.5 seconds
        // and 175 m. One that came up behind him first would fall towards his speed, far below the
        // 8 m/s asked for.
        return driver.GetDistance() - begun > distance;
    });
    EXPECT_GT(slowest, 8.0f);
}

// Who was far enough ahead has slowed down by then.
TEST_F(SelfDriving, DrivesOnBesideItsLaneUntilNobodyIsBesideItThere) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 12.5f; });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    const float begun = driver.GetDistance();
    Body& other = AddVehicle();
    float distance = 50.0f; // along the way
    Await("the bus is about to come back", 90, [&] {
        distance += 7.0f * Time::GetDelta();
        Put(other, way, distance, 0.0f, 7.0f);
        return driver.GetDistanceOffCourse() > 3.0f && Bus().GetComponent<VehicleLights>()->BlinksLeft();
    });
    float nearest = infinity; // metres to the middle of its lane
    World::StepFor(8, [&] {
        // He is put 4 m before the middle of the bus in each step, whatever it does, so its own
        // lane stays taken. Slowing down doesn't help it, as he goes by its distance and has its
        // speed.
        Put(other, way, driver.GetDistance() - begun + 4.0f, 0.0f, bus.GetForwardSpeed());
        nearest = std::min(nearest, driver.GetDistanceOffCourse());
        return false;
    });
    EXPECT_GT(nearest, 2.5f);
    EXPECT_GT(bus.GetForwardSpeed(), 5.0f) << "it waits for him, half in his lane";
    other.GetObject().Destroy();
    Await("it is back", 60, [&] { return driver.GetDistanceOffCourse() < 0.5f; });
}

// Its own lane is closed, and others wait there to be let in. It overtakes one of them before.
TEST_F(SelfDriving, StaysInTheLaneBesideWhenItsWayChangesToThatAnyway) {
    constexpr float slowly = 7.0f;                                        // m/s
    constexpr float queue = 300.0f, closure = 450.0f, hasPassed = 500.0f; // metres along the way
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800);             // on a highway
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 12.5f; });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    traffic::RuntimePathMergeSystem& roads = *traffic::RuntimePathMergeSystem::GetInstance();
    // Closes the bus's own lane at 13 places, 4 m apart from 450 m to 498 m, and tells the
    // listeners once, after the last. The way then has to lead through the lane beside.
    for (float distance = closure; distance < hasPassed; distance += 4.0f) {
        roads.GetPathQuery()->Disable(gameflow::FindLane(way.GetPlace(distance)));
    }
    roads.RuntimePathRefreshCompleted.Raise();
    for (float distance = queue; distance < closure - 10.0f; distance += 12.0f) {
        Body& waiting = AddVehicle();
        Put(waiting, way, distance, 0.0f, 0.0f);
        waiting.SetKinematic(true);
    }
    Body& other = AddVehicle();
    float distance = 50.0f; // along the way
    float slowest = infinity;
    Await("the bus is past the closed lane", 90, [&] {
        // He joins the end of the queue at 288 m, 12 m behind the first of twelve who stand there.
        // A bus that came back into its lane after passing him would have to halt for them, and
        // slowest would fall below 8 m/s.
        distance = std::min(distance + slowly * Time::GetDelta(), queue - 12.0f);
        Put(other, way, distance, 0.0f, slowly);
        slowest = std::min(slowest, bus.GetForwardSpeed());
        return Distance(way.GetPlace(hasPassed), bus.GetObject().GetPosition()) < 10.0f;
    });
    EXPECT_GT(slowest, 8.0f);
}

// Nobody steers it meanwhile. One comes up in the lane beside, and one behind it, who leaves him that room.
TEST_F(SelfDriving, ABusThatStandsAndIndicatesIsLetIntoTheNextLane) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const SceneObject& bus = Bus().GetObject();
    Await("the way is straight", 60, [&] { return IsStraight(driver); });
    // The others start up to 107.5 m behind, at places along the bus's own axis. So the road there
    // has to be as straight as the one ahead, or they would be put into the wrong lanes.
    Await("so is the road behind the bus", 60,
          [&, begin = driver.GetDistance()] { return driver.GetDistance() > begin + 100.0f; });
    gameflow::RideDriver::TakeWheel().SetResting(true);
    Await("the bus stands", 30, [] { return Bus().GetCurrentSpeed() < 0.1f; });
    traffic::TrafficSpawnSystem& spawner = *Ride().traffic->_spawners.front();
    spawner.SetMaxAgents(2);
    spawner._reservedAgentSlots = 2;
    // Without an indicator, or with the left one, both have to pass within 90 seconds. With the
    // right one neither may have passed after 22.
    for (const auto& [indicator, seconds] : // there is no lane to its left, and nobody waits for ever
         {std::pair{IndicatorState::None, 90.0}, {IndicatorState::Left, 90.0}, {IndicatorState::Right, 22.0}}) {
        SCOPED_TRACE(static_cast<int>(indicator));
        const bool isLetIn = indicator == IndicatorState::Right;
        Bus().GetComponent<VehicleLights>()->SetIndicators(indicator);
        World::StepFor(3);
        std::vector<Ref<SceneObject>> others;
        for (const float aside : {0.0f, 3.5f}) {
            others.push_back(
                spawner.TrySpawnAt(1, gameflow::FindLane(bus.TransformPoint({aside, 0, -90.0f - 5.0f * aside}))));
            ASSERT_TRUE(others.back());
        }
        std::array<bool, 2> havePassed{};
        World::StepFor(seconds, [&] {
            for (std::size_t i = 0; i < others.size(); ++i) {
                havePassed[i] |= bus.InverseTransformPoint(others[i]->GetPosition()).z > 0.0f;
            }
            return havePassed[0] && havePassed[1];
        });
        EXPECT_EQ(havePassed[0], !isLetIn) << "from behind it";
        EXPECT_EQ(havePassed[1], !isLetIn) << "in the lane beside";
        spawner.DespawnAll();
    }
}

// Whoever can still halt behind it does so at once: it soon rolls.
TEST_F(SelfDriving, ABusThatIndicatesOutOfAStopIsLetOut) {
    DriveOnFrom(3, 800); // on a highway
    const SceneObject& bus = Bus().GetObject();
    std::string answer;
    ASSERT_TRUE(Console::Run("ride.visit Way 800 -3", answer)) << answer;
    gameflow::RideDriver::TakeWheel().GiveBack();
    World::StepFor(3);
    traffic::TrafficSpawnSystem& spawner = *Ride().traffic->_spawners.front();
    spawner.SetMaxAgents(1);
    spawner._reservedAgentSlots = 1;
    // The bus stands 3 m to the left of the lane, so 3 m to its right is the lane again. He starts
    // 110 m behind and is left alone until he is 75 m away, so that the indicator meets him at a
    // distance at which he can still halt.
    const Ref<SceneObject> car = spawner.TrySpawnAt(1, gameflow::FindLane(bus.TransformPoint({3, 0, -110})));
    ASSERT_TRUE(car);
    const auto getAhead = [&] { return bus.InverseTransformPoint(car->GetPosition()).z; };
    Await("somebody comes up", 10, [&] { return getAhead() > -75.0f; });
    Bus().GetComponent<VehicleLights>()->SetIndicators(IndicatorState::Right);
    // StepFor gives true when he gets closer than 8 m behind its middle, or past it. False means
    // that he has held back for all 8 seconds.
    EXPECT_FALSE(World::StepFor(8, [&] { return getAhead() > -8.0f; }));
}

TEST_F(SelfDriving, IndicatesOutOfAStandOnlyTowardsTheRoad) {
    SetOut("ride.start Chennai Vellore");
    EmptyRoad();
    const VehicleLights& lights = *Bus().GetComponent<VehicleLights>();
    bool hasMisled = false;
    Await("the bus indicates to the right", 60, [&] {
        hasMisled |= lights.BlinksLeft();
        return lights.BlinksRight();
    });
    EXPECT_FALSE(hasMisled) << "the bend out of the slip road begins ahead of it";
}

// Its lane ends in that of others: they know without an indicator what whoever rolls there wants.
TEST_F(SelfDriving, ABusThatRollsOutOfAStandAsksForRoomUntilItIsOnTheRoad) {
    gameflow::RideDriver& driver = SetOut("ride.curated 5");
    EmptyRoad();
    Await("its way is known", 5, [&] { return !driver.GetWayAhead().empty(); });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    driver.GiveBack();
    Bus().GetComponent<VehicleLights>()->SetIndicators(IndicatorState::None);
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    float end = 0.0f; // of the slip road, metres along the way
    // Goes along the way metre by metre until the lane there is no longer one of a yard. The check
    // after it makes sure that end - 30, the place of the first two cases, still lies on the way.
    while (traffic::IsInYard(*roads, gameflow::FindLane(way.GetPlace(end)))) {
        end += 1.0f;
    }
    ASSERT_GT(end, 30.0f);
    Body& bus = *Bus().GetComponent<Body>();
    struct Case {
        float place; // metres along the way
        bool rolls, asks;
    };
    // The same place is tried twice to show that rolling makes the difference: whoever stands 30 m
    // before the road asks for nothing, whoever rolls there does. From 40 m beyond the end of the
    // slip road, rolling alone no longer asks. The indicators were turned off above, so that the
    // asking can't come from them.
    for (const Case& each : {Case{end - 30, false, false}, {end - 30, true, true}, {end + 40, true, false}}) {
        SCOPED_TRACE(testing::Message() << each.place - end << " m, " << (each.rolls ? "rolls" : "stands"));
        Put(bus, way, each.place, 0.0f, 0.0f);
        Input::InjectKey(Key::W, each.rolls);
        World::StepFor(4);
        EXPECT_EQ(Bus().GetCurrentSpeed() > 1.0f, each.rolls);
        EXPECT_EQ(ai_vehicles::MergeRequests::IsAsking(ai_vehicles::VehicleId{bus.GetInstanceId()}), each.asks);
    }
    Input::InjectKey(Key::W, false);
}

// As at a shelter. They drive one behind the other in the lane out of which it has to pull over.
TEST_F(SelfDriving, OvertakesNobodyShortlyBeforeItHaltsAndGetsInBehindWhomItHasOvertaken) {
    constexpr float slowly = 7.0f, gap = 18.0f; // m/s, metres from one to the next
    for (const auto& [toHalt, overtakes] : {std::pair{280.0f, false}, {370.0f, true}}) {
        SCOPED_TRACE(toHalt);
        const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
        const VehicleController& bus = *Ride().bus->GetVehicleController();
        Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 12.5f; });
        const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
        const Vector3 ahead = (way.GetPlace(toHalt + 1.0f) - way.GetPlace(toHalt)).Normalized();
        const Vector3 place = way.GetPlace(toHalt) - Cross(Vector3::Up(), ahead) * 2.4f;
        std::vector<Body*> others(6);
        std::ranges::generate(others, [] { return &AddVehicle(); });
        float distance = 35.0f; // of the last one, along the way
        bool hasOvertaken = false;
        World::StepFor(90, [&] {
            distance += slowly * Time::GetDelta();
            for (std::size_t i = 0; i < others.size(); ++i) {
                Put(*others[i], way, distance + gap * static_cast<float>(i), 0.0f, slowly);
            }
            hasOvertaken |= driver.GetDistanceOffCourse() > 2.0f;
            const bool isTold = Distance(place, bus.GetObject().GetPosition()) < 300.0f;
            // It is told of its halt once that is less than 300 m away: at once for 280 m, after
            // some 70 m for 370 m, which is time enough to begin to overtake. HaltAt is called
            // again in each step from then on. If it refuses, the loop ends early, and the check
            // of HasHalted below shows it.
            return isTold && (!gameflow::RideDriver::TakeWheel().HaltAt(place) || driver.HasHalted());
        });
        EXPECT_TRUE(driver.HasHalted());
        EXPECT_EQ(hasOvertaken, overtakes);
        World::Clear();
    }
}

// They drive one behind the other. There is time to pass some of them.
TEST_F(SelfDriving, GetsInBehindWhomItCantPassBeforeTheLaneBesideItsOwnEnds) {
    constexpr float slowly = 8.0f, gap = 35.0f;               // m/s, metres from one to the next
    constexpr float end = 420.0f, back = 380.0f;              // metres along the way
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 12.5f; });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    EndLaneBeside(way, end);
    std::array<Body*, 8> others{};
    std::ranges::generate(others, [] { return &AddVehicle(); });
    const float begun = driver.GetDistance();
    float distance = 50.0f; // of the last one, along the way
    float farthestAside = 0.0f;
    float slowest = infinity;
    // They fill the lane from 50 m to 295 m at first and move on at 8 m/s. The bus has to have
    // been out beside them, and at 380 m, 40 m before the lane there ends, it must be back in its
    // own. Falling in with them needs no less than their speed, so below 5.5 m/s it has braked too
    // much.
    Await("the lane ends soon", 60, [&] {
        distance += slowly * Time::GetDelta();
        for (std::size_t i = 0; i < others.size(); ++i) {
            Put(*others[i], way, distance + gap * static_cast<float>(i), 0.0f, slowly);
        }
        farthestAside = std::max(farthestAside, driver.GetDistanceOffCourse());
        slowest = std::min(slowest, bus.GetForwardSpeed());
        return driver.GetDistance() - begun > back;
    });
    EXPECT_GT(farthestAside, 3.0f);
    EXPECT_LT(driver.GetDistanceOffCourse(), 0.5f);
    EXPECT_GT(slowest, 5.5f);
}

// He has got as fast as it is.
TEST_F(SelfDriving, FallsBackBehindWhoStaysBesideItBeforeTheLaneThereEnds) {
    constexpr float end = 420.0f, back = 380.0f; // metres along the way
    for (const float beside : {2.0f, -3.0f}) {   // metres before the middle of the bus
        SCOPED_TRACE(beside);
        const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
        const VehicleController& bus = *Ride().bus->GetVehicleController();
        Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 12.5f; });
        const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
        EndLaneBeside(way, end);
        Body& other = AddVehicle();
        const float begun = driver.GetDistance();
        float distance = 50.0f; // along the way
        float speed = 7.0f;     // m/s
        float farthestAside = 0.0f;
        float hardest = 0.0f;
        Await("the lane ends soon", 60, [&] {
            distance += speed * Time::GetDelta();
            Put(other, way, distance, 0.0f, speed);
            const float ahead = bus.GetObject().InverseTransformPoint(other.GetObject().GetPosition()).z;
            // Once his lead falls below beside, he takes on the speed of the bus, and he never
            // gets slower again. With 2 that happens just before the bus is level with him, with
            // -3 when its middle is already 3 m past his. Either way it can't get away from him,
            // and has to fall back itself.
            speed = ahead < beside ? std::max(speed, bus.GetForwardSpeed()) : speed;
            farthestAside = std::max(farthestAside, driver.GetDistanceOffCourse());
            hardest = std::max(hardest, bus.input.GetBrake());
            return driver.GetDistance() - begun > back;
        });
        EXPECT_GT(farthestAside, 3.0f);
        EXPECT_LT(driver.GetDistanceOffCourse(), 0.5f);
        EXPECT_LT(hardest, 0.4f);
        World::Clear();
    }
}

// As a bus at its stop.
TEST_F(SelfDriving, BrakesGentlyForWhoHaltsInItsLaneWhileItComesBackThere) {
    constexpr float slowly = 7.0f;                            // m/s
    constexpr float ahead = 55.0f, aside = -1.2f;             // metres
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 12.5f; });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    const float begun = driver.GetDistance();
    Body& slow = AddVehicle();
    float distance = 50.0f; // of him, along the way
    float farthest = 0.0f;  // aside
    Await("it has overtaken him and comes back", 90, [&] {
        distance += slowly * Time::GetDelta();
        Put(slow, way, distance, 0.0f, slowly);
        farthest = std::max(farthest, driver.GetDistanceOffCourse());
        // The largest offset so far has to exceed 3.3 m before 3.1 m counts, or the test would
        // take the way out for the way back.
        return farthest > 3.3f && driver.GetDistanceOffCourse() < 3.1f;
    });
    slow.GetObject().Destroy();
    Body& other = AddVehicle();
    // He is 55 m further along the way than the bus, and 1.2 m to the left of the lane's middle.
    // His right side is thus 0.3 m left of it, well inside the 1.3 m that the bus needs there.
    Put(other, way, driver.GetDistance() - begun + ahead, aside, 0.0f);
    other.SetKinematic(true);
    float hardest = 0.0f;
    Await("it is slow enough to get round him", 15, [&] {
        hardest = std::max(hardest, bus.input.GetBrake());
        return bus.GetForwardSpeed() < 7.0f;
    });
    EXPECT_LT(hardest, 0.5f);
}

// Round somebody who stands in its lane. He has halted to let it do so, as where his lane ends, and is in its way.
TEST_F(SelfDriving, LetsGoFirstWhoWaitsForItWhereItWantsToDrive) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const SceneObject& bus = Bus().GetObject();
    const VehicleLights& lights = *Bus().GetComponent<VehicleLights>();
    Await("its way is known", 5, [&] { return !driver.GetWayAhead().empty(); });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    Body& standing = AddVehicle();
    Put(standing, way, 20.0f, 0.0f, 0.0f);
    standing.SetKinematic(true);
    Await("it indicates", 40, [&] { return Bus().GetCurrentSpeed() < 0.5f && lights.BlinksRight(); });
    Body& atKerb = AddVehicle();
    atKerb.GetObject().SetPose(bus.TransformPoint({-3.3f, 1, 0}), bus.GetRotation());
    atKerb.SetKinematic(true);
    Body& other = AddVehicle();
    EXPECT_FALSE(World::StepFor(8, [&] {
        // Put 5 m behind the middle of the bus anew in each step, while his velocity says 3 m/s,
        // he looks like somebody who just drives past, without an end. The bus has to go on asking
        // for all 8 seconds.
        other.GetObject().SetPose(bus.TransformPoint({3.3f, 1, -5}), bus.GetRotation());
        other.SetVelocity(bus.GetForward() * 3.0f);
        return !lights.BlinksRight();
    })) << "others drive past it, and might let it in";
    // Now he stands with his middle 4 m before that of the bus and covers 1.5 m to 6.5 m, just
    // where it would pull out. If both waited for each other, neither would move, so the bus has
    // to stop indicating.
    other.GetObject().SetPose(bus.TransformPoint({3.3f, 1, 4}), bus.GetRotation());
    other.SetKinematic(true);
    Await("it lets him go first", 8, [&] { return !lights.BlinksRight(); });
    other.GetObject().Destroy();
    Await("it is past who stands there", 30,
          [&] { return bus.InverseTransformPoint(standing.GetObject().GetPosition()).z < -5.0f; });
}

// It waits until the bus is no longer braked for whoever is ahead.
TEST_F(SelfDriving, WhoBrakesAfterHeHasSetTheCruiseControlDoesntGetIt) {
    DriveOnFrom(3, 800); // on a highway
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    const CruiseControl& cruise = *Bus().GetComponent<CruiseControl>();
    for (const bool brakes : {false, true}) {
        gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
        Await("the bus is fast", 60, [&] { return bus.GetForwardSpeed() > 12.5f; });
        SceneObject& other = AddVehicle().GetObject();
        other.SetPose(bus.GetObject().TransformPoint({0, 1, 50}), bus.GetObject().GetRotation());
        Await("it brakes", 5, [&] { return driver.GetBrake() > 0.15f; });
        driver.GiveBack();
        PressKey(Key::B);
        EXPECT_FALSE(cruise.IsOn());
        Wait(0.3);
        // In the first round this presses nothing, but takes the same time. In the second, the
        // player's own brake for 0.2 seconds has to call off the wish for cruise control, although
        // nobody is ahead any more afterwards.
        Input::InjectKey(Key::S, brakes);
        Wait(0.2);
        Input::InjectKey(Key::S, false);
        other.Destroy();
        EXPECT_EQ(World::StepFor(3, [&] { return cruise.IsOn(); }), !brakes);
    }
}

// Beside its lane, as at a shelter. They come by in the lane, and hardly have room.
TEST_F(SelfDriving, LetsPassWhoComesUpBeforeItPullsOut) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const SceneObject& bus = Bus().GetObject();
    for (const float behind : {20.0f, 35.0f, 50.0f}) {
        SCOPED_TRACE(behind);
        std::string answer;
        ASSERT_TRUE(Console::Run("ride.visit Way 800 -2.4", answer)) << answer;
        gameflow::RideDriver::TakeWheel().GiveBack();
        Await("the player has the wheel", 10, [&] { return !driver.IsActiveAndEnabled(); });
        gameflow::RideDriver::TakeWheel();
        Await("its way is known", 5, [&] { return !driver.GetWayAhead().empty(); });
        const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
        Body& other = AddVehicle();
        float distance = -behind; // along the way
        float closest = infinity; // metres between the two, side by side
        World::StepFor(8, [&] {
            // At 11 m/s he is level with the bus after 1.8, 3.2 or 4.5 seconds, within the 8 that
            // are watched. The bus stands 2.4 m left of the lane and he drives 0.3 m right of its
            // middle, so 2.7 m less 2.2 m leave 0.5 m. More than 0.2 m has to remain: until he is
            // past, it may come out by less than 0.3 m.
            distance += 11.0f * Time::GetDelta();
            Put(other, way, distance, 0.3f, 11.0f);
            const Vector3 place = bus.InverseTransformPoint(other.GetObject().GetPosition());
            closest = std::abs(place.z) < 8.5f ? std::min(closest, place.x - 2.2f) : closest;
            return false;
        });
        EXPECT_GT(closest, 0.2f);
        other.GetObject().Destroy();
        Await("it is in its lane", 20, [&] { return std::abs(driver.GetDistanceOffCourse()) < 0.5f; });
    }
}

// A line that its nose has crossed no longer holds it.
TEST_F(SelfDriving, HaltsBeforeALightThatTurnsRedLate) {
    constexpr float late = 22.0f; // metres before its nose: it still can halt
    const gameflow::RideDriver& driver = SetOut("ride.start Madurai Chennai"); // out of a city
    EmptyRoad();
    int crossed = 0;
    vehicle::BusEvents::SignalRuleBraked.Add(&Ride(), [&] { ++crossed; });
    const float nose = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    bool isRed = false;
    Await("it waits at a red light", 100, [&] {
        for (const Ref<traffic::TrafficIntersection>& junction : Scenes::FindAll<traffic::TrafficIntersection>()) {
            junction->SetEnabled(false);
        }
        const std::vector<Ref<traffic::TrafficSignal>> signals = Scenes::FindAll<traffic::TrafficSignal>();
        // Stays true once it is: when a stop line lies less than 2 m to the side and up to 22 m
        // before the nose, the signals turn red and don't turn back as the bus gets closer. The
        // junctions are switched off in each step, so that they don't set the signals themselves.
        isRed |= std::ranges::any_of(signals, [&](const Ref<traffic::TrafficSignal>& signal) {
            const Vector3 line = Bus().GetObject().InverseTransformPoint(signal->GetStopPosition());
            return std::abs(line.x) < 2.0f && line.z > nose && line.z < nose + late;
        });
        for (const Ref<traffic::TrafficSignal>& signal : signals) {
            signal->SetPhase(isRed ? traffic::SignalPhase::Red : traffic::SignalPhase::Green);
        }
        return driver.GetObstacle() == "a red light" && Bus().GetCurrentSpeed() < 0.5f;
    });
    World::StepFor(5);
    EXPECT_LT(Bus().GetCurrentSpeed(), 0.5f);
    EXPECT_EQ(crossed, 0);
}

// A bus at its stop, or a lorry that has broken down. The lane beside its own is empty.
TEST_F(SelfDriving, DrivesPastWhoStandsInItsLane) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const VehicleController& bus = *Ride().bus->GetVehicleController();
    const float nose = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    struct Case {
        float gap;   // metres before its nose
        float speed; // m/s at least
        double longest;
    };
    // The first is met at speed, with 90 m to change lanes. The others begin from a stand, and at
    // 4 m or 1 m the bus can hardly swing out, so that it gets 35 seconds instead of 20.
    for (const Case& each : {Case{90, 12, 20}, {9, 0, 20}, {4, 0, 35}, {1, 0, 35}}) {
        SCOPED_TRACE(each.gap);
        std::string answer;
        ASSERT_TRUE(Console::Run("ride.visit Way 800", answer)) << answer;
        Await("the way is straight", 60, [&] { return bus.GetForwardSpeed() > each.speed && IsStraight(driver); });
        if (each.speed == 0.0f) {
            Bus().GetComponent<Body>()->SetVelocity({});
        }
        const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
        const float toWay = Distance(bus.GetObject().GetPosition(), way.places.front());
        Body& other = AddVehicle();
        // The way begins toWay metres from the middle of the bus, so that much is taken off. For a
        // gap of 4 m his middle has to be 6.5 m before the nose, because his tail reaches back 2.5
        // m.
        Put(other, way, nose + each.gap + 2.5f - toWay, 0.0f, 0.0f);
        other.SetKinematic(true);
        const double begin = Time::GetNow();
        World::StepFor(
            90, [&] { return bus.GetObject().InverseTransformPoint(other.GetObject().GetPosition()).z < -10.0f; });
        EXPECT_LT(Time::GetNow() - begin, each.longest);
        other.GetObject().Destroy();
    }
}

// Two of them, as behind a bus at its stop. Others come by in the lane beside, too close for it, and wait behind the
// bus once it asks for room.
TEST_F(SelfDriving, IsLetInBesideWhoStandsInItsLane) {
    constexpr float fast = 10.0f;                                    // m/s
    constexpr float standsAt = 200.0f, begin = 100.0f, next = 20.0f; // metres along the way, and from one to the next
    constexpr float letsIn = 16.0f;                                  // metres behind the middle of the bus
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800);        // on a highway
    Await("its way is known", 5, [&] { return !driver.GetWayAhead().empty(); });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    const float begun = driver.GetDistance();
    const std::array standing{&AddVehicle(), &AddVehicle()};
    Put(*standing[0], way, standsAt, 0.0f, 0.0f);
    Put(*standing[1], way, standsAt + 18.0f, 0.0f, 0.0f);
    std::vector<std::pair<Body*, float>> passing; // the first one first, each with his distance along the way
    for (int i = 0; i < 45; ++i) {
        // They reach from 100 m back to -780 m. At 10 m/s the last would be level with the first
        // who stands only after 98 seconds, so the stream doesn't end within the 90 seconds of the
        // test.
        passing.emplace_back(&AddVehicle(), begin - next * static_cast<float>(i));
    }
    float closest = infinity; // metres to any of them
    const auto measure = [&](const Body& other) {
        const Vector3 place = Bus().GetObject().InverseTransformPoint(other.GetObject().GetPosition());
        closest = std::min(closest, std::max(std::abs(place.x) - 2.2f, std::abs(place.z) - 8.5f));
    };
    double stoodFor = 0.0; // seconds
    Await("the bus is past them", 90, [&] {
        const float bus = driver.GetDistance() - begun;
        float end = infinity; // how far the next one can drive
        for (auto& [other, distance] : passing) {
            const bool waits = !ai_vehicles::MergeRequests::GetAll().empty() && distance < bus - letsIn;
            // Goes from the first to the last, since each one's limit is 20 m behind where the one
            // ahead has got to in this step. While somebody asks for room, whoever is more than 16
            // m behind the middle of the bus comes no closer than that: with the bus at 180 m, one
            // at 160 m can go on to 164 m, and one at 170 m drives past. Clamp keeps them from
            // backing up.
            end = waits ? std::min(end, bus - letsIn) : end;
            const float step = Clamp(end - distance, 0.0f, fast * Time::GetDelta());
            distance += step;
            end = distance - next;
            Put(*other, way, distance, 3.5f, step / Time::GetDelta());
            measure(*other);
        }
        std::ranges::for_each(standing, [&](const Body* other) { measure(*other); });
        stoodFor += Bus().GetCurrentSpeed() < 0.5f ? Time::GetDelta() : 0.0f;
        return bus > standsAt + 40.0f;
    });
    EXPECT_LT(stoodFor, 15.0);
    EXPECT_GT(closest, 0.2f);
}

// It has to get back into its lane, as the one beside that ends; a bus waits there for it in turn.
TEST_F(SelfDriving, DrivesPastWhoStandsBesideItInItsLane) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 100); // on a highway that gets narrow after 250 m
    for (const char* place : {"ride.visit Way 150 3.5", "ride.visit Way 180 3.5", "ride.visit Way 210 3.5"}) {
        SCOPED_TRACE(place);
        std::string answer;
        ASSERT_TRUE(Console::Run(place, answer)) << answer;
        gameflow::RideDriver::TakeWheel().GiveBack();
        Await("the player has the wheel", 10, [&] { return !driver.IsActiveAndEnabled(); });
        const SceneObject& bus = Bus().GetObject();
        const Vector3 from = bus.GetPosition();
        Body& other = AddVehicle();
        // With this width his right side is 2.2 m from the middle of the bus, which leaves 0.9 m
        // beside its own 1.3 m. Each start is 30 m nearer to the end of the lane than the one
        // before, so there is less and less room to get back in before him.
        other.GetComponent<BoxCollider>()->SetBox({}, {2.4f, 2.0f, 11.0f});
        other.GetObject().SetPose(bus.TransformPoint({-3.4f, 1.2f, -1.0f}), bus.GetRotation());
        other.SetKinematic(true);
        gameflow::RideDriver::TakeWheel();
        Await("it has driven on", 15, [&] { return Distance(from, bus.GetPosition()) > 25.0f; });
        other.GetObject().Destroy();
    }
}

// Askew in its lane, as after a bend that he has taken too fast.
TEST_F(SelfDriving, StaysOnItsRoadHoweverThePlayerHasLeftIt) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    for (const float turned : {-30.0f, 30.0f}) {
        SCOPED_TRACE(turned);
        std::string answer;
        // Turned to the left it starts in its own lane, turned to the right in the one beside. So
        // in both rounds it heads for an edge of the road and not for the other lane.
        ASSERT_TRUE(Console::Run(turned > 0 ? "ride.visit Way 800 3.5" : "ride.visit Way 800", answer)) << answer;
        gameflow::RideDriver::TakeWheel().GiveBack();
        Await("the player has the wheel", 10, [&] { return !driver.IsActiveAndEnabled(); });
        SceneObject& bus = Bus().GetObject();
        const Quaternion along = bus.GetRotation();
        const Vector3 from = bus.GetPosition();
        const Quaternion askew = along * Quaternion::Euler(0, turned, 0);
        Bus().GetComponent<Body>()->Teleport(from, askew);
        // At 9 m/s and 30 degrees it goes 4.5 m/s sideways, and would be 2.7 m over after 0.6
        // seconds if nobody steered.
        Bus().GetComponent<Body>()->SetVelocity(askew * Vector3{0, 0, 9});
        gameflow::RideDriver::TakeWheel();
        const Vector3 side = along * Vector3{std::copysign(1.0f, turned), 0, 0};
        float farthest = 0.0f; // metres to the side to which it was turned
        World::StepFor(5, [&] {
            farthest = std::max(farthest, Dot(bus.GetPosition() - from, side));
            return false;
        });
        EXPECT_LT(farthest, 2.7f) << "it leaves the asphalt";
        World::StepFor(20, [&] {
            EXPECT_LT(std::abs(driver.GetDistanceOffCourse()), 0.6f);
            return testing::Test::HasFailure();
        });
        EXPECT_GT(Distance(from, bus.GetPosition()), 80.0f);
    }
}

// Somebody stands beside it: it waits for him, and doesn't drive on over the median.
TEST_F(SelfDriving, ComesDownFromTheMedianAsSoonAsItCan) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    std::string answer;
    ASSERT_TRUE(Console::Run("ride.visit Way 800 6.5", answer)) << answer;
    gameflow::RideDriver::TakeWheel().GiveBack();
    Await("the player has the wheel", 10, [&] { return !driver.IsActiveAndEnabled(); });
    SceneObject& bus = Bus().GetObject();
    Body& other = AddVehicle();
    // At 3.2 m his right side is 2.3 m from the middle of the bus, so there is 1 m between them
    // and no way down to the left. For 12 seconds it has to stay within 25 m; after that he is
    // taken away.
    other.GetObject().SetPose(bus.TransformPoint({-3.2f, 1, 0}), bus.GetRotation());
    other.SetKinematic(true);
    const Vector3 from = bus.GetPosition();
    gameflow::RideDriver::TakeWheel();
    World::StepFor(12);
    EXPECT_LT(Distance(from, bus.GetPosition()), 25.0f) << "it drives on over the median";
    other.GetObject().Destroy();
    Await("it is in a lane", 40, [&] { return std::abs(driver.GetDistanceOffCourse()) < 0.5f; });
}

// Between two lanes, so that he doesn't have the wheel at once.
TEST_F(SelfDriving, WhoStandsOnTheThrottleAllTheTimeGetsFaster) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    std::string answer;
    ASSERT_TRUE(Console::Run("ride.visit Way 800 1.2", answer)) << answer;
    Await("it has set out", 20, [] { return Bus().GetCurrentSpeed() > 10.0f; });
    // The key is down before the wheel is given back and stays down until the end. Between two
    // lanes the driver is still active right afterwards, as the check shows, and the throttle has
    // to count once it lets go, without being pressed anew.
    Input::InjectKey(Key::W, true);
    World::StepFor(0.3);
    gameflow::RideDriver::TakeWheel().GiveBack();
    EXPECT_TRUE(driver.IsActiveAndEnabled());
    World::StepFor(9);
    EXPECT_GT(Bus().GetCurrentSpeed(), 22.0f);
    Input::InjectKey(Key::W, false);
}

// As at a pump, which somebody is just leaving.
TEST_F(SelfDriving, TouchesNobodyWhoIsStillWhereItHalts) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    const SceneObject& bus = Bus().GetObject();
    const float nose = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    Await("its way is known", 5, [&] { return !driver.GetWayAhead().empty(); });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    const float halt = 120.0f; // metres along the way
    gameflow::RideDriver::TakeWheel().SetErrand(way.GetPlace(halt));
    Body& other = AddVehicle();
    // His middle halts where the nose of the bus would be, so his tail is 2.5 m too far back for
    // it. At 5 m/s he gets there after 12 seconds, stands for 9 and drives on. Meanwhile the bus
    // has to wait short of its goal.
    const float stand = halt + nose; // there he still is in its way
    float distance = stand - 60.0f;
    float stands = 0.0f;   // seconds
    float room = infinity; // metres between the two
    World::StepFor(40, [&] {
        const bool isThere = distance > stand && stands < 9.0f;
        const float speed = isThere ? 0.0f : 5.0f;
        stands += isThere ? Time::GetDelta() : 0.0f;
        distance += speed * Time::GetDelta();
        Put(other, way, distance, 0.0f, speed);
        room = std::min(room, bus.InverseTransformPoint(other.GetObject().GetPosition()).z - nose - 2.5f);
        return false;
    });
    EXPECT_GT(room, 0.3f);
    other.GetObject().Destroy();
    Await("it has come to its halt", 20, [&] { return Distance(bus.GetPosition(), way.GetPlace(halt)) < 3.0f; });
}

// From behind his bus he sees an empty road.
TEST_F(SelfDriving, WhoTakesTheWheelReadsOfWhomHisBusHidesAndMayDriveAtOnce) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800);
    const float nose = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    const SceneObject& bus = Bus().GetObject();
    Bus().GetComponent<Body>()->SetVelocity({});
    Body& other = AddVehicle();
    other.SetKinematic(true);
    other.GetObject().SetPose(bus.TransformPoint({0, 1, nose + 7.5f}), bus.GetRotation());
    PressKey(Key::Y);
    World::StepFor(1);
    const Vector3 place = bus.GetPosition();
    // Held from a stand, this key could make the bus back up. Instead the words have to come
    // within a second, and the bus may have moved by less than 0.2 m after 2 more. Once the key is
    // up, the driver must be gone and W has to work at once.
    Input::InjectKey(Key::S, true);
    AwaitWords("right behind somebody", 1);
    World::StepFor(2);
    Input::InjectKey(Key::S, false);
    EXPECT_LT(Distance(bus.GetPosition(), place), 0.2f) << "it backs up";
    World::StepFor(0.2);
    EXPECT_FALSE(driver.IsActiveAndEnabled());
    Input::InjectKey(Key::W, true);
    World::StepFor(1);
    EXPECT_GT(Bus().GetCurrentSpeed(), 1.0f);
    Input::InjectKey(Key::W, false);
}

// Where a player has left it: its nose at a crate, or turned towards a wall beside the road.
TEST_F(SelfDriving, BacksOffFromWhatItTouchesAndDrivesPastIt) {
    gameflow::RideDriver& driver = SetOutOnJob();
    EmptyRoad();
    const float nose = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    struct Case {
        const char* name;
        float turned;        // degrees to the right
        Vector3 place, size; // seen along the lane
    };
    // The crate's near side is 0.05 m before the nose. Turned by 55 degrees, the bus has the
    // middle of its front 0.82 times nose to the left, and its left corner about 0.75 m beyond
    // that. The middle of the wall is 1.05 m beyond, and its face 0.3 m nearer, so the corner just
    // touches it.
    for (const Case& each : {Case{"a crate before it", 0, {0.4f, 1, nose + 1.05f}, {2, 2, 2}},
                             Case{"a wall beside the road", -55, {-1.05f - 0.82f * nose, 1, 5}, {0.6f, 2, 14}}}) {
        SCOPED_TRACE(each.name);
        Await("the way is straight", 400, [&] { return IsStraight(driver); });
        SceneObject& bus = Bus().GetObject();
        const Quaternion lane = bus.GetRotation();
        bus.GetComponent<Body>()->SetVelocity({});
        bus.SetRotation(lane * Quaternion::Euler(0, each.turned, 0));
        SceneObject& solid = AddWall(bus.GetPosition() + lane * each.place, lane, each.size);
        const Vector3 from = bus.GetPosition();
        float farthestBack = 0.0f;
        Await("the bus is past it", 90, [&] {
            const float way = Dot(bus.GetPosition() - from, lane * Vector3::Forward());
            // Measured along the lane as it ran before the turn. It has to back off by more than
            // 0.5 m, while 15 m or more would mean a jump: it was put back onto the road and has
            // not freed itself.
            farthestBack = std::max(farthestBack, -way);
            return way > 40.0f;
        });
        EXPECT_GT(farthestBack, 0.5f);
        EXPECT_LT(farthestBack, 15.0f) << "it was put back";
        EXPECT_LT(std::abs(driver.GetDistanceOffCourse()), 1.0f);
        solid.Destroy();
    }

    Await("the way is straight again", 400, [&] { return IsStraight(driver); });
    const SceneObject& bus = Bus().GetObject();
    const SceneObject& wall = AddWall(bus.TransformPoint({0, 1, 15}), bus.GetRotation(), {80, 2, 1});
    Await("it is put back onto the road behind what leaves no way", 60,
          [&] { return wall.InverseTransformPoint(bus.GetPosition()).z > 20.0f; });
}

// Where a player has left it: beside the road, at a pole. It doesn't wait for a gap in the traffic first.
TEST_F(SelfDriving, BacksOffFromAPoleBesideTheRoadWhileOthersPass) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 800); // on a highway
    Await("its way is known", 5, [&] { return !driver.GetWayAhead().empty(); });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    std::string answer;
    ASSERT_TRUE(Console::Run("ride.visit Way 800 -3", answer)) << answer;
    const SceneObject& bus = Bus().GetObject();
    const float nose = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    // The pole is 0.4 m thick and its middle 0.4 m before the nose, so 0.2 m is left. It stands
    // 0.3 m right of the middle, on the side to which the bus has to pull out, so there is no
    // steering past it without backing first.
    AddWall(bus.TransformPoint({0.3f, 1, nose + 0.4f}), bus.GetRotation(), {0.4f, 3, 0.4f});
    Body& other = AddVehicle();
    float distance = 0.0f;
    const Vector3 from = bus.GetPosition();
    const Vector3 back = bus.GetRotation() * Vector3::Back();
    bool hasIndicated = false;
    EXPECT_TRUE(World::StepFor(8, [&] {
        distance = distance > 40.0f ? 0.0f : distance + 4.0f * Time::GetDelta();
        Put(other, way, distance, 0.0f, 4.0f);
        hasIndicated |= Bus().GetComponent<VehicleLights>()->BlinksRight();
        return Dot(bus.GetPosition() - from, back) > 0.5f;
    }));
    EXPECT_TRUE(hasIndicated);
    other.GetObject().Destroy();
    Await("the bus is in its lane, past the pole", 30, [&] {
        return Dot(bus.GetPosition() - from, back) < -30.0f && std::abs(driver.GetDistanceOffCourse()) < 0.5f;
    });
}

// Where a player has stopped askew before he lets it drive.
TEST_F(SelfDriving, TouchesNothingBeforeWhichItStandsAskew) {
    const gameflow::RideDriver& driver = DriveOnFrom(3, 700);
    for (const float turned : {-25.0f, 25.0f}) { // degrees to the right
        Await("its way is known", 5, [&] { return !driver.GetWayAhead().empty(); });
        gameflow::RideDriver::TakeWheel().GiveBack();
        SceneObject& bus = Bus().GetObject();
        bus.GetComponent<Body>()->SetVelocity({});
        bus.SetRotation(bus.GetRotation() * Quaternion::Euler(0, turned, 0));
        World::StepFor(2);
        const float nose = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
        // The near side of the pole is 0.8 m before the nose. As the bus may creep on by less than
        // 0.2 m, it has to back off at once instead of trying to get round first.
        SceneObject& pole = AddWall(bus.TransformPoint({0.5f, 1, nose + 1}), bus.GetRotation(), {0.4f, 3, 0.4f});
        const Vector3 from = bus.GetPosition();
        const Vector3 ahead = bus.GetForward();
        gameflow::RideDriver::TakeWheel();
        float farthest = 0.0f;
        Await("it has backed off", 20, [&] {
            const float way = Dot(bus.GetPosition() - from, ahead);
            farthest = std::max(farthest, way);
            return way < -1.0f;
        });
        EXPECT_LT(farthest, 0.2f) << turned;
        pole.Destroy();
        std::string answer;
        ASSERT_TRUE(Console::Run("ride.visit Way 900", answer)) << answer;
    }
}

// As each tile comes, and whenever its driver wants to go elsewhere: it doesn't look for the new way straight ahead.
TEST_F(SelfDriving, KeepsToItsLaneInHairpinsWhileItIsLedElsewhere) {
    gameflow::RideDriver& driver = SetOut("ride.curated 1"); // over mountains
    EmptyRoad();
    const SceneObject& bus = Bus().GetObject();
    Await("a hairpin comes", 600,
          [&] { return Angle(bus.GetForward(), driver.GetLaneAhead(20.0f) - driver.GetLaneAhead(17.0f)) > 50.0f; });
    const Vector3 bend = driver.GetLaneAhead(20.0f) - driver.GetLaneAhead(17.0f);
    const float side = std::copysign(1.0f, SignedAngle(bus.GetForward(), bend, Vector3::Up()));
    EXPECT_TRUE(gameflow::IsBendAhead(bus.GetPosition(), bus.GetForward(), side)) << "nobody has to indicate there";
    EXPECT_FALSE(gameflow::IsBendAhead(bus.GetPosition(), bus.GetForward(), -side));
    gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    // The copied way begins somewhere ahead. With the bus's own place put first, the stretch up to
    // that point belongs to it and isn't measured as if the bus had left its lane.
    way.places.insert(way.places.begin(), bus.GetPosition());
    const Vector3 end = Ride().destination->DestinationPosition;
    float farthest = 0.0f;
    for (int i = 0; i < 30; ++i) {
        // The goal jumps by 2 m and back, second by second, 30 times. It is never the same twice
        // in a row, so the driver can't take it for the old one, yet 2 m hardly change the road
        // that leads there.
        driver.SetErrand(end + Vector3{i % 2 == 0 ? 2.0f : 0.0f, 0, 0});
        World::StepFor(1, [&] {
            farthest = std::max(farthest, way.GetDistanceTo(bus.GetPosition()));
            return false;
        });
    }
    EXPECT_LT(farthest, 1.5f);
}

// It already drives along the left edge there, and a long bus cuts across.
TEST_F(SelfDriving, ScrapesNoParapetPastSomebodyWhoReachesIntoItsHairpin) {
    StartGame();
    std::string answer;
    EXPECT_TRUE(Console::Run("ride.curated 1", answer)) << answer; // over mountains
    gameflow::GameData::Load()->vehicleSpawnData.SetBus(
        garage::GarageInfo::Get().truckInfo->GetBusSO("Karo Express")->GenerateBaseTruck());
    Boot();
    StartEngine();
    const gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
    VisitTile(2);
    EXPECT_TRUE(Console::Run("ride.visit Way 600", answer)) << answer;
    EmptyRoad();
    const SceneObject& bus = Bus().GetObject();
    const auto getTurn = [&](float metres) { // degrees to the right
        return SignedAngle(bus.GetForward(), driver.GetLaneAhead(metres + 1.0f) - driver.GetLaneAhead(metres),
                           Vector3::Up());
    };
    Await("a hairpin to the left comes", 60, [&] { return getTurn(35.0f) < -50.0f; });
    const gameflow::BusWay way{{driver.GetWayAhead().begin(), driver.GetWayAhead().end()}};
    Body& other = AddVehicle();
    // He stands 2.1 m to the right of the lane's middle, so his side is 1.2 m from it. A bus wider
    // than 2.4 m can't keep to the middle there, and one that gives way too far to the left meets
    // the parapet.
    Put(other, way, 30.0f, 2.1f, 0.0f);
    other.SetKinematic(true);
    const world::BusMeasures& measures = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures;
    const Vector3 half{0.5f * measures.width, 0.5f, 0.5f * measures.length};
    const Vector3 end = way.GetPlace(90.0f);
    double waits = 0.0;
    Await("the bus is out of it", 90, [&] {
        waits += Bus().GetCurrentSpeed() < 1.0f ? Time::GetDelta() : 0.0;
        if (waits > 2.0) {
            // Waiting for him is a right answer, too. Once the bus has been slower than 1 m/s for
            // 2 seconds in all, he is put far below the ground, so that it doesn't wait until the
            // time is over.
            other.GetObject().SetPosition({0, -100, 0}); // he drives on
        }
        // The box has the width and length of the bus but is just 1 m high, with its middle 1 m
        // up. It covers 0.5 m to 1.5 m above the ground, so that it meets a parapet but not the
        // asphalt. It is tried in each step, as a scrape may be short.
        EXPECT_TRUE(Physics::IsBoxFree(bus.TransformPoint({0, 1, 0}), half, bus.GetRotation(),
                                       {.layers = foundation::wallLayers}));
        return HasFailure() || Distance(bus.GetPosition(), end) < 10.0f;
    });
}

// In a village. The signal lets them begin, but not end.
TEST_F(SelfDriving, WaitsAtAZebraUntilTheLastOneIsAcross) {
    const gameflow::RideDriver& driver = DriveOnFrom(2, 340);

    Wait(1); // the camera follows
    std::string answer;
    ASSERT_TRUE(Console::Run("people.cross 4", answer)) << answer;

    const float nose = Bus().GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    float closest = infinity; // metres beside or before the bus while it drives
    float slowest = infinity;
    Await("the bus is past the zebra", 60, [&] {
        const float speed = Bus().GetCurrentSpeed();
        // The first 20 m don't count, or a bus that is still getting up to speed would be taken
        // for one that halts at the zebra.
        slowest = driver.GetDistance() > 20.0f ? std::min(slowest, speed) : slowest;
        for (const Ref<people::UtilityPedestrian>& walker : Scenes::FindAll<people::UtilityPedestrian>()) {
            const Vector3 place = Bus().GetObject().InverseTransformPoint(walker->GetCurrentPosition());
            // Whoever walks past a bus that stands may come as close as he likes, so only those on
            // the road count while it drives faster than 1 m/s. Somebody 3 m before the nose and
            // 0.5 m to the side gives the larger of -0.8 and 3, which is 3 m.
            if (walker->IsOnRoad() && speed > 1.0f && place.z > -nose) {
                closest = std::min(closest, std::max(std::abs(place.x) - 1.3f, place.z - nose));
            }
        }
        return driver.GetDistance() > 120.0f;
    });
    EXPECT_LT(slowest, 1.0f);
    EXPECT_GT(closest, 1.0f);
}

// Before the last stand lies the city's depot, whose lanes lead there, too.
TEST_F(SelfDriving, TurnsIntoNoYardBeforeThatOfItsStand) {
    SetOut("ride.start Madurai Kodaikanal");
    const int last = static_cast<int>(Ride().route->_routeGenTerrainLoader->GetBoundsAndTerrainInfos().size()) - 1;
    VisitTile(last);
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const SceneObject& bus = Bus().GetObject();
    for (int metres = 100; metres < 260; metres += 8) {
        std::string answer;
        ASSERT_TRUE(Console::Run("ride.visit Way " + std::to_string(metres), answer)) << answer;
        const gameflow::BusWay way = gameflow::BusWay::FindAhead(
            bus.GetPosition(), bus.GetForward(), gameflow::FindLane(Ride().destination->DestinationPosition));
        // Partitioned means that the places outside a yard come first, and those inside one after
        // them. So the way may end in a yard but not leave one: road, road, yard passes, while
        // road, yard, road, yard would lead through the depot. A way that enters no yard passes,
        // too.
        EXPECT_TRUE(std::ranges::is_partitioned(way.places, [&](Vector3 place) {
            return !IsInYard(*roads, gameflow::FindLane(place));
        })) << metres;
    }
}

} // namespace
} // namespace rides
