// The game is killed during each kind of purchase, sale and gift, before each file that it writes: the player has paid
// and got it, or neither; and what he was given can't be had again.

#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/links/PublicLinks.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/career/skills/SkillTree.h"
#include "game/career/store/StoreItems.h"
#include "game/career/wheel/PrizeWheel.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/PreparedCompany.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/facilities/wash/BusWashService.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/LookShop.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/older/screens/company/BranchOfficeMenu.h"
#include "tests/game/career/CareerTest.h"

#include <gmock/gmock.h>

#include <fcntl.h>
#include <functional>
#include <sys/wait.h>
#include <unistd.h>

static int filesLeft = -1; // until the process dies; below 0 it lives

// Each file of a record is written beside and renamed. This one is found before that of the C library.
extern "C" int rename(const char* from, const char* to) noexcept {
    constexpr int killed = 9;
    if (filesLeft == 0) {
        _exit(killed);
    }
    filesLeft -= filesLeft > 0 ? 1 : 0;
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

namespace menus {
namespace {

using career::PlayerData;
using company::CompanyDeals;
using company::HeadQuartersSaveData;
using garage::BusDeals;
using garage::GarageSaveData;
using std::filesystem::path;

struct Purchase {
    const char* name;
    std::function<void(career::CurrencyResolver&)> buy;
    std::function<int()> count; // of what it brings
};

// Money first.
using Wealth = std::vector<int>;

Wealth ReadWealth(const Purchase& purchase) {
    const auto player = PlayerData::Instance();
    return {player->cash, player->gems, player->keys, purchase.count()};
}

std::string GetBus() { return GarageSaveData::Instance()->truckSaveDatas.front()->uniqueID; }

const garage::VehicleSO& GetModel() { return *garage::GarageInfo::Get().truckInfo->GetBusSO("Capela"); }

constexpr company::EmployeeID driver = company::EmployeeID::Arjun;

const career::StoreItemSO& GetFreeItem() {
    const auto& items = career::StoreItemInfoSO::Get()._storeItems;
    return *std::ranges::find(items, career::StoreProductItemEnum::WatchAds, &career::StoreItemSO::purchaseItemType);
}

// All that he can be given, as it waits for him.
void PrepareGifts() {
    PlayerData::Instance()->unclaimedPay = {.cash = 8'000, .experience = 10, .report = {}};
    PlayerData::Instance()->socialMediaSaveData = {{career::MediaName::youtube, true}};
    PlayerData::Save();
    career::MilestoneManager::Refresh();
    for (career::TaskData& task : career::MilestoneData::Instance()->taskDataList) {
        task.taskState = career::TaskState::Completed;
    }
    career::MilestoneData::Save();
    career::LiveEventSystemSO::Get().Begin(3);
    career::LiveEventSystemSO::Get().AddEventPoints(career::LiveEventSystemSO::Get().levels.front().xpCount);
    company::EmployeeSaveData::Hire(driver);
    company::EmployeeSaveItem& trip = *company::EmployeeSaveData::TryGetEmployeeSaveData(driver);
    trip.employeeState = company::EmployeeState::Driving; // without a countdown: he is back
    trip.rewardCash = 12'000;
    trip.truckUniqueID = GetBus();
    company::EmployeeSaveData::Save();
}

void PrepareRichPlayer() {
    career::PreparePlayer();
    company::PrepareCompany();
    const auto player = PlayerData::Instance();
    player->cash = 50'000'000;
    player->gems = player->keys = 1'000;
    player->gameLevel = 30;
    PlayerData::Save();
    std::string bus;
    GarageSaveData::AddNumberOfTruckCanBuyCount(2);
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(GarageSaveData::CreateTruckSaveData(GetModel().GenerateBaseTruck(), bus));
    }
    bus = GetBus();
    GarageSaveData::SetBusCondition(bus, 50);
    garage::VehicleDirtState dirt;
    dirt.SetVisibility(0.8f);
    GarageSaveData::SetDirt(bus, dirt);
    PrepareGifts();
}

const std::vector<Purchase>& GetPurchases() {
    constexpr garage::GarageCustomizationsParameter tyres{garage::CustomizationAreaType::Exterior,
                                                          garage::CustomizationZoneType::Wheel,
                                                          garage::CustomizablePartType::Tyres};
    static const std::vector<Purchase> purchases = {
        {"a bus", [](auto& wallet) { BusDeals::Buy(GetModel(), wallet, [] {}); },
         [] { return static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size()); }},
        {"a slot", [](auto& wallet) { BusDeals::TryBuySlot(wallet); },
         [] { return GarageSaveData::GetNumberOfSlots(); }},
        {"wheels",
         [tyres](auto& wallet) {
             garage::LookShop shop(GetBus());
             shop.Choose(shop.GetOffers(tyres).at(1));
             shop.BuyAll(wallet);
         },
         [tyres] { return static_cast<int>(garage::LookShop(GetBus()).GetOffers(tyres).at(1).state); }},
        {"a repair", [](auto& wallet) { facilities::BusRepairService::RepairWithCash(GetBus(), wallet, "test"); },
         [] { return static_cast<int>(GarageSaveData::TryGetTruckSaveData(GetBus())->GetBusCondition()); }},
        {"a wash", [](auto& wallet) { facilities::BusWashService::WashWithCash(GetBus(), 500, wallet); },
         [] {
             float dirt = 0.0f;
             bool isOwned = false;
             facilities::BusWashService::TryGetDirt(GetBus(), dirt, isOwned);
             return static_cast<int>(100.0f * dirt);
         }},
        {"an office", [](auto& wallet) { CompanyDeals::TryBuyOffice(world::TerrainID::Bengaluru, wallet, "test"); },
         [] { return HeadQuartersSaveData::GetBoughtBranchOfficeCount(); }},
        {"an office for keys", [](auto& wallet) { CompanyDeals::TryBuyOfficeForKeys(world::TerrainID::Salem, wallet); },
         [] { return HeadQuartersSaveData::GetBoughtBranchOfficeCount(); }},
        {"a larger office",
         [](auto& wallet) { CompanyDeals::TryUpgradeOffice(HeadQuartersSaveData::Instance()->headQuartersID, wallet); },
         [] {
             company::BranchOfficeSaveItem office;
             HeadQuartersSaveData::TryGetBranchOfficeSaveData(HeadQuartersSaveData::Instance()->headQuartersID, office);
             return office.currentLevel;
         }},
        {"an office with its experience",
         [](auto& wallet) { older::BranchOfficeMenu::BuyOrUpgrade(world::TerrainID::Bengaluru, wallet); },
         [] { return 1'000 * PlayerData::Instance()->gameExp + HeadQuartersSaveData::GetBoughtBranchOfficeCount(); }},
        {"a permit, with all offices of its state",
         [](auto& wallet) { CompanyDeals::TryBuyPermit(world::StateID::Kerala, wallet, "test"); },
         [] {
             return 100 * career::StatePermitData::GetBoughtCount() +
                    HeadQuartersSaveData::GetBoughtBranchOfficeCount();
         }},
        {"a floor of the head office", [](auto& wallet) { CompanyDeals::TryUpgradeHeadquarters(wallet); },
         [] { return HeadQuartersSaveData::Instance()->currentLevel; }},
        {"a skill, with what it brings",
         [](auto& wallet) {
             career::SkillTreeInfoSO& tree = career::SkillTreeInfoSO::Get();
             tree.Initialize();
             career::SkillTreeData::BuySkill(tree.skillTreeLevelGroupSOs.front()._skillTreeItems.front(), wallet,
                                             [] { ++PlayerData::Instance()->skillPoints; });
         },
         [] {
             const auto& tree = career::SkillTreeInfoSO::Get().skillTreeLevelGroupSOs;
             return 100 * career::SkillTreeData::IsBought(tree.front()._skillTreeItems.front().skillTreeId) +
                    PlayerData::Instance()->skillPoints;
         }},
        {"cash for gems",
         [](auto& wallet) { career::Store::Buy(career::StoreItemInfoSO::Get()._storeItems.front(), wallet, [] {}); },
         [] { return 0; }},
        {"the sale of a bus", [](auto& wallet) { BusDeals::Sell(GetBus(), wallet); },
         [] {
             const auto garage = GarageSaveData::Instance();
             return static_cast<int>(10 * garage->truckSaveDatas.size() + garage->soldBuses.size());
         }},
        {"a ride for an advertisement", [](auto&) { BusDeals::WatchedAdToRent(GetModel()); },
         [] { return 100 * GarageSaveData::Instance()->garageRentData.isRented + BusDeals::GetAdsToRent(GetModel()); }},
        {"the gift of the day", [](auto&) { career::DailyRewardSaveData::Claim(); },
         [] { return static_cast<int>(career::DailyRewardSaveData::Instance()->dayToBeClaimed); }},
        {"a spin", [](auto&) { (void)career::PrizeWheel::Get().Spin(); },
         [] { return PlayerData::Instance()->remainingSpinCount; }},
        {"something free", [](auto&) { career::Store::TakeFree(GetFreeItem()); },
         [] { return career::Store::GetWait(GetFreeItem()).ticks > 0 ? 1 : 0; }},
        {"the pay for following a page",
         [](auto&) { career::PublicLinks::Get().UpdateReward(career::MediaName::discord); },
         [] { return static_cast<int>(PlayerData::Instance()->socialMediaSaveData.size()); }},
        {"the pay for following all", [](auto&) { career::PublicLinks::Get().GrantFinalReward(); },
         [] { return career::PublicLinks::Get().CanClaimFinalReward() ? 1 : 0; }},
        {"a task",
         [](auto&) {
             career::MilestoneManager::ClaimTask(career::MilestoneData::Instance()->taskDataList.front().taskID);
         },
         [] { return career::MilestoneData::GetCompletedTaskCount(); }},
        {"a step of the event",
         [](auto&) {
             career::LiveEventSystemSO& event = career::LiveEventSystemSO::Get();
             event.Collect(event.levels.front().levelId);
         },
         [] { return career::LiveEventSystemSO::Get().HasRewardToCollect() ? 1 : 0; }},
        {"a driver's trip", [](auto& wallet) { jobs::DriverTrips::Collect(driver, wallet); },
         [] { return static_cast<int>(company::EmployeeSaveData::TryGetEmployeeSaveData(driver)->employeeState); }},
        {"the pay of a ride",
         [](auto&) {
             const career::UnclaimedPay pay = PlayerData::Instance()->unclaimedPay;
             gameflow::RideRewards::Pay(pay.cash, pay.experience, career::ResourceArg::ItemType("JobFinish"));
         },
         [] { return 1'000 * PlayerData::Instance()->gameExp + PlayerData::Instance()->unclaimedPay.cash; }}};
    return purchases;
}

class PurchaseTest : public career::CareerTest {
protected:
    // The game as it was before the purchase.
    static void PutBack(const path& copy) {
        StartAnew();
        std::filesystem::copy(copy, engine::Files::GetDataFolder(), std::filesystem::copy_options::recursive);
        engine::StoredSettings::Reload();
    }

    // False when the purchase came to its end before so many files were written.
    static bool IsKilledDuring(const Purchase& purchase, int files) {
        const pid_t game = fork();
        if (game == 0) {
            career::CurrencyResolver wallet;
            PlayerData::Instance();
            filesLeft = files;
            purchase.buy(wallet);
            _exit(0);
        }
        int result = 0;
        waitpid(game, &result, 0);
        return WEXITSTATUS(result) != 0;
    }
};

TEST_F(PurchaseTest, IsMadeWholeOrNotAtAllWheneverTheGameIsKilled) {
    career::PublicLinks::Get()._socialMedias = {{"https://marigold.example/bus", career::MediaName::youtube, true}};
    PrepareRichPlayer();
    const path copy = engine::Files::GetDataFolder().string() + "-before";
    std::filesystem::remove_all(copy);
    std::filesystem::copy(engine::Files::GetDataFolder(), copy, std::filesystem::copy_options::recursive);
    for (const Purchase& purchase : GetPurchases()) {
        SCOPED_TRACE(purchase.name);
        PutBack(copy);
        const Wealth before = ReadWealth(purchase);
        std::vector<Wealth> found;
        for (bool isKilled = true; isKilled;) {
            PutBack(copy);
            isKilled = IsKilledDuring(purchase, static_cast<int>(found.size()));
            Restart();
            found.push_back(ReadWealth(purchase));
        }
        const Wealth after = found.back();
        EXPECT_NE(after, before) << "it wasn't bought";
        EXPECT_GT(found.size(), 1u) << "it was never killed";
        EXPECT_THAT(found, testing::Each(testing::AnyOf(before, after)));
    }
    career::PublicLinks::Get()._socialMedias.clear();
    std::filesystem::remove_all(copy);
}

} // namespace
} // namespace menus
