#include "game/weatherfx/lab/PaneRain.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Scene.h"
#include "game/weatherfx/lab/WindshieldGrabFeature.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(MobileRainController)
COMPONENT_CODE(MobileRainUI)
COMPONENT_CODE(MobileRainWeatherLink)
COMPONENT_CODE(WindshieldRainDriver)
COMPONENT_CODE(MobileRainGraphicsTier)

static void ShowRain(const MobileWindshieldRain& pane, float strength) {
    if (pane.m_RainMaterial) {
        pane.m_RainMaterial->values.SetFloat("_RainStrength", strength);
    }
}

// --- By a slider ---

void MobileRainController::WhenStarted() {
    _amountBeforeStorm = _lastAmount = _materialsAmount = m_CurrentRainAmount;
    _isRainEnabled = m_CurrentRainAmount > 0.0f;
    _materialsStrength = _isRainEnabled ? 1.0f : 0.0f;
    _wasStorm = m_StormEnabled;
    SetRainAmount(m_CurrentRainAmount);
    if (m_DisableRainScriptsWhenNotRaining) {
        EnableDisableRainScripts(_isRainEnabled);
    }
}

void MobileRainController::EachFrame() {
    if (m_StormEnabled != _wasStorm) {
        _wasStorm = m_StormEnabled;
        ChangeStorm();
    }
    if (m_CurrentRainAmount != _lastAmount) {
        SetRainAmount(m_CurrentRainAmount);
    }
    UpdateMaterialsRainAmount(Time::GetDelta());
}

void MobileRainController::SetRainAmount(float amount) {
    constexpr float leastRate = 0.001f;
    _lastAmount = m_CurrentRainAmount = amount;
    if (rainParticles) {
        rainParticles->rate = particleAmountCurve.Evaluate(amount) * maxParticlesAmount;
    }
    for (const Ref<MobileWindshieldRain>& pane : windshieldRains) {
        if (pane) {
            pane->settings.m_SpawnAmount = dropletsSpawnAmountCurve.Evaluate(amount);
            pane->settings.m_SpawnRate = std::max(dropletsSpawnRateCurve.Evaluate(amount), leastRate);
        }
    }
}

void MobileRainController::ChangeStorm() {
    if (!m_StormEnabled) {
        SetRainAmount(_amountBeforeStorm);
        return;
    }
    _amountBeforeStorm = m_CurrentRainAmount;
    SetRainAmount(1.0f);
    for (const Ref<MobileWindshieldRain>& pane : windshieldRains) {
        if (pane) {
            pane->settings.m_SpawnAmount = m_StormRainAmount;
        }
    }
}

void MobileRainController::SetMaterialsRainAmount(float amount, float strength) const {
    for (const Ref<MobileWindshieldRain>& pane : windshieldRains) {
        if (pane) {
            pane->filmRate = amount > 0.0f ? 0.4f * amount : -materialRainChangeSpeed;
            ShowRain(*pane, strength);
        }
    }
}

void MobileRainController::UpdateMaterialsRainAmount(float deltaTime) {
    _materialsAmount = MoveTowards(_materialsAmount, m_CurrentRainAmount, materialRainChangeSpeed * deltaTime);
    if (!m_DisableRainScriptsWhenNotRaining) {
        SetMaterialsRainAmount(_materialsAmount, 1.0f);
        return;
    }
    const float wanted = _materialsAmount > 0.0f ? 1.0f : 0.0f;
    _materialsStrength = MoveTowards(_materialsStrength, wanted, rainStrengthChangeSpeed * deltaTime);
    SetMaterialsRainAmount(_materialsAmount, _materialsStrength);
    if (const bool rains = _materialsStrength > 0.0f; rains != _isRainEnabled) {
        _isRainEnabled = rains;
        EnableDisableRainScripts(rains);
    }
}

void MobileRainController::EnableDisableRainScripts(bool enable) const {
    for (const Ref<MobileWindshieldRain>& pane : windshieldRains) {
        if (!pane) {
            continue;
        }
        pane->SetEnabled(enable);
        if (pane->m_WipersScript) {
            pane->m_WipersScript->SetEnabled(enable);
        }
        if (!enable) {
            pane->ResetRain();
        }
    }
}

void MobileRainUI::WhenStarted() {
    if (!m_RainController) {
        return;
    }
    MobileRainController& rain = *m_RainController;
    _window = &NightUI::RunWindow("Rain on Glass", {660, 400}, 280);
    _window->Slider("Rain Amount", rain.m_CurrentRainAmount, 0, 1);
    _window->Toggle("Storm", rain.m_StormEnabled);
}

// --- By the weather of the scene ---

void MobileRainWeatherLink::WhenStarted() {
    rainController = rainController ? rainController : Scenes::FindFirst<RainController>();
    if (windshields.empty()) {
        windshields = Scenes::FindAll<MobileWindshieldRain>();
    }
    for (const Ref<MobileWindshieldRain>& pane : windshields) {
        _baseSpawn.push_back(pane ? pane->settings.m_SpawnRate : 0.0f);
    }
}

