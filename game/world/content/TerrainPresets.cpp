#include "game/world/content/TerrainPresets.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <set>
#include <stdexcept>

namespace world {

DATA_ASSET_CODE(EnvironmentPresetInfo)

const TerrainPresetSO& TerrainPresetBaseSO::GetTerrainPresetSO(int terrainPresetID) const {
    const auto preset = std::ranges::find(terrainPresetSOs, terrainPresetID, &TerrainPresetSO::terrainPresetID);
    return preset == terrainPresetSOs.end() ? terrainPresetSOs.front() : *preset;
}

const EnvironmentPresetInfo& EnvironmentPresetInfo::Get() {
    static const engine::Ref<EnvironmentPresetInfo> info =
        engine::Resources::Load<EnvironmentPresetInfo>("World/Landscapes");
    return *info;
}

void EnvironmentPresetInfo::WhenLoaded() {
    if (terrainPresetBaseSOs.empty()) {
        throw std::invalid_argument("terrainPresetBaseSOs: there is none");
    }
    for (const TerrainPresetBaseSO& base : terrainPresetBaseSOs) {
        if (base.terrainPresetSOs.empty()) {
            throw std::invalid_argument("terrainPresetBaseSOs: " + std::string(engine::ToText(base.terrainPresetType)) +
                                        " has no presets");
        }
    }
}

std::size_t EnvironmentPresetInfo::Find(TerrainPresetType type) const {
    const auto base = std::ranges::find(terrainPresetBaseSOs, type, &TerrainPresetBaseSO::terrainPresetType);
    if (base != terrainPresetBaseSOs.end()) {
        return static_cast<std::size_t>(base - terrainPresetBaseSOs.begin());
    }
    static std::set<TerrainPresetType> missing;
    if (missing.insert(type).second) {
        engine::Log::Warning("EnvironmentPresetInfo: there is no landscape " + std::string(engine::ToText(type)) +
                             "; the first one is shown");
    }
    return 0;
}

const TerrainPresetBaseSO& EnvironmentPresetInfo::GetTerrainPresetBaseSO(TerrainPresetType type) const {
    return terrainPresetBaseSOs[Find(type)];
}

const TerrainPresetBaseSO& EnvironmentPresetInfo::GetInterpolatedTerrainPresetBaseSO(TerrainPresetType next,
                                                                                     TerrainPresetType previous) const {
    const float middle = 0.5f * static_cast<float>(Find(next) + Find(previous));
    return terrainPresetBaseSOs[static_cast<std::size_t>(engine::RoundToInt(middle))];
}

} // namespace world
