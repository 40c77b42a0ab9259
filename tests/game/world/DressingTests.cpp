// With what tiles are dressed, by their place on a route.

#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/world/content/Roadsides.h"
#include "game/world/dressing/BuildingModifier.h"
#include "game/world/dressing/SceneAssetModifier.h"
#include "game/world/dressing/ThinnedGrass.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/map/WorldMap.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/roads/splines/CustomSplineMesh.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/dressing/DressingModels.h"
#include "game/world/tiles/dressing/Rails.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using namespace engine;
using namespace world;

namespace {

AreaTypeData Of(CityID city) { return {AreaType::City, static_cast<int>(city)}; }
AreaTypeData Of(StateID state) { return {AreaType::State, static_cast<int>(state)}; }

class DressingTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        World::Clear();
        WorldMap::RegisterResources();
        TileTemplates::Register();
    }
    void TearDown() override { World::Clear(); }

    GOModifierInputGenerator generator;

    void Generate(const std::vector<GOInputGeneratorInitalizationData>& route) {
        generator.Initialize(route, RegionSO::Get(), ResourceTableInfo::Get(), EnvironmentPresetInfo::Get());
    }

    TerrainPresetType GetLandscape(const char* id) { return generator.TryGetModifierInputData(id)->landscape; }

    static engine::Task<> DressOnce(Ref<SceneAssetModifier> dressing, std::shared_ptr<const GOModifierInputData> input,
                                    std::uint64_t seed, bool* isDone) {
        co_await dressing->Dress(input, seed);
        *isDone = true;
    }

    SceneObject& DressAsleep(const char* tile, const char* id, std::uint64_t seed) {
        SceneObject& parent = SceneObject::Create("Sleeping");
        parent.SetActive(false);
        SceneObject& copy = Instantiate(TileTemplates::Prepare(tile), {}, Quaternion::Identity(), &parent);
        bool isDone = false;
        DressOnce(copy.GetComponent<SceneAssetModifier>(), generator.TryGetModifierInputData(id), seed, &isDone);
        while (!isDone) {
            World::Step();
        }
        return copy;
    }

    // Every mesh with its place.
    std::multiset<std::string> Dress(const char* tile, const char* id, std::uint64_t seed) {
        SceneObject& copy = DressAsleep(tile, id, seed);
        std::multiset<std::string> things;
        for (const Ref<MeshRenderer>& renderer :
             copy.FindChild("Dressing")->GetComponentsInChildren<MeshRenderer>(true)) {
            const Vector3 place = renderer->GetObject().GetPosition();
            things.insert(std::string(renderer->mesh->GetDisplayName()) + " " + std::to_string(place.x) + " " +
                          std::to_string(place.z) + " " +
                          std::to_string(reinterpret_cast<std::uintptr_t>(renderer->mesh.get())));
        }
        copy.GetParent()->DestroyNow();
        return things;
    }

    // All meshes of one name that are used.
    static std::set<const Mesh*> FindMeshes(const SceneObject& tile, std::string_view name) {
        std::set<const Mesh*> meshes;
        for (const Ref<MeshRenderer>& renderer : tile.GetComponentsInChildren<MeshRenderer>(true)) {
            if (renderer->mesh && renderer->mesh->GetDisplayName() == name) {
                meshes.insert(renderer->mesh.get());
            }
        }
        return meshes;
    }
};

