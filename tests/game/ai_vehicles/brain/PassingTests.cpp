// Vehicles with drivers on a road with two lanes, and what stands in their way.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/ai_vehicles/boards/NarrowPassages.h"
#include "game/ai_vehicles/boards/OvertakeTicket.h"
#include "game/ai_vehicles/boards/VehicleIntentBoard.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/Layers.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

namespace ai_vehicles {
namespace {

using engine::Body;
using engine::Quaternion;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;
using traffic::LaneSide;
using world::VehicleKind;

constexpr float kerbLane = 0, fastLane = 3.5f;
constexpr int waypoints = 80; // in each lane, 8 m apart

class PassingTest : public VehicleTest {
protected:
    void SetUp() override {
        VehicleTest::SetUp();
        RegisterTrafficTemplates();
        _first = AddRoad(true);
    }

    // The id of its first waypoint. Before a junction lanes lie side by side without links between them. From a
    // waypoint of the fast lane a street may lead to the left.
    static int AddRoad(bool areLanesLinked, float x = 0, Vector3 start = {}, Quaternion turned = {}, int turning = 0) {
        auto& path = engine::CreateAsset<traffic::LocalPathAsset>("road");
        for (int i = 0; i < 2 * waypoints; ++i) {
            traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
            waypoint.packedLocalId = i;
            waypoint.localPosition = {x + (i < waypoints ? kerbLane : fastLane), 0,
                                      8.0f * static_cast<float>(i % waypoints)};
            waypoint.speedLimitKmh = 50;
            waypoint.halfWidthLeft = i < waypoints ? 3.75f : 7.25f;
            waypoint.halfWidthRight = i < waypoints ? 5.75f : 2.25f;
            if (i % waypoints > 0) {
                path.localLinks.push_back({i - 1, i});
            }
            if (areLanesLinked && i % waypoints + 2 < waypoints) {
                const bool isKerb = i < waypoints;
                path.laneLinks.push_back(
                    {i, i + 2 + (isKerb ? waypoints : -waypoints), isKerb ? LaneSide::Right : LaneSide::Left});
            }
        }
        for (int i = 0; turning > 0 && i < 8; ++i) {
            const auto along = static_cast<float>(i + 1);
            traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
            waypoint.packedLocalId = 2 * waypoints + i;
            waypoint.localPosition = {x + fastLane - 5 * along, 0, 8.0f * static_cast<float>(turning) + 5 * along};
            waypoint.localEuler = {0, -45, 0};
            waypoint.speedLimitKmh = 50;
            waypoint.halfWidthLeft = waypoint.halfWidthRight = 2;
            path.localLinks.push_back({i > 0 ? 2 * waypoints + i - 1 : waypoints + turning, 2 * waypoints + i});
        }
        SceneObject& road = SceneObject::Create("Road");
        road.SetPose(start, turned);
        const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &road);
        return traffic::GlobalWaypointIdUtility::Pack(id, 0);
    }

    static Body& ParkBus(float z, float x = kerbLane, float turned = 0) {
        SceneObject& bus = SceneObject::Create("Bus");
        bus.SetLayer(static_cast<int>(foundation::Layer::Player));
        bus.SetPose({x, 0, z}, Quaternion::Euler(0, turned, 0));
        bus.AddComponent<engine::BoxCollider>().SetBox({0, 1.6f, 0}, {2.5f, 3, 12});
        auto& body = bus.AddComponent<Body>();
        body.SetKinematic(true);
        return body;
    }

    BehaviourTreeVehicleBrain& AddDriver(VehicleKind kind, float z, bool isInKerbLane = true) {
        const int id = _first + static_cast<int>(z / 8) + (isInKerbLane ? 0 : waypoints);
        const auto& waypoint = *traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(id);
        SceneObject& car = engine::Instantiate(*LoadTrafficTemplate(kind), {0, 0, -100}, waypoint.worldRotation);
        auto& brain = *car.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(waypoint, {});
        return brain;
    }

    // Bumper to bumper, the first one with his nose there.
    void LineUp(std::vector<const BehaviourTreeVehicleBrain*>& queue, int count, float nose, float x) {
        for (int i = 0; i < count; ++i) {
            queue.push_back(&AddDriver(VehicleKind::Saloon, 160 - 16 * static_cast<float>(i)));
            engine::World::StepFor(0.02f);
            const VehicleSensor& sensor = *queue.back()->GetComponent<VehicleSensor>();
            const Vector3 place = queue.back()->GetObject().GetPosition();
            queue.back()->GetComponent<Body>()->Teleport({x, place.y, place.z + nose - sensor.GetFrontOrigin().z}, {});
            nose -= sensor.GetFrontOrigin().z - sensor.GetRearOrigin().z + 0.4f;
        }
    }

