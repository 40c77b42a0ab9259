// A player who doesn't drive doesn't get richer, whatever he buys, sells, rents and renews, in whatever order.

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/career/store/StoreItems.h"
#include "game/company/CompanyDeals.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/company/offices/BranchOffices.h"
#include "game/company/offices/CityLootBoxes.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/facilities/wash/BusWashService.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageHelper.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/LookShop.h"
#include "game/garage/deals/BusBuilder.h"
#include "game/garage/deals/BusDeals.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/jobs/records/JobOrder.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using career::PlayerData;
using company::CompanyDeals;
using company::EmployeeSaveData;
using garage::BusDeals;
using garage::GarageSaveData;
using garage::LookShop;

namespace menus {
namespace {

class DealsTest : public MenuTest {
protected:
    DealsTest() {
        EmployeeSaveData::Instance()->slots.first = 9;
        PlayerData::Instance()->gameLevel = 30;
        GetRich();
    }

    static void GetRich() {
        const auto player = PlayerData::Instance();
        player->cash = 1'000'000'000;
        player->gems = 10'000;
        player->keys = 1'000;
    }

    // In cash: gems and keys for what the store takes, buses for what a dealer gives for them when they are mended and
    // wear all that they have.
    static std::int64_t GetWealth() {
        constexpr std::int64_t gem = 5'000;
        constexpr std::int64_t key = 5 * gem;
        const auto player = PlayerData::Instance();
        std::int64_t wealth = player->cash + player->gems * gem + player->keys * key;
        for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
            Ref<garage::VehicleSO> model;
            garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model);
            wealth +=
                garage::GarageHelper::GetTotalPriceOfTheTruck(*model, GetWardrobe(*bus), bus->truckBuildSaveData, 1.0f);
        }
        return wealth;
    }

    static garage::TruckCustomizationPreset GetWardrobe(const garage::GarageSaveItem& bus) {
        garage::TruckCustomizationPreset all;
        const auto collect = [](const std::vector<garage::CustomizationSlot>& slots, auto& options) {
            for (const garage::CustomizationSlot& slot : slots) {
                for (const garage::CustomizationState& option : slot.customizationStates) {
                    if (option.customizationItemState == garage::CustomizationItemState::Bought ||
                        option.customizationItemState == garage::CustomizationItemState::Equipped) {
                        options.push_back({slot.customizablePartType, option.customizationType});
                    }
                }
            }
        };
        for (const garage::CustomizationAreaSaveItem& area : bus.customizationAreaSaveItems) {
            for (const garage::CustomizationZoneSaveItem& zone : area.customizationZoneSaveItems) {
                collect(zone.customizationGameObjectSaveDatas, all.customizationOptions);
                collect(zone.stickerSaveItems, all.stickerCustomizations);
            }
        }
        return all;
    }

    template <class List>
    const auto& Pick(const List& list) {
        return list[static_cast<std::size_t>(dice.Range(0, static_cast<int>(list.size())))];
    }
    std::string PickBus() {
        const auto& buses = GarageSaveData::Instance()->truckSaveDatas;
        return buses.empty() ? "" : Pick(buses)->uniqueID;
    }
    world::TerrainID PickCity() { return Pick(career::CityInfo::Get().cityDatas).terrainID; }

    void BuyBus() {
        const Ref<garage::VehicleSO> model = Pick(garage::GarageInfo::Get().truckInfo->vehicleSOs);
        if (GarageSaveData::CanBuy()) {
            BusDeals::Buy(*model, wallet, {});
        }
    }
    void BuildBus() {
        garage::BusBuilder builder;
        while (!builder.IsComplete()) {
            builder.Select(Pick(builder.GetItems()));
            ASSERT_TRUE(builder.Confirm());
        }
        if (GarageSaveData::CanBuy()) {
            BusDeals::Buy(*builder.GetModel(), builder.GetBuild(), builder.GetTotalPrice(), wallet, {});
        }
    }
    void Dress() {
        const std::string id = PickBus();
        if (id.empty()) {
            return;
        }
        LookShop shop(id);
        for (const garage::CustomizationArea& area : shop.GetCatalogue().customizationAreas) {
            for (const garage::CustomizationZoneData& zone : area.customizationZoneDatas) {
                for (const auto part : shop.GetParts(area.customizationAreaType, zone.customizationZoneType)) {
                    const auto offers = shop.GetOffers({area.customizationAreaType, zone.customizationZoneType, part});
                    if (!offers.empty() && dice.Chance(0.3f)) {
                        shop.Add(Pick(offers));
                    }
                }
            }
        }
        const auto packages =
            garage::GarageSkinPackageInfo::GetPackagesFor(GarageSaveData::TryGetTruckSaveData(id)->truckID);
        if (!packages.empty() && dice.Chance(0.2f)) {
            shop.Add(*Pick(packages));
        }
        shop.BuyAll(wallet);
    }
    void SendDriver() {
        const auto& board = jobs::JobSaveData::Instance()->jobLevelDatas;
        const auto& drivers = EmployeeSaveData::Instance()->employeeSaveDatas;
        if (!board.empty() && !drivers.empty()) {
            const jobs::JobLevelData& job = Pick(board);
            jobs::DriverTrips::Begin(
                {.job = job, .busID = jobs::ContractLocks::ChooseBus(job, true), .driver = Pick(drivers).employeeID});
        }
    }

    engine::Random dice{7};
    career::ICurrencyResolver& wallet = *gameflow::MainMenuController::GetInstance();
};

} // namespace

