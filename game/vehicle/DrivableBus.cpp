/*
 * Turns a bus model into a vehicle: it sets up the body, puts wheels on the four hubs, and then
 * adds the controller and the modules, lamps and sounds around it. The front wheels steer; the
 * rear ones drive and hold the handbrake.
 */
#include "game/vehicle/DrivableBus.h"

#include "engine/vehicle/VehicleModules.h"
#include "game/vehicle/BusLamps.h"
#include "game/vehicle/BusSounds.h"
#include "game/vehicle/GearEngineBraking.h"
#include "game/vehicle/input/DesktopInputProvider.h"

using namespace engine;
using world::BusModel;

namespace vehicle {

static void AddWheel(SceneObject& hub, bool isFront) {
    constexpr float springAtRest = 0.147f; // metres that the spring is out while the bus stands
    // The spring lets the wheel down by this much at rest, so the hub is raised by it and the
    // standing wheel ends up where the model has it.
    hub.SetLocalPosition(hub.GetLocalPosition() + Vector3{0.0f, springAtRest, 0.0f});
    VehicleWheel& wheel = hub.AddComponent<VehicleWheel>();
    wheel.radius = BusModel::wheelRadius;
    wheel.isSteered = isFront;
    wheel.isDriven = !isFront;
    wheel.brakeShare = isFront ? 1.2f : 0.75f; // braking puts the weight on the front
    wheel.handbrakeShare = isFront ? 0.0f : 1.0f;
    wheel.model = hub.FindChild("Rim");
}

VehicleController& MakeDrivable(const world::Bus& bus) {
    SceneObject& root = *bus.root;
    Body& body = root.GetOrAddComponent<Body>();
    body.mass = 12'000.0f;
    body.SetCenterOfMass({0.0f, 1.15f, 0.1f});
    for (const bool isFront : {true, false}) {
        for (const char* side : {" Left", " Right"}) {
            // The hubs must bear these names, such as "Wheel Front Left"; none of them may be
            // missing.
            AddWheel(*root.FindChild(std::string(isFront ? "Wheel Front" : "Wheel Rear") + side), isFront);
        }
    }
    VehicleController& vehicle = root.AddComponent<VehicleController>();
    vehicle.steering.steeringWheel = root.FindChild("Body/Steering Wheel");
    // Does nothing until it has its controller, so that has to exist first.
    root.AddComponent<GearEngineBraking>().vehicleController = &vehicle;
    root.AddComponent<FuelTank>();
    root.AddComponent<CruiseControl>();
    root.AddComponent<DesktopInputProvider>();
    AddBusLamps(bus);
    AddBusSounds(root);
    return vehicle;
}

} // namespace vehicle