TEST_F(DressingTest, HighwaysLieBetweenTheLandscapesOfTheirNeighbours) {
    Generate({{"a", Of(CityID::Mangaluru), TerrainType::CityMedium},
              {"b", Of(StateID::Karnataka), TerrainType::Highway},
              {"c", Of(CityID::Madikeri), TerrainType::CitySmall},
              {"d", Of(StateID::Sikkim), TerrainType::Highway}});
    EXPECT_EQ(GetLandscape("a"), TerrainPresetType::Coastal);
    EXPECT_EQ(GetLandscape("b"), TerrainPresetType::Hill_Station) << "the way up into the hills";
    EXPECT_EQ(GetLandscape("c"), TerrainPresetType::Hill_Station);
    EXPECT_EQ(GetLandscape("d"), TerrainPresetType::Light_Green) << "a state without a table";
    EXPECT_EQ(generator.TryGetModifierInputData("e"), nullptr);
    Generate({{"a", Of(CityID::Chennai), TerrainType::CityLarge},
              {"b", Of(StateID::Tamil_Nadu), TerrainType::Highway},
              {"c", Of(CityID::Salem), TerrainType::CityMedium}});
    EXPECT_EQ(GetLandscape("b"), TerrainPresetType::Very_Green) << "no mountains between coast and plains";
}

TEST_F(DressingTest, ARowOfRoadsidesReplacesWhatTheLandscapeHasAndNamesOfTownsComeFirst) {
    Generate({{"palms", Of(StateID::Kerala), TerrainType::Highway},
              {"town", Of(CityID::Jalandhar), TerrainType::CityMedium},
              {"plain", Of(StateID::Punjab), TerrainType::Highway},
              {"last", Of(CityID::Agra), TerrainType::CityMedium},
              {"beyond", Of(StateID::Uttar_Pradesh), TerrainType::Highway}});
    const auto grows = [&](const char* id, PlantKind spot, std::string_view what) {
        return std::ranges::any_of(generator.TryGetModifierInputData(id)->terrainTrees.at(spot),
                                   [what](const TreeSO& tree) { return tree.treePath.ends_with(what); });
    };
    EXPECT_TRUE(grows("palms", PlantKind::Avenue, "Coconut"));
    for (const PlantKind spot : {PlantKind::Avenue, PlantKind::Wild, PlantKind::Park, PlantKind::Garden}) {
        EXPECT_FALSE(grows("plain", spot, "Coconut") || grows("town", spot, "Coconut")) << ToText(spot);
    }
    const auto getSights = [&](const char* id) {
        return generator.TryGetModifierInputData(id)->waysides.at(WaysideKind::Sight);
    };
    EXPECT_EQ(getSights("plain"), std::vector<std::string>{"Sights/Mausoleum"}) << "of the town ahead";
    EXPECT_EQ(getSights("beyond"), std::vector<std::string>{"Sights/Mausoleum"}) << "of the town behind";
    Generate({{"first", Of(StateID::Maharashtra), TerrainType::Highway},
              {"second", Of(StateID::Maharashtra), TerrainType::Highway},
              {"third", Of(StateID::Maharashtra), TerrainType::Highway},
              {"town", Of(CityID::Pune), TerrainType::CityLarge}});
    EXPECT_EQ(getSights("third"), std::vector<std::string>{"Sights/Basalt Fort"});
    EXPECT_NE(getSights("second"), getSights("third"));
    EXPECT_NE(getSights("first"), getSights("second"));
    Generate({{"before", Of(StateID::Tamil_Nadu), TerrainType::Highway},
              {"temple", Of(StateID::Tamil_Nadu), TerrainType::Highway, ZelIdShims::ToIdString(FindTile("river")->id)},
              {"behind", Of(StateID::Tamil_Nadu), TerrainType::Highway}});
    for (const char* id : {"before", "temple", "behind"}) {
        const std::string& tower = generator.TryGetModifierInputData(id)->temple;
        EXPECT_EQ(std::ranges::count(getSights(id), tower), 0) << id << ": that of the river stands in the same view";
    }
    for (const MapCity& city : WorldMap::Get().cities) {
        EXPECT_FALSE(RoadsideTable::Get().Find(city.state, false).sights.empty()) << ToText(city.state);
    }
}