    int _first = 0;
};

// In its lane, on the line between both, or askew with its tail or its nose in the other one.
TEST_F(PassingTest, AQueueGetsRoundAStandingBus) {
    struct Case {
        float x, turned;
    };
    for (const Case& each :
         {Case{kerbLane, 0}, {(kerbLane + fastLane) / 2, 0}, {kerbLane, -20}, {kerbLane, 20}, {kerbLane - 1, -20}}) {
        SCOPED_TRACE(engine::Format("at {0:F1}, turned by {1}", each.x, each.turned));
        Body& bus = ParkBus(200, each.x, each.turned);
        std::vector<BehaviourTreeVehicleBrain*> queue;
        float z = 176;
        for (const VehicleKind kind :
             {VehicleKind::Saloon, VehicleKind::ThreeWheeler, VehicleKind::Scooter, VehicleKind::Hatchback}) {
            queue.push_back(&AddDriver(kind, z));
            z -= 16;
        }
        const auto isPast = [](const BehaviourTreeVehicleBrain* each) {
            return each->GetObject().GetPosition().z > 209;
        };
        engine::World::StepFor(60, [&] { return std::ranges::all_of(queue, isPast); });
        for (BehaviourTreeVehicleBrain* driver : queue) {
            EXPECT_TRUE(isPast(driver)) << driver->GetObject().GetName() << " stands at "
                                        << driver->GetObject().GetPosition().z << ": "
                                        << driver->GetContext()->GetReason();
            driver->GetObject().DestroyNow();
        }
        bus.GetObject().DestroyNow();
    }
}

// He is at the last waypoint from which the way leads over before he has indicated for long enough.
TEST_F(PassingTest, WhoIsSentIntoTheOtherLaneAtTheLastMomentStillGetsThere) {
    for (const float seconds : {0.75f, 0.8f, 0.85f}) {
        BehaviourTreeVehicleBrain& driver = AddDriver(VehicleKind::Bus, 160, false);
        driver.SetInitialSpeed(12);
        engine::World::StepFor(seconds);
        ASSERT_TRUE(driver.GetContext()->orders.SetDestination(_first + 25, true));
        const RouteState& route = driver.GetContext()->GetBlackboard().Route;
        EXPECT_TRUE(engine::World::StepFor(20, [&route] { return route.ArrivalAnnounced; })) << seconds;
        driver.GetObject().DestroyNow();
    }
}

// The bus stands in the mouth of the street into which he means to turn off.
TEST_F(PassingTest, WhoCantGetToHisTurningDrivesStraightOn) {
    constexpr float away = 700;
    constexpr int mouth = 24, street = 6; // waypoints
    auto& path = engine::CreateAsset<traffic::LocalPathAsset>("road with a side street");
    for (int i = 0; i < waypoints + street; ++i) {
        const auto along = static_cast<float>(i - waypoints + 1);
        const bool isStreet = i >= waypoints;
        traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
        waypoint.packedLocalId = i;
        waypoint.localPosition = isStreet ? Vector3{away - 4 * along, 0, 8.0f * mouth + 4 + 2 * along}
                                          : Vector3{away, 0, 8.0f * static_cast<float>(i)};
        waypoint.localEuler = {0, isStreet ? -63.0f : 0.0f, 0};
        waypoint.speedLimitKmh = 40;
        waypoint.halfWidthLeft = isStreet ? 1.75f : 3.75f;
        waypoint.halfWidthRight = isStreet ? 1.75f : 5.75f;
        if (i > 0) {
            path.localLinks.push_back({i == waypoints ? mouth : i - 1, i});
        }
    }
    const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Road"));
    _first = traffic::GlobalWaypointIdUtility::Pack(id, 0);
    ParkBus(200, away - 1, 20);
    for (const float z : {150.0f, 250.0f}) { // houses on both sides of the street
        AddBox(foundation::Layer::Environment, {away - 8, 1, z}, {4, 2, 96});
    }
    BehaviourTreeVehicleBrain& driver = AddDriver(VehicleKind::Bus, 120);
    std::vector<int> way;
    for (int i = 16; i < waypoints + street; i += i == mouth ? waypoints - mouth : 1) {
        way.push_back(_first + i);
    }
    ASSERT_TRUE(driver.SetRoute(way));
    driver.GetContext()->planner.ClearDestination(); // he only drives around
    EXPECT_TRUE(engine::World::StepFor(60, [&] { return driver.GetObject().GetPosition().z > 220; }))
        << driver.GetObject().GetPosition().z << " " << driver.GetContext()->GetReason();
}

// There it would sweep along the nose of the one whom it passes.
TEST_F(PassingTest, NobodyTurnsOffRightBeforeTheBusThatHePasses) {
    constexpr float away = 700;
    constexpr int turning = 25;
    _first = AddRoad(true, away, {}, {}, turning);
    ParkBus(8.0f * turning - 2, away);
    for (int i = 0; i < 6; ++i) { // each draws his way
        SCOPED_TRACE(i);
        SceneObject& bus = AddDriver(VehicleKind::Bus, 140).GetObject();
        EXPECT_TRUE(engine::World::StepFor(40, [&] { return bus.GetPosition().z > 8.0f * turning + 20; }));
        EXPECT_GT(bus.GetPosition().x, away - 4);
        bus.Destroy();
        engine::World::StepFor(0.1);
    }
}

// On his way round its tail he has come within a hand's breadth of that.
TEST_F(PassingTest, WhoIsStuckBesideABusLooksForAnotherWayPastIt) {
    ParkBus(200, kerbLane - 1, -20);
    BehaviourTreeVehicleBrain& driver = AddDriver(VehicleKind::Bus, 160);
    const SceneObject& bus = driver.GetObject();
    ASSERT_TRUE(engine::World::StepFor(40, [&] { return bus.GetPosition().x > 0.5f; }));
    driver.GetComponent<Body>()->Teleport({1.9f, bus.GetPosition().y, 188.5f}, Quaternion::Euler(0, 13, 0));
    EXPECT_TRUE(engine::World::StepFor(40, [&] { return bus.GetPosition().z > 215; }))
        << bus.GetPosition().z << " " << driver.GetContext()->GetReason();
}

// Whoever looks for a way counts as one who may get on: he must not begin anew as soon as he has found none.
TEST_F(PassingTest, WhoIsShutInBesideABusLosesHope) {
    ParkBus(200, kerbLane - 1, -20);
    BehaviourTreeVehicleBrain& driver = AddDriver(VehicleKind::Bus, 160);
    const SceneObject& bus = driver.GetObject();
    ASSERT_TRUE(engine::World::StepFor(40, [&] { return bus.GetPosition().x > 0.5f; }));
    driver.GetComponent<Body>()->Teleport({3.8f, bus.GetPosition().y, 205}, Quaternion::Identity());
    AddBox(foundation::Layer::Environment, {0, 1, 212}, {60, 2, 1});
    engine::World::StepFor(30);
    EXPECT_GT(driver.GetHopelessSeconds(), 20) << driver.GetContext()->GetReason();
}

// The nearest lane to it leads into a yard, another way than the road.
TEST_F(PassingTest, ALorryGetsRoundABusThatStandsAskewBeforeAYard) {
    auto& yard = engine::CreateAsset<traffic::LocalPathAsset>("way into a yard");
    for (int i = 0; i < 4; ++i) {
        traffic::LocalWaypoint& waypoint = yard.waypoints.emplace_back();
        waypoint.packedLocalId = i;
        waypoint.localPosition = {-1.1f - 2.0f * static_cast<float>(i), 0, 200.5f + 8 * static_cast<float>(i)};
        waypoint.localEuler = {0, -14, 0};
        waypoint.speedLimitKmh = 15;
        if (i > 0) {
            yard.localLinks.push_back({i - 1, i});
        }
    }
    traffic::LocalPathCollection::RegisterPlacement(&yard, &SceneObject::Create("Yard"));
    ParkBus(200, kerbLane - 1, 20);
    const SceneObject& lorry = AddDriver(VehicleKind::Truck, 160).GetObject();
    EXPECT_TRUE(engine::World::StepFor(40, [&] { return lorry.GetPosition().z > 215; })) << lorry.GetPosition().z;
}

// It leaves less than a metre on each side, and beyond that there are a median and trees.
TEST_F(PassingTest, WhereNoLaneLeadsPastABusAllDriveSlowlyOverTheVerge) {
    constexpr float verge = -3.75f, median = 5.75f;
    const SceneObject& bus = ParkBus(200, 1, 35).GetObject();
    AddBox(foundation::Layer::Environment, {median + 0.5f, 0.5f, 200}, {1, 1, 400});
    for (float z = 100; z < 300; z += 16) {
        AddBox(foundation::Layer::Environment, {verge - 5, 1, z}, {0.5f, 2, 0.5f});
    }
    std::vector<BehaviourTreeVehicleBrain*> queue;
    for (const VehicleKind kind : {VehicleKind::Truck, VehicleKind::Saloon, VehicleKind::Bus, VehicleKind::Scooter,
                                   VehicleKind::Truck, VehicleKind::ThreeWheeler}) {
        const auto place = static_cast<float>(queue.size());
        queue.push_back(&AddDriver(kind, 168 - 16 * place, queue.size() % 2 == 0));
    }
    const auto isPast = [](const BehaviourTreeVehicleBrain* each) { return each->GetObject().GetPosition().z > 215; };
    engine::World::StepFor(90, [&] { return std::ranges::all_of(queue, isPast); });
    for (const BehaviourTreeVehicleBrain* driver : queue) {
        EXPECT_TRUE(isPast(driver)) << driver->GetObject().GetName() << " stands at "
                                    << driver->GetObject().GetPosition().x << ", "
                                    << driver->GetObject().GetPosition().z << ": " << driver->GetContext()->GetReason();
    }
    EXPECT_EQ(bus.GetPosition().x, 1);
}

// Right across the road: round it when there is a way, and else there is a queue, for as long as somebody looks.
TEST_F(PassingTest, WhoIsShutOffWaitsBeforeAllEyes) {
    const SceneObject& bus = ParkBus(200, 1, 90).GetObject();
    BehaviourTreeVehicleBrain& first = AddDriver(VehicleKind::Saloon, 160);
    EXPECT_TRUE(engine::World::StepFor(45, [&] { return first.GetObject().GetPosition().z > 215; }))
        << first.GetObject().GetPosition().z;
    for (const float side : {-1.0f, 1.0f}) {
        AddBox(foundation::Layer::Environment, {1 + side * 7, 1, 200}, {1, 2, 400});
    }
    const BehaviourTreeVehicleBrain& second = AddDriver(VehicleKind::Saloon, 160);
    engine::World::StepFor(60);
    EXPECT_LT(second.GetObject().GetPosition().z, bus.GetPosition().z);
    EXPECT_TRUE(second.WantsDespawn()) << "he would turn round";
    EXPECT_FALSE(second.MayGoBeforeAllEyes());
}

// From above they are below his eyes.
TEST_F(PassingTest, DownhillLowWallsShutSomebodyOffAsWell) {
    const Vector3 start{1000, 80, 0};
    const Quaternion downhill = Quaternion::Euler(6, 0, 0);
    const auto put = [&](SceneObject& object, Vector3 place, float turned = 0) {
        object.SetPose(start + downhill * place, downhill * Quaternion::Euler(0, turned, 0));
    };
    _first = AddRoad(true, 0, start, downhill);
    put(AddBox(foundation::Layer::Road, {}, {60, 2, 800}), {0, -1, 320});
    put(ParkBus(0).GetObject(), {1, 0, 200}, 90);
    for (const float side : {-1.0f, 1.0f}) {
        put(AddBox(foundation::Layer::Environment, {}, {2, 1.2f, 400}), {1 + side * 7, 0.6f, 200});
    }
    const BehaviourTreeVehicleBrain& driver = AddDriver(VehicleKind::Saloon, 160);
    bool isShut = false;
    engine::World::StepFor(30, [&] {
        isShut |= !driver.MayGoBeforeAllEyes();
        return driver.GetContext()->tightPass.IsUnderWay();
    });
    EXPECT_FALSE(driver.GetContext()->tightPass.IsUnderWay()) << "he tries to drive through a wall";
    EXPECT_TRUE(isShut);
}

// On a bridge somebody squeezes past a bus, and below it the road is free.
TEST_F(PassingTest, NobodyWaitsUnderABridgeForWhoIsInATightPlaceAbove) {
    constexpr float height = 8;
    const BehaviourTreeVehicleBrain& below = AddDriver(VehicleKind::Saloon, 0);
    AddBox(foundation::Layer::Road, {0, height - 0.5f, 320}, {60, 1, 800});
    _first = AddRoad(true, 0, {0, height, 0});
    ParkBus(200, 1, 90).GetObject().SetPosition({1, height, 200});
    const BehaviourTreeVehicleBrain& above = AddDriver(VehicleKind::Saloon, 160);
    float slowest = 100;
    bool hadToWatch = false;
    engine::World::StepFor(60, [&] {
        const float z = below.GetObject().GetPosition().z;
        if (z > 60) {
            hadToWatch |= above.GetContext()->tightPass.IsUnderWay();
            slowest = std::min(slowest, below.GetComponent<Body>()->GetVelocity().Length());
        }
        return z > 260;
    });
    EXPECT_TRUE(hadToWatch);
    EXPECT_GT(slowest, 9) << below.GetContext()->GetReason();
}

// One lane for each way, far enough from the other road.
class NarrowRoadTest : public PassingTest {
protected:
    static constexpr float east = 500, apart = 3.5f;

