#include "game/weatherfx/glass/WindshieldRainRig.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/device/RenderFeatureGate.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/weatherfx/glass/WindshieldRainProfiles.h"
#include "game/world/dressing/Roof.h"

#include <array>

using namespace engine;
using foundation::QualityPreset;

namespace weatherfx {

COMPONENT_CODE(WindshieldRainRig)

namespace {

QualityPreset GetPreset() { return foundation::SettingsSaveData::Instance()->graphicsSaveData.Preset; }

constexpr float fullRain = 0.7f;                        // of the sky: more makes no difference
constexpr float soakedAfter = 8.0f, driedAfter = 20.0f; // seconds
constexpr float sideTile = 2.0f;                        // metres of window, after which drops repeat

// Leads drops astray on their way.
const std::shared_ptr<const Picture>& GetTurbulence() {
    static const std::shared_ptr<const Picture> picture = [] {
        constexpr int size = 64, period = 8;
        Picture noise = Picture::Filled(size, size, Color::Black());
        for (int i = 0; i < size * size; ++i) {
            const Vector2 place = Vector2{static_cast<float>(i % size), static_cast<float>(i / size)} *
                                  (static_cast<float>(period) / static_cast<float>(size));
            noise.SetPixel(i % size, i / size, {SmoothNoise(place, 1, period), SmoothNoise(place, 2, period), 0, 1});
        }
        return std::make_shared<const Picture>(std::move(noise));
    }();
    return picture;
}

MobileRainSimulation::Settings MakeSettings(Vector2 plane, MobileRainWiperMask::Resolution grid) {
    MobileRainSimulation::Settings settings;
    settings.plane = plane;
    settings.m_GridDimensions = grid;
    settings.m_MaxDropletsInCell = 8;
    settings.m_SpawnRate = 1000.0f;
    settings.m_DensityRandomness = 0.62f;
    settings.m_MaxDropletRadius = 0.5f;
    settings.m_MinDropletRadius = 0.2f;
    settings.m_SizeRandomness = 0.55f;
    settings.m_TurbulanceTexture = GetTurbulence();
    settings.m_TurbulanceScale = {4, 4};
    settings.m_TurbulanceSpeedImpactMultiplier = 10.0f;
    settings.m_EnableDropsInfluence = true;
    settings.m_DropsInfluenceDistance = 0.55f;
    settings.m_DropsInfluenceProportion = 0.35f;
    settings.m_DropsInfluenceAddition = 0.25f;
    return settings;
}

MobileWindshieldRain& AddRain(SceneObject& pane, const MobileRainSimulation::Settings& settings,
                              MobileRainWiperMask::Resolution resolution, const Ref<SceneObject>& bus) {
    auto& rain = pane.AddComponent<MobileWindshieldRain>();
    rain.settings = settings;
    rain.m_Resolution = resolution;
    rain.m_ShapeRandomness = 0.42f;
    rain.SetUpdateInterval(GetPreset() <= QualityPreset::Mid ? 1.0f / 15.0f : 0.033f);
    auto& acceleration = pane.AddComponent<MobileDropletsAcceleration>();
    acceleration.m_GravityForce = {0, -4, 0};
    acceleration.m_AccelerationScale = 0.5f;
    acceleration.m_AddVelocityFactor = 1.0f;
    acceleration.m_VelocitySource = bus;
    return rain;
}

std::shared_ptr<Material> GetMaterial(const Ref<SceneObject>& pane) {
    const auto renderer = pane ? pane->GetComponent<MeshRenderer>() : nullptr;
    return renderer && !renderer->materials.empty() ? renderer->materials.front() : nullptr;
}

} // namespace

bool WindshieldRainRig::IsAllowed() { return GetPreset() > QualityPreset::Low; }

Ref<WindshieldRainRig> WindshieldRainRig::Install(SceneObject& bus) {
    using foundation::DeviceCategory;
    using foundation::RenderFeatureGate;
    if (foundation::SettingsSaveData::Instance()->graphicsSaveData.SavedDeviceCategory <= DeviceCategory::Low ||
        !RenderFeatureGate::IsWindshieldRainEnabled() || RenderFeatureGate::IsOnCrashingDevice()) {
        return nullptr;
    }
    const auto profile = WindshieldRainProfiles::Find(bus);
    if (!profile) {
        Log::Info("[WindshieldRainRig] '" + bus.GetName() + "' has no windscreen; windshield rain off.");
        return nullptr;
    }
    Ref<WindshieldRainRig> rig = bus.GetComponent<WindshieldRainRig>();
    rig = rig ? rig : Ref(&bus.AddComponent<WindshieldRainRig>());
    rig->_windscreen = bus.FindChild(profile->windshieldPath);
    return rig;
}

// From inside, or by whoever stands before the bus.
bool WindshieldRainRig::IsSeen() const {
    constexpr float farthest = 25.0f; // metres; beyond that nobody sees a drop
    const Ref<Camera> camera = Camera::GetMain();
    if (sky::SkyWeatherSystem::InteriorView || !camera) {
        return sky::SkyWeatherSystem::InteriorView;
    }
    const Vector3 away = camera->GetObject().GetPosition() - GetObject().GetPosition();
    return away.Length() < farthest && Dot(away, GetObject().GetForward()) > 0.0f;
}

void WindshieldRainRig::EachFrame() {
    constexpr float stateCheckInterval = 0.5f;
    float falling = 0.0f;
    sky::WeatherBridge::TryGetRain(falling);
    falling = Clamp01(falling / fullRain);
    if (_rain) {
        const float open = world::Roof::KeepsDry(_windscreen->TransformPoint({0, 2, 5})) ? 0.0f : falling;
        _shown = falling > 0.0f ? 1.0f : _shown - Time::GetDelta() / driedAfter;
        RainOn(*_rain, open);
        RainOn(*_sideRain, open);
    }
    _timer += Time::GetDelta();
    if (_timer < stateCheckInterval) {
        return;
    }
    _timer = 0.0f;
    const bool isSeen = IsSeen();
    if (_rain && (_shown <= 0.0f || !IsAllowed())) {
        TearDown();
    } else if (!_rain && isSeen && falling > 0.0f && IsAllowed()) {
        Build();
    } else if (_rain) {
        _rain->GetObject().SetActive(isSeen);
        _sideRain->GetObject().SetActive(isSeen);
    }
}

void WindshieldRainRig::RainOn(MobileWindshieldRain& pane, float falling) const {
    const float most = &pane == _rain.Get() ? 0.5f : 0.1f; // less on the sides
    pane.settings.m_SpawnAmount = most * falling;
    pane.filmRate = falling > 0.0f ? falling / 2.5f : -1.0f / driedAfter;
    pane.m_RainMaterial->values.SetFloat("_RainStrength", Clamp01(_shown));
}

void WindshieldRainRig::Build() {
    SceneObject& bus = GetObject();
    const auto profile = WindshieldRainProfiles::Find(bus);
    constexpr std::array widths{512, 512, 768, 1024}; // texels, by quality
    const int width = widths[static_cast<std::size_t>(GetPreset())];
    const auto resolution = WindshieldRainProfiles::Limit(profile->resolution, width);
    const Vector2 plane{profile->planeWidth, profile->planeHeight};

    SceneObject& pane = bus.AddChild("WindshieldRain");
    pane.SetLocalPosition(profile->rigLocalPosition);
    _rain = &AddRain(pane, MakeSettings(plane, profile->gridDimensions), resolution, &bus);
    _rain->m_RainMaterial = GetMaterial(_windscreen);
    const Vector3 corner = _windscreen->InverseTransformPoint(pane.GetPosition());
    _rain->m_RainMaterial->values.SetVector(
        "_RainPlane", Vector4{corner.x - 0.5f * plane.x, corner.y - 0.5f * plane.y, 1.0f / plane.x, 1.0f / plane.y});
    auto& wipers = pane.AddComponent<MobileWipers>();
    wipers.rainScript = _rain;
    for (const WindshieldRainProfiles::Blade& blade : profile->blades) {
        const Ref<SceneObject> arm = bus.FindChild(blade.path);
        const auto mark = [&arm](const char* name, Vector3 place) {
            const Ref<SceneObject> found = arm->FindChild(name);
            SceneObject& marker = found ? *found : arm->AddChild(name);
            marker.SetLocalPosition(place);
            return Ref(&marker);
        };
        wipers.wipers.push_back({arm, mark("WiperStart", blade.innerLocal), mark("WiperEnd", blade.tipLocal)});
    }
    _rain->m_WipersScript = &wipers;

    SceneObject& side = bus.AddChild("SideGlassRain");
    side.SetLocalRotation(Quaternion::LookRotation(Vector3::Left()));
    _sideRain = &AddRain(side, MakeSettings({sideTile, sideTile}, {36, 36}), {width / 2, width / 2}, &bus);
    _sideRain->m_RainMaterial = GetMaterial(bus.FindChild("Body/Window Right 1"));
    _sideRain->m_RainMaterial->values.SetFloat("_ProjectTile", sideTile);
    _shown = 1.0f;
    for (MobileWindshieldRain* each : {_rain.Get(), _sideRain.Get()}) {
        RainOn(*each, 1.0f);
        each->rainedBefore = soakedAfter * ShaderGlobals::Get().GetFloat("_RainAmount");
    }
}

void WindshieldRainRig::TearDown() {
    for (Ref<MobileWindshieldRain>* pane : {&_rain, &_sideRain}) {
        if (*pane) {
            (*pane)->m_RainMaterial->values.SetFloat("_RainStrength", 0.0f);
            (*pane)->m_RainMaterial->values.Remove("_HeightMap");
            (*pane)->GetObject().Destroy();
            *pane = nullptr;
        }
    }
}

} // namespace weatherfx