TEST_F(DealsTest, NoSequenceOfDealsMakesMoney) {
    const company::CityLootBoxes boxes(*gameflow::MainMenuController::GetInstance()->routeInfo);
    const auto pickDriver = [this] { return Pick(company::EmployeeInfo::Get().employees); };
    const auto raise = [](const char* event) { engine::Resources::Load<foundation::GameEventSO>(event)->RaiseEvent(); };
    const std::vector<std::pair<const char*, std::function<void()>>> deals = {
        {"buy a bus", [&] { BuyBus(); }},
        {"build a bus", [&] { BuildBus(); }},
        {"sell a bus", [&] { BusDeals::Sell(PickBus(), wallet); }},
        {"sell a bus", [&] { BusDeals::Sell(PickBus(), wallet); }},
        {"rent a bus", [&] { BusDeals::WatchedAdToRent(*Pick(garage::GarageInfo::Get().truckInfo->vehicleSOs)); }},
        {"give it back", [] { GarageSaveData::CompleteRent(); }},
        {"buy a slot", [&] { BusDeals::TryBuySlot(wallet); }},
        {"dress a bus", [&] { Dress(); }},
        {"renew a part", [&] { BusDeals::TryRenewPart(PickBus(), garage::TruckPart::Engine, true, wallet); }},
        {"repair all parts", [&] { BusDeals::TryRepairAll(PickBus(), wallet); }},
        {"mend a bus", [&] { facilities::BusRepairService::RepairWithCash(PickBus(), wallet, "test"); }},
        {"wash a bus",
         [&] { facilities::BusWashService::WashWithCash(PickBus(), facilities::BusWashService::cashPrice, wallet); }},
        {"hire a driver",
         [&] {
             if (const company::EmployeeSO driver = pickDriver(); !driver.isAdEmployee) {
                 CompanyDeals::TryHire(driver, wallet);
             }
         }},
        {"let a driver go", [&] { EmployeeSaveData::Fire(pickDriver().employeeID); }},
        {"send a driver", [&] { SendDriver(); }},
        {"call a driver back", [&] { jobs::DriverTrips::Abort(pickDriver().employeeID); }},
        {"ask for a driver's pay", [&] { jobs::DriverTrips::Collect(pickDriver().employeeID, wallet); }},
        {"buy an office", [&] { CompanyDeals::TryBuyOffice(PickCity(), wallet, "test"); }},
        {"buy an office for keys", [&] { CompanyDeals::TryBuyOfficeForKeys(PickCity(), wallet); }},
        {"enlarge an office", [&] { CompanyDeals::TryUpgradeOffice(PickCity(), wallet); }},
        {"buy a permit",
         [&] { CompanyDeals::TryBuyPermit(Pick(career::StateSO::Get().states).stateID, wallet, "test"); }},
        {"enlarge the headquarters", [&] { CompanyDeals::TryUpgradeHeadquarters(wallet); }},
        {"open a box", [&] { boxes.Open(company::CityLootBoxType::Classic, wallet); }},
        {"buy in the store", [&] { career::Store::Buy(Pick(career::StoreItemInfoSO::Get()._storeItems), wallet, {}); }},
        {"ask for new contracts", [&] { raise("Events/Menu/RefreshContracts"); }},
        {"ask for new quick jobs", [&] { raise("Events/Menu/RefreshQuickJobs"); }},
    };
    std::map<std::string, int> paid;
    std::string last;
    const auto trade = [&] {
        for (int i = 0; i < 1'000 && !HasFailure(); ++i) {
            GetRich();
            const auto& [name, deal] = Pick(deals);
            const std::int64_t before = GetWealth();
            deal();
            EXPECT_LE(GetWealth(), before) << name << " after " << last;
            paid[name] += GetWealth() < before ? 1 : 0;
            last = name;
        }
    };
    PlayerData::InOneWriteWith<GarageSaveData, EmployeeSaveData, company::HeadQuartersSaveData, jobs::JobSaveData,
                               career::StatePermitData>(trade); // a file for each takes longer than all deals
    for (const char* deal : {"buy a bus", "build a bus", "dress a bus", "hire a driver", "enlarge an office"}) {
        EXPECT_GT(paid[deal], 3) << deal << ": the others prove nothing without it";
    }
}

// The first list of offices gives experience for each purchase, and levels pay.
TEST_F(DealsTest, ExperienceForOfficesIsWorthLessThanTheyCost) {
    const career::LevelSystemSO& levels = career::LevelSystemSO::Get();
    double worth = 0.0; // of one point, at the level that pays best
    for (int level = 1; level <= levels.GetMaxLevel(); ++level) {
        worth = std::max(worth, static_cast<double>(levels.GetCashRewardForLevel(level)) / levels.GetLevelExp(level));
    }
    ASSERT_GT(worth, 0.0);
    const auto grow = [&] {
        for (const career::CityInfoData& city : career::CityInfo::Get().cityDatas) {
            const int points = company::BranchOfficeHelper::GetSkillPointsRewardForUpgradingCity(city.terrainID);
            std::int64_t before = GetWealth();
            bool isBought = CompanyDeals::TryBuyOffice(city.terrainID, wallet, "test");
            while (isBought) {
                EXPECT_GT(static_cast<double>(before - GetWealth()), points * worth) << ToText(city.terrainID);
                before = GetWealth();
                isBought = CompanyDeals::TryUpgradeOffice(city.terrainID, wallet);
            }
        }
    };
    PlayerData::InOneWriteWith<company::HeadQuartersSaveData>(grow);
    EXPECT_GT(company::HeadQuartersSaveData::GetBoughtBranchOfficeCount(), 40);
}

} // namespace menus
