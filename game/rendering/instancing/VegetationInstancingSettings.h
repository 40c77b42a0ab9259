#pragma once
// VegetationInstancingSettings: how many things are drawn at once, what is looked for behind houses, and how far away
// grass and the InstanceDrawer's things are seen in each quality. From
// content/Rendering/VegetationInstancingSettings.json; a file "instancing_ab.txt" in the data folder changes single
// values on a device:
//
//   # lines as these
//   occlusionCulling = false
//   maxOccluders = 64

#include "engine/assets/DataAsset.h"
#include "engine/render/Camera.h"
#include "game/foundation/settings/SettingsSaveData.h"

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
    bool instancingEnabled = true; // off draws each thing by itself
    bool vegetation = true;
    bool occlusionCulling = true;    // what stands behind houses isn't drawn
    int occluderMaxDistance = 1500;  // metres
    float occluderMinScreen = 0.08f; // their height for each metre that they are away
    int maxOccluders = 128;
    std::vector<TierDistances> tiers;           // by quality; of fewer the last one counts
    std::vector<std::string> groundCoverModels; // paths of templates
    FIELDS(instancingEnabled, vegetation, occlusionCulling, occluderMaxDistance, occluderMinScreen, maxOccluders, tiers,
           groundCoverModels)

    static engine::Ref<VegetationInstancingSettings> GetCurrent();
    static bool IsVegetationInstancingEnabled() { return GetCurrent()->instancingEnabled && GetCurrent()->vegetation; }

    // At the start.
    static void Apply();
    // Reads the developer's file again; false when it is as it was.
    static bool PollDeviceOverrides();

    const TierDistances* FindTier(foundation::QualityPreset preset) const; // null without any
    bool IsGroundCover(const engine::SceneObject& prefab) const;
    float ResolveDrawDistance(const engine::SceneObject& prefab, const engine::Camera& camera) const;

private:
    std::string ApplyDeviceOverrides(const std::string& text); // returns what was changed
};

} // namespace rendering
