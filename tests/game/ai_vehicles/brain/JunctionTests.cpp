// Vehicles with drivers at a crossing of two lanes: at a signal, and where there is none.

#include "game/ai_vehicles/agendas/BusAgenda.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/traffic/control/ClaimPriority.h"
#include "game/traffic/control/Crosswalk.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/control/UncontrolledIntersection.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {
namespace {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;
using engine::World;
using traffic::SignalPhase;
using world::VehicleKind;

constexpr int waypoints = 60;   // in each lane, 8 m apart
constexpr float crossing = 240; // metres from the beginning of each
constexpr float line = crossing - 16;

class JunctionTest : public VehicleTest {
protected:
    // One lane runs north, the other east.
    void SetUp() override {
        VehicleTest::SetUp();
        RegisterTrafficTemplates();
        auto& path = engine::CreateAsset<traffic::LocalPathAsset>("crossing");
        for (int i = 0; i < 2 * waypoints; ++i) {
            const float along = 8.0f * static_cast<float>(i % waypoints);
            const bool isNorth = i < waypoints;
            traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
            waypoint.packedLocalId = i;
            waypoint.localPosition = isNorth ? Vector3{0, 0, along} : Vector3{along - crossing, 0, crossing};
            waypoint.localEuler = {0, isNorth ? 0.0f : 90.0f, 0};
            waypoint.speedLimitKmh = 50;
            waypoint.halfWidthLeft = waypoint.halfWidthRight = 6;
            if (i % waypoints > 0) {
                path.localLinks.push_back({i - 1, i});
            }
        }
        const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Roads"));
        _first = traffic::GlobalWaypointIdUtility::Pack(id, 0);
    }

    VehicleContext& AddDriver(VehicleKind kind, float along, bool isNorth = true) {
        const int waypoint = _first + static_cast<int>(along / 8) + (isNorth ? 0 : waypoints);
        SceneObject& car = engine::Instantiate(*LoadTrafficTemplate(kind), {0, -100, -100},
                                               Quaternion::Euler(0, isNorth ? 0.0f : 90.0f, 0));
        auto& brain = *car.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(*traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(waypoint), {});
        brain.SetInitialSpeed(10);
        return *brain.GetContext();
    }

    static traffic::TrafficSignal& AddSignal(SignalPhase phase, float place = line) {
        SceneObject& object = SceneObject::Create("Signal");
        object.SetPosition({0, 0, place});
        auto& signal = object.AddComponent<traffic::TrafficSignal>();
        signal.SetPhase(phase);
        return signal;
    }

    static traffic::UncontrolledIntersection& AddJunction() {
        SceneObject& object = SceneObject::Create("Junction");
        object.SetPosition({0, 0, crossing});
        object.SetActive(false);
        auto& junction = object.AddComponent<traffic::UncontrolledIntersection>();
        for (const Vector3 place : {Vector3{0, 0, -16}, Vector3{-16, 0, 0}}) {
            SceneObject& stopLine = object.AddChild("Stop Line");
            stopLine.SetLocalPosition(place);
            junction._approachStopLines.push_back(&stopLine);
        }
        object.SetActive(true);
        return junction;
    }

    static float GetNose(const VehicleContext& driver) { return driver.own.GetSensor()->GetFrontOrigin().z; }
    static float GetTail(const VehicleContext& driver) { return driver.own.GetSensor()->GetRearOrigin().z; }

