// What the report of a ride that came to nothing says of how far the bus got.

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/facilities/depots/DepotMapItem.h"
#include "game/facilities/depots/OpenCloseGate.h"
#include "game/facilities/stops/BusStandMapItem.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/TripStepLogger.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

using namespace player;
using analytics::RideBreadcrumbs;
using foundation::Layer;

namespace gameflow {
namespace {

// The body is kinematic and waits 500 metres up, so it neither falls nor touches a gate until
// Visit puts it there.
Body& AddVehicle(Layer layer) {
    SceneObject& vehicle = SceneObject::Create("Vehicle");
    vehicle.SetLayer(static_cast<int>(layer));
    vehicle.SetPosition({0, 500, 0});
    vehicle.AddComponent<BoxCollider>();
    auto& body = vehicle.AddComponent<Body>();
    body.SetKinematic(true);
    return body;
}

// Moves the vehicle into the gate at once and lets the world run for a moment, so that the gate
// can notice it. The vehicle stays there until its next visit.
void Visit(Body& vehicle, const SceneObject& gate) {
    vehicle.Teleport(gate.GetPosition() + Vector3{0, 1, 0}, Quaternion::Identity());
    World::StepFor(0.2);
}

TEST(TripStepTest, GatesTellWhenTheBusLeavesItsDepotAndComesToItsLastStand) {
    SceneObject& tile = Instantiate(world::TileTemplates::Prepare("town"));
    World::Step();
    const SceneObject& depot = Scenes::FindFirst<facilities::DepotMapItem>()->GetObject();
    const SceneObject& stand = Scenes::FindFirst<facilities::BusStandMapItem>()->GetObject();
    Body &bus = AddVehicle(Layer::Player), &other = AddVehicle(Layer::AIVehicle);
    // The controller is told which object is the bus; the other vehicle is never made known to it.
    tile.GetComponent<facilities::OpenCloseGateController>()->Init(&bus.GetObject());
    auto& steps = SceneObject::Create("Ride").AddComponent<TripStepLogger>();
    steps.CheckForStartFactoryOpenGate(depot);
    steps.CheckForDestFactoryOpenGate(stand);
    // Comes after the setup, so that the snapshots contain nothing but what the visits leave.
    RideBreadcrumbs::Reset();

    // A vehicle that isn't the bus leaves no trace, even in the right gate.
    Visit(other, *stand.FindChild("Yard Gate"));
    EXPECT_EQ(RideBreadcrumbs::Snapshot(), "");
    Visit(bus, *depot.FindChild("Exit Gate"));
    EXPECT_EQ(RideBreadcrumbs::Snapshot(), "exited_start_factory@0");
    // Only the first passage of each gate counts. The second round, and the return to the depot,
    // must add nothing to the two steps.
    for (int visit = 0; visit < 2; ++visit) {
        Visit(bus, *stand.FindChild("Yard Gate"));
        Visit(bus, *depot.FindChild("Exit Gate"));
    }
    EXPECT_EQ(RideBreadcrumbs::Snapshot(), "exited_start_factory@0,entered_dest_factory@0");
    World::Clear();
}

} // namespace
} // namespace gameflow
