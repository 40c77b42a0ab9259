#include "game/foundation/Registration.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "game/foundation/device/DeviceProfiles.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/rendering/AdaptivePerformanceController.h"
#include "game/rendering/FramePixels.h"
#include "game/rendering/PerformanceBootstrap.h"
#include "game/rendering/instancing/InstanceDrawer.h"
#include "game/rendering/instancing/VegetationInstancingSettings.h"
#include "game/weatherfx/wet/ShaderPaths.h"

#include <optional>
#include <stdexcept>

namespace rendering {

using foundation::DeviceTierManager;
using foundation::SettingsSaveData;
using foundation::profiles::DeviceProfiles;

static std::string ChooseQuality(const std::vector<std::string>& arguments) {
    if (!arguments.empty()) {
        const std::optional<QualityPreset> preset = engine::FromText<QualityPreset>(arguments[0]);
        if (!preset) {
            throw std::invalid_argument("it needs Low, Mid, High or Ultra, or nothing");
        }
        SettingsSaveData::Change([preset](SettingsSaveData& settings) {
            settings.graphicsSaveData.Preset = *preset;
            settings.graphicsSaveData.GraphicsType = static_cast<foundation::GraphicsType>(*preset);
        });
    }
    return DeviceTierManager::Describe();
}

// Devices whose graphics cards can't do more have simpler roads, or simpler weather, too.
static void ChooseRoadPath() {
    if (DeviceProfiles::GetCurrent().Profile.HasLiteShaders()) {
        weatherfx::WeatherShaderPath::ForceLite();
    } else if (DeviceProfiles::GetCurrent().Has("road_lite")) {
        weatherfx::RoadShaderPath::ForceLite();
    }
}

static std::string ShowHeat(const std::vector<std::string>& arguments) {
    const std::optional<ThermalWarning> warning =
        arguments.empty() ? std::nullopt : engine::FromText<ThermalWarning>(arguments[0]);
    if (!warning) {
        throw std::invalid_argument("it needs NoWarning, ThrottlingImminent or Throttling");
    }
    AdaptivePerformanceController::OnThermalEvent.Raise(*warning);
    return "";
}

static std::string ReloadInstancing(const std::vector<std::string>& /*arguments*/) {
    VegetationInstancingSettings::PollDeviceOverrides();
    return engine::Format("{0} draws, {1} things, {2:F1} ms to choose them, {3} shaders",
                          InstanceDrawer::GetLastDrawCalls(), InstanceDrawer::GetLastInstances(),
                          InstanceDrawer::GetLastCullMs(), InstanceDrawer::GetWarmupDone());
}

static void AddConsoleCommands() {
    engine::Console::Add("instancing", "reads instancing_ab.txt again, and says what the last picture took",
                         ReloadInstancing);
    engine::Console::Add("quality.heat", "WARNING: lets the machine be so hot", ShowHeat);
    engine::Console::Add("quality", "[PRESET]: says what the machine can do, and draws in this quality", ChooseQuality);
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AddConsoleCommands)},
    .beforeFirstScene = {STEP(ChooseRoadPath), STEP(VegetationInstancingSettings::Apply),
                         STEP(PerformanceBootstrap::Boot), STEP(FramePixels::Start)},
};

} // namespace rendering
