#include "game/world/content/Roadsides.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace world {

DATA_ASSET_CODE(RoadsideTable)

namespace {

// The first of them is met as often as the next two together.
std::vector<TreeSO> ListPlants(PlantKind spot, const std::vector<std::string>& paths) {
    std::vector<TreeSO> plants;
    for (const std::string& path : paths) {
        plants.push_back({{spot}, path, 1.0f / static_cast<float>(plants.size() + 1)});
    }
    return plants;
}

} // namespace

void Roadside::Dress(GOModifierInputData& input) const {
    const std::pair<PlantKind, const std::vector<std::string>&> spots[] = {
        {PlantKind::Median, median}, {PlantKind::Avenue, avenue}, {PlantKind::Wild, wild},
        {PlantKind::Garden, wild},   {PlantKind::Wood, wild},     {PlantKind::Park, parks.empty() ? wild : parks},
        {PlantKind::Bush, bushes},   {PlantKind::Grove, groves},  {PlantKind::Undergrowth, bushes},
        {PlantKind::Field, fields}};
    for (const auto& [spot, paths] : spots) {
        if (!paths.empty()) {
            input.terrainTrees[spot] = ListPlants(spot, paths);
        }
    }
    input.waysides = {{WaysideKind::Small, waysides}, {WaysideKind::Sight, sights}, {WaysideKind::Wall, walls}};
    for (const RegionalLandmark& landmark : landmarks) {
        input.landmarks[landmark.kind] = landmark.model;
    }
    if (!shelter.empty()) {
        input.shelter = shelter;
    }
    if (ground.size() == 3) {
        input.terrainTextures.soil = ground[0];
        input.terrainTextures.turf = ground[1];
        input.terrainTextures.crops = ground[2];
    }
    input.terrainTextures.harvest = harvest;
    input.growth = growth;
}

const RoadsideTable& RoadsideTable::Get() {
    static const engine::Ref<RoadsideTable> table = engine::Resources::Load<RoadsideTable>("World/Roadsides");
    return *table;
}

const Roadside& RoadsideTable::Find(StateID state, bool isInHills) const {
    static const Roadside none;
    const Roadside* found = &none;
    for (const Roadside& row : rows) {
        if (std::ranges::count(row.states, state) == 0) {
            continue;
        }
        if (row.isInHills == isInHills) {
            return row;
        }
        if (isInHills) {
            found = &row;
        }
    }
    return *found;
}

const CitySight& RoadsideTable::FindSight(CityID city) const {
    static const CitySight none;
    const auto sight = std::ranges::find_if(
        citySights, [city](const CitySight& each) { return std::ranges::count(each.cities, city) > 0; });
    return sight == citySights.end() ? none : *sight;
}

} // namespace world
