#include "game/weatherfx/wet/ShaderPaths.h"

#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/render/ShaderValues.h"

#include <algorithm>
#include <string>

using engine::ShaderGlobals;

namespace weatherfx {

void RoadShaderPath::Init() {
    const std::string& device = engine::Device::Get().graphicsName;
    _isHardwareForced = IsLegacyAppleGpu(device);
    SetLite(false);
    if (_isHardwareForced) {
        engine::Log::Info("[RoadShaderPath] " + device + ": Game/Road lite path");
    }
}

// "Apple A10 GPU" and those before it.
bool RoadShaderPath::IsLegacyAppleGpu(std::string_view deviceName) {
    constexpr std::string_view family = "Apple A";
    constexpr int firstGoodModel = 11;
    if (!deviceName.starts_with(family)) {
        return false;
    }
    int model = -1;
    for (const char c : deviceName.substr(family.size())) {
        if (c < '0' || c > '9' || model >= firstGoodModel) {
            break;
        }
        model = std::max(model, 0) * 10 + (c - '0');
    }
    return model >= 0 && model < firstGoodModel;
}

void RoadShaderPath::SetLite(bool lite) {
    ShaderGlobals::SetKeyword("WFX_ROAD_LITE", lite || _isHardwareForced || _isForced);
}

void RoadShaderPath::ForceLite() {
    _isForced = true;
    SetLite(true);
}

void WeatherShaderPath::ResetStatics() { _isForced = _isTierLite = LiteOnLowTier = false; }

void WeatherShaderPath::Apply() { ShaderGlobals::SetKeyword("WFX_LITE", IsLite()); }

void WeatherShaderPath::SetTierLite(bool lite) {
    _isTierLite = lite;
    Apply();
}

void WeatherShaderPath::ForceLite() {
    _isForced = true;
    Apply();
    RoadShaderPath::ForceLite();
}

} // namespace weatherfx
