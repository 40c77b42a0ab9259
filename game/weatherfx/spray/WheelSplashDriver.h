#pragma once
// WheelSplashDriver: gives wheel spray to the player's bus and to traffic, and lets those spray whom one sees best.

#include "engine/render/Camera.h"
#include "game/weatherfx/spray/VehicleWheelSplash.h"

namespace weatherfx {

class WheelSplashDriver {
public:
    static void Enable();
    static void Disable(); // all fall silent
    static void Tick();
    static void Attach(const engine::Ref<engine::SceneObject>& vehicle);
    // From now on traffic gets it, too, when it comes onto the road.
    static void InstallTraffic();

    // How far from the eye traffic may spray: there are no more than the quality allows. Below 0 none does.
    static float GetAiCutoff(const engine::Ref<engine::Camera>& camera);

private:
    static bool IsInFront(const engine::Camera& camera, const VehicleWheelSplash& splash);

    static inline std::vector<engine::Ref<VehicleWheelSplash>> _splashes;
    static inline bool _isEnabled = false;
};

} // namespace weatherfx
