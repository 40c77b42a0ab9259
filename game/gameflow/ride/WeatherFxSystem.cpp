#include "game/gameflow/ride/WeatherFxSystem.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleWheel.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/rendering/PerformanceBootstrap.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/vehicle/GlassReference.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/wipers/WiperRotation.h"
#include "game/weatherfx/glass/WindshieldRainRig.h"
#include "game/weatherfx/reflections/ScreenSpaceReflections.h"
#include "game/weatherfx/reflections/WetMirror.h"
#include "game/weatherfx/skylife/FestiveDressing.h"
#include "game/weatherfx/skylife/FireworkPointSet.h"
#include "game/weatherfx/skylife/FireworksDirector.h"
#include "game/weatherfx/skylife/SkyBirds.h"
#include "game/weatherfx/spray/WheelSplashDriver.h"
#include "game/weatherfx/wet/CollisionRippleManager.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(WeatherFxSystem)

void WeatherFxSystem::Bind() {
    GetObject().AddChild("Wet Mirror").AddComponent<weatherfx::WetMirror>();
    _fireworks = &weatherfx::FireworksDirector::Add(GetObject());
    weatherfx::WheelSplashDriver::InstallTraffic();
}

void WeatherFxSystem::Unbind() {
    rendering::PerformanceBootstrap::SetInteriorView(false);
    sky::SkyWeatherSystem::InteriorView = sky::PrecipitationDriver::LensRainAllowedByUser = false;
}

// Towns celebrate: over them fireworks burst, and lights hang along their streets.
void WeatherFxSystem::TileReady(world::RoadSetData& /*roads*/, world::AssignedTerrainInfo& info) {
    constexpr int points = 40;
    const world::TileDescription* const tile = world::FindTile(info.sceneIndex);
    if (!tile || info.terrainType == world::TerrainType::Highway || !info.sceneRootTransform) {
        return;
    }
    SceneObject& root = *info.sceneRootTransform;
    root.AddChild("Firework Points")
        .AddComponent<weatherfx::FireworkPointSet>()
        .Scatter(points, {800, 800}, {80, 140}, static_cast<std::uint32_t>(info.sceneIndex));
    weatherfx::FestiveDressing::DecorateStreets(root, *world::TileTemplates::GetPlan(tile->name));
}

// The rear wheels do: what the front ones leave, they stir up again.
static void StirPuddles(SceneObject& bus) {
    auto& ripples = bus.AddComponent<weatherfx::CollisionRippleManager>();
    ripples.vehicle = &bus;
    ripples.dropSpacing = 1.6f;
    for (const Ref<VehicleWheel>& wheel : bus.GetComponentsInChildren<VehicleWheel>()) {
        if (!wheel->isSteered) {
            ripples.emitters.emplace_back(&wheel->GetObject());
        }
    }
}

// Running wipers keep drops off the picture, as off a windscreen; but films are made with a camera, whose lens gets
// wet.
static bool IsWindscreenWiped(const Ref<SceneObject>& bus, const Attention& attention) {
    const auto vehicle = bus ? bus->GetComponent<vehicle::PlayerVehicleManager>() : nullptr;
    return vehicle && vehicle->wiperReference && vehicle->wiperReference->IsOn() &&
           !attention.IsTakenBy(Distraction::Cinematic);
}

// Whoever has just come needs a clear look first.
bool WeatherFxSystem::IsLensOpen(const Ref<SceneObject>& bus) {
    constexpr float firstLook = 3.0f; // seconds
    const Ref<BundleSceneLoader> loader = BundleSceneLoader::GetInstance();
    _secondsSeen = loader && loader->IsLoadingScreenOpen() ? 0.0f : _secondsSeen + Time::GetUnscaledDelta();
    return _secondsSeen >= firstLook && !IsWindscreenWiped(bus, *GetRide().attention) &&
           GetRide().weather->GetSafeLevel() == 0 &&
           !foundation::SettingsSaveData::Instance()->graphicsSaveData.isLensRainOff;
}

void WeatherFxSystem::Tick() {
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    const auto view = cameras::SimCameraLegacyBridge::ToSim(GetRide().rideCamera->GetCurrentCameraAngle());
    const bool isInside = cameras::IsInside(view);
    if (bus && bus != _bus) {
        weatherfx::SkyBirds::Install(Camera::GetMain());
        weatherfx::WindshieldRainRig::Install(*bus);
        weatherfx::WheelSplashDriver::Attach(bus);
        StirPuddles(*bus);
    }
    if (bus && (bus != _bus || isInside != sky::SkyWeatherSystem::InteriorView)) {
        weatherfx::VehicleGlassSsr::SetPlayerInterior(bus->GetComponentInChildren<vehicle::GlassReference>()->glass,
                                                      isInside);
    }
    _fireworks->bus = _bus = bus;
    sky::SkyWeatherSystem::InteriorView = isInside;
    rendering::PerformanceBootstrap::SetInteriorView(isInside);
    sky::PrecipitationDriver::LensRainAllowedByUser = IsLensOpen(bus);
}

} // namespace gameflow
