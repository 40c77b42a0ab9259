#include "game/company/HeadQuartersSaveData.h"

#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/CityInfo.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/PreparedCompany.h"
#include "game/company/offices/BranchOfficePathFinder.h"
#include "game/world/map/TerrainItem.h"
#include "tests/game/StoredRecords.h"
#include "tests/game/career/CareerTest.h"

using world::TerrainID;

namespace company {
namespace {

class Company : public career::CareerTest {};

TEST_F(Company, BuysCitiesOnceAndTheFirstBecomesItsHeadquarters) {
    PrepareCompany();
    PrepareCompany();
    HeadQuartersSaveData::SetBranchOfficeAsBought(TerrainID::Salem); // isn't registered
    HeadQuartersSaveData::RegisterCities({TerrainID::Chennai, TerrainID::Salem, TerrainID::Madurai});
    HeadQuartersSaveData::SetBranchOfficeAsBought(TerrainID::Salem);
    HeadQuartersSaveData::SetBranchOfficeAsBought(TerrainID::Salem);
    HeadQuartersSaveData::SetBranchOfficeAsDiscovered(TerrainID::Salem);
    HeadQuartersSaveData::SetBranchOfficeAsDiscovered(TerrainID::Madurai);

    Restart();
    const auto company = HeadQuartersSaveData::Instance();
    EXPECT_EQ(company->headQuartersID, TerrainID::Chennai);
    EXPECT_EQ(company->branchOfficeBoughtCount, 2);
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtTerrainID(), (std::vector{TerrainID::Chennai, TerrainID::Salem}));
    BranchOfficeSaveItem office;
    EXPECT_TRUE(HeadQuartersSaveData::TryGetBranchOfficeSaveData(TerrainID::Salem, office) && office.isDiscovered);
    EXPECT_TRUE(HeadQuartersSaveData::TryGetBranchOfficeSaveData(TerrainID::Madurai, office) && !office.isDiscovered);
    world::RegionType region{};
    EXPECT_TRUE(HeadQuartersSaveData::TryGetSelectedRegion(region));

    company->branchOfficeBoughtCount = 10;
    EXPECT_FALSE(HeadQuartersSaveData::CanBuy());
    HeadQuartersSaveData::AddBranchOfficeCount();
    EXPECT_TRUE(HeadQuartersSaveData::CanBuy());
}

TEST_F(Company, BuysOfficesAndIsGivenThoseOfItsHomeState) {
    PrepareCompany();
    career::PlayerData::Instance()->cash = 1'000'000;
    career::CurrencyResolver wallet;
    EXPECT_TRUE(CompanyDeals::TryBuyOffice(TerrainID::Bengaluru, wallet, "test"));
    const int left = career::PlayerData::Instance()->cash;
    EXPECT_LT(left, 1'000'000);
    EXPECT_FALSE(CompanyDeals::TryBuyOffice(TerrainID::Bengaluru, wallet, "test")) << "it is there";

    const std::vector<career::Gift> homeState = {{career::GiftKind::HomeState}};
    const auto missing = static_cast<int>(CompanyDeals::FindMissingAtHome().size());
    ASSERT_GT(missing, 3);
    EXPECT_EQ(career::CreditReward({.things = homeState}).cards.size(), 1u);
    EXPECT_EQ(career::CreditReward({.things = homeState}).cards.size(), 0u) << "once";
    Restart();
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtBranchOfficeCount(), missing + 2);
    EXPECT_TRUE(HeadQuartersSaveData::CanBuy()) << "what was given takes no room from what is bought";
    EXPECT_EQ(career::PlayerData::Instance()->cash, left);
}

TEST_F(Company, OfficesAreAPartOfTheirStatesPermit) {
    using world::StateID;
    PrepareCompany();
    career::PlayerData::Instance()->cash = 1'000'000;
    career::PlayerData::Instance()->gameLevel = 2;
    career::CurrencyResolver wallet;
    for (const career::CityInfoData& city : career::CityInfo::Get().cityDatas) {
        EXPECT_TRUE(CompanyDeals::GetOfficePrice(city.terrainID) > 0 ||
                    CompanyDeals::ComesWithFirstBus(city.terrainID) ||
                    HeadQuartersSaveData::IsBranchOfficeBought(city.terrainID))
            << city.cityName;
    }
    const int permit = CompanyDeals::GetPermitPrice(StateID::Karnataka).buyingValue;
    EXPECT_TRUE(CompanyDeals::TryBuyOffice(TerrainID::Mysore, wallet, "test"));
    EXPECT_FALSE(career::StatePermitData::IsStatePermitBought(StateID::Karnataka));
    EXPECT_EQ(CompanyDeals::GetPermitPrice(StateID::Karnataka).buyingValue, permit - 25'000);
    EXPECT_TRUE(CompanyDeals::TryBuyOffice(TerrainID::Bengaluru, wallet, "test"));
    EXPECT_TRUE(career::StatePermitData::IsStatePermitBought(StateID::Karnataka)) << "there is nothing left to pay";
    EXPECT_TRUE(HeadQuartersSaveData::IsBranchOfficeBought(TerrainID::Madikeri));
    EXPECT_EQ(career::PlayerData::Instance()->cash, 1'000'000 - permit);
}

TEST_F(Company, ACompanyOfTheFirstVersionKeepsItsOffice) {
    tests::PutStoredRecord("HeadQuartersSaveData2022");
    Restart();
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtTerrainID(), std::vector{TerrainID::Chennai});
    EXPECT_EQ(HeadQuartersSaveData::Instance()->selectedRegionType, world::RegionType::SouthIndia);
}

