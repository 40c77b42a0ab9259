/*
 * Builds the player's bus from a finished model. MakePlayerBus switches the root off, lets
 * MakeDrivable add body, wheels and controller, and then adds the manager, cabin lights, glass,
 * doors and passengers, before the root gets its former state back. The order matters: later steps
 * use components of earlier ones without asking whether they are there.
 */
#include "game/vehicle/PlayerBus.h"

#include "engine/assets/Resources.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/foundation/Layers.h"
#include "game/foundation/events/ChannelListeners.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusDials.h"
#include "game/vehicle/BusLamps.h"
#include "game/vehicle/BusSounds.h"
#include "game/vehicle/GearEngineBraking.h"
#include "game/vehicle/GlassReference.h"
#include "game/vehicle/VehicleCameraLODController.h"
#include "game/vehicle/doors/BusDoorController.h"
#include "game/vehicle/input/DesktopInputProvider.h"
#include "game/vehicle/lights/CabinLightManager.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"
#include "game/vehicle/passengers/PassengerModule.h"
#include "game/vehicle/passengers/PassengerModuleWrapper.h"
#include "game/vehicle/walls/BusWallSlideInstaller.h"

using namespace engine;
using world::BusMeasures;

namespace vehicle {

static void AddWheel(SceneObject& hub, bool isFront) {
    constexpr float springAtRest = 0.147f; // metres that the spring is out while the bus stands
    // Makes up for the spring, which lets the wheel down by as much at rest; the standing wheel is
    // then where the model has it.
    hub.SetLocalPosition(hub.GetLocalPosition() + Vector3{0.0f, springAtRest, 0.0f});
    VehicleWheel& wheel = hub.AddComponent<VehicleWheel>();
    wheel.radius = BusMeasures::wheelRadius;
    wheel.isSteered = isFront;
    wheel.isDriven = !isFront;
    wheel.brakeShare = isFront ? 1.2f : 0.75f; // braking puts the weight on the front
    wheel.handbrakeShare = isFront ? 0.0f : 1.0f;
    wheel.model = hub.FindChild("Rim");
}

static void MakeDrivable(const world::Bus& bus) {
    SceneObject& root = *bus.root;
    Body& body = root.GetOrAddComponent<Body>();
    // Set before the brakes are scaled below, which read it.
    body.mass = bus.model->design.mass;
    body.SetCenterOfMass({0.0f, 1.15f, 0.1f});
    for (const bool isFront : {true, false}) {
        for (const char* side : {" Left", " Right"}) {
            AddWheel(*root.FindChild(std::string(isFront ? "Wheel Front" : "Wheel Rear") + side), isFront);
        }
    }
    VehicleController& vehicle = root.AddComponent<VehicleController>();
    // The torque grows with the mass, measured against a default BusDesign: a bus of twice that
    // mass gets twice the torque, and so slows down at the same rate.
    vehicle.brakes.maxTorque *= body.mass / world::BusDesign().mass; // all of them brake alike
    vehicle.steering.steeringWheel = root.FindChild("Body/Steering Wheel");
    vehicle.steering.steeringWheelAngle = 270.0f; // as fast as hands can follow
    // Idle until it knows the controller, which therefore comes first.
    root.AddComponent<GearEngineBraking>().vehicleController = &vehicle;
    root.AddComponent<FuelTank>();
    root.AddComponent<CruiseControl>();
    root.AddComponent<DesktopInputProvider>();
    AddBusLamps(bus);
    AddBusSounds(root);
    BusDials::Add(bus);
}

// Both leaves turn inwards at their hinges.
static PassengerDoorGroup MakeDoor(SceneObject& door, PassengerDoorID id) {
    constexpr float opened = 82.0f; // degrees
    PassengerDoorGroup group;
    group._doorID = id;
    for (const bool isFirst : {true, false}) {
        PassengerDoorPanel& leaf = group._panels.emplace_back();
        leaf._target = door.FindChild(isFirst ? "Leaf 1" : "Leaf 2");
        leaf._motionType = DoorMotionType::Rotate;
        leaf._closedLocalRotation = {0.0f, isFirst ? 0.0f : 180.0f, 0.0f};
        // The leaves mirror each other: the first turns from 0 to 82 degrees, the second from 180
        // back to 98.
        leaf._openLocalRotation = {0.0f, isFirst ? opened : 180.0f - opened, 0.0f};
        leaf._openDuration = leaf._closeDuration = 1.3f;
        leaf._openDelay = leaf._closeDelay = 0.15f; // until the air has come
        leaf._openEase = leaf._closeEase = Ease::InOutSine;
    }
    return group;
}

// They swing outwards and up.
static void AddLuggageFlaps(SceneObject& bus, LuggageDoorEnum side, std::vector<LuggageDoorAnimRef>& flaps) {
    const std::string name = "Body/Luggage Flap " + std::string(ToText(side)) + " ";
    // The sign turns with the side, so that the flaps on both sides swing away from the bus.
    const float opened = side == LuggageDoorEnum::Left ? -100.0f : 100.0f; // degrees
    // Ends at the first number without a flap. They must be numbered from 1 without gaps: of 1, 2
    // and 4, the last would be left out.
    for (int number = 1; SceneObject* flap = bus.FindChild(name + std::to_string(number)); ++number) {
        flaps.push_back({number, side, flap, {0.0f, 0.0f, opened}, {}});
    }
}

// Expects a BusController on the root and at least one doorway in the measures, as the sound takes
// its place from the first.
static void AddDoors(const world::Bus& bus) {
    SceneObject& root = *bus.root;
    BusDoorController& doors = root.AddComponent<BusDoorController>();
    const auto& doorways = bus.model->measures.doorways;
    for (std::size_t i = 0; i < doorways.size(); ++i) {
        SceneObject& door = *root.FindChild("Body/" + doorways[i].name);
        // The first doorway in the measures is the front one; any after it counts as rear.
        doors._doorGroups.push_back(MakeDoor(door, i == 0 ? PassengerDoorID::Front : PassengerDoorID::Rear));
    }
    BusController& controller = *root.GetComponent<BusController>();
    controller._busDoorController = &doors;
    AddLuggageFlaps(root, LuggageDoorEnum::Left, controller._luggageDoors);
    AddLuggageFlaps(root, LuggageDoorEnum::Right, controller._luggageDoors);
    AudioSource& sound = AddBusPart<AudioSource>(root, busHolder::controllers, "Door Sound");
    // Beside the front doorway, whose back edge gives the place along the bus.
    sound.GetObject().SetLocalPosition({-1.2f, 1.5f, doorways.front().back});
    sound.spatialBlend = 1.0f;
    sound.volume = 0.7f;
    sound.group = "Master/Vehicle/Cab";
    controller._doorAudioSource = &sound;
    controller._doorOpenAudio = Resources::Load<AudioClip>("Sounds/Bus/Door Open");
    controller._doorCloseAudio = Resources::Load<AudioClip>("Sounds/Bus/Door Close");
}

static void AddPassengerSide(const world::Bus& bus) {
    SceneObject& passengers = GetOrCreateChild(*bus.root, "Passengers");
    passengers.GetOrAddComponent<PassengerModuleWrapper>();
    // Raised when the wrapper is there but before the search below, so that a listener can add a
    // bridge of its own to this bus.
    OnPlayerBusMade.Raise(bus);
    // The plain bridge is only a fallback. Added before the event, it could end up beside another
    // one.
    if (!bus.root->GetComponentInChildren<BusPassengerBridgeBase>(true)) { // one with stops and seats
        passengers.AddComponent<BusPassengerBridgeBase>();
    }
    passengers.GetOrAddComponent<PassengerModule>();
}

static void HideDetailsFromOutside(PlayerVehicleManager& bus) {
    using enum CameraAngleEnum;
    const auto inside = std::make_shared<LODData>();
    // The bus's own cabin details, tied to the angles listed next. Orbit, Follow and TopView are
    // not among them.
    inside->detailObjects = {bus.GetObject().FindChild("Body/Cabin Details")};
    inside->_cameraAngles = {Cabin, PassengerView, InteriorCamView, DriverSeatView, GarageCabin, PassengerDoorCam};
    // Replaces the whole list, and needs the manager's camera controller to be set already.
    bus.cameraLODController->_lodDatas = {inside};
}

PlayerVehicleManager& MakePlayerBus(const world::Bus& bus) {
    SceneObject& root = *bus.root;
    // A bus that was handed over inactive stays so at the end.
    const bool wasActive = root.IsActiveSelf();
    root.SetActive(false); // nothing starts before all of it is there
    MakeDrivable(bus);
    PlayerVehicleManager& manager = root.AddComponent<PlayerVehicleManager>();
    manager.model = bus.model;
    // Has to run before the steps below, which use the manager's camera controller and glass
    // reference.
    manager.ConfigureSetup();
    CabinLightManager::Add(bus);
    HideDetailsFromOutside(manager);
    for (const world::BusSlot slot : {world::BusSlot::Windscreen, world::BusSlot::Glass}) {
        // Materials are stored by slot. These two are the ones that GlassReference changes between
        // the views from inside and outside.
        manager.glassReference->glass.push_back(bus.materials[static_cast<std::size_t>(slot)]);
    }
    AddDoors(bus);
    AddPassengerSide(bus);
    // After doors and passengers, so that the objects made for them get the layer too. A child
    // added later has to be given it separately.
    root.SetLayerOfTree(static_cast<int>(foundation::Layer::Player));
    foundation::ChannelListeners::Connect(root); // a ride makes its bus when the scene stands already
    // Uses the controller that MakeDrivable put on the root.
    BusWallSlideInstaller::ConfigurePlayerBus(*root.GetComponent<VehicleController>());
    // Only now, with everything connected, may the parts start.
    root.SetActive(wasActive);
    return manager;
}

} // namespace vehicle
