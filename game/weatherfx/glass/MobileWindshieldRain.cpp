#include "game/weatherfx/glass/MobileWindshieldRain.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/Renderer.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(MobileWindshieldRain)
COMPONENT_CODE(MobileDropletsAcceleration)

void MobileWindshieldRain::WhenStarted() {
    _isInitialized = true;
    ResetRain();
    RainBefore();
    Camera::OnBeforeAny.Add(this, &MobileWindshieldRain::Draw);
}

Vector2 MobileWindshieldRain::WorldPosToWindshieldPos(Vector3 world) const {
    const Vector3 place = GetObject().InverseTransformPoint(world);
    return {place.x + 0.5f * settings.plane.x, place.y + 0.5f * settings.plane.y};
}

void MobileWindshieldRain::SetUpdateInterval(float seconds) { _interval = std::max(seconds, 0.001f); }

void MobileWindshieldRain::ResetRain() {
    if (!_isInitialized) {
        return;
    }
    settings.plane = {std::max(settings.plane.x, 0.001f), std::max(settings.plane.y, 0.001f)};
    m_Resolution = {std::max(m_Resolution.x, 1), std::max(m_Resolution.y, 1)};
    _simulation.Reset(settings);
    _heights = _nextHeights = _dropsTexture = _wiped = nullptr;
    if (m_WipersScript && m_WipersScript->IsInitialized()) {
        m_WipersScript->ResetTargets();
    }
    _lastUpdateTime = Time::GetNow();
}

// In long steps with as many drops as many short ones bring.
void MobileWindshieldRain::RainBefore() {
    constexpr float longer = 40.0f;
    const float step = longer * _interval;
    MobileRainSimulation::Settings all = settings;
    all.m_SpawnAmount *= longer;
    for (float time = 0.0f; time < rainedBefore; time += step) {
        _simulation.Step(time, step, all);
    }
    _undrawn += rainedBefore;
}

void MobileWindshieldRain::EachFrame() {
    const double now = Time::GetNow();
    const auto elapsed = static_cast<float>(now - _lastUpdateTime);
    if (elapsed < _interval) {
        return;
    }
    const bool isLate = elapsed > static_cast<float>(MaxCatchUpTicks) * _interval;
    const float deltaTime = isLate ? elapsed : _interval * std::floor(elapsed / _interval);
    _lastUpdateTime = isLate ? now : _lastUpdateTime + static_cast<double>(deltaTime);
    Step(now, deltaTime);
}

void MobileWindshieldRain::Step(double now, float deltaTime) {
    const auto time = static_cast<float>(std::fmod(now, 3600.0)); // still exact after hours of play
    const bool isWiping = m_WipersScript && m_WipersScript->IsInitialized();
    if (isWiping) {
        _isWiped |= m_WipersScript->PrepareWipers(deltaTime);
        _simulation.Step(time, deltaTime, settings, &m_WipersScript->GetMask(), m_WipersScript->GetWipersData());
    } else {
        _simulation.Step(time, deltaTime, settings);
    }
    _undrawn += deltaTime;
}

void MobileWindshieldRain::MakeTextures() {
    const auto make = [this](TextureFormat format, bool isTarget) {
        return Texture::Create(
            m_Resolution.x, m_Resolution.y,
            {.format = format, .isSrgb = false, .hasMips = false, .isTarget = isTarget, .wrap = TextureWrap::Repeat});
    };
    _dropsTexture = make(TextureFormat::Rgba16F, true);
    _heights = make(TextureFormat::Rgba16F, true);
    _nextHeights = make(TextureFormat::Rgba16F, true);
    _wiped = make(TextureFormat::R8, false);
    _renderer = _renderer ? std::move(_renderer) : std::make_unique<MobileRainDropRenderer>();
    if (!_accumulate) {
        _accumulate = Material::Create("accumulate", "Accumulate");
    }
    Renderer::DrawSpotsInto(_heights, *_accumulate, 0);
}

// Only for pictures that somebody takes, and once for all steps since the last one.
void MobileWindshieldRain::Draw(Camera& /*camera*/) {
    if (_undrawn <= 0.0f) {
        return;
    }
    if (!_heights) {
        MakeTextures();
    }
    const float seconds = _undrawn;
    _renderer->Render(_simulation, settings, m_ShapeRandomness, _dropsTexture);
    if (std::exchange(_isWiped, false)) {
        std::vector<std::byte> texels;
        std::ranges::transform(m_WipersScript->GetMask().GetNewest(), std::back_inserter(texels),
                               [](Vector3 trace) { return static_cast<std::byte>(trace.z * 255.0f + 0.5f); });
        _wiped->UploadRaw(texels);
    }
    ShaderValues& values = _accumulate->values;
    values.SetTexture("_MainTex", _heights);
    values.SetTexture("_Drops", _dropsTexture);
    values.SetTexture("_Wipers", _wiped);
    values.SetFloat("_Wiping", m_WipersScript && m_WipersScript->IsInitialized() ? 1.0f : 0.0f);
    values.SetFloat("_Threshold", settings.m_WipersThreshold * std::exp(-seconds));
    values.SetFloat("_FilmRate", std::max(filmRate, 0.0f));
    values.SetFloat("_Decay", Clamp01(1.0f - seconds * m_RainStreakDecayRate));
    values.SetFloat("_Film", seconds * filmRate);
    if (!Renderer::DrawInto(_nextHeights, *_accumulate)) {
        return;
    }
    _undrawn = 0.0f;
    std::swap(_heights, _nextHeights);
    if (m_RainMaterial) {
        m_RainMaterial->values.SetTexture("_HeightMap", _heights);
    }
}

void MobileDropletsAcceleration::WhenStarted() {
    m_RainScript = m_RainScript ? m_RainScript : GetComponent<MobileWindshieldRain>();
    m_VelocitySource = m_VelocitySource ? m_VelocitySource : Ref(&GetObject());
    _lastPosition = m_VelocitySource->GetPosition();
}

void MobileDropletsAcceleration::EachPhysicsStep() {
    constexpr float accelerationScaleMultiplier = 0.01f;
    if (!m_RainScript || !m_VelocitySource) {
        return;
    }
    const Vector3 position = m_VelocitySource->GetPosition();
    const Vector3 velocity = (position - std::exchange(_lastPosition, position)) / Time::physicsStep;
    const Vector3 acceleration = (velocity - _lastVelocity) / Time::physicsStep;
    const float scale = m_AccelerationScale * accelerationScaleMultiplier;
    const Vector3 force = (m_GravityForce - acceleration - _lastVelocity * m_AddVelocityFactor) * scale;
    _lastVelocity = velocity;
    const float wind = Dot(velocity, m_VelocitySource->GetForward()) * m_ForwardSpeedVerticalFactor * scale;
    m_RainScript->settings.m_Movement = {Dot(force, GetObject().GetRight()), Dot(force, GetObject().GetUp()) + wind};
}

} // namespace weatherfx
