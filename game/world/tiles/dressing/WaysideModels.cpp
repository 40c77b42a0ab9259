#include "game/world/tiles/dressing/WaysideModels.h"

#include "engine/core/Workers.h"
#include "game/world/builders/Landmarks.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/waysides/Waysides.h"

#include <array>

namespace world {

static std::vector<NamedModel> BuildPavilions() { return {{"Waysides/Pavilion", BuildPavilion()}}; }

static DetailDistances GetDistances(std::string_view path) {
    return path.starts_with("Sights/") ? DetailDistances{90, 260, 1800} : DetailDistances{45, 110, 480};
}

std::map<std::string, std::vector<ModelAsset>, std::less<>> MakeWaysideModels() {
    constexpr std::array builders{BuildFarms, BuildHuts,       BuildStalls,   BuildShrines,
                                  BuildCamps, BuildDomes,      BuildPalaces,  BuildHills,
                                  BuildWorks, BuildFieldWalls, BuildShelters, BuildPavilions};
    std::array<std::vector<NamedModel>, builders.size()> built;
    engine::ParallelFor(builders.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            built[i] = builders[i]();
        }
    });
    std::map<std::string, std::vector<ModelAsset>, std::less<>> models;
    for (std::vector<NamedModel>& group : built) {
        for (NamedModel& each : group) {
            models[each.path].push_back(ModelAsset::Make(each.path.substr(each.path.find('/') + 1),
                                                         std::move(each.model), GetTownMaterial(),
                                                         GetDistances(each.path)));
        }
    }
    return models;
}

} // namespace world