    void SetUp() override {
        PassingTest::SetUp();
        _first = AddNarrowRoad(east, 2.85f);
    }

    // `edge` is how far the asphalt reaches to the left of each lane's middle.
    static int AddNarrowRoad(float x, float edge) {
        auto& path = engine::CreateAsset<traffic::LocalPathAsset>("narrow road");
        for (int i = 0; i < 2 * waypoints; ++i) {
            const bool isBack = i >= waypoints;
            const int along = isBack ? 2 * waypoints - 1 - i : i;
            traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
            waypoint.packedLocalId = i;
            waypoint.localPosition = {x + (isBack ? apart : 0), 0, 8.0f * static_cast<float>(along)};
            waypoint.localEuler = {0, isBack ? 180.0f : 0.0f, 0};
            waypoint.speedLimitKmh = 40;
            waypoint.halfWidthLeft = edge;
            waypoint.halfWidthRight = apart / 2;
            if (i % waypoints > 0) {
                path.localLinks.push_back({i - 1, i});
            }
        }
        const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Narrow Road"));
        return traffic::GlobalWaypointIdUtility::Pack(id, 0);
    }
};

TEST_F(NarrowRoadTest, BothSidesGetPastABusThatStandsAskewOneAfterTheOther) {
    ParkBus(200, east, 15);
    const SceneObject& lorry = AddDriver(VehicleKind::Truck, 160).GetObject();
    const SceneObject& car = AddDriver(VehicleKind::Saloon, 8 * (waypoints + 35)).GetObject();
    const auto isBesideBus = [](const SceneObject& each) { return std::abs(each.GetPosition().z - 200) < 9; };
    EXPECT_TRUE(engine::World::StepFor(60,
                                       [&] {
                                           EXPECT_FALSE(isBesideBus(lorry) && isBesideBus(car))
                                               << "there is room for one";
                                           return car.GetPosition().z < 150 && lorry.GetPosition().z > 230;
                                       }))
        << "the car stands at " << car.GetPosition().z << ", the lorry at " << lorry.GetPosition().z;
    EXPECT_TRUE(engine::World::StepFor(10, [&] { return std::abs(lorry.GetPosition().x - east) < 0.5f; }))
        << "back in its lane";
}

// Between the footpaths of a village. Long ones need to back up first.
TEST_F(NarrowRoadTest, QueuesOnBothSidesOfABusDissolve) {
    ParkBus(200, east, 15);
    for (const float footpath : {-4.35f, 7.85f}) {
        AddBox(foundation::Layer::Road, {east + footpath, 0.085f, 300}, {3, 0.17f, 600});
    }
    std::vector<const SceneObject*> drivers;
    float behind = 0;
    for (const VehicleKind kind : {VehicleKind::Truck, VehicleKind::Saloon, VehicleKind::Bus, VehicleKind::Scooter,
                                   VehicleKind::Truck, VehicleKind::ThreeWheeler}) {
        drivers.push_back(&AddDriver(kind, 168 - behind).GetObject());
        drivers.push_back(&AddDriver(kind, 8 * (waypoints + 44) - behind).GetObject());
        behind += 16;
    }
    const auto isPast = [](const SceneObject* each) {
        return (each->GetPosition().z - 200) * each->GetForward().z > 15;
    };
    engine::World::StepFor(130, [&] { return std::ranges::all_of(drivers, isPast); });
    for (const SceneObject* driver : drivers) {
        EXPECT_TRUE(isPast(driver)) << driver->GetName() << " stands at " << driver->GetPosition().z;
    }
}

// In a bay there is room beside the others, and behind it nobody lets him in.
TEST_F(NarrowRoadTest, NobodyPassesBetweenOthersAndTheEdge) {
    constexpr float wideRoad = 700;
    _first = AddNarrowRoad(wideRoad, 8);
    for (const float z : {240.0f, 280.0f, 320.0f, 360.0f}) { // those who come the other way
        AddBox(foundation::Layer::AIVehicle, {wideRoad + apart, 1, z}, {2, 2, 5})
            .AddComponent<Body>()
            .SetKinematic(true);
    }
    AddDriver(VehicleKind::Truck, 160).SetCruiseCap(3);
    const SceneObject& car = AddDriver(VehicleKind::Saloon, 120).GetObject();
    float farthest = 0;
    engine::World::StepFor(40, [&] {
        farthest = std::max(farthest, wideRoad - car.GetPosition().x);
        return false;
    });
    EXPECT_LT(farthest, 1.7f);
}

// From where he stands he can't get round the bus.
TEST_F(NarrowRoadTest, WhoIsWedgedInBehindABusAsksThoseBehindHimToBackUp) {
    ParkBus(200, east, 15);
    for (const float wall : {-4.0f, 8.0f}) {
        AddBox(foundation::Layer::Environment, {east + wall, 1, 200}, {1, 2, 400});
    }
    std::vector<const BehaviourTreeVehicleBrain*> queue;
    LineUp(queue, 3, 193, east);
    const auto isPast = [](const BehaviourTreeVehicleBrain* each) { return each->GetObject().GetPosition().z > 215; };
    engine::World::StepFor(60, [&] { return std::ranges::all_of(queue, isPast); });
    for (const BehaviourTreeVehicleBrain* driver : queue) {
        EXPECT_TRUE(isPast(driver)) << driver->GetObject().GetPosition().z << ": " << driver->GetContext()->GetReason();
    }
}

// So he may end his way out of a tight place, and a queue has come up behind him.
TEST_F(NarrowRoadTest, WhoStandsWithHisNoseAtAWallIsSoonGivenRoomToBackUp) {
    AddBox(foundation::Layer::Environment, {east - 3.5f, 1, 200}, {1, 2, 400});
    std::vector<const BehaviourTreeVehicleBrain*> queue;
    LineUp(queue, 4, 202, east);
    const SceneObject& first = queue[0]->GetObject();
    first.GetComponent<Body>()->Teleport({east - 1, first.GetPosition().y, 200}, Quaternion::Euler(0, -30, 0));
    EXPECT_TRUE(engine::World::StepFor(31, [&] { return first.GetPosition().z > 210; })) << first.GetPosition().z;
}

TEST_F(NarrowRoadTest, TurnsAreNeitherHeldForLongNorTakenTogether) {
    constexpr VehicleId first{1}, second{2}, oncoming{3};
    const Ref<Body> bus = &ParkBus(200, east);
    const auto mayPass = [&](VehicleId id, double now, bool isInside = false) {
        return NarrowPassages::MayPass(bus, {id, id != oncoming, isInside}, now);
    };
    EXPECT_TRUE(mayPass(oncoming, 10)) << "nobody wants past";
    EXPECT_FALSE(mayPass(first, 10)) << "those who come have to hear of it";
    EXPECT_FALSE(mayPass(first, 10.5));
    EXPECT_TRUE(mayPass(first, 11));
    EXPECT_FALSE(mayPass(oncoming, 11.1));
    EXPECT_FALSE(mayPass(second, 11.2)) << "the first one is pulling out";
    for (double now = 11.5; now < 40; now += 0.5) {
        mayPass(first, now, true);
        EXPECT_FALSE(mayPass(oncoming, now));
    }
    EXPECT_FALSE(mayPass(second, 40)) << "their turn is over";
    NarrowPassages::Leave(first);
    EXPECT_TRUE(mayPass(oncoming, 40.1));
    EXPECT_FALSE(mayPass(second, 40.2));
    EXPECT_FALSE(mayPass(second, 41.2));
    EXPECT_TRUE(mayPass(second, 42.3)) << "he who was there has vanished";

    NarrowPassages::Leave(second);
    for (double now = 42.4; now < 45; now += 0.5) {
        EXPECT_TRUE(mayPass(oncoming, now));
    }
    EXPECT_FALSE(mayPass(first, 45));
    EXPECT_TRUE(mayPass(oncoming, 45.1)) << "still his turn when the next one comes up behind the bus";
    for (double now = 45.5; now < 70; now += 0.5) {
        mayPass(first, now, true); // could stop no more
        mayPass(oncoming, now);
    }
    NarrowPassages::Leave(first);
    EXPECT_FALSE(mayPass(second, 70)) << "those who waited for him have their whole turn";
    EXPECT_TRUE(mayPass(oncoming, 70.1));
}

// Else it would go on past him, over the median.
TEST_F(PassingTest, WhoPullsOutBeforeOneWhoPassesHimIsFollowed) {
    Body& other = ParkBus(200);
    other.GetObject().SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 160);
    const auto getX = [&] { return bus.GetObject().GetPosition().x; };
    engine::World::StepFor(40, [&] { return getX() > 1; });
    ASSERT_GT(getX(), 1) << "has begun to pass";
    other.GetObject().SetPosition({fastLane, 0, 212});
    float farthest = 0;
    engine::World::StepFor(20, [&] {
        farthest = std::max(farthest, getX());
        return false;
    });
    EXPECT_LT(farthest, fastLane + 0.8f);
}

