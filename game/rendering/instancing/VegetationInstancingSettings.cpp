#include "game/rendering/instancing/VegetationInstancingSettings.h"

#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/DrawList.h"
#include "engine/render/HiddenSpace.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/device/RenderFeatureGate.h"

#include <algorithm>

using engine::Ref;

namespace rendering {

DATA_ASSET_CODE(VegetationInstancingSettings)

Ref<VegetationInstancingSettings> VegetationInstancingSettings::GetCurrent() {
    return engine::Resources::Load<VegetationInstancingSettings>("Rendering/VegetationInstancingSettings");
}

void VegetationInstancingSettings::Apply() {
    const Ref<VegetationInstancingSettings> settings = GetCurrent();
    if (!settings->instancingEnabled) {
        engine::DrawList::gathersAlike = false; // some devices have it off whatever stands here
    }
    engine::HiddenSpaceSettings::Get() = {.isOn = settings->occlusionCulling,
                                          .mostBlocks = settings->maxOccluders,
                                          .leastHeight = settings->occluderMinScreen,
                                          .farthest = static_cast<float>(settings->occluderMaxDistance)};
}

bool VegetationInstancingSettings::PollDeviceOverrides() {
    VegetationInstancingSettings& settings = *GetCurrent();
    const engine::RecordInfo& fields = settings.GetType().fields;
    static const engine::Json authored = engine::ToJson(fields, &settings);
    static std::string last;
    const std::filesystem::path file = engine::Files::GetDataFolder() / "instancing_ab.txt";
    const std::string text = engine::Files::Read(file).value_or("");
    if (text == last) {
        return false;
    }
    last = text;
    std::string error;
    engine::FromJson(authored, fields, &settings, error);
    engine::Log::Info("device overrides from " + file.string() + ": " + settings.ApplyDeviceOverrides(text));
    foundation::RenderFeatureGate::ApplyDrawBatcherFlag();
    Apply();
    return true;
}

// Lines that make no sense are left out.
std::string VegetationInstancingSettings::ApplyDeviceOverrides(const std::string& text) {
    std::string changed;
    for (const std::string& raw : engine::Split(text, '\n')) {
        const std::string_view line = engine::Trim(raw);
        const std::size_t equals = line.find('=');
        if (line.starts_with('#') || equals == std::string_view::npos || equals == 0) {
            continue;
        }
        const std::string key(engine::Trim(line.substr(0, equals)));
        const std::string value(engine::Trim(line.substr(equals + 1)));
        const bool isOn = value == "1" || engine::EqualsIgnoringCase(value, "true");
        const engine::Json asSwitch(engine::Json::Members{{key, isOn}});
        engine::Json asNumber;
        std::string error;
        if (GetType().fields.HasField(key) &&
            (engine::FromJson(asSwitch, GetType().fields, this, error) ||
             (engine::Json::TryParse("{\"" + key + "\": " + value + "}", asNumber, error) && asNumber[key].IsNumber() &&
              engine::FromJson(asNumber, GetType().fields, this, error)))) {
            changed += key + "=" + value + " ";
        }
    }
    return changed;
}

const TierDistances* VegetationInstancingSettings::FindTier(foundation::QualityPreset preset) const {
    return tiers.empty() ? nullptr : &tiers[std::min(static_cast<std::size_t>(preset), tiers.size() - 1)];
}

bool VegetationInstancingSettings::IsGroundCover(const engine::SceneObject& prefab) const {
    const std::string path = engine::Resources::GetPathOf(prefab.GetId());
    return !path.empty() && std::ranges::find(groundCoverModels, path) != groundCoverModels.end();
}

float VegetationInstancingSettings::ResolveDrawDistance(const engine::SceneObject& prefab,
                                                        const engine::Camera& camera) const {
    const TierDistances* tier = FindTier(foundation::DeviceTierManager::GetCurrentPreset());
    if (!tier) {
        return camera.farClip;
    }
    const float distance = IsGroundCover(prefab) ? tier->groundCover : tier->trees;
    return distance > 0.0f ? std::min(distance, camera.farClip) : camera.farClip;
}

} // namespace rendering
