#include "game/sky/SkyWeatherModule.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/sky/SkyWeatherSystem.h"

#include <utility>

namespace sky {

COMPONENT_CODE(SkyWeatherModule)

void SkyWeatherModule::SetMinimumTier(int tier) { _minimumTier = engine::Clamp(tier, 0, 3); }

void SkyWeatherModule::SetTickStride(int frames) { _tickStride = engine::Clamp(frames, 1, 30); }

void SkyWeatherModule::SetOwner(SkyWeatherSystem* owner) { _owner = owner; }

void SkyWeatherModule::WhenEnabled() {
    auto system = GetComponentInParents<SkyWeatherSystem>();
    system = system ? system : SkyWeatherSystem::Active;
    if (system) {
        system->RegisterModule(*this);
    } else {
        SkyWeatherEvents::SystemEnabled.Add(this, &SkyWeatherModule::RegisterWhenReady);
    }
}

void SkyWeatherModule::WhenDisabled() {
    SkyWeatherEvents::SystemEnabled.Remove(this, &SkyWeatherModule::RegisterWhenReady);
    if (SkyWeatherSystem* owner = GetOwner()) {
        owner->UnregisterModule(*this);
    }
}

void SkyWeatherModule::RegisterWhenReady(SkyWeatherSystem& system) {
    SkyWeatherEvents::SystemEnabled.Remove(this, &SkyWeatherModule::RegisterWhenReady);
    if (IsActiveAndEnabled()) {
        system.RegisterModule(*this);
    }
}

void SkyWeatherModule::Initialize(SkyWeatherSystem& system) {
    _system = &system;
    _accumulated = 0.0f;
    _phase = system.NextModulePhase();
    RefreshRunning(system.quality.GetCurrentTierIndex());
}

void SkyWeatherModule::Tick(float deltaTime) {
    if (!_isRunning) {
        return;
    }
    _accumulated += deltaTime;
    if ((engine::Time::GetFrameCount() + _phase) % _tickStride == 0) {
        OnModuleTick(std::exchange(_accumulated, 0.0f));
    }
}

void SkyWeatherModule::Shutdown() {
    if (std::exchange(_isRunning, false)) {
        OnModuleStop();
    }
    _system = nullptr;
}

void SkyWeatherModule::RefreshRunning(int tierIndex) {
    const bool runs = tierIndex >= _minimumTier;
    if (runs == _isRunning) {
        return;
    }
    _isRunning = runs;
    if (runs) {
        _accumulated = 0.0f;
        OnModuleStart();
    } else {
        OnModuleStop();
    }
}

void SkyWeatherModule::HandleTierChanged(const QualityTier& tier, int tierIndex) {
    RefreshRunning(tierIndex);
    if (_isRunning) {
        OnTierChanged(tier, tierIndex);
    }
}

void SkyWeatherModule::HandleLowMemory() {
    if (_isRunning) {
        OnLowMemory();
    }
}

void SkyWeatherModule::HandleApplicationPause(bool isPaused) {
    if (_isRunning) {
        OnApplicationPaused(isPaused);
    }
}

void SkyWeatherModule::HandleSnap() {
    if (_isRunning) {
        OnSnap();
    }
}

} // namespace sky
