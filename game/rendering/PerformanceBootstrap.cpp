#include "game/rendering/PerformanceBootstrap.h"

#include "engine/device/Device.h"
#include "engine/render/LampShadow.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"
#include "engine/render/TextureLimits.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/rendering/MobileSSAOFeature.h"
#include "game/rendering/instancing/VegetationInstancingSettings.h"
#include "game/sky/WeatherBridge.h"
#include "game/weatherfx/reflections/ScreenSpaceReflections.h"

#include <utility>

using engine::Renderer;
using engine::SceneLighting;
using foundation::DeviceTierManager;
using foundation::SettingsSaveData;

namespace rendering {

namespace {

struct Quality {
    float lodBias;
    float renderScale; // without a graphics card pixels cost most
    bool smoothsEdges;
    float anisotropy;
};

constexpr Quality qualities[] = {
    {0.5f, 0.75f, false, 1}, {0.75f, 0.9f, true, 2}, {1.0f, 1.0f, true, 4}, {1.6f, 1.0f, true, 8}};

const Quality& GetQuality(QualityPreset preset) { return qualities[static_cast<int>(preset)]; }

} // namespace

void PerformanceBootstrap::Boot() {
    Apply(DeviceTierManager::GetCurrentCategory(), DeviceTierManager::GetCurrentPreset());
    [[maybe_unused]] static const engine::Token listener = SettingsSaveData::OnChanged.Add(
        [](const SettingsSaveData& settings) { Apply(_category, settings.graphicsSaveData.Preset); });
}

void PerformanceBootstrap::Apply(DeviceCategory category, QualityPreset preset) {
    _category = category;
    _preset = DeviceTierManager::ClampPreset(category, preset);
    ApplyGlobalSettings(_preset);
}

void PerformanceBootstrap::ApplyGlobalSettings(QualityPreset preset) {
    const Quality& quality = GetQuality(preset);
    Renderer::lodBias = quality.lodBias;
    const TierDistances* tier = VegetationInstancingSettings::GetCurrent()->FindTier(preset);
    Renderer::groundCoverReach =
        tier && tier->groundCover > 0.0f ? tier->groundCover / quality.lodBias : engine::infinity;
    Renderer::renderScale = quality.renderScale;
    const bool hasGraphicsCard = engine::Device::HasGraphicsCard(); // without one finer textures take twice as long
    engine::TextureLimits::Get().anisotropy = hasGraphicsCard ? quality.anisotropy : 1.0f;
    engine::TextureLimits::Get().blendsMips = hasGraphicsCard;
    Renderer::smoothsEdges = quality.smoothsEdges;
    Renderer::softensShadows = hasGraphicsCard || preset >= QualityPreset::High;
    MobileSSAOFeature::HasComposite = preset == QualityPreset::Ultra;
    sky::WeatherBridge::SetQualityTier(static_cast<int>(preset));
    ApplyShadows();
    ApplyReflections();
}

void PerformanceBootstrap::SetInteriorView(bool isInside) {
    constexpr float reachInside = 20.0f; // metres
    if (std::exchange(_isInteriorView, isInside) != isInside) {
        SceneLighting::Get().shadowDistance = isInside ? reachInside : SceneLighting().shadowDistance;
    }
}

void PerformanceBootstrap::ApplyShadows() {
    _mainLightShadowsActive = SettingsSaveData::Instance()->graphicsSaveData.isShadowsOn;
    Renderer::hasShadows = _mainLightShadowsActive;
    engine::LampShadow::isOn = _preset == QualityPreset::Ultra;
}

bool PerformanceBootstrap::ReflectionsAllowed() { return DeviceTierManager::AllowsReflections(_category, _preset); }

void PerformanceBootstrap::ApplyReflections() {
    weatherfx::ScreenSpaceReflections::SetEnabled(ReflectionsAllowed() &&
                                                  SettingsSaveData::Instance()->graphicsSaveData.isReflectionsOn);
}

float PerformanceBootstrap::LodBias(QualityPreset preset) { return GetQuality(preset).lodBias; }

} // namespace rendering