TEST_F(Company, ImpossibleValuesLeaveACompanyToPlayWith) {
    PrepareCompany();
    HeadQuartersSaveData& company = *HeadQuartersSaveData::Instance();
    company.headQuartersID = static_cast<TerrainID>(-5);
    company.currentLevel = -2;
    company.branchOfficeCountLimit = 0;
    HeadQuartersSaveData::Save();
    Restart();
    EXPECT_EQ(HeadQuartersSaveData::Instance()->headQuartersID, TerrainID::Chennai);
    EXPECT_EQ(HeadQuartersSaveData::Instance()->currentLevel, 1);
    EXPECT_TRUE(HeadQuartersSaveData::CanBuy());

    HeadQuartersSaveData::Instance()->currentLevel = 99;
    HeadQuartersSaveData::Save();
    Restart();
    EXPECT_EQ(HeadQuartersSaveData::Instance()->currentLevel, 6) << "the last one";
}

TEST_F(Company, TheCopyOfAnotherDeviceBringsItsOfficesAndTheLargerLimit) {
    PrepareCompany();
    HeadQuartersSaveData::AddLootBoxCount(CityLootBoxType::Epic);
    HeadQuartersSaveData cloud;
    cloud.currentLevel = 4;
    cloud.headQuartersID = TerrainID::Madurai;
    cloud.branchOfficies = {{.branchOfficeID = TerrainID::Madurai, .isBought = true}};
    HeadQuartersSaveData::AddBranchOfficeCount();
    HeadQuartersSaveData::ValidateOnlineData(&cloud);
    const auto company = HeadQuartersSaveData::Instance();
    EXPECT_EQ(company->currentLevel, 4);
    EXPECT_EQ(company->branchOfficeCountLimit, 20);
    EXPECT_EQ(company->lootBoxOpenCountDatas[1].count, 1);
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtTerrainID(), std::vector{TerrainID::Madurai});
}

// The way over Salem is shorter, that over Vellore is open.
TEST_F(Company, WaysLeadOnlyThroughCitiesWithAnOffice) {
    using namespace world;
    const auto add = [](const std::string& id, TerrainType type, engine::Vector3 place) {
        engine::SceneObject& object = engine::SceneObject::Create(id);
        object.SetLocalPosition(place);
        TerrainItem& item = object.AddComponent<TerrainItem>();
        item.terrainID = id;
        item.terrainType = type;
        return engine::Ref<NodeItem>(&object.AddComponent<NodeItem>());
    };
    const auto chennai = add("Chennai", TerrainType::CityLarge, {0, 0, 0});
    const auto salem = add("Salem", TerrainType::CityMedium, {10, 0, 0});
    const auto highway = add("NH_1", TerrainType::Highway, {10, 0, 20});
    const auto madurai = add("Madurai", TerrainType::CityMedium, {20, 0, 0});
    for (const auto& [from, to] :
         {std::pair{chennai, salem}, {salem, madurai}, {chennai, highway}, {highway, madurai}}) {
        from->AddConnectRoadItemNode(to);
    }
    HeadQuartersSaveData::RegisterCities({TerrainID::Chennai, TerrainID::Salem, TerrainID::Madurai});
    engine::SceneObject& root = engine::SceneObject::Create("Finder");
    auto& finder = root.AddComponent<BranchOfficePathFinder>();
    finder.pathFinder = &root.AddComponent<PathFinder>();
    finder.Initialize();
    EXPECT_EQ(finder.FindPath(chennai, madurai), NodePath{madurai}) << "there is no office at its end";
    HeadQuartersSaveData::SetBranchOfficeAsBought(TerrainID::Madurai);
    EXPECT_EQ(finder.FindPath(chennai, madurai), (NodePath{chennai, highway, madurai}));
    HeadQuartersSaveData::SetBranchOfficeAsBought(TerrainID::Salem);
    EXPECT_EQ(finder.FindPath(chennai, madurai), (NodePath{chennai, salem, madurai}));
}

} // namespace
} // namespace company
