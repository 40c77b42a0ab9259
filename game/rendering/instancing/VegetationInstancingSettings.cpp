#include "game/rendering/instancing/VegetationInstancingSettings.h"

#include "engine/assets/Resources.h"
#include "game/foundation/device/DeviceTierManager.h"

#include <algorithm>

using engine::Ref;

namespace rendering {

DATA_ASSET_CODE(VegetationInstancingSettings)

Ref<VegetationInstancingSettings> VegetationInstancingSettings::GetCurrent() {
    return engine::Resources::Load<VegetationInstancingSettings>("Rendering/VegetationInstancingSettings");
}

bool VegetationInstancingSettings::IsGroundCover(const engine::SceneObject& prefab) const {
    const std::string path = engine::Resources::GetPathOf(prefab.GetId());
    return !path.empty() && std::ranges::find(groundCoverModels, path) != groundCoverModels.end();
}

float VegetationInstancingSettings::ResolveDrawDistance(const engine::SceneObject& prefab,
                                                        const engine::Camera& camera) const {
    if (tiers.empty()) {
        return camera.farClip;
    }
    const auto preset = static_cast<std::size_t>(foundation::DeviceTierManager::GetCurrentPreset());
    const TierDistances& tier = tiers[std::min(preset, tiers.size() - 1)];
    const float distance = IsGroundCover(prefab) ? tier.groundCover : tier.trees;
    return distance > 0.0f ? std::min(distance, camera.farClip) : camera.farClip;
}

} // namespace rendering
