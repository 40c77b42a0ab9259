#include "game/weatherfx/spray/WheelSplashDriver.h"

#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/traffic/spawning/ActiveAgent.h"

#include <algorithm>

using namespace engine;

namespace weatherfx {

void WheelSplashDriver::Enable() { _isEnabled = VehicleWheelSplash::ShipInBuilds; }

void WheelSplashDriver::Disable() {
    _isEnabled = false;
    VehicleWheelSplash::TierScale = 0.0f;
}

void WheelSplashDriver::Attach(const Ref<SceneObject>& vehicle) {
    if (!VehicleWheelSplash::ShipInBuilds || !vehicle) {
        return;
    }
    const auto found = vehicle->GetComponent<VehicleWheelSplash>();
    const Ref<VehicleWheelSplash> splash = found ? found : Ref(&vehicle->AddComponent<VehicleWheelSplash>());
    if (std::ranges::find(_splashes, splash) == _splashes.end()) {
        _splashes.push_back(splash);
    }
}

void WheelSplashDriver::InstallTraffic() {
    [[maybe_unused]] static const Token listener =
        traffic::TraffciSpawnEvent::OnSpawned.Add([](const traffic::ActiveAgent& agent) {
            if (_isEnabled && agent.obj && agent.obj->GetComponent<ai_vehicles::PhysicsVehicleController>()) {
                Attach(agent.obj);
            }
        });
}

bool WheelSplashDriver::IsInFront(const Camera& camera, const VehicleWheelSplash& splash) {
    const SceneObject& eye = camera.GetObject();
    return Dot(eye.GetForward(), splash.GetObject().GetPosition() - eye.GetPosition()) > 0.0f;
}

float WheelSplashDriver::GetAiCutoff(const Ref<Camera>& camera) {
    const WheelSprayTiers::Tier& tier = VehicleWheelSplash::GetTier();
    if (!camera || tier.aiMaxVehicles < 1) {
        return -1.0f;
    }
    std::vector<float> distances;
    for (const Ref<VehicleWheelSplash>& splash : _splashes) {
        if (splash && splash->IsActiveAndEnabled() && splash->IsTraffic() && IsInFront(*camera, *splash)) {
            distances.push_back(Distance(camera->GetObject().GetPosition(), splash->GetObject().GetPosition()));
        }
    }
    std::erase_if(distances, [&tier](float distance) { return distance > tier.aiDistance; });
    const auto most = static_cast<std::size_t>(tier.aiMaxVehicles);
    if (distances.size() <= most) {
        return tier.aiDistance;
    }
    std::ranges::sort(distances);
    return distances[most - 1];
}

void WheelSplashDriver::Tick() {
    const Ref<WheelSprayTiers> asset = VehicleWheelSplash::ShipInBuilds ? WheelSprayTiers::GetActive() : nullptr;
    if (!asset) {
        return;
    }
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    const Ref<Camera> camera = sky ? sky->GetTargetCamera() : nullptr;
    const float night = ShaderGlobals::Get().GetFloat("_NightAmount");
    VehicleWheelSplash::LightAlpha = Lerp(1.0f, asset->nightAlphaScale, night);
    std::erase(_splashes, nullptr);
    const float cutoff = GetAiCutoff(camera);
    const Vector3 eye = camera ? camera->GetObject().GetPosition() : Vector3::Zero();
    for (const Ref<VehicleWheelSplash>& splash : _splashes) {
        if (splash->IsActiveAndEnabled()) {
            const bool isNear =
                camera && IsInFront(*camera, *splash) && Distance(eye, splash->GetObject().GetPosition()) <= cutoff;
            splash->Tick(camera ? &eye : nullptr, !splash->IsTraffic() || isNear);
        }
    }
}

} // namespace weatherfx
