/*
 * Works out in advance what each tile of a route is dressed with, and hands it out by the tile's
 * ID. Initialize first finds the landscape of each tile, then fills one input per tile from the
 * resource tables and the roadsides of its state. Only when all inputs exist does it choose the
 * sights, since that choice compares neighbours. The results are then kept as pointers to const.
 * Tiles outside a route share one input per terrain type, made from the default table on first
 * use.
 */
#include "game/world/content/GOModifierInputGenerator.h"

#include "engine/core/StableHash.h"
#include "game/world/content/Roadsides.h"
#include "game/world/content/RouteLandscapes.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/YardKinds.h"

#include <algorithm>
#include <array>
#include <map>
#include <utility>

namespace world {

namespace {

template <class T>
void Append(std::vector<T>& to, const std::vector<T>& from) {
    to.insert(to.end(), from.begin(), from.end());
}

using Trees = std::map<PlantKind, std::vector<TreeSO>>;

void AddTrees(Trees& to, const std::vector<TreeSO>& from) {
    for (const TreeSO& tree : from) {
        for (const PlantKind spot : tree.treeTypes) {
            // A tree is copied into the list of each spot that it names, so one tree can be in
            // several.
            to[spot].push_back(tree);
        }
    }
}

// The default table has some for the spots that the landscape says nothing about.
Trees GatherTrees(const ResourceTableSO& table, const TerrainPresetBaseSO& landscape, const ResourceTableSO& common) {
    Trees trees;
    AddTrees(trees, landscape.terrainTrees);
    // Compared by address: a route without a table of its own gets the default one here. Its trees
    // must then not join the landscape's lists, but only fill gaps below.
    if (&table != &common) {
        AddTrees(trees, table.trees);
    }
    Trees others;
    AddTrees(others, common.trees);
    // merge moves only the spots that are still missing. If the landscape has trees for one spot
    // and the default table for that one and another, only the other comes from the default table.
    trees.merge(others);
    return trees;
}

void GatherBuildingsAndProps(const std::vector<const TierSO*>& tiers, GOModifierInputData& input) {
    bool areFloorsKnown = false; // the smallest area decides
    for (const TierSO* tier : tiers) {
        // The exchange runs only for a tier that says something about floors, so a silent one
        // doesn't use up the first place. With a city's 0, a state's 2 to 5 and the default's 1 to
        // 4, the result is 2 to 5. If no tier says anything, the input keeps its own values.
        if (tier->mostFloors > 0 && !std::exchange(areFloorsKnown, true)) {
            input.leastFloors = tier->leastFloors;
            input.mostFloors = tier->mostFloors;
        }
        // The lists of all tiers are joined, in the order of the tiers: the smallest area comes
        // first, which matters for meshes, where the first ones hold.
        Append(input.street, tier->street);
        Append(input.behind, tier->behind);
        Append(input.outskirts, tier->outskirts);
        Append(input.props, tier->props);
        Append(input.meshes, tier->meshes);
    }
}

GOModifierInputData MakeInput(const ResourceTableInfo& tables, std::span<const AreaTypeData> areas, TerrainType tile,
                              const TerrainPresetBaseSO& landscape) {
    const ResourceTableSO& table = tables.GetResourceTableSO(areas);
    GOModifierInputData input;
    input.landscape = landscape.terrainPresetType;
    input.terrainTextures = landscape.GetTerrainPresetSO(table.terrainPresetID).terrainTextures;
    input.terrainTrees = GatherTrees(table, landscape, tables.GetDefaultResourceTable());
    // Paints and temple are looked up apart from `table`: a city's table without paints still
    // decides the textures, while the paints come from its state, its region or the default.
    input.paints = tables.GetPaints(areas);
    input.temple = tables.GetTemple(areas);
    GatherBuildingsAndProps(tables.GetTiers(areas, tile), input);
    const auto state = std::ranges::find(areas, AreaType::State, &AreaTypeData::areaType);
    // Without a state among the areas, as for the default input, nothing is added from the
    // roadsides.
    if (state != areas.end()) {
        const bool isInHills = input.landscape == TerrainPresetType::Hill_Station;
        RoadsideTable::Get().Find(static_cast<StateID>(state->value), isInHills).Dress(input);
    }
    return input;
}

// What the name of the next town promises, else that of the last one.
std::string FindPromisedSight(const std::vector<GOInputGeneratorInitalizationData>& tiles, std::size_t highway) {
    // For the first tile, highway - 1 wraps round to the largest number, which the check against
    // the size turns away. A town without a sight of its own lets the other one decide.
    for (const std::size_t town : {highway + 1, highway - 1}) {
        int city = 0;
        if (town < tiles.size() && tiles[town].areaTypeData.TryGetCityID(city)) {
            const std::string& model = RoadsideTable::Get().FindSight(static_cast<CityID>(city)).model;
            if (!model.empty()) {
                return model;
            }
        }
    }
    return {};
}

using Inputs = std::vector<std::shared_ptr<GOModifierInputData>>;

// One beside each highway, and another one than what stands there already or beside the next: else a ride passes three
// forts. What the name of a town promises comes first, then those of the row and the region's temple.
void ChooseSights(const std::vector<GOInputGeneratorInitalizationData>& tiles, const Inputs& inputs) {
    const auto getTower = [&](std::size_t i) {
        // The same check covers both ends of the route, as i - 1 wraps round at 0. `inputs` must
        // have one entry for each tile, in the same order.
        const TileDescription* tile = i < tiles.size() ? FindTileByID(tiles[i].terrainPrefabID) : nullptr;
        return tile && tile->HasTempleTower() ? inputs[i]->temple : std::string();
    };
    std::string next;
    // Goes from the last tile to the first, so that the sight of the following tile is already
    // known; what the tile before is promised has to be looked up.
    for (std::size_t i = tiles.size(); i-- > 0;) {
        const std::array seen{next, getTower(i - 1), getTower(i), getTower(i + 1)};
        std::vector<std::string>& sights = inputs[i]->waysides[WaysideKind::Sight];
        std::string sight = FindPromisedSight(tiles, i);
        if (std::ranges::count(seen, sight) > 0 || sight.empty()) {
            // The tile before has not been handled yet, so its promised sight is left to it. Taken
            // here, it would count as seen there and the promise would be dropped.
            const std::string last = i > 0 ? FindPromisedSight(tiles, i - 1) : std::string();
            sights.push_back(inputs[i]->temple);
            // The temple was added as the last candidate and must pass the same test, so a tile
            // can end up with no sight at all.
            std::erase_if(sights, [&](const auto& each) { return std::ranges::count(seen, each) > 0 || each == last; });
            // The hash of the ID makes the choice repeatable for the same candidates: a hash of 17
            // with three left takes index 17 % 3 = 2.
            const std::uint64_t place = engine::StableHash(tiles[i].generatedTerrainID);
            sight = sights.empty() ? std::string() : sights[place % sights.size()];
        }
        // `sight` is a copy, so the candidates can go. From here on the list holds one sight or
        // none.
        sights.clear();
        if (!sight.empty()) {
            sights.push_back(sight);
        }
        // Only a highway's sight is held against the tile before it; a tile of another type clears
        // it. The move comes last, after the list has its copy.
        next = tiles[i].terrainType == TerrainType::Highway ? std::move(sight) : std::string();
    }
}

} // namespace

void GOModifierInputGenerator::Initialize(const std::vector<GOInputGeneratorInitalizationData>& tiles,
                                          RegionSO& regions, const ResourceTableInfo& tables,
                                          const EnvironmentPresetInfo& landscapes) {
    const std::vector<TerrainPresetType> types = FindLandscapes(tiles, regions, tables, landscapes);
    Inputs inputs;
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        auto input = std::make_shared<GOModifierInputData>(MakeInput(tables, regions.GetAreas(tiles[i].areaTypeData),
                                                                     tiles[i].terrainType,
                                                                     landscapes.GetTerrainPresetBaseSO(types[i])));
        input->generatedTerrainID = tiles[i].generatedTerrainID;
        // Tiles with the same area value and the same wishes ask for their yards with the same
        // arguments.
        const auto place = static_cast<std::uint32_t>(tiles[i].areaTypeData.value);
        const TownYards& wanted = tiles[i].wantedYards;
        input->yards = {ChooseYardLook(ForecourtKind::BusStand, wanted.busStand, place).building,
                        ChooseYardLook(ForecourtKind::Depot, wanted.depot, place).building};
        inputs.push_back(std::move(input));
    }
    // Must come after the loop, as it reads the temples of neighbours on both sides, and before
    // the inputs become const.
    ChooseSights(tiles, inputs);
    _gOModifierInputDatas.assign(inputs.begin(), inputs.end());
}

