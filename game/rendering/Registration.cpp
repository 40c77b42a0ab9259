#include "game/foundation/Registration.h"
#include "engine/core/Console.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/rendering/PerformanceBootstrap.h"

#include <optional>
#include <stdexcept>

namespace rendering {

using foundation::DeviceTierManager;
using foundation::SettingsSaveData;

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

static void AddConsoleCommands() {
    engine::Console::Add("quality", "[PRESET]: says what the machine can do, and draws in this quality", ChooseQuality);
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AddConsoleCommands)},
    .beforeFirstScene = {STEP(PerformanceBootstrap::Boot)},
};

} // namespace rendering