// His tail still stands in this lane, and beyond him there is only the bus that he drives round.
TEST_F(PassingTest, NobodySqueezesPastWhoIsStillPullingOut) {
    ParkBus(200);
    OvertakeTicket::Claim(Add(VehicleKind::Bus, {2.55f, 0, 190.7f}, 12).GetVehicleId(), 60);
    const SceneObject& car = AddDriver(VehicleKind::Saloon, 144).GetObject();
    float farthest = 0;
    engine::World::StepFor(40, [&] {
        farthest = std::max(farthest, std::abs(car.GetPosition().x));
        return false;
    });
    EXPECT_LT(farthest, 0.4f);
    EXPECT_LT(car.GetPosition().z, 182);
}

// After a change of lane nobody minds those whom he drives past, unless they come into the same lane.
TEST_F(PassingTest, WhoPullsOutIntoTheSameLaneIsFollowed) {
    BehaviourTreeVehicleBrain& car = AddDriver(VehicleKind::Saloon, 160, false);
    engine::World::StepFor(0.1);
    VehicleContext& mind = *car.GetContext();
    mind.GetBlackboard().Maneuver.LastLaneChangeTime = engine::Time::GetNow();
    mind.own.BeginTickPose();
    for (const bool pullsOut : {false, true}) {
        PhysicsVehicleController& truck = Add(VehicleKind::Truck, {pullsOut ? 1.6f : 0, 0, 176}, pullsOut ? 15 : 0);
        truck.SetVelocity(truck.GetObject().GetForward() * 3, {});
        const PerceptionHit lead{.Has = true,
                                 .Class = ObstacleClass::Vehicle,
                                 .Distance = 9,
                                 .Heading = truck.GetObject().GetForward(),
                                 .OtherVehicleId = truck.GetVehicleId(),
                                 .Body = truck.GetBody()};
        EXPECT_EQ(mind.passes.DrivesBesideLead(lead), !pullsOut);
        truck.GetObject().DestroyNow();
    }
    mind.own.EndTickPose();
}