void MobileRainWeatherLink::EachFrame() {
    constexpr float noticed = 0.0005f, dry = 0.01f;
    const float world = Clamp01(rainController ? rainController->RainLevel : manualRain);
    const bool hasChanged = std::fabs(world - _lastWorld) > noticed;
    _lastWorld = hasChanged ? world : _lastWorld;
    _wsRain = MoveTowards(_wsRain, world, (world > _wsRain ? riseRate : dryRate) * Time::GetDelta());
    const bool isFlushed = _wsRain < dry;
    for (std::size_t i = 0; i < windshields.size(); ++i) {
        const Ref<MobileWindshieldRain>& pane = windshields[i];
        if (!pane) {
            continue;
        }
        if (hasChanged) {
            pane->settings.m_SpawnRate = world * _baseSpawn[i];
            pane->filmRate = world > 0.0f ? 0.4f * world : -dryRate;
        }
        ShowRain(*pane, _wsRain);
        if (isFlushed && !_flushed) {
            pane->ResetRain();
        }
    }
    _flushed = isFlushed;
}

// --- By what shaders see ---

void WindshieldRainDriver::EachFrame() {
    const ShaderValues& globals = ShaderGlobals::Get();
    const float amount = globals.GetFloat("_RainAmount");
    const float rain = amount <= 0.0f && fallbackRain > 0.0f ? fallbackRain : amount;
    const bool isOff = globals.GetFloat("_WindshieldRainEnabled") < 0.5f;
    ApplyWetness(isOff ? 0.0f : Clamp01(rain), Clamp01(rain));
}

void WindshieldRainDriver::ApplyWetness(float wetness, float rain) {
    constexpr float least = 0.001f;
    MobileWindshieldRain& pane = *GetComponent<MobileWindshieldRain>();
    const bool isWet = wetness > least;
    ShowRain(pane, wetness);
    if (isWet) {
        pane.settings.m_SpawnRate = rain * spawnRateAtFullRain;
        pane.filmRate = 0.4f * rain;
    } else if (!_flushed) {
        pane.ResetRain();
    }
    _flushed = !isWet;
    pane.SetEnabled(isWet);
    if (pane.m_WipersScript) {
        pane.m_WipersScript->SetEnabled(isWet);
    }
}

void WindshieldRainDriver::WhenDisabled() {
    if (const Ref<MobileWindshieldRain> pane = GetComponent<MobileWindshieldRain>()) {
        ShowRain(*pane, 1.0f);
    }
}

// --- Qualities ---

const MobileRainGraphicsTier::Profile& MobileRainGraphicsTier::ProfileFor(Tier tier) {
    static constexpr std::array<Profile, 5> profiles{{{0.45f, 3, 0.066f, true, 0, 1, 0.3f},
                                                      {0.6f, 4, 0.05f, true, 0, 1, 0.45f},
                                                      {0.8f, 5, 0.04f, true, 0, 1, 0.7f},
                                                      {1, 999, 0, false, 1, 1, 0.85f},
                                                      {1, 999, 0, false, 2, 0.28f, 1}}};
    static_assert(profiles.size() == memberCount<Tier>);
    return profiles[static_cast<std::size_t>(tier)];
}

MobileRainWiperMask::Resolution MobileRainGraphicsTier::ScaleSnap(MobileRainWiperMask::Resolution size, float scale) {
    const auto snap = [scale](int value) {
        const double sixteens = static_cast<double>(value) * static_cast<double>(scale) / 16.0;
        return 16 * (std::isfinite(sixteens) ? std::max(1, RoundToInt(sixteens)) : 1);
    };
    return {snap(size.x), snap(size.y)};
}

void MobileRainGraphicsTier::Apply(Tier chosen) {
    tier = chosen;
    const Profile& profile = ProfileFor(tier);
    for (std::size_t i = 0; i < rainTargets.size(); ++i) {
        const Ref<MobileWindshieldRain>& pane = rainTargets[i];
        const Baseline& base = _baselines[i];
        if (!pane || base.resolution.x <= 0) {
            continue;
        }
        pane->m_Resolution = ScaleSnap(base.resolution, profile.resScale);
        pane->settings.m_GridDimensions = ScaleSnap(base.grid, profile.resScale);
        pane->settings.m_MaxDropletsInCell = std::min(base.maxDrops, profile.maxDropsCap);
        pane->SetUpdateInterval(std::max(profile.updateFloor, base.interval));
        pane->m_RainStreakDecayRate = profile.trailDecay < 1.0f ? profile.trailDecay : base.trailDecay;
        if (pane->m_RainMaterial) {
            pane->m_RainMaterial->SetKeyword("_SIMPLE_GLASS", profile.simpleGlass);
        }
        pane->ResetRain();
    }
    if (const Ref<WindshieldGrabFeature> blur = Scenes::FindFirst<WindshieldGrabFeature>()) {
        blur->iterations = profile.blurIters;
    }
    if (const Ref<RainController> rain = Scenes::FindFirst<RainController>()) {
        rain->particleTierScale = profile.particleScale;
    }
}

void MobileRainGraphicsTier::WhenStarted() {
    followController = followController ? followController : Scenes::FindFirst<GraphicsTierController>();
    if (rainTargets.empty()) {
        rainTargets = Scenes::FindAll<MobileWindshieldRain>();
    }
    for (const Ref<MobileWindshieldRain>& pane : rainTargets) {
        _baselines.push_back(pane ? Baseline{pane->m_Resolution, pane->settings.m_GridDimensions,
                                             pane->settings.m_MaxDropletsInCell, pane->GetUpdateInterval(),
                                             pane->m_RainStreakDecayRate}
                                  : Baseline{});
    }
    Apply(followController ? followController->tier : tier);
    if (showGui && !followController) {
        _window = &NightUI::RunWindow("Windshield Rain Tier", {12, 320}, 300);
        AddTierList(*_window, tier, [this](Tier next) { Apply(next); });
    }
}

void MobileRainGraphicsTier::EachFrame() {
    if (followController && followController->tier != tier) {
        Apply(followController->tier);
    }
}

} // namespace weatherfx