TEST_F(DressingTest, WhatTablesNameIsThereAndElseIsLoggedOnceAndReplaced) {
    std::vector<GOInputGeneratorInitalizationData> route;
    for (const MapCity& city : WorldMap::Get().cities) {
        route.push_back({std::string(ToText(city.city)), Of(city.city), city.size});
        route.push_back({std::string(ToText(city.city)) + " road", Of(city.state), TerrainType::Highway});
    }
    Generate(route);
    const DressingModels& models = DressingModels::Get();
    const LogRecorder log;
    for (const GOInputGeneratorInitalizationData& tile : route) {
        const GOModifierInputData& input = *generator.TryGetModifierInputData(tile.generatedTerrainID);
        for (const auto* buildings : {&input.street, &input.behind, &input.outskirts}) {
            for (const BuildingPrefabSO& building : *buildings) {
                EXPECT_FALSE(models.FindHouses(building.buildingPath, 14, 1, 9).empty());
            }
        }
        for (const auto& [spot, trees] : input.terrainTrees) {
            std::ranges::for_each(trees, [&](const TreeSO& tree) { models.Find(tree.treePath); });
        }
        std::ranges::for_each(input.props, [&](const PropsSO& prop) { models.Find(prop.resourcePath); });
        models.Find(input.temple);
        models.Find(input.shelter);
        for (const auto& [spot, paths] : input.waysides) {
            std::ranges::for_each(paths, [&](const std::string& path) { models.Find(path); });
        }
        EXPECT_EQ(input.terrainTrees.size(), engine::memberCount<PlantKind>)
            << "some spots stay bare on " << tile.generatedTerrainID;
    }
    EXPECT_EQ(log.GetLines().size(), 0u);
    EXPECT_FALSE(models.FindHouses("Houses/Palace", 10, 1, 2).empty());
    EXPECT_FALSE(models.FindHouses("Houses/Palace", 12, 1, 2).empty());
    EXPECT_EQ(&models.Find("Trees/Oak"), &models.Find("Trees/Areca"));
    EXPECT_EQ(log.GetLines().size(), 2u);
}

TEST_F(DressingTest, ATileLooksTheSameEachTimeAndUnlikeOthers) {
    Generate({{"chennai", Of(CityID::Chennai), TerrainType::CityLarge},
              {"bengaluru", Of(CityID::Bengaluru), TerrainType::CityLarge}});
    const std::multiset<std::string> chennai = Dress("city", "chennai", 5);
    EXPECT_GT(chennai.size(), 3000u);
    EXPECT_EQ(Dress("city", "chennai", 5), chennai);
    EXPECT_NE(Dress("city", "chennai", 6), chennai);
    EXPECT_NE(Dress("city", "bengaluru", 5), chennai);
}

TEST_F(DressingTest, FuelStationsDifferFromTileToTileButNotFromDayToDay) {
    const char* const ids[] = {"1", "2", "3", "4", "5", "6"};
    std::vector<GOInputGeneratorInitalizationData> route;
    for (const char* id : ids) {
        route.push_back({id, Of(StateID::Karnataka), TerrainType::Highway});
    }
    Generate(route);
    const auto findAll = [&] {
        std::vector<std::set<const Mesh*>> roofs;
        for (const char* id : ids) {
            roofs.push_back(FindMeshes(DressAsleep("highway", id, 5), "Station Roof"));
            EXPECT_FALSE(roofs.back().empty());
        }
        return roofs;
    };
    const auto countKinds = [](const std::vector<std::set<const Mesh*>>& roofs) {
        return std::set(roofs.begin(), roofs.end()).size();
    };
    EXPECT_EQ(countKinds(findAll()), 1u);
    BuildingModifier::VaryFuelStations = true;
    const auto roofs = findAll();
    EXPECT_GT(countKinds(roofs), 2u);
    EXPECT_EQ(findAll(), roofs);
    BuildingModifier::VaryFuelStations = false;
}