// Else his way would begin behind the line, and he would drive on whatever the light says.
TEST_F(PassingTest, NobodyChangesLanePastALight) {
    SceneObject& object = SceneObject::Create("Signal");
    object.SetPosition({kerbLane, 0, 200});
    object.AddComponent<traffic::TrafficSignal>();
    for (const float z : {160.0f, 192.0f}) {
        BehaviourTreeVehicleBrain& car = AddDriver(VehicleKind::Saloon, z);
        car.SetInitialSpeed(8);
        engine::World::StepFor(0.1);
        bool sawBlocked;
        const int landing =
            car.GetContext()->laneChange.FindLaneAnchor(LaneSide::Right, sawBlocked, false, -engine::infinity);
        EXPECT_EQ(landing != traffic::noWaypoint, z < 180) << z;
        car.GetObject().DestroyNow();
    }
}

// Halfway into the next one he would stand in everybody's way.
TEST_F(PassingTest, NobodyPassesBetweenTwoLanesThatArentLinked) {
    constexpr float away = 100;
    _first = AddRoad(false, away);
    BehaviourTreeVehicleBrain& slow = AddDriver(VehicleKind::Truck, 160);
    slow.SetCruiseCap(3);
    BehaviourTreeVehicleBrain& car = AddDriver(VehicleKind::Saloon, 120);
    float farthest = 0;
    engine::World::StepFor(40, [&] {
        farthest = std::max(farthest, std::abs(car.GetObject().GetPosition().x - away));
        return false;
    });
    EXPECT_LT(farthest, 0.5f);
    EXPECT_LT(car.GetObject().GetPosition().z, slow.GetObject().GetPosition().z);
}

