#include "game/sky/SkyWeatherSystem.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/sky/PlainSky.h"
#include "game/sky/TimeSettings.h"
#include "game/sky/clouds/CloudVarietyModule.h"
#include "game/sky/clouds/ContrailModule.h"
#include "game/sky/passes/SkyWeatherPasses.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

namespace sky {

using engine::Ref;
using engine::Resources;

COMPONENT_CODE(SkyWeatherSystem)

SkyWeatherSystem& AddSky(engine::SceneObject& object, const SkyStart& start) {
    const bool isActive = object.IsActiveSelf();
    object.SetActive(false); // until all is set
    auto& system = object.AddComponent<SkyWeatherSystem>();
    system.startHour = start.hour;
    system.startWeather = start.weather;
    object.AddComponent<CloudVarietyModule>();
    object.AddComponent<ContrailModule>();
    object.AddComponent<SkyWeatherCloudsFeature>();
    object.AddComponent<SkyWeatherFogFeature>();
    object.AddComponent<SkyWeatherLensRainFeature>();
    object.AddComponent<SkyWeatherSunFlareFeature>();
    object.SetActive(isActive);
    return system;
}

// What a scene doesn't set itself stands in content/Sky.
static void ReadContent(SkyWeatherSystem& system) {
    static constexpr const char* tiers[] = {"Low", "Mid", "High", "Ultra"};
    if (const Ref<TimeSettings> settings = Resources::Load<TimeSettings>("Sky/Time")) {
        settings->ApplyTo(system.time);
    }
    system.time.SetFixedSunHours(5.5f, 19.0f); // whatever the date, lamps and timetables go by them
    system.time.hour = system.startHour;
    const auto weather = Resources::Load<WeatherType>("Sky/Weather/" + system.startWeather);
    const auto profile = Resources::Load<SkyProfile>("Sky/Profile");
    if (!profile || !weather) {
        static bool isTold = false;
        if (!std::exchange(isTold, true)) {
            engine::Log::Error("Some of content/Sky is missing: the sky is a plain one.");
        }
    }
    system.weather.weatherTypes = {weather ? weather : &GetPlainWeather()};
    system.sky.profile = profile ? profile : &GetPlainSky();
    for (std::size_t i = 0; i < std::size(tiers); ++i) {
        system.quality.tiers[i] = Resources::Load<QualityTier>(std::string("Sky/Quality/") + tiers[i]);
    }
    system.quality.cpuTimingFallback = true;
    system.quality.budgetDegrade = !engine::Window::IsHeadless(); // nobody waits for pictures that are only saved
    system.quality.gpuFrameBudgetMs = 28.0f;                      // below 36 pictures a second the sky does with less
    system.quality.tierSource = TierSource::Override;             // the player has chosen it
    system.quality.overrideTier = static_cast<int>(foundation::SettingsSaveData::Instance()->graphicsSaveData.Preset);
}

Ref<engine::Camera> SkyWeatherSystem::GetTargetCamera() const {
    return targetCamera ? targetCamera : engine::Camera::GetMain();
}

void SkyWeatherSystem::SetMaxDeltaTime(float seconds) { _maxDeltaTime = std::max(seconds, 0.0f); }

void SkyWeatherSystem::SetSlowUpdateInterval(int frames) { _slowUpdateInterval = engine::Clamp(frames, 1, 8); }

void SkyWeatherSystem::WhenEnabled() {
    Active = this;
    Initialize();
    engine::Device::OnLowMemory.Add(this, &SkyWeatherSystem::HandleLowMemory);
    SkyWeatherEvents::SystemEnabled.Raise(*this);
    Refresh(); // whichever scene was there before had a light of its own
}

void SkyWeatherSystem::WhenDisabled() {
    engine::Device::OnLowMemory.Remove(this, &SkyWeatherSystem::HandleLowMemory);
    Shutdown();
    SkyWeatherEvents::SystemDisabled.Raise(*this);
    if (Active == this) {
        Active = nullptr;
    }
}

void SkyWeatherSystem::Initialize() {
    ReadContent(*this);
    ShaderGlobals::MarkAllDirty();
    for (ISkyWeatherModule* driver : GetDrivers()) {
        driver->Initialize(*this);
    }
    weather.OnWeatherChanged.Add(this, &SkyWeatherSystem::HandleWeatherChanged);
    weather.OnTransitionCompleted.Add(this, &SkyWeatherSystem::HandleTransitionCompleted);
    quality.OnTierChanged.Add(this, &SkyWeatherSystem::HandleTierChanged);
    TakeInterval(quality.GetCurrent());
    InvalidateAll();
    _isInitialized = true;
    for (const Ref<SkyWeatherModule>& module : std::vector(_modules)) {
        if (module && module->GetSystem() != this) {
            module->Initialize(*this);
        }
    }
}

void SkyWeatherSystem::Shutdown() {
    _isInitialized = false;
    weather.OnWeatherChanged.Remove(this, &SkyWeatherSystem::HandleWeatherChanged);
    weather.OnTransitionCompleted.Remove(this, &SkyWeatherSystem::HandleTransitionCompleted);
    quality.OnTierChanged.Remove(this, &SkyWeatherSystem::HandleTierChanged);
    for (const Ref<SkyWeatherModule>& module : std::vector(_modules) | std::views::reverse) {
        if (module && module->GetSystem() == this) {
            module->Shutdown();
        }
    }
    for (ISkyWeatherModule* driver : GetDrivers() | std::views::reverse) {
        driver->Shutdown();
    }
}

void SkyWeatherSystem::EachFrame() {
    Tick(useUnscaledTime ? engine::Time::GetUnscaledDelta() : engine::Time::GetDelta());
}

// Whoever sets the clock between two ticks sees the sky of that hour at once.
bool SkyWeatherSystem::FindSlowUpdateDue() const {
    constexpr float jump = 0.01f; // hours; a clock that runs moves far less in a frame
    const bool isQuiet = _slowUpdateInterval > 1 && !_isSlowUpdateForced && _lastDeltaTime != 0.0f &&
                         std::fabs(time.hour - _lastTickHour) < jump && time.day == _lastTickDay;
    return !isQuiet || engine::Time::GetFrameCount() % _slowUpdateInterval == 0;
}

void SkyWeatherSystem::Tick(float deltaTime) {
    if (!_isInitialized) {
        return;
    }
    const float longest = _maxDeltaTime > 0.0f ? _maxDeltaTime : engine::infinity;
    _lastDeltaTime = engine::Clamp(deltaTime, 0.0f, longest);
    Active = Active ? Active : this;
    _isSlowUpdateDue = FindSlowUpdateDue();
    _isSlowUpdateForced = false;
    for (ISkyWeatherModule* driver : GetDrivers()) {
        driver->Tick(_lastDeltaTime);
        if (driver == &time) {
            _lastTickHour = time.hour;
            _lastTickDay = time.day;
        }
    }
    TickModules(_lastDeltaTime);
    _lastPublishedPropertyCount = ShaderGlobals::Publish();
}

// A module that joins meanwhile ticks from the next time on, and one that leaves ticks no more.
void SkyWeatherSystem::TickModules(float deltaTime) {
    if (_modules.empty()) {
        return;
    }
    for (const Ref<SkyWeatherModule>& module : std::vector(_modules)) {
        if (module && module->GetSystem() == this) {
            module->Tick(deltaTime);
        }
    }
}

void SkyWeatherSystem::InvalidateAll() { _isSlowUpdateForced = true; }

void SkyWeatherSystem::Refresh() {
    InvalidateAll();
    Tick(0.0f);
}

void SkyWeatherSystem::SnapToCurrentWeather() {
    if (!_isInitialized) {
        return;
    }
    weather.SnapToTarget();
    fog.atmosphere.Snap();
    Refresh();
    for (const Ref<SkyWeatherModule>& module : std::vector(_modules)) {
        if (module) {
            module->HandleSnap();
        }
    }
}

void SkyWeatherSystem::RegisterModule(SkyWeatherModule& module) {
    const Ref<SkyWeatherModule> added(&module);
    if (std::ranges::find(_modules, added) != _modules.end()) {
        return;
    }
    std::erase(_modules, nullptr);
    const auto place = std::ranges::find_if(_modules, [&](const auto& other) { return other->order > module.order; });
    _modules.insert(place, added);
    module.SetOwner(this);
    if (_isInitialized) {
        module.Initialize(*this);
    }
}

void SkyWeatherSystem::UnregisterModule(SkyWeatherModule& module) {
    if (std::erase(_modules, Ref<SkyWeatherModule>(&module)) == 0) {
        return;
    }
    if (module.GetOwner() == this) {
        module.SetOwner(nullptr);
    }
    if (module.GetSystem() == this) {
        module.Shutdown();
    }
}

void SkyWeatherSystem::TakeInterval(const Ref<QualityTier>& tier) {
    if (tier && tier->slowUpdateInterval > 0) {
        SetSlowUpdateInterval(tier->slowUpdateInterval);
    }
}

void SkyWeatherSystem::HandleTierChanged(Ref<QualityTier> tier, int tierIndex) {
    TakeInterval(tier);
    InvalidateAll();
    for (const Ref<SkyWeatherModule>& module : std::vector(_modules)) {
        if (module && tier) {
            module->HandleTierChanged(*tier, tierIndex);
        }
    }
}

void SkyWeatherSystem::HandleLowMemory() {
    SkyWeatherCloudsFeature::RequestReleaseTargets();
    for (const Ref<SkyWeatherModule>& module : std::vector(_modules)) {
        if (module) {
            module->HandleLowMemory();
        }
    }
}

void SkyWeatherSystem::WhenPaused(bool isPaused) {
    for (const Ref<SkyWeatherModule>& module : std::vector(_modules)) {
        if (module) {
            module->HandleApplicationPause(isPaused);
        }
    }
    if (!isPaused) {
        InvalidateAll();
    }
}

void SkyWeatherSystem::SetInteriorBox(const engine::Matrix4x4& worldToBox, engine::Vector3 halfExtents) {
    engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    globals.SetMatrix("_SW_CabinWorldToLocal", worldToBox);
    globals.SetVector("_SW_CabinHalf", engine::Vector4{halfExtents.x, halfExtents.y, halfExtents.z, 1});
}

void SkyWeatherSystem::ClearInteriorBox() {
    engine::ShaderGlobals::Get().SetVector("_SW_CabinHalf", engine::Vector4{});
}

} // namespace sky
