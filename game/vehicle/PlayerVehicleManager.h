#pragma once
// PlayerVehicleManager: the player's bus as the rest of the game knows it. Everything that belongs to the bus hangs
// below its object and is reached through here.

#include "engine/vehicle/VehicleController.h"
#include "game/vehicle/PowertrainValues.h"

namespace world {
struct BusModel;
}

namespace vehicle {

class BusController;
class CameraAngles;
class GlassReference;
class MirrorRefereces;
class PassengerModule;
class PlayerCollisionCounter;
class TruckAudioComponent;
class VehicleCameraLODController;
class VehicleCollisionHandler;
class WiperReference;

// The objects that hold the parts of a player's bus. Code that adds a part of its own finds its place with AddBusPart.
namespace busHolder {
inline constexpr const char* controllers = "Controllers";
inline constexpr const char* dataContainers = "Data Containers";
inline constexpr const char* lightManagers = "Light Managers";
} // namespace busHolder

class PlayerVehicleManager : public engine::Component {
    COMPONENT(PlayerVehicleManager, Component)

public:
    engine::Ref<CameraAngles> cameraAngles;
    engine::Ref<BusController> busController;
    engine::Ref<PlayerCollisionCounter> playerCollisionCounter;
    engine::Ref<VehicleCameraLODController> cameraLODController;
    engine::Ref<VehicleCollisionHandler> vehicleCollisionHandler;
    engine::Ref<WiperReference> wiperReference;
    engine::Ref<GlassReference> glassReference;
    engine::Ref<MirrorRefereces> mirrorReference;
    engine::Ref<TruckAudioComponent> truckAudioComponent;
    engine::Ref<engine::SceneObject> steeringWheel; // its model
    const world::BusModel* model = nullptr;         // its shape, seats included; made at run time

    // The range of the setting for the steering wheel on the screen.
    float minSteeringSensitivity = 100.0f;
    float maxSteeringSensitivity = 360.0f;

    FIELDS(cameraAngles, busController, playerCollisionCounter, cameraLODController, vehicleCollisionHandler,
           wiperReference, glassReference, mirrorReference, truckAudioComponent, steeringWheel, minSteeringSensitivity,
           maxSteeringSensitivity)

    // Found on the same object when it isn't set.
    engine::Ref<engine::VehicleController> GetPhysicsController();
    // What belongs to its passengers; none on a bus without them.
    engine::Ref<PassengerModule> GetPassengerModule();

    // Gives the bus its engine, its gearbox and its tank. How full the tank is stays as it is.
    void UpdateTruckValues(const EngineValues& engineValues, const TransmissionValue& transmissionValue,
                           float fuelConsumptionMultiplier, float tankCapacity);

    // For whoever builds a bus: makes the objects of its parts, and finds those that are there.
    void ConfigureSetup();

private:
    void WhenEnabled();
    void WhenDisabled();
    void WhenStarted();
    void SetLampPower(bool powered);
    void PowerLamps() { SetLampPower(true); }
    void UnpowerLamps() { SetLampPower(false); }

    engine::Ref<engine::VehicleController> _physicsController;
    engine::Ref<PassengerModule> _passengerModule;
};

// The component T on the object `name` in one of the holders of a bus; both are made when they are missing.
engine::SceneObject& GetOrCreateChild(engine::SceneObject& parent, const std::string& name);

template <class T>
T& AddBusPart(engine::SceneObject& bus, const char* holder, const char* name) {
    return GetOrCreateChild(GetOrCreateChild(bus, holder), name).template GetOrAddComponent<T>();
}

} // namespace vehicle
