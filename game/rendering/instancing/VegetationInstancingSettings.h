#pragma once
// VegetationInstancingSettings: how far away things are drawn that the InstanceDrawer has, by the player's quality.
// From content/Rendering/VegetationInstancingSettings.json.

#include "engine/assets/DataAsset.h"
#include "engine/render/Camera.h"

#include <vector>

namespace rendering {

struct TierDistances {
    std::string label;
    float groundCover = 0.0f; // metres: grass and bushes are too small to be seen much earlier than trees
    float trees = 0.0f;       // 0 is as far as one sees
    RECORD(TierDistances, label, groundCover, trees)
};

class VegetationInstancingSettings : public engine::DataAsset {
    DATA_ASSET(VegetationInstancingSettings, DataAsset)

public:
    bool instancingEnabled = true;
    bool vegetation = true;
    std::vector<TierDistances> tiers;           // by quality; of fewer the last one counts
    std::vector<std::string> groundCoverModels; // paths of templates
    FIELDS(instancingEnabled, vegetation, tiers, groundCoverModels)

    static engine::Ref<VegetationInstancingSettings> GetCurrent();
    static bool IsVegetationInstancingEnabled() { return GetCurrent()->instancingEnabled && GetCurrent()->vegetation; }

    bool IsGroundCover(const engine::SceneObject& prefab) const;
    float ResolveDrawDistance(const engine::SceneObject& prefab, const engine::Camera& camera) const;
};

} // namespace rendering
