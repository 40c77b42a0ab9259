// Buses of other companies that are sent to a stop beside a long straight road.

#include "game/ai_vehicles/stops/InHouseBusBridgeBootstrap.h"

#include "engine/scene/Scene.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/foundation/Layers.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"
#include "tests/game/ai_vehicles/VehicleTest.h"

namespace ai_vehicles {
namespace {

using engine::Ref;
using engine::SceneObject;
using engine::Scenes;
using engine::Vector3;
using engine::World;
using world::VehicleKind;

// This is waypoint 240 / 8 = 30 of the 120 that SetUp lays.
constexpr float stopAt = 240; // metres along the road

// A stop that is listed in the AIBusStopContainer while it is enabled, and that notes which buses
// are assigned to it.
class TestStop : public engine::Component, public IAIBusStop {
    COMPONENT(TestStop, Component)

public:
    AIBusStopType GetStopType() const override { return AIBusStopType::Intermediate; }
    // Other kinds are not to be sent here, such as the saloon that drives ahead in the first test.
    int GetEligibleAgents() const override { return GetAgentMask(VehicleKind::Bus); }
    Vector3 GetBusStandPosition() const override { return GetObject().GetPosition(); }
    // Buses start at z = 48 or 120, so they are within this distance from the beginning.
    float GetMaxBusSearchDistance() const override { return 300; }
    float GetDispatchTimeout() const override { return 5; }
    bool TryGetStops(std::vector<StopDetails>& stops) const override {
        // The bus halts and sets off again at the same point. Both pointers lead to this object
        // and are good only as long as it exists.
        stops = {{.stopPoint = &GetObject(), .resumePoint = &GetObject(), .boardSeconds = 10}};
        return true;
    }
    void OnAIBusAssigned(SceneObject& bus) override { buses.emplace_back(&bus); }
    // Removes every entry for this bus, and does nothing if there is none.
    void OnAIBusRemoved(SceneObject& bus) override { std::erase(buses, Ref<SceneObject>(&bus)); }

    std::vector<Ref<SceneObject>> buses; // on their way and here

private:
    void WhenEnabled() { AIBusStopContainer::Load()->Add(this); }
    // Must undo WhenEnabled, or the container would keep a pointer to a stop that has been
    // destroyed.
    void WhenDisabled() { AIBusStopContainer::Load()->Remove(this); }
};
COMPONENT_CODE(TestStop)

class BusStopTest : public VehicleTest {
protected:
    void SetUp() override {
        // The base comes first, as what follows creates objects in the world that it prepares.
        VehicleTest::SetUp();
        RegisterTrafficTemplates();
        auto& path = engine::CreateAsset<traffic::LocalPathAsset>("road");
        for (int i = 0; i < 120; ++i) {
            traffic::LocalWaypoint& waypoint = path.waypoints.emplace_back();
            waypoint.packedLocalId = i;
            waypoint.localPosition = {0, 0, 8.0f * static_cast<float>(i)};
            waypoint.speedLimitKmh = 50;
            waypoint.halfWidthLeft = 3.75f; // a lane and its shoulder
            waypoint.halfWidthRight = 1.75f;
            if (i > 0) {
                // Links lead from each point to the next and none lead back, so the road goes one
                // way, towards greater z.
                path.localLinks.push_back({i - 1, i});
            }
        }
        const int id = traffic::LocalPathCollection::RegisterPlacement(&path, &SceneObject::Create("Roads"));
        // AddDriver adds the number of a point to this id, so it counts on the ids of one
        // placement following each other.
        _first = traffic::GlobalWaypointIdUtility::Pack(id, 0);
        SceneObject::Create("Bridge").AddComponent<InHouseBusBridgeBootstrap>();
        SceneObject& place = SceneObject::Create("Stop");
        // At x = -3 the stop is still within the 3.75 m that the road has on its left.
        place.SetPosition({-3, 0, stopAt});
        _stop = &place.AddComponent<TestStop>();
    }

    // Puts a driver on the waypoint at or before the given distance: 48 gives point 6, and 100
    // gives 100 / 8 = 12.5, cut to point 12 at z = 96.
    BehaviourTreeVehicleBrain& AddDriver(VehicleKind kind, float along) {
        // It is made below and behind the road, out of everybody's way. Its place on the road
        // comes from the waypoint handed to OnSpawned.
        SceneObject& car = engine::Instantiate(*LoadTrafficTemplate(kind), {0, -100, -100}, {});
        auto& brain = *car.GetComponent<BehaviourTreeVehicleBrain>();
        const int waypoint = _first + static_cast<int>(along / 8);
        brain.OnSpawned(*traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(waypoint), {});
        // It is on the move from the start, so the waiting times below needn't include setting
        // off.
        brain.SetInitialSpeed(8);
        return brain;
    }