TEST_F(PassingTest, ATrailerIsPartOfItsTruck) {
    BehaviourTreeVehicleBrain* truck = &AddDriver(VehicleKind::Truck, 160);
    const auto getBody = [&] { return truck->GetComponent<PhysicsVehicleController>()->GetTrailerBody(); };
    while (!getBody()) { // only some tow one
        truck->GetObject().DestroyNow();
        truck = &AddDriver(VehicleKind::Truck, 160);
    }
    truck->GetObject().SetActive(false); // as in a pool
    truck->GetObject().SetActive(true);
    const BehaviourTreeVehicleBrain& car = AddDriver(VehicleKind::Saloon, 136);
    Step(10);
    EXPECT_FALSE(truck->GetComponent<VehicleSensor>()->GetPerception().Rear.Has) << "it sees its own trailer";
    const PerceptionHit& lead = car.GetComponent<VehicleSensor>()->GetPerception().Forward;
    EXPECT_EQ(lead.Body, getBody());
    EXPECT_EQ(lead.OtherVehicleId, truck->GetComponent<PhysicsVehicleController>()->GetVehicleId());
}

// Its way ends behind the barriers, but it doesn't mean to halt there.
TEST_F(PassingTest, WhoGoesRoundAClosedLaneKeepsAwayFromItsBarriers) {
    for (int waypoint = 25; waypoint < 30; ++waypoint) { // from 200 to 232 m
        traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->Disable(_first + waypoint);
    }
    for (const float z : {200.0f, 236.0f}) {
        AddBox(foundation::Layer::Environment, {kerbLane, 0.6f, z}, {3, 1.2f, 0.3f});
    }
    int warnings = 0;
    const int sink =
        engine::Log::AddSink([&](const engine::LogLine& line) { warnings += line.level != engine::LogLevel::Info; });
    const BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 80);
    float nearest = 100;
    engine::World::StepFor(90, [&] {
        const Vector3 place = bus.GetObject().GetPosition();
        nearest = place.z > 208 && place.z < 231 ? std::min(nearest, place.x) : nearest;
        return place.z > 260;
    });
    EXPECT_GT(bus.GetObject().GetPosition().z, 260);
    EXPECT_GT(nearest, fastLane - 0.5f);
    EXPECT_EQ(warnings, 0);
    engine::Log::RemoveSink(sink);
}

// He would drive into its cones.
TEST_F(PassingTest, NobodyMakesWayForThePlayerIntoAClosedLane) {
    for (const bool isClosed : {false, true}) {
        BehaviourTreeVehicleBrain& car = AddDriver(VehicleKind::Saloon, 160, false);
        if (isClosed) {
            traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->Disable(_first + 26); // 48 m ahead
        }
        engine::World::StepFor(0.5);
        VehicleContext& mind = *car.GetContext();
        mind.own.BeginTickPose();
        mind.GetBlackboard().Perception.Snapshot.NeedToGiveWayForPlayer = true;
        mind.GiveWayForPlayer();
        EXPECT_EQ(mind.GetBlackboard().Place.GiveWaySide, isClosed ? LaneSide::Unknown : LaneSide::Left);
        mind.TurnSignal();
        EXPECT_EQ(mind.own.GetController()->GetBlinker(), isClosed ? BlinkerState::Off : BlinkerState::Left);
        mind.own.EndTickPose();
        car.GetObject().DestroyNow();
    }
}

TEST_F(PassingTest, WhoHasADestinationGetsThereRoundAStandingBus) {
    ParkBus(200);
    BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 120);
    const int destination = _first + 50; // in the kerb lane
    ASSERT_TRUE(bus.SetDestination(destination, true));
    engine::World::StepFor(90, [&] { return bus.GetContext()->route.AtGoal(); });
    EXPECT_TRUE(bus.GetContext()->route.AtGoal());
    EXPECT_NEAR(bus.GetObject().GetPosition().x, kerbLane, 1.2f);
}

TEST_F(PassingTest, NobodyPullsOutBeforeAFasterOne) {
    ParkBus(200);
    BehaviourTreeVehicleBrain& slow = AddDriver(VehicleKind::Truck, 176);
    engine::World::StepFor(0.7); // he hasn't finished indicating
    BehaviourTreeVehicleBrain& fast = AddDriver(VehicleKind::Saloon, 120, false);
    fast.SetInitialSpeed(13);
    float slowest = 13;
    engine::World::StepFor(20, [&] {
        slowest = std::min(slowest, fast.GetObject().GetComponent<Body>()->GetVelocity().Length());
        return false;
    });
    EXPECT_GT(slowest, 11);                           // wasn't held up
    EXPECT_GT(slow.GetObject().GetPosition().z, 206); // and the other one went afterwards
}

