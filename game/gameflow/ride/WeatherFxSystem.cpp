#include "game/gameflow/ride/WeatherFxSystem.h"

#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/loading/RideLoadGuard.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/vehicle/GlassReference.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/wipers/WiperRotation.h"
#include "game/weatherfx/glass/WindshieldRainRig.h"
#include "game/weatherfx/reflections/ScreenSpaceReflections.h"
#include "game/weatherfx/reflections/WetMirror.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(WeatherFxSystem)

void WeatherFxSystem::Bind() { GetObject().AddChild("Wet Mirror").AddComponent<weatherfx::WetMirror>(); }

// Who has his wipers on thinks of a windscreen, not of a camera.
static bool AreWipersOn(const Ref<SceneObject>& bus) {
    const auto vehicle = bus ? bus->GetComponent<vehicle::PlayerVehicleManager>() : nullptr;
    return vehicle && vehicle->wiperReference && vehicle->wiperReference->IsOn();
}

void WeatherFxSystem::Tick() {
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    const auto view = cameras::SimCameraLegacyBridge::ToSim(GetRide().rideCamera->GetCurrentCameraAngle());
    const bool isInside = cameras::IsInside(view);
    if (bus && bus != _bus) {
        weatherfx::WindshieldRainRig::Install(*bus);
    }
    if (bus && (bus != _bus || isInside != sky::SkyWeatherSystem::InteriorView)) {
        weatherfx::VehicleGlassSsr::SetPlayerInterior(bus->GetComponentInChildren<vehicle::GlassReference>()->glass,
                                                      isInside);
    }
    _bus = bus;
    sky::SkyWeatherSystem::InteriorView = isInside;
    sky::PrecipitationDriver::LensRainAllowedByUser =
        !foundation::SettingsSaveData::Instance()->graphicsSaveData.isLensRainOff && !AreWipersOn(bus) &&
        RideLoadGuard::GetSafeLevel() == 0;
}

} // namespace gameflow
