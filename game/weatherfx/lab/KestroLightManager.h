#pragma once
// KestroLightManager: grades the picture of a scene by the hour, as a KestroLightProfile says, and switches its lamps.
// It works five times a second.

#include "engine/assets/DataAsset.h"
#include "engine/maths/Curve.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/device/PostFxTierController.h"

#include <memory>
#include <vector>

namespace weatherfx {

class KestroLightProfile : public engine::DataAsset {
    DATA_ASSET(KestroLightProfile, DataAsset)

public:
    KestroLightProfile();

    // By the hour.
    engine::Curve postExposure; // stops
    engine::Curve saturation;   // per cent more
    engine::Curve contrast;
    engine::Curve bloomIntensity;
    engine::Curve bloomThreshold;
    engine::Curve vignetteIntensity;
    engine::Curve shadowDistance; // metres
    // By the share of the day.
    engine::Gradient colorFilter;
    engine::Gradient liftColor; // of what is dark
    engine::Gradient gainColor; // of what is bright
    float vehicleHeadlightsOnHour = 18.5f;
    float vehicleHeadlightsOffHour = 6.5f;
    float streetlightsOnHour = 18.0f;
    float streetlightsOffHour = 6.5f;
    std::string wetnessShaderProperty = "_GlobalWetness";
    float wetnessOnRainStrength = 1.0f;
    float wetnessTransitionSpeed = 0.5f; // a second

    FIELDS(postExposure, saturation, contrast, bloomIntensity, bloomThreshold, vignetteIntensity, shadowDistance,
           colorFilter, liftColor, gainColor, vehicleHeadlightsOnHour, vehicleHeadlightsOffHour, streetlightsOnHour,
           streetlightsOffHour, wetnessShaderProperty, wetnessOnRainStrength, wetnessTransitionSpeed)
};

// Lamps of one vehicle.
class KestroVehicleLights : public engine::Component {
    COMPONENT(KestroVehicleLights, Component)

public:
    std::vector<engine::Ref<engine::Light>> headlights;
    std::vector<engine::Ref<engine::MeshRenderer>> headlightGlowRenderers;
    std::vector<engine::Ref<engine::MeshRenderer>> tailLightRenderers;
    float headlightIntensity = 2.5f;
    engine::Color headlightColor{1, 0.95f, 0.85f, 1};
    engine::Color headlightEmission{1.5f, 1.4f, 1.1f, 1};
    engine::Color tailLightEmission{1, 0.05f, 0.05f, 1};
    std::string emissionProperty = "_EmissionColor";
    FIELDS(headlights, headlightGlowRenderers, tailLightRenderers, headlightIntensity, headlightColor,
           headlightEmission, tailLightEmission, emissionProperty)

    void SetOn(bool on);
    bool IsOn() const { return _on; }

private:
    void WhenStarted();

    bool _on = false;
};

class KestroLightManager : public engine::Component {
    COMPONENT(KestroLightManager, Component)

public:
    static constexpr int executionOrder = 1000;
    static inline engine::Ref<KestroLightManager> Instance;

    engine::Ref<KestroLightProfile> profile;
    float updateInterval = 0.2f; // seconds
    bool useEnvironmentTime = true;
    float manualHour = 12.0f; // without a sky
    bool driveBloom = true;
    bool driveShadowDistance = true;
    bool driveWetness = true;
    std::vector<engine::Ref<KestroVehicleLights>> vehicleLights;
    std::vector<engine::Ref<engine::Light>> streetlights;
    engine::Ref<engine::SceneObject> extraEffectObject; // for good qualities only
    foundation::QualityPreset minTierForExtraEffect = foundation::QualityPreset::High;
    FIELDS(profile, updateInterval, useEnvironmentTime, manualHour, driveBloom, driveShadowDistance, driveWetness,
           vehicleLights, streetlights, extraEffectObject, minTierForExtraEffect)

    float GetCurrentHour() const { return _currentHour; }
    bool IsNight() const { return _currentHour >= 19.0f || _currentHour < 6.0f; }
    float GetCurrentWetness() const { return _wetness; }
    void SetProfile(std::shared_ptr<foundation::PostFxProfile> postFxProfile);

    // From one hour to another, also over midnight; never when both are the same.
    static bool IsWithin(float hour, float on, float off);

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void Grade();
    void DriveBloom();
    void DriveWetness();
    void SwitchLamps();
    void Draw(engine::RenderContext& context);

    std::shared_ptr<foundation::PostFxProfile> _postFxProfile;
    std::shared_ptr<engine::Material> _grading;
    engine::Ref<engine::Camera> _camera;
    float _timer = 0.0f;
    float _currentHour = 12.0f;
    float _wetness = 0.0f;
    float _bloomBefore = -1.0f; // while somebody else drives it
    bool _vehicleLightsOn = false;
    bool _streetlightsOn = false;
};

} // namespace weatherfx