    int _first = 0;
};

TEST_F(JunctionTest, AQueueRollsUpToARedLightAndStartsOneAfterTheOther) {
    traffic::TrafficSignal& signal = AddSignal(SignalPhase::Red);
    std::vector<VehicleContext*> queue;
    for (const VehicleKind kind : {VehicleKind::Bus, VehicleKind::Saloon, VehicleKind::Scooter, VehicleKind::Truck}) {
        queue.push_back(&AddDriver(kind, 160 - 24 * static_cast<float>(queue.size())));
    }
    World::StepFor(30);
    EXPECT_NEAR(GetNose(*queue[0]), line - 1, 0.7f);
    for (std::size_t i = 1; i < queue.size(); ++i) {
        const float gap = GetTail(*queue[i - 1]) - GetNose(*queue[i]);
        EXPECT_GT(gap, 1.5f) << i;
        EXPECT_LT(gap, 7) << i;
        EXPECT_EQ(queue[i]->GetBlackboard().Recovery.BlockedTimer, 0) << "nobody hoots at a red light";
    }

    signal.SetPhase(SignalPhase::Green);
    std::vector<double> starts(queue.size());
    const double green = engine::Time::GetNow();
    World::StepFor(25, [&] {
        for (std::size_t i = 0; i < queue.size(); ++i) {
            if (starts[i] == 0 && queue[i]->GetBlackboard().Vehicle.Speed > 0.5f) {
                starts[i] = engine::Time::GetNow() - green;
            }
        }
        return GetTail(*queue.back()) > line;
    });
    EXPECT_LT(starts[0], 1.5);
    for (std::size_t i = 1; i < queue.size(); ++i) {
        EXPECT_GT(starts[i], starts[i - 1] + 0.2) << i;
        EXPECT_LT(starts[i], starts[i - 1] + 4) << i;
    }
    EXPECT_GT(GetTail(*queue.back()), line);
}

TEST_F(JunctionTest, AtYellowOnlyThoseGoOnWhoCantStopInComfort) {
    struct Case {
        float distance; // of its nose from the line when the light turns yellow
        bool isHeldUp;  // right after that
        bool goesOn;
    };
    for (const Case& c : {Case{10, false, true}, Case{45, false, false}, Case{10, true, false}, Case{2, true, false},
                          Case{0.7f, true, false}}) {
        SetUp();
        traffic::TrafficSignal& signal = AddSignal(SignalPhase::Green);
        VehicleContext& driver = AddDriver(VehicleKind::Saloon, 80);
        World::StepFor(30, [&] { return GetNose(driver) > line - c.distance; });
        signal.SetPhase(SignalPhase::Yellow);
        World::StepFor(0.1);
        if (c.isHeldUp) {
            driver.own.GetController()->SetVelocity({0, 0, 0.5f}, {});
        }
        World::StepFor(c.isHeldUp ? 0.5 : 4);
        signal.SetPhase(SignalPhase::Red);
        World::StepFor(6);
        EXPECT_EQ(GetTail(driver) > line, c.goesOn) << c.distance;
    }
}

TEST_F(JunctionTest, WhoGoesOnAtYellowDoesntBrakeForItBecauseTheNextLightIsRed) {
    traffic::TrafficSignal& signal = AddSignal(SignalPhase::Green);
    AddSignal(SignalPhase::Red, line + 24);
    const VehicleContext& driver = AddDriver(VehicleKind::Saloon, 80);
    World::StepFor(30, [&] { return GetNose(driver) > line - 10; });
    signal.SetPhase(SignalPhase::Yellow);
    World::StepFor(5, [&] { return GetNose(driver) > line; });
    EXPECT_GT(driver.GetBlackboard().Vehicle.Speed, 11);
}

TEST_F(JunctionTest, WhoIsBesideHisLaneToPassSomebodyStopsAtARedLightToo) {
    Add(VehicleKind::Bus, {0, 0, line - 18});
    VehicleContext& driver = AddDriver(VehicleKind::Saloon, 120);
    World::StepFor(60, [&] { return GetNose(driver) > line - 18; });
    ASSERT_GT(GetNose(driver), line - 18) << driver.GetReason();
    ASSERT_GT(std::abs(driver.own.GetPosition().x), 2);
    traffic::TrafficSignal& signal = AddSignal(SignalPhase::Red);
    World::StepFor(15);
    EXPECT_LT(GetNose(driver), line) << driver.GetReason();
    signal.SetPhase(SignalPhase::Green);
    World::StepFor(15);
    EXPECT_GT(GetTail(driver), line) << driver.GetReason();
}

// Behind a junction people walk while that street has red. One steps off the kerb where a car can just stop.
TEST_F(JunctionTest, BehindAJunctionItStopsForWhoWillBeInItsWay) {
    constexpr float zebra = crossing + 24, middle = -2.6f;
    AddJunction();
    SceneObject& person = SceneObject::Create("Somebody");
    person.SetLayer(static_cast<int>(foundation::Layer::Pedestrian));
    person.AddComponent<engine::CapsuleCollider>().SetCapsule({0, 0.9f, 0}, 0.3f, 1.8f);
    person.AddComponent<engine::Body>().SetKinematic(true);
    person.SetPose({-4, 0, zebra}, Quaternion::Euler(0, 90, 0));
    VehicleContext& driver = AddDriver(VehicleKind::Saloon, 120);
    float nearest = 100;
    // There he waits until it stands.
    World::StepFor(20, [&] {
        const bool waits = person.GetPosition().x > middle;
        person.SetPosition(person.GetPosition() +
                           Vector3::Right() * (waits || zebra - GetNose(driver) > 30 ? 0 : 1.4f / 60));
        return waits && driver.GetBlackboard().Vehicle.Speed < 0.1f;
    });
    EXPECT_LT(GetNose(driver), zebra - 1) << "lets him go on";
    World::StepFor(30, [&] {
        const float way = zebra - GetNose(driver);
        if (way < 30) {
            person.SetPosition(person.GetPosition() + Vector3::Right() * (1.4f / 60));
        }
        if (std::abs(person.GetPosition().x) < 1.1f) {
            nearest = std::min(nearest, way);
        }
        return way < -10;
    });
    EXPECT_GT(nearest, 1.5f);
    EXPECT_GT(GetNose(driver), zebra + 10) << "drives on when the way is free";
}

// He is beside its way, and walks on across the next lane.
TEST_F(JunctionTest, GreenIsNoLeaveToDriveAmongThoseWhoAreStillCrossing) {
    traffic::TrafficSignal& signal = AddSignal(SignalPhase::Red);
    SceneObject& person = SceneObject::Create("Somebody");
    person.SetLayer(static_cast<int>(foundation::Layer::Pedestrian));
    person.AddComponent<engine::CapsuleCollider>().SetCapsule({0, 0.9f, 0}, 0.3f, 1.8f);
    person.AddComponent<engine::Body>().SetKinematic(true);
    person.SetPosition({2.2f, 0, line + 4});
    const VehicleContext& driver = AddDriver(VehicleKind::Saloon, line - 60);
    World::StepFor(20);
    EXPECT_NEAR(GetNose(driver), line, 3);
    signal.SetPhase(SignalPhase::Green);
    World::StepFor(5);
    EXPECT_LT(GetNose(driver), line + 1);
    person.SetPosition({8, 0, line + 4});
    EXPECT_TRUE(World::StepFor(15, [&] { return GetNose(driver) > line + 20; })) << "stands there for ever";
}

// Those before it wait for a light right behind the zebra.
TEST_F(JunctionTest, NobodyWaitsOnAZebra) {
    constexpr float zebra = line - 12;
    SceneObject& object = SceneObject::Create("Zebra");
    object.SetActive(false);
    object.SetPosition({0, 0, zebra});
    auto& crosswalk = object.AddComponent<traffic::Crosswalk>();
    for (const auto& [place, where] :
         {std::pair{&crosswalk._pedEntryA, Vector3{-6, 0, 0}}, {&crosswalk._pedEntryB, {6, 0, 0}}}) {
        *place = &object.AddChild("Kerb");
        (*place)->SetLocalPosition(where);
    }
    crosswalk._vehicleStopLines = {&object.AddChild("Stop Line")};
    crosswalk._vehicleStopLines[0]->SetLocalPosition({0, 0, -4});
    crosswalk._walksOnCall = true;
    object.SetActive(true);
    traffic::TrafficSignal& signal = AddSignal(SignalPhase::Red);
    const VehicleContext* drivers[] = {&AddDriver(VehicleKind::Hatchback, 160), &AddDriver(VehicleKind::Bus, 136),
                                       &AddDriver(VehicleKind::Scooter, 112)};
    World::StepFor(30);
    EXPECT_GT(GetNose(*drivers[0]), line - 3);
    for (const VehicleContext* driver : drivers) {
        EXPECT_TRUE(GetTail(*driver) > zebra + 1 || GetNose(*driver) < zebra - 1)
            << driver->own.GetController()->GetObject().GetName() << " stands from " << GetTail(*driver) - zebra
            << " to " << GetNose(*driver) - zebra;
    }
    signal.SetPhase(SignalPhase::Green);
    EXPECT_TRUE(World::StepFor(30, [&] { return GetTail(*drivers[2]) > zebra + 5; })) << "drives on when there is room";
}

TEST_F(JunctionTest, WhoIsSentSomewhereWaitsThereAndDrivesOn) {
    VehicleContext& driver = AddDriver(VehicleKind::Bus, 40);
    auto& brain = *driver.own.GetController()->GetComponent<BehaviourTreeVehicleBrain>();
    const auto getPlace = [&driver] { return driver.own.GetPosition().z; };
    brain.AssignAgenda(
        std::make_shared<BusAgenda>(std::vector<BusAgenda::Stop>{{.StopWaypoint = _first + 20, .BoardSeconds = 5}}));
    EXPECT_TRUE(brain.IsScripted());
    World::StepFor(30, [&driver] {
        return driver.GetBlackboard().Agenda.HoldActive && driver.GetBlackboard().Vehicle.Speed < 0.1f;
    });
    EXPECT_NEAR(getPlace(), 160, 3);
    World::StepFor(4);
    EXPECT_NEAR(getPlace(), 160, 3);
    World::StepFor(20);
    EXPECT_GT(getPlace(), 200);
    EXPECT_FALSE(brain.IsScripted());
}

TEST_F(JunctionTest, WithoutLightsOneGoesAfterTheOther) {
    AddJunction();
    VehicleContext& north = AddDriver(VehicleKind::Saloon, 160);
    VehicleContext& east = AddDriver(VehicleKind::Saloon, 160, false);
    const auto isInside = [](const VehicleContext& driver) {
        const Vector3 place = driver.own.GetController()->GetObject().GetPosition();
        return std::hypot(place.x, place.z - crossing) < 4;
    };
    const auto isThrough = [](const VehicleContext& driver) {
        const Vector3 place = driver.own.GetController()->GetObject().GetPosition();
        return std::max(place.x, place.z - crossing) > 10;
    };
    bool haveMet = false;
    World::StepFor(30, [&] {
        haveMet |= isInside(north) && isInside(east);
        return isThrough(north) && isThrough(east);
    });
    EXPECT_FALSE(haveMet);
    EXPECT_TRUE(isThrough(north) && isThrough(east));
}

TEST_F(JunctionTest, OthersMindADriverUntilHeIsThroughUnlessHeIsHeldUpInside) {
    const traffic::UncontrolledIntersection& junction = AddJunction();
    const traffic::ClaimPriority later{
        .ArrivalTime = 1000, .Entry = {-16, 0, crossing}, .Exit = {16, 0, crossing}, .HasEntry = true};
    const auto mayOthersGo = [&] {
        return std::ranges::all_of(junction.Contest.receivers, [&](const auto& receiver) {
            return receiver->ConfirmRequest({"GiveWay", later, nullptr});
        });
    };
    SceneObject& standing = Add(VehicleKind::Bus, {0, 0, crossing + 15}).GetObject();
    const VehicleContext& driver = AddDriver(VehicleKind::Saloon, 160);
    World::StepFor(20, [&] { return GetNose(driver) > line - 5; });
    World::StepFor(10, [&] {
        EXPECT_FALSE(mayOthersGo()) << GetNose(driver) - line;
        return driver.GetBlackboard().Vehicle.Speed < 0.1f;
    });
    EXPECT_GT(GetNose(driver), line);
    World::StepFor(3);
    EXPECT_TRUE(mayOthersGo()) << "he can't use his right of way";
    standing.Destroy();
    World::StepFor(20, [&] { return GetTail(driver) > crossing + 20; });
    EXPECT_TRUE(junction.Contest.receivers.empty());
}

} // namespace
} // namespace ai_vehicles
