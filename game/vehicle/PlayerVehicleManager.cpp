/*
 * Makes the parts of the player's bus known to each other. ConfigureSetup makes or finds them
 * while the bus is built and keeps references to them. WhenEnabled uses these references to
 * connect the collision events to the counter and the sounds, and WhenDisabled parts them again; a
 * part that isn't set by then gets no events. WhenStarted ties the lamps to the engine, and
 * UpdateTruckValues passes catalogue values on to the VehicleController and the tank.
 */
#include "game/vehicle/PlayerVehicleManager.h"

#include "engine/vehicle/VehicleLights.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/CameraAngles.h"
#include "game/vehicle/GlassReference.h"
#include "game/vehicle/VehicleCameraLODController.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"
#include "game/vehicle/mirrors/MirrorRefereces.h"
#include "game/vehicle/passengers/PassengerModule.h"
#include "game/vehicle/sounds/TruckAudioComponent.h"
#include "game/vehicle/wipers/WiperRotation.h"

using engine::Ref;
using engine::SceneObject;

namespace vehicle {

COMPONENT_CODE(PlayerVehicleManager)

SceneObject& GetOrCreateChild(SceneObject& parent, const std::string& name) {
    // An object that is there already is handed back, so asking twice for the same name doesn't
    // make a second one. AddBusPart relies on this for the holder as well as for the part in it.
    SceneObject* found = parent.FindChild(name);
    return found ? *found : parent.AddChild(name);
}

Ref<engine::VehicleController> PlayerVehicleManager::GetPhysicsController() {
    // Looked up on the first call and kept. An empty result isn't final: the next call looks
    // again.
    if (!_physicsController) {
        _physicsController = GetComponent<engine::VehicleController>();
    }
    return _physicsController;
}

Ref<PassengerModule> PlayerVehicleManager::GetPassengerModule() {
    // Whoever listens to OnPlayerBusMade may add the passengers' side after the other parts, so
    // the search is repeated until it finds one. On a bus without passengers the result stays
    // empty, and callers have to check it.
    if (!_passengerModule) {
        _passengerModule = GetComponentInChildren<PassengerModule>();
    }
    return _passengerModule;
}

void PlayerVehicleManager::UpdateTruckValues(const EngineValues& engineValues,
                                             const TransmissionValue& transmissionValue,
                                             float fuelConsumptionMultiplier, float tankCapacity) {
    // The VehicleController has to be on the bus by now, as it is used unchecked. The tank is
    // optional: without one, the last two values are dropped.
    const Ref<engine::VehicleController> controller = GetPhysicsController();
    engineValues.Apply(controller->engine);
    transmissionValue.Apply(controller->transmission);
    if (const Ref<engine::FuelTank> tank = controller->GetComponent<engine::FuelTank>()) {
        tank->capacity = tankCapacity;
        tank->consumptionMultiplier = fuelConsumptionMultiplier;
    }
}

void PlayerVehicleManager::ConfigureSetup() {
    SceneObject& bus = GetObject();
    // Parts that exist are kept and only missing ones are made, so this also works on a bus that
    // brings some of them along.
    cameraLODController =
        &AddBusPart<VehicleCameraLODController>(bus, busHolder::controllers, "Vehicle LOD Controller");
    cameraAngles = &AddBusPart<CameraAngles>(bus, busHolder::controllers, "Camera Angles");
    playerCollisionCounter =
        &AddBusPart<PlayerCollisionCounter>(bus, busHolder::controllers, "Player Collision Counter");
    glassReference = &AddBusPart<GlassReference>(bus, busHolder::controllers, "Glass Reference");
    busController = &bus.GetOrAddComponent<BusController>();
    vehicleCollisionHandler = &bus.GetOrAddComponent<VehicleCollisionHandler>();
    wiperReference = &WiperReference::Add(bus);
    mirrorReference = &MirrorRefereces::Add(bus);
    // The sounds and the steering wheel are only looked for, not made. They must be on the bus
    // before this call, or their references stay empty.
    truckAudioComponent = bus.GetComponent<TruckAudioComponent>();
    steeringWheel = bus.FindChild("Body/Steering Wheel");
    // Only the holder itself is wanted here, for lights that are added later through its name, so
    // the result isn't kept.
    GetOrCreateChild(bus, busHolder::lightManagers);
}

void PlayerVehicleManager::WhenEnabled() {
    if (!vehicleCollisionHandler) {
        return;
    }
    VehicleCollisionHandler& collisions = *vehicleCollisionHandler;
    // The counter doesn't listen for the end of a touch: LastingHits goes by the time since the
    // last touch. It does need the touches that last, as each of them renews that time.
    if (playerCollisionCounter) {
        PlayerCollisionCounter* counter = &*playerCollisionCounter;
        collisions.OnCollisionEnterHandler.Add(counter, &PlayerCollisionCounter::HandleOnCollisionEnter);
        collisions.OnCollisionStayHandler.Add(counter, &PlayerCollisionCounter::HandleOnCollisionStay);
    }
    if (truckAudioComponent) {
        TruckAudioComponent* sounds = &*truckAudioComponent;
        collisions.OnCollisionEnterHandler.Add(sounds, &TruckAudioComponent::HandleOnCollisionEnter);
        collisions.OnCollisionStayHandler.Add(sounds, &TruckAudioComponent::HandleOnCollisionStay);
        collisions.OnCollisionExitHandler.Add(sounds, &TruckAudioComponent::HandleOnCollisionExit);
    }
}

// Mirrors WhenEnabled. A handler added there needs its Remove here with the same object and
// method, or it would go on being called while this component is disabled.
void PlayerVehicleManager::WhenDisabled() {
    if (!vehicleCollisionHandler) {
        return;
    }
    VehicleCollisionHandler& collisions = *vehicleCollisionHandler;
    if (playerCollisionCounter) {
        PlayerCollisionCounter* counter = &*playerCollisionCounter;
        collisions.OnCollisionEnterHandler.Remove(counter, &PlayerCollisionCounter::HandleOnCollisionEnter);
        collisions.OnCollisionStayHandler.Remove(counter, &PlayerCollisionCounter::HandleOnCollisionStay);
    }
    if (truckAudioComponent) {
        TruckAudioComponent* sounds = &*truckAudioComponent;
        collisions.OnCollisionEnterHandler.Remove(sounds, &TruckAudioComponent::HandleOnCollisionEnter);
        collisions.OnCollisionStayHandler.Remove(sounds, &TruckAudioComponent::HandleOnCollisionStay);
        collisions.OnCollisionExitHandler.Remove(sounds, &TruckAudioComponent::HandleOnCollisionExit);
    }
}

void PlayerVehicleManager::WhenStarted() {
    engine::VehicleEngine& engine = GetPhysicsController()->engine;
    engine.OnStarted.Add(this, &PlayerVehicleManager::PowerLamps);
    engine.OnStopped.Add(this, &PlayerVehicleManager::UnpowerLamps);
    // The two events tell only of later changes, so the lamps are set once to the present state.
    // If the ignition is off at this point, they begin without power.
    SetLampPower(engine.IsIgnitionOn());
    if (const Ref<engine::VehicleLights> lights = GetComponent<engine::VehicleLights>()) {
        lights->idleLevel = 0.25f;
    }
}

void PlayerVehicleManager::SetLampPower(bool powered) {
    const Ref<engine::VehicleLights> lights = GetComponent<engine::VehicleLights>();
    if (!lights) {
        return;
    }
    // Only these four groups depend on the engine here; a bus without VehicleLights is left as it
    // is.
    for (engine::LightGroup* group :
         {&lights->brakeLights, &lights->reverseLights, &lights->lowBeams, &lights->highBeams}) {
        group->SetPowered(powered);
    }
}

} // namespace vehicle