std::shared_ptr<const GOModifierInputData> GOModifierInputGenerator::TryGetModifierInputData(
    std::string_view generatedTerrainID) const {
    const auto input = std::ranges::find_if(
        _gOModifierInputDatas, [&](const auto& each) { return each->generatedTerrainID == generatedTerrainID; });
    // Shares ownership, so a tile can keep its input after Initialize has replaced the list. With
    // equal IDs the first one is found.
    return input == _gOModifierInputDatas.end() ? nullptr : *input;
}

const GOModifierInputData& GOModifierInputGenerator::GetDefault(TerrainType terrainType) {
    static std::map<TerrainType, GOModifierInputData> inputs;
    if (const auto known = inputs.find(terrainType); known != inputs.end()) {
        // References into a std::map stay valid when others are added, so callers may keep this
        // one.
        return known->second;
    }
    const ResourceTableInfo& tables = ResourceTableInfo::Get();
    const TerrainPresetType landscape = tables.GetDefaultResourceTable().terrainPresetType;
    // No areas are given, so each lookup ends at the default table. The right side is worked out
    // first: if it throws, no empty entry stays in the map.
    return inputs[terrainType] =
               MakeInput(tables, {}, terrainType, EnvironmentPresetInfo::Get().GetTerrainPresetBaseSO(landscape));
}

} // namespace world
