#include "game/rendering/PerformanceBootstrap.h"

#include "engine/render/Renderer.h"
#include "game/rendering/DeviceTierManager.h"
#include "game/sky/WeatherBridge.h"
#include "game/weatherfx/reflections/ScreenSpaceReflections.h"

using engine::Renderer;
using foundation::QualityPreset;
using foundation::SettingsSaveData;

namespace rendering {

// What the machine is capable of stands in for itself: the picture is made for a good one, and the player may lower it.
static void ChooseForNewInstallation(SettingsSaveData& settings) {
    foundation::GraphicsSaveData& graphics = settings.graphicsSaveData;
    graphics.Preset = QualityPreset::High;
    graphics.GraphicsType = foundation::GraphicsType::High;
    graphics.isShadowsOn = true;
    graphics.SavedDeviceCategory = DeviceTierManager::GetRecommendedCategory();
    graphics.migrated = true;
    graphics.IsFirstTime = false;
}

void PerformanceBootstrap::Start() {
    if (SettingsSaveData::Instance()->graphicsSaveData.IsFirstTime) {
        SettingsSaveData::Change(&ChooseForNewInstallation);
    }
    Apply(*SettingsSaveData::Instance());
    [[maybe_unused]] static const engine::Token listener =
        SettingsSaveData::OnChanged.Add([](const SettingsSaveData& settings) { Apply(settings); });
}

void PerformanceBootstrap::Apply(const SettingsSaveData& settings) {
    struct Quality {
        float detail; // how far away details still are
        bool smoothsEdges;
    };
    constexpr Quality qualities[] = {{0.5f, false}, {0.75f, true}, {1.0f, true}, {1.6f, true}};
    const Quality& quality = qualities[static_cast<int>(settings.graphicsSaveData.Preset)];
    Renderer::lodBias = quality.detail;
    Renderer::smoothsEdges = quality.smoothsEdges;
    Renderer::hasShadows = settings.graphicsSaveData.isShadowsOn;
    sky::WeatherBridge::SetQualityTier(static_cast<int>(settings.graphicsSaveData.Preset));
    weatherfx::ScreenSpaceReflections::SetEnabled(
        DeviceTierManager::GetRecommendedCategory() == DeviceCategory::Flagship &&
        settings.graphicsSaveData.Preset == QualityPreset::Ultra && settings.graphicsSaveData.isReflectionsOn);
}

} // namespace rendering