    int _first = 0;
    Ref<TestStop> _stop;
};

TEST_F(BusStopTest, ABusHaltsAtTheEdgeOfTheRoadAndDrivesOn) {
    AddDriver(VehicleKind::Saloon, 100);
    const BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 48);
    const auto getPlace = [&bus] { return bus.GetObject().GetPosition(); };
    // Ends as soon as a bus is assigned, or after 15 s without one, which the next line then
    // reports.
    World::StepFor(15, [this] { return !_stop->buses.empty(); });
    ASSERT_EQ(_stop->buses.size(), 1);
    EXPECT_EQ(_stop->buses[0], &bus.GetObject());

    World::StepFor(60, [&] { return bus.GetContext()->GetBlackboard().Agenda.HoldActive && bus.GetSpeed() < 0.1f; });
    EXPECT_NEAR(getPlace().z, stopAt, 6);
    // It has left the middle of the lane at x = 0 and pulled over towards the stop.
    EXPECT_LT(getPlace().x, -1.5f) << "others can't get past";
    // Shorter than the 10 s of boarding, so it must still be there.
    World::StepFor(6);
    EXPECT_NEAR(getPlace().z, stopAt, 6);
    // Now 31 s have passed since it halted. It must have left, be back in the middle of its lane
    // and be under nobody's orders.
    World::StepFor(25);
    EXPECT_GT(getPlace().z, stopAt + 40);
    EXPECT_NEAR(getPlace().x, 0, 0.5f);
    EXPECT_TRUE(_stop->buses.empty());
    EXPECT_FALSE(bus.IsScripted());
}

TEST_F(BusStopTest, WhenTheStopDisappearsItsBusJustDrivesOn) {
    const BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 48);
    World::StepFor(15, [this] { return !_stop->buses.empty(); });
    // Had the bus not been sent to the stop yet, taking the stop away would prove nothing.
    ASSERT_TRUE(bus.IsScripted());
    // Nobody tells the bus. It has to notice by itself that its stop is gone.
    _stop->GetObject().Destroy();
    World::StepFor(30);
    EXPECT_FALSE(bus.IsScripted());
    EXPECT_GT(bus.GetObject().GetPosition().z, stopAt + 20);
}

TEST_F(BusStopTest, NobodyHaltsInTheLaneRightBeforeThePlayer) {
    SceneObject& player = SceneObject::Create("Player");
    Scenes::FindFirst<InHouseBusBridgeBootstrap>()->GetObject().AddComponent<traffic::TrafficSpawnSystem>().SetPlayer(
        &player);
    const BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 48);
    float slowest = engine::infinity;
    World::StepFor(40, [&] {
        const Vector3 place = bus.GetObject().GetPosition();
        // The player is moved along 25 m behind the bus at each check, so he is close to it
        // wherever it might halt.
        player.SetPosition(place - Vector3{0, 0, 25});
        // Speeds count from 40 m before the stop on. Setting off, and traffic before that, don't
        // matter.
        slowest = place.z > stopAt - 40 ? std::min(slowest, bus.GetSpeed()) : slowest;
        return place.z > stopAt + 20;
    });
    EXPECT_GT(slowest, 5.0f);
}

TEST_F(BusStopTest, WhoStandsNoseToNoseWithThePlayersBusIsAskedToGo) {
    SceneObject& player = SceneObject::Create("Player");
    player.SetLayer(static_cast<int>(foundation::Layer::Player));
    player.SetPose({0, 0, 180}, engine::Quaternion::Euler(0, 180, 0)); // comes the wrong way, and fills the road
    // It reaches from x = -7 to 7, wider than the lane with its shoulders, and its nose is at 180
    // - 6 = 174. The stop lies behind it, so the bus can't reach that either.
    player.AddComponent<engine::BoxCollider>().SetBox({0, 1.6f, 0}, {14, 3, 12});
    // Kinematic, so that the bus can't push it out of the way.
    player.AddComponent<engine::Body>().SetKinematic(true);
    const BehaviourTreeVehicleBrain& bus = AddDriver(VehicleKind::Bus, 120);
    World::StepFor(50);
    EXPECT_LT(bus.GetSpeed(), 0.5f);
    // Standing for a while is not enough. It may ask to be removed only during the next 60 s.
    EXPECT_FALSE(bus.WantsDespawn());
    EXPECT_TRUE(World::StepFor(60, [&bus] { return bus.WantsDespawn(); }));
}

} // namespace
} // namespace ai_vehicles