TEST_F(PassingTest, WhoHasPassedThePlayerLeavesHimRoomAsHeComesHome) {
    constexpr float speed = 9, busLength = 12;
    Body& player = ParkBus(146);
    player.SetKinematic(false);
    engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->SetPlayer(&player.GetObject());
    BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 152, false);
    bus.GetContext()->GetBlackboard().Maneuver.KeepsLane = true;
    bus.SetInitialSpeed(speed);
    bus.SetCruiseCap(speed + 1);
    Vector3 way;
    engine::World::StepFor(40, [&] {
        player.SetVelocity({0, 0, speed});
        way = bus.GetObject().GetPosition() - player.GetObject().GetPosition();
        return way.x < 2.5f;
    });
    EXPECT_LT(way.x, 2.5f) << "never comes home";
    EXPECT_GT(way.z - busLength, 8) << "cuts in before him";
}

// He came the wrong way, and stands askew with a queue before his nose.
TEST_F(PassingTest, WhoWasHitByThePlayerGetsRoomFromThoseBehindHimAndDrivesOn) {
    std::vector<const BehaviourTreeVehicleBrain*> queue;
    LineUp(queue, 3, 170, kerbLane);
    const Body& bus = ParkBus(176, kerbLane, 160);
    const SceneObject& hit = queue.front()->GetObject();
    EXPECT_TRUE(engine::World::StepFor(42, [&] { return hit.GetPosition().z > bus.GetObject().GetPosition().z + 8; }))
        << queue.front()->GetContext()->GetReason();
}

// He drives beside its tail, so that it can't get to its stop in the kerb lane.
TEST_F(PassingTest, WhoHasAStopBeyondThePlayerStaysInItsLane) {
    Body& player = ParkBus(138);
    player.SetKinematic(false);
    engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->SetPlayer(&player.GetObject());
    BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 152, false);
    bus.SetInitialSpeed(12);
    ASSERT_TRUE(bus.SetDestination(_first + 40, true));
    float nearest = engine::infinity;
    engine::World::StepFor(40, [&] {
        player.SetVelocity({0, 0, bus.GetObject().GetComponent<Body>()->GetVelocity().z});
        const Vector3 place = bus.GetObject().GetPosition();
        nearest = std::min(nearest, place.x - player.GetObject().GetPosition().x);
        return place.z > 400;
    });
    EXPECT_GT(nearest, 3);
    EXPECT_GT(bus.GetObject().GetPosition().z, 400) << "holds up who is behind";
}

// It brakes for whoever stands, so that it is slow when it gets to the next lane.
TEST_F(PassingTest, WhoPullsOutRoundABrokenDownBusLeavesThePlayerRoomToBrake) {
    constexpr float busLength = 12, comfortable = 2.9f; // metres, m/s²
    constexpr float speed = 18;                         // m/s, of the player
    ParkBus(300).GetObject().SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    for (float start = -60; start <= 60; start += 10) {
        Body& player = ParkBus(start, fastLane);
        player.SetKinematic(false);
        engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player")->SetPlayer(&player.GetObject());
        BehaviourTreeVehicleBrain& car = AddDriver(VehicleKind::Truck, 120);
        car.SetInitialSpeed(12);
        const Ref<Body> body = car.GetObject().GetComponent<Body>();
        const float halfLength = OwnVehicle::HalfExtentAlong(body, Vector3::Forward(), 2);
        const float halfWidth = OwnVehicle::HalfExtentAlong(body, Vector3::Right(), 1);
        engine::World::StepFor(40, [&] {
            player.SetVelocity({0, 0, speed});
            return car.GetObject().GetPosition().x + halfWidth > 2.1f; // in the player's way
        });
        const float gap =
            car.GetObject().GetPosition().z - halfLength - player.GetObject().GetPosition().z - busLength / 2;
        const float closing = speed - body->GetVelocity().z;
        EXPECT_GT(car.GetObject().GetPosition().x + halfWidth, 2.1f) << "waits for ever";
        EXPECT_TRUE(gap < -busLength || gap > closing * closing / (2 * comfortable))
            << gap << " m before him, " << closing << " m/s slower";
        car.GetObject().DestroyNow();
        player.GetObject().DestroyNow();
    }
}

TEST_F(PassingTest, LeavesRoomToPullOutBehindWhoStandsForNoReason) {
    BehaviourTreeVehicleBrain& car = AddDriver(VehicleKind::Saloon, 160);
    engine::World::StepFor(0.5);
    VehicleContext& mind = *car.GetContext();
    mind.own.BeginTickPose();
    Body& other = ParkBus(200);
    PerceptionHit lead{.Has = true,
                       .Class = ObstacleClass::Vehicle,
                       .Distance = 10,
                       .OtherVehicleId = VehicleId{other.GetInstanceId()},
                       .Body = &other};
    mind.GetBlackboard().Perception.Snapshot.Forward = lead;
    mind.GetBlackboard().Situation = {.LeadIsVehicleLike = true, .LeadIsStationary = true};
    const float idle = mind.passes.FindGapBehind(lead);
    VehicleIntentBoard::Publish(lead.OtherVehicleId, {.ControlStop = true});
    EXPECT_LT(mind.passes.FindGapBehind(lead), idle); // closer at a red light

    // Near enough, and it can't get out any more; a vehicle that has turned already needs less.
    const float room = mind.own.ForwardRoomToClear(0, 1.25f);
    EXPECT_FALSE(mind.own.CanSteerClear(room - 0.2f, 0, 1.25f));
    EXPECT_TRUE(mind.own.CanSteerClear(room + 0.01f, 0, 1.25f));
    EXPECT_LT(mind.own.ForwardRoomToClear(0, 1.25f, 0.4f), room - 0.5f);
    EXPECT_EQ(mind.own.ForwardRoomToClear(3, 1.25f), 0);
    mind.own.EndTickPose();
}

