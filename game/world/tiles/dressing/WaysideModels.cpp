#include "game/world/tiles/dressing/WaysideModels.h"

#include "engine/core/Workers.h"
#include "game/world/builders/Landmarks.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/waysides/Waysides.h"

#include <array>

namespace world {

static std::vector<NamedModel> BuildLandmarks() {
    return {{"Waysides/Pavilion", BuildPavilion()}, {"Banks/Ghats", BuildGhats()},
            {"Banks/Fishers", BuildFishersBank()},  {"Banks/Quay", BuildQuay()},
            {"Boats/Houseboat", BuildHouseboat()},  {"Bridges/Steel Bridge", BuildSteelBridge()}};
}

static DetailDistances GetDistances(std::string_view path) {
    if (path.starts_with("Bridges/")) {
        return {400, 3000};
    }
    if (path.starts_with("Banks/") || path.starts_with("Boats/")) {
        return {110, 220, 1200};
    }
    return path.starts_with("Sights/") ? DetailDistances{90, 260, 1800} : DetailDistances{45, 110, 480};
}

// A little smaller than itself, or it would throw its own shadow into its faces.
static engine::MeshData MakeShadow(const Model& model) {
    constexpr float inset = 0.6f; // metres
    engine::MeshData shadow = model.levels.back();
    for (engine::Vertex& vertex : shadow.vertices) {
        vertex.position -= vertex.normal * inset;
    }
    return shadow;
}

std::map<std::string, std::vector<ModelAsset>, std::less<>> MakeWaysideModels() {
    constexpr std::array builders{BuildFarms, BuildHuts,       BuildStalls,   BuildShrines,
                                  BuildCamps, BuildDomes,      BuildPalaces,  BuildHills,
                                  BuildWorks, BuildFieldWalls, BuildShelters, BuildLandmarks};
    std::array<std::vector<NamedModel>, builders.size()> built;
    engine::ParallelFor(builders.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            built[i] = builders[i]();
        }
    });
    std::map<std::string, std::vector<ModelAsset>, std::less<>> models;
    for (std::vector<NamedModel>& group : built) {
        for (NamedModel& each : group) {
            if (each.path.starts_with("Sights/")) {
                each.model.shadow = MakeShadow(each.model);
                each.model.shadowLevels = each.model.levels.size();
            }
            models[each.path].push_back(ModelAsset::Make(each.path.substr(each.path.find('/') + 1),
                                                         std::move(each.model), GetTownMaterial(),
                                                         GetDistances(each.path)));
        }
    }
    return models;
}

} // namespace world
