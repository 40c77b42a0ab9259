// A bus of another company at a shelter beside the highway: people get in and out, and it drives on.

#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/DriverBuilder.h"
#include "game/ai_vehicles/stops/InHouseBusBridgeBootstrap.h"
#include "game/facilities/buses/AIBus.h"
#include "game/facilities/buses/AIBusFacility.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/people/passengers/Passenger.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

using namespace player;
using ai_vehicles::BehaviourTreeVehicleBrain;
using people::PassengerState;
using vehicle::BusState;

namespace facilities {
namespace {

class OtherBusesTest : public testing::Test {
protected:
    OtherBusesTest() {
        World::Clear();
        RegisterGame();
        Random::Shared().Seed(5);
        SceneObject::Create("Bridge").AddComponent<ai_vehicles::InHouseBusBridgeBootstrap>();
        Instantiate(world::TileTemplates::Prepare("highway"));
        SceneObject& eyes = SceneObject::Create("Camera");
        eyes.SetTag("MainCamera");
        eyes.AddComponent<Camera>();
        World::Step();
        shelter = Scenes::FindAll<AIBusIntermediateStop>().back();
        eyes.SetPosition(shelter->GetBusStandPosition() + Vector3{0, 3, -140});
        World::StepFor(2);
    }
    ~OtherBusesTest() override { World::Clear(); }

    // So far before the shelter, on its side of the road.
    AIBus& AddBus(float before) {
        const auto graph = traffic::RuntimePathMergeSystem::GetInstance();
        const Ref<traffic::IPathQueryService> roads = graph->GetPathQuery();
        const SceneObject& bay = *shelter->GetObject().FindChild("Bay");
        std::vector<int> lanes;
        roads->GetWaypointsInRadius(bay.GetPosition() - bay.GetForward() * before, 25, lanes,
                                    {.typeMask = traffic::WaypointType::Vehicle});
        const int lane = *std::ranges::find_if(
            lanes, [&](int id) { return Dot(roads->TryGetWaypoint(id)->GetForward(), bay.GetForward()) > 0.8f; });
        const traffic::RuntimeWaypoint& from = *roads->TryGetWaypoint(lane);
        SceneObject& bus = Instantiate(*ai_vehicles::LoadTrafficTemplate(world::VehicleKind::Bus), from.worldPosition,
                                       from.worldRotation);
        auto& brain = *bus.GetComponent<BehaviourTreeVehicleBrain>();
        brain.OnSpawned(from, {});
        brain.SetInitialSpeed(10);
        return *bus.GetComponent<AIBus>();
    }

    int CountWaiting() const { return static_cast<int>(shelter->_passengerSpawnSystem->GetSpawnedPassengers().size()); }
    // From nearby: nobody may appear or vanish there from now on.
    void Look() const {
        SceneObject& eyes = Camera::GetMain()->GetObject();
        eyes.SetPosition(shelter->GetBusStandPosition() + Vector3{16, 4, -16});
        eyes.LookAt(shelter->GetBusStandPosition());
    }

    Ref<AIBusIntermediateStop> shelter;
};

TEST_F(OtherBusesTest, PeopleGetInAndOutBeforeTheDoorClosesAndTheBusDrivesOn) {
    World::StepFor(24); // until the shelter wants a bus
    AIBus& bus = AddBus(180);
    const auto& brain = *bus.GetComponent<BehaviourTreeVehicleBrain>();
    ASSERT_TRUE(World::StepFor(30, [&] { return bus.GetCurrentPassengerCount() > 0; }));
    const int riders = bus.GetCurrentPassengerCount(), waiting = CountWaiting();
    ASSERT_GT(waiting, 0);
    Look();

    ASSERT_TRUE(World::StepFor(30, [&] { return bus.HasState(BusState::DoorOpened); }));
    EXPECT_LT(brain.GetSpeed(), 0.1f);
    const Vector3 place = bus.GetObject().GetPosition();
    std::set<Ref<people::Passenger>> arrived;
    World::StepFor(60, [&] {
        for (const Ref<people::Passenger>& passenger : Scenes::FindAll<people::Passenger>()) {
            if (passenger->GetCurrentActionId() == "GotoFinalDestination") {
                arrived.insert(passenger);
            }
        }
        return !bus.HasState(BusState::DoorOpened);
    });
    EXPECT_EQ(arrived.size(), riders);
    EXPECT_EQ(bus.GetCurrentPassengerCount(), waiting);
    EXPECT_EQ(CountWaiting(), 0) << "somebody appeared before all eyes";
    EXPECT_LT(Distance(bus.GetObject().GetPosition(), place), 0.2f) << "it rolled with its door open";
    EXPECT_TRUE(World::StepFor(15, [&] { return Distance(bus.GetObject().GetPosition(), place) > 30; }));
    EXPECT_FALSE(brain.IsScripted());
}

TEST_F(OtherBusesTest, WhenTheirStopDisappearsNobodyStaysBehindAndTheBusShutsItsDoor) {
    World::StepFor(24);
    AIBus& bus = AddBus(180);
    ASSERT_TRUE(World::StepFor(60, [&] { return bus.HasState(BusState::DoorOpened); }));
    World::StepFor(5); // some are on the steps
    shelter->GetObject().Destroy();
    World::StepFor(3);
    EXPECT_FALSE(bus.HasState(BusState::DoorOpened));
    for (const Ref<people::Passenger>& passenger : Scenes::FindAll<people::Passenger>()) {
        const bool isAboard = passenger->GetObject().IsChildOf(bus.GetObject());
        const bool isElsewhere = Distance(passenger->GetObject().GetPosition(), bus.GetObject().GetPosition()) > 18;
        EXPECT_TRUE(isAboard || isElsewhere) << passenger->GetCurrentActionId();
    }
    bus.GetObject().SetActive(false); // taken from the road with all who are in it
    World::Step();
    EXPECT_EQ(bus.GetCurrentPassengerCount(), 0);
}

} // namespace
} // namespace facilities