// One stands in the lane, another one steps off the kerb 25 m ahead of the car.
TEST_F(PassingTest, NobodyDrivesThroughPeople) {
    for (const float speed : {0.0f, 1.4f}) {
        SceneObject& person = SceneObject::Create("Somebody");
        person.SetLayer(static_cast<int>(foundation::Layer::Pedestrian));
        person.AddComponent<engine::CapsuleCollider>().SetCapsule({0, 0.9f, 0}, 0.3f, 1.8f);
        person.AddComponent<Body>().SetKinematic(true);
        person.SetPosition({speed > 0 ? -2.5f : 0, 0, 240});
        BehaviourTreeVehicleBrain& car = AddDriver(VehicleKind::Saloon, 120);
        float nearest = 100;
        engine::World::StepFor(30, [&] {
            const Vector3 way = person.GetPosition() - car.GetObject().GetPosition();
            if (way.z < 27) {
                person.SetPosition(person.GetPosition() + Vector3::Right() * (speed / 60));
            }
            if (std::abs(way.x) < 1.2f && way.z > -2) {
                nearest = std::min(nearest, way.z - 2.1f); // from the bumper
            }
            return false;
        });
        EXPECT_GT(nearest, 0) << "at " << speed << " m/s";
        EXPECT_EQ(car.GetObject().GetPosition().z > 245, speed > 0) << "drives on when the way is free, and only then";
        person.DestroyNow();
        car.GetObject().DestroyNow();
    }
}

// Each comes straight at the other one again and again, but both follow their lanes round the circle.
TEST_F(PassingTest, WhoMeetInABendDontBrakeForEachOther) {
    constexpr int count = 30;
    constexpr float east = 500;
    auto& path = engine::CreateAsset<traffic::LocalPathAsset>("roundabout");
    for (int i = 0; i < 2 * count; ++i) {
        const bool isInner = i < count;
        const float turn = (isInner ? 360.0f : -360.0f) / count * static_cast<float>(i % count);
        traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
        waypoint.packedLocalId = i;
        waypoint.localPosition =
            Vector3{east, 0, 0} + Quaternion::Euler(0, turn, 0) * Vector3{0, 0, isInner ? 20.0f : 23.5f};
        waypoint.localEuler = {0, turn + (isInner ? 90.0f : -90.0f), 0};
        waypoint.speedLimitKmh = 30;
        waypoint.halfWidthLeft = waypoint.halfWidthRight = 1.75f;
        path.localLinks.push_back({i, isInner ? (i + 1) % count : count + (i + 1) % count});
    }
    const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Roundabout"));
    _first = traffic::GlobalWaypointIdUtility::Pack(id, 0);
    const BehaviourTreeVehicleBrain* cars[] = {&AddDriver(VehicleKind::Saloon, 0),
                                               &AddDriver(VehicleKind::Saloon, 8 * (count + 5))};
    engine::World::StepFor(25);
    float slowest = 100;
    engine::World::StepFor(30, [&] {
        for (const BehaviourTreeVehicleBrain* car : cars) {
            slowest = std::min(slowest, car->GetComponent<Body>()->GetVelocity().Length());
        }
        return false;
    });
    EXPECT_GT(slowest, 6.5f);
}

// Out of a straight at 50 km/h, whoever sees the bend no sooner than he is in it stamps on the brakes.
TEST_F(PassingTest, EveryKindSlowsDownGentlyBeforeAHairpin) {
    constexpr int straight = 25, bend = 12;
    constexpr float east = 500, radius = 15, apart = 4;
    auto& path = engine::CreateAsset<traffic::LocalPathAsset>("hairpin");
    for (int i = 0; i < 2 * straight + bend; ++i) {
        const float turned = 180.0f / bend * static_cast<float>(std::clamp(i - straight, 0, bend));
        const float before = static_cast<float>(std::min(i - straight, 0)), behind = std::max(i - straight - bend, 0);
        traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
        waypoint.packedLocalId = i;
        waypoint.localPosition =
            Quaternion::Euler(0, turned, 0) * Vector3{-radius, 0, 0} + Vector3{east, 0, apart * (before - behind)};
        waypoint.localEuler = {0, turned, 0};
        waypoint.speedLimitKmh = 50;
        waypoint.halfWidthLeft = waypoint.halfWidthRight = 1.75f;
        if (i > 0) {
            path.localLinks.push_back({i - 1, i});
        }
    }
    const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Hairpin"));
    _first = traffic::GlobalWaypointIdUtility::Pack(id, 0);
    for (const VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        BehaviourTreeVehicleBrain& driver = AddDriver(kind, 0);
        driver.SetInitialSpeed(13);
        const Ref<Body> body = driver.GetComponent<Body>();
        float hardest = 0, speed = 13; // m/s², mean of a fifth of a second
        const auto isRound = [&] { return driver.GetObject().GetForward().z < -0.99f; };
        for (int i = 0; i < 100 && !isRound(); ++i) {
            engine::World::StepFor(0.2f);
            hardest = std::max(hardest, (speed - body->GetVelocity().Length()) / 0.2f);
            speed = body->GetVelocity().Length();
        }
        EXPECT_TRUE(isRound()) << engine::ToText(kind);
        EXPECT_LT(hardest, 3.5f) << engine::ToText(kind);
        EXPECT_GT(speed, 4.5f) << engine::ToText(kind) << " need not crawl";
        driver.GetObject().DestroyNow();
    }
}

TEST_F(PassingTest, OfTwoWhoStandNoseToNoseOneMakesRoom) {
    BehaviourTreeVehicleBrain& one = AddDriver(VehicleKind::Saloon, 160);
    BehaviourTreeVehicleBrain& other = AddDriver(VehicleKind::Hatchback, 160);
    other.GetObject().SetPose({kerbLane, 0, 166}, Quaternion::Euler(0, 180, 0));
    const float start = other.GetObject().GetPosition().z;
    float backed = 0;
    engine::World::StepFor(40, [&] {
        backed = std::max({backed, other.GetObject().GetPosition().z - start, 160 - one.GetObject().GetPosition().z});
        return backed > 1.5f;
    });
    EXPECT_GT(backed, 1.5f) << one.GetContext()->GetReason() << " / " << other.GetContext()->GetReason();
}

} // namespace
} // namespace ai_vehicles