TEST_F(DressingTest, EachPartOfTheCountryHasItsTemples) {
    Generate({{"south", Of(CityID::Chennai), TerrainType::CityLarge},
              {"west", Of(CityID::Mumbai), TerrainType::CityLarge},
              {"centre", Of(CityID::Bhopal), TerrainType::CityLarge},
              {"north", Of(StateID::Delhi), TerrainType::Highway},
              {"east", Of(StateID::Odisha), TerrainType::Highway}});
    std::set<std::set<const Mesh*>> looks;
    for (const auto& [tile, id] :
         {std::pair{"city", "south"}, {"city", "west"}, {"city", "centre"}, {"river", "north"}, {"lake", "east"}}) {
        looks.insert(FindMeshes(DressAsleep(tile, id, 5), "Temple"));
        EXPECT_FALSE(looks.contains({})) << tile;
    }
    EXPECT_EQ(looks.size(), 5u);
}

TEST_F(DressingTest, RailsHaveTheLookOfTheState) {
    Generate({{"a", Of(StateID::Karnataka), TerrainType::CityInHill},
              {"b", Of(CityID::Kodaikanal), TerrainType::CityInHill},
              {"c", Of(StateID::Sikkim), TerrainType::CityInHill}});
    const std::pair<const char*, const char*> cases[] = {
        {"a", "Rails/Red Blocks"}, {"b", "Rails/White Blocks"}, {"c", "Rails/Yellow Blocks"}};
    for (const auto& [id, path] : cases) {
        const auto rails =
            DressAsleep("hill-town", id, 5).FindChild("Rails")->GetComponentsInChildren<CustomSplineMesh>(true);
        ASSERT_FALSE(rails.empty());
        EXPECT_TRUE(std::ranges::all_of(rails, [path](const Ref<CustomSplineMesh>& rail) {
            return rail->_channels.at(0).mesh == FindRailPiece(path);
        })) << path;
    }
}

TEST_F(DressingTest, LowerQualityOnlyThinsTheGrass) {
    using foundation::QualityPreset;
    Generate({{"road", Of(StateID::Karnataka), TerrainType::Highway}});
    const auto dress = [&](QualityPreset preset) {
        foundation::SettingsSaveData::Change([preset](auto& settings) { settings.graphicsSaveData.Preset = preset; });
        return Dress("highway", "road", 5);
    };
    const std::multiset<std::string> high = dress(QualityPreset::High), low = dress(QualityPreset::Low);
    std::vector<std::string> missing;
    std::ranges::set_difference(high, low, std::back_inserter(missing));
    EXPECT_TRUE(std::ranges::includes(high, low));
    EXPECT_GT(missing.size(), 100u);
    EXPECT_TRUE(std::ranges::all_of(missing, [](const std::string& thing) { return thing.starts_with("Grass"); }));

    // On a tile that stands, too.
    const auto choose = [](QualityPreset preset) {
        foundation::SettingsSaveData::Change([preset](auto& settings) { settings.graphicsSaveData.Preset = preset; });
    };
    choose(QualityPreset::High);
    SceneObject& dressing = *DressAsleep("highway", "road", 5).FindChild("Dressing");
    dressing.SetParent(nullptr); // wakes it alone
    const auto patches = dressing.GetComponentsInChildren<ThinnedGrass>(true);
    const auto count = [&] {
        std::ptrdiff_t tufts = 0;
        for (const Ref<ThinnedGrass>& patch : patches) {
            tufts += std::ranges::count_if(patch->tufts, [](const auto& tuft) { return tuft->IsActiveSelf(); });
        }
        return tufts;
    };
    for (const Ref<ThinnedGrass>& patch : patches) {
        patch->GetObject().SetActive(true);
    }
    const std::ptrdiff_t all = count();
    choose(QualityPreset::Low);
    EXPECT_NEAR(static_cast<float>(count()), 0.3f * static_cast<float>(all), 0.05f * static_cast<float>(all));
    choose(QualityPreset::High);
    EXPECT_EQ(count(), all);
}

} // namespace
