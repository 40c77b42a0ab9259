/*
 * Pins the numbers and texts of the id enums and checks lookups in a region table. The table is
 * built by hand from regions, states and city numbers, with one state entered twice, and is then
 * queried upwards, downwards and through ZelIdShims.
 */
#include "game/world/ids/ZelIdShims.h"

#include <gtest/gtest.h>

using namespace world;

// The numbers and names are in saved games: these must never move.
TEST(WorldIds, KeepTheirNumbersAndNames) {
    EXPECT_EQ(static_cast<int>(CityID::Udaipur), 180);
    EXPECT_EQ(static_cast<int>(StateID::Himachal_Pradesh), 13);
    EXPECT_EQ(engine::EnumValues<StateID>()[1], StateID::Himachal_Pradesh);
    EXPECT_EQ(static_cast<int>(TerrainID::Chennai), 1);
    EXPECT_EQ(static_cast<int>(TerrainID::Vellore), 19);
    EXPECT_EQ(engine::memberCount<TerrainID>, 488u);
    EXPECT_EQ(static_cast<int>(ResourceID::Fuel_Station_Wash), 124);
    EXPECT_EQ(static_cast<int>(TreeType::Areca_tree_02), 46);

    EXPECT_EQ(ZelIdShims::ToTerrainID("Vellore"), TerrainID::Vellore);
    EXPECT_EQ(ZelIdShims::ToTerrainID("19"), TerrainID::Vellore);
    // Empty text, wrong case, trailing characters and a number too large for 32 bits all yield
    // None.
    for (const char* nothing : {"", "vellore", "19x", "99999999999"}) {
        EXPECT_EQ(ZelIdShims::ToTerrainID(nothing), TerrainID::None) << nothing;
    }
    // The two enums differ: no terrain is written as empty text, no prefab by its name. A value
    // without a name is written as its number.
    EXPECT_EQ(ZelIdShims::ToIdString(TerrainID::None), "");
    EXPECT_EQ(ZelIdShims::ToIdString(TerrainPrefabID::None), "None");
    EXPECT_EQ(ZelIdShims::ToIdString(static_cast<TerrainID>(5000)), "5000");
}

TEST(Regions, AnswerWhatLiesWhere) {
    RegionSO& table = engine::CreateAsset<RegionSO>("Regions");
    // State 2 stands under region 4 with city 2, and again under region 3 with cities 2 and 28.
    table.regions = {{4, {{1, {1, 18, 19}}, {2, {2}}}, {}, 1}, {3, {{31, {6}}, {2, {2, 28}}}, {}, 5}};

    const std::vector<AreaTypeData> chain{{AreaType::City, 19}, {AreaType::State, 1}, {AreaType::Region, 4}};
    EXPECT_EQ(table.GetAreas({AreaType::City, 19}), chain);
    EXPECT_EQ(table.GetAreas({AreaType::City, 99}).size(), 1u);
    EXPECT_EQ(table.GetAreas({}).size(), 1u);
    // The state itself counts too, along with its three cities.
    EXPECT_EQ(table.GetAllAreasBelow({AreaType::State, 1}).size(), 4u);

    EXPECT_TRUE(table.AreCitiesUnderSameState(1, 19));
    EXPECT_FALSE(table.AreCitiesUnderSameState(1, 6));
    // Two unknown cities must not match merely because neither has a state.
    EXPECT_FALSE(table.AreCitiesUnderSameState(98, 99));
    EXPECT_TRUE(table.DoesStateContainMoreThanTwoCity(1));
    EXPECT_FALSE(table.DoesStateContainMoreThanTwoCity(2));

    // State 2 is listed twice: it keeps its first place in the list, with the record that came last.
    ASSERT_EQ(table.GetAllStates().size(), 3u);
    EXPECT_EQ(table.GetAllStates()[1]->cityID.size(), 2u);
    int region = 0;
    EXPECT_TRUE(table.TryGetRegionOfCity(2, region));
    EXPECT_EQ(region, 3);

    std::vector<CityID> cities;
    EXPECT_TRUE(ZelIdShims::TryGetCitiesOfTheRegion(table, RegionType::SouthIndia, cities));
    // City 2 is listed here under region 4, although the single lookup above answers 3.
    EXPECT_EQ(cities, (std::vector{CityID::Chennai, CityID::Salem, CityID::Vellore, CityID::Bengaluru}));
    engine::DestroyAsset(table);
}
