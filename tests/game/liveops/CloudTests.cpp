#include "engine/World.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/Random.h"
#include "engine/core/StoredSettings.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/Gifts.h"
#include "game/career/skills/SkillTree.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/PreparedCompany.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/customization/LookShop.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/CloudBuses.h"
#include "game/liveops/cloud/CloudFolder.h"
#include "game/liveops/cloud/CloudMemory.h"
#include "game/liveops/cloud/CloudReceipts.h"
#include "game/liveops/cloud/CloudRecords.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/liveops/cloud/CloudShares.h"
#include "game/liveops/cloud/CloudSlots.h"
#include "game/ui/rewards/RewardData.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <limits>
#include <set>

using namespace engine;
using career::PlayerData;
using garage::GarageSaveData;

namespace liveops {

namespace {

// Two machines of one player, and the folder that his sync program keeps the same on both.
class Cloud : public testing::Test {
protected:
    Cloud() {
        std::filesystem::remove_all(root);
        std::filesystem::create_directories(cloud);
        for (const char* machine : {"desk", "lap"}) {
            GoTo(machine);
            PlayerData::Instance()->cash = 5000;
            GarageSaveData::Instance()->slots.first = 5;
            PlayerData::Save();
            GarageSaveData::Save();
            CloudSaveService::Get()->SignIn(cloud);
            World::StepFor(0.2);
        }
    }
    ~Cloud() override {
        World::Clear();
        Files::SetDataFolder(before);
        Restart();
        std::filesystem::remove_all(root);
    }

    static void Restart() {
        foundation::saving::SaveTextFile::Reset();
        StoredSettings::Reload();
    }
    // Leaves the game as a power cut does, and sits down at the other one.
    void GoTo(const std::string& machine) {
        StoredSettings::Save();
        World::Clear();
        Files::SetDataFolder(root / machine);
        Restart();
    }
    static void Load() { Wait(&CloudSaveService::LoadData); }
    static void Save() { Wait(&CloudSaveService::SaveData); }
    static void Wait(void (CloudSaveService::*run)(CloudSaveService::Callback)) {
        bool isDone = false;
        ((*CloudSaveService::Get()).*run)([&isDone] { isDone = true; });
        EXPECT_TRUE(World::StepFor(5.0, [&] { return isDone; }));
    }
    // He is asked whether he agrees, and answers.
    static void LoadAndAnswer(bool agrees, const std::string& question) {
        Load();
        EXPECT_EQ(CloudSaveService::Get()->GetQuestion(), question);
        CloudSaveService::Get()->Answer(agrees);
        agrees ? Load() : Save();
        EXPECT_EQ(CloudSaveService::Get()->GetQuestion(), "");
    }
    // Each without having heard of the others: their sync program is late, and leaves a copy from each of them.
    void PlayApart(const std::vector<std::string>& machines, const std::function<void()>& play) {
        using namespace std::filesystem;
        rename(cloud, root / "before");
        create_directories(root / "after");
        for (const std::string& machine : machines) {
            copy(root / "before", cloud, copy_options::recursive);
            GoTo(machine);
            play();
            World::Clear();
            for (const directory_entry& file : directory_iterator(cloud)) {
                copy_file(file, root / "after" / (file.path().stem().string() + " of " + machine + ".save"));
            }
            remove_all(cloud);
        }
        rename(root / "after", cloud);
        remove_all(root / "before");
    }
    void BackUp(const std::string& machine) {
        GoTo(machine);
        Load();
        World::Clear();
        StoredSettings::Save();
        std::filesystem::copy(root / machine, root / "backup", std::filesystem::copy_options::recursive);
        Restart();
    }
    // In the place of the data folder, or over what is in it.
    void PutBackupBack(const std::string& machine, bool isFolderNew) {
        World::Clear();
        if (isFolderNew) {
            std::filesystem::remove_all(root / machine);
        }
        std::filesystem::copy(root / "backup", root / machine,
                              std::filesystem::copy_options::recursive |
                                  std::filesystem::copy_options::overwrite_existing);
        std::filesystem::remove_all(root / "backup");
        Restart();
    }
    static int GetCash() { return PlayerData::Instance()->cash; }
    static void Earn(int amount) { PlayerData::UpdateCash(amount); }
    static std::string Buy() {
        std::string id;
        Ref<garage::VehicleSO> model;
        EXPECT_TRUE(garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::KARO_Deluxe, model));
        EXPECT_TRUE(GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id));
        return id;
    }
    static std::size_t CountBuses() { return GarageSaveData::Instance()->truckSaveDatas.size(); }

    const std::filesystem::path before = Files::GetDataFolder();
    const std::filesystem::path root = before.string() + "-cloud";
    const std::filesystem::path cloud = root / "cloud";
};

} // namespace

TEST_F(Cloud, WhatTwoMachinesEarnAndSpendAddsUp) {
    GoTo("desk");
    Earn(1000);
    Save();
    Earn(-4000);
    const std::string bus = Buy();
    Load();
    EXPECT_EQ(GetCash(), 2000) << "the copy from before the purchase doesn't bring the money back";
    EXPECT_EQ(CountBuses(), 1u);

    GoTo("lap"); // which doesn't know of it yet
    Earn(300);
    Buy();
    Save();
    EXPECT_EQ(GetCash(), 5300) << "a save changes nothing here";
    Load(); // asks nothing, as the other one has bought a bus for it
    EXPECT_EQ(GetCash(), 2300);
    EXPECT_EQ(CountBuses(), 2u);
    GarageSaveData::DeleteTruckSaveData(bus);
    Earn(700);
    Save();

    GoTo("desk");
    Earn(50);
    LoadAndAnswer(true, "Your other machine sold Karo Express. Take that over?");
    for (int i = 0; i < 3; ++i) {
        Load();
        EXPECT_EQ(GetCash(), 3050);
        EXPECT_EQ(CountBuses(), 1u) << "the other one is sold";
    }
}

TEST_F(Cloud, WhatWasLearntAndBoughtForABusIsKept) {
    auto& levels = career::LevelSystemSO::Get();
    const int almost = levels.GetLevelExp(1) - 1;
    GoTo("desk");
    const std::string bus = Buy();
    Save();
    GoTo("lap");
    Load();
    GarageSaveData::SetTruckName(bus, "Kaveri");
    career::SkillTreeData::Instance()->skillTreeSaveDatas = {{.skillTreeId = 7, .isBought = true}};
    career::SkillTreeData::Save();
    levels.AddExp(almost, false, "Ride");
    Save();

    GoTo("desk");
    career::SkillTreeData::Instance()->skillTreeSaveDatas = {{.skillTreeId = 7}, {.skillTreeId = 8}};
    const std::string other = Buy(); // so that both garages have changed
    levels.AddExp(almost, false, "Ride");
    const int cash = GetCash();
    Load();
    EXPECT_EQ(levels.GetTotalXPSpent(), 2 * almost);
    EXPECT_EQ(GetCash(), cash + levels.GetCashRewardForLevel(1)) << "the level that both have reached together";
    EXPECT_TRUE(career::SkillTreeData::IsBought(7));
    EXPECT_FALSE(career::SkillTreeData::IsBought(8));
    EXPECT_EQ(GarageSaveData::TryGetTruckSaveData(bus)->truckName, "Kaveri");
    const int paid = GetCash();
    for (const char* machine : {"lap", "desk", "lap"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(levels.GetTotalXPSpent(), 2 * almost) << machine;
        EXPECT_EQ(GetCash(), paid) << machine;
        EXPECT_EQ(CountBuses(), 2u) << machine;
    }
}

TEST_F(Cloud, WhoSignsInAtTheLastLevelKeepsWhatHeHasDoneForIt) {
    GoTo("new");
    PlayerData::Instance()->gameLevel = career::LevelSystemSO::Get().GetMaxLevel();
    PlayerData::Instance()->gameExp = 100;
    PlayerData::Save();
    std::filesystem::create_directories(root / "empty");
    CloudSaveService::Get()->SignIn(root / "empty");
    World::StepFor(0.5);
    Load();
    EXPECT_EQ(PlayerData::Instance()->gameExp, 100);
}

// It begins anew each time: what has paid for it once doesn't do so on the other machine.
TEST_F(Cloud, TheLastLevelIsPaidOnceHoweverOftenItIsCompleted) {
    auto& levels = career::LevelSystemSO::Get();
    const int last = levels.GetMaxLevel();
    const int needed = levels.GetLevelExp(last);
    GoTo("desk");
    PlayerData::Instance()->gameLevel = last;
    PlayerData::Instance()->gameExp = needed - 10;
    PlayerData::Save();
    Save();
    GoTo("lap");
    Load();
    int cash = GetCash();
    int experience = needed - 10;
    for (const char* machine : {"lap", "desk", "desk", "lap"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(std::pair(GetCash(), levels.GetCurrentExp()), std::pair(cash, experience)) << machine;
        const bool isCompleted = experience + 40 >= needed;
        cash += isCompleted ? levels.GetCashRewardForLevel(last) : 0;
        experience += isCompleted ? 40 - needed : 40;
        levels.AddExp(40, false, "Ride");
        Save();
    }
    GoTo("desk"); // both have changed since they last met
    levels.AddExp(5, false, "Ride");
    Load();
    EXPECT_EQ(std::pair(GetCash(), levels.GetCurrentExp()), std::pair(cash, experience + 5));
}

// What an older version wrote down of it, which knew of no former paints.
TEST_F(Cloud, AfterAnUpdateABusIsStillKnownAsUntouched) {
    const auto bus = std::make_shared<garage::GarageSaveItem>();
    bus->uniqueID = "bus";
    bus->formerPaints = {"red"};
    GarageSaveData::Instance()->truckSaveDatas = {bus};
    EXPECT_EQ(CloudBuses::GetDigests().front(), "7909de38d5f1f80544f479eb5c03f51e0cbaacb1470e8305f857048277400284");
}

// --- What can be had only once ---

static career::CurrencyResolver wallet;

static std::string GetFirstBus() { return GarageSaveData::Instance()->truckSaveDatas.front()->uniqueID; }

static bool BuyAmenity() {
    const std::string bus = GetFirstBus();
    for (const auto& amenity : GarageSaveData::TryGetTruckSaveData(bus)->vehicleAmenitiesSaveItems) {
        if (!amenity.isBought) {
            return garage::BusDeals::TryBuyAmenity(bus, amenity.amenityType, career::ItemBuyValueData::Cash(5000),
                                                   wallet);
        }
    }
    return false;
}

// One of those that the bus doesn't have yet.
static void Choose(garage::LookShop& shop, garage::CustomizationZoneType zone, garage::CustomizablePartType part,
                   std::size_t choice) {
    std::vector<garage::LookOffer> offers = shop.GetOffers({garage::CustomizationAreaType::Exterior, zone, part});
    std::erase_if(offers, [](const garage::LookOffer& offer) {
        return offer.state != garage::CustomizationItemState::NotBought || !offer.price ||
               offer.price->buyingValue == 0;
    });
    shop.Choose(offers.at(choice));
}

template <garage::CustomizationZoneType zone, garage::CustomizablePartType part, std::size_t choice = 0>
static bool BuyLook() {
    garage::LookShop shop(GetFirstBus());
    Choose(shop, zone, part, choice);
    return shop.BuyAll(wallet);
}

// Two colours at once, and then another one.
static bool BuySeveralPaints() {
    using enum garage::CustomizablePartType;
    garage::LookShop shop(GetFirstBus());
    Choose(shop, garage::CustomizationZoneType::Color, Cabin, 0);
    Choose(shop, garage::CustomizationZoneType::Color, Cargo, 0);
    return shop.BuyAll(wallet) && BuyLook<garage::CustomizationZoneType::Color, Cabin, 1>();
}

static bool BuySkill() {
    const career::SkillTreeInfoSO& tree = career::SkillTreeInfoSO::Get();
    return std::ranges::any_of(tree.GetAllSkillTreeIds(),
                               [&](int id) { return career::SkillTreeData::BuySkill(*tree.Find(id), wallet, [] {}); });
}

static bool Hire() {
    return company::CompanyDeals::TryHire(*company::EmployeeInfo::Get().TryGetEmployee(company::EmployeeID::Arjun),
                                          wallet);
}

struct Purchase {
    const char* name;
    bool (*buy)();
    bool (*buyOnLap)() = nullptr; // when that machine buys something else
};

using enum garage::CustomizationZoneType;
static constexpr Purchase forBuses[] = {{"amenity", &BuyAmenity},
                                        {"tyres", &BuyLook<Wheel, garage::CustomizablePartType::Tyres>},
                                        {"horn", &BuyLook<Horn, garage::CustomizablePartType::None>},
                                        {"paint", &BuyLook<Color, garage::CustomizablePartType::Cabin>},
                                        {"two paints", &BuyLook<Color, garage::CustomizablePartType::Cabin>,
                                         &BuyLook<Color, garage::CustomizablePartType::Cabin, 1>}};
static constexpr Purchase forCompany[] = {
    {"office", [] { return company::CompanyDeals::TryBuyOffice(world::TerrainID::Mysore, wallet, ""); }},
    {"larger office", [] { return company::CompanyDeals::TryUpgradeOffice(world::TerrainID::Mysore, wallet); }},
    {"permit", [] { return company::CompanyDeals::TryBuyPermit(world::StateID::Kerala, wallet, ""); }},
    {"an office, and the permit that brings it",
     [] { return company::CompanyDeals::TryBuyOffice(world::TerrainID::Mangaluru, wallet, ""); },
     [] { return company::CompanyDeals::TryBuyPermit(world::StateID::Karnataka, wallet, ""); }},
    {"a permit, and one of the offices that it brings",
     [] { return company::CompanyDeals::TryBuyPermit(world::StateID::Maharashtra, wallet, ""); },
     [] { return company::CompanyDeals::TryBuyOffice(world::TerrainID::Pune, wallet, ""); }},
    {"headquarters", [] { return company::CompanyDeals::TryUpgradeHeadquarters(wallet); }},
    {"driver", &Hire,
     [] { // who has let somebody else go there
         company::EmployeeSaveData::Instance()->endedHirings.push_back("Ravi's");
         return Hire();
     }},
    {"skill", &BuySkill}};

static std::vector<Purchase> GetAllPurchases() {
    std::vector<Purchase> all(std::begin(forBuses), std::end(forBuses));
    all.insert(all.end(), std::begin(forCompany), std::end(forCompany));
    return all;
}

static std::string ListPurchases() {
    const GarageSaveData::Bus bus = GarageSaveData::Instance()->truckSaveDatas.front();
    std::ptrdiff_t parts = 0;
    for (const auto& area : bus->customizationAreaSaveItems) {
        for (const auto& zone : area.customizationZoneSaveItems) {
            for (const auto& slot : zone.*garage::GetSlots(zone.customizationZoneType)) {
                parts += std::ranges::count_if(slot.customizationStates, [](const garage::CustomizationState& state) {
                    return state.customizationItemState == garage::CustomizationItemState::Bought ||
                           state.customizationItemState == garage::CustomizationItemState::Equipped;
                });
            }
        }
    }
    int levels = 0;
    for (const company::BranchOfficeSaveItem& office : company::HeadQuartersSaveData::Instance()->branchOfficies) {
        levels += office.isBought ? office.currentLevel : 0;
    }
    const garage::ColorCustomizationTypeData paint = *bus->TryGetColor(garage::ColorCustomizablePart::Truck);
    return Format("{0} amenities, {1} parts, {2} horns, paint {3} {4} {5}, ", bus->GetInstalledAmenities().size(),
                  parts, bus->purchasedHorns.size(), paint.h, paint.s, paint.v) +
           Format("{0} permits, {1} levels of offices, headquarters {2}, {3} drivers, {4} skills",
                  career::StatePermitData::GetBoughtCount(), levels,
                  company::HeadQuartersSaveData::Instance()->currentLevel,
                  company::EmployeeSaveData::GetNoOfEmployeesBought(),
                  std::ranges::count(career::SkillTreeData::Instance()->skillTreeSaveDatas, true,
                                     &career::SkillTreeSaveData::isBought));
}

// A player who can buy all of it on both.
class CloudPurchases : public Cloud {
protected:
    CloudPurchases() {
        GoTo("desk");
        company::PrepareCompany();
        company::EmployeeSaveData::Instance()->slots.first = 3;
        company::EmployeeSaveData::Save();
        PlayerData::Instance()->gameLevel = 30;
        PlayerData::Instance()->keys = 100;
        Earn(10'000'000);
        Buy();
        Save();
        GoTo("lap");
        Load();
        Save();
        GoTo("tablet");
        CloudSaveService::Get()->SignIn(cloud);
        Load();
    }
    // As an older version of the game does, which keeps no receipts and forgets former paints.
    void BuyInOlderVersion(const std::string& machine, const Purchase& purchase) {
        GoTo(machine);
        career::SkillTreeInfoSO::Get().Initialize();
        EXPECT_TRUE((purchase.buyOnLap ? purchase.buyOnLap : purchase.buy)()); // nobody listens to sales yet
        GarageSaveData::Instance()->truckSaveDatas.front()->formerPaints.clear();
        GarageSaveData::Save();
        Save();
        ForgetReceipts();
    }
    // Copies of an older version say nothing of them, or nothing of those of sold buses, which are the second.
    void ForgetReceipts(std::size_t known = 0) {
        for (auto& [name, copies] : CloudFolder::Read(cloud, CloudRecords::GetNames())) {
            for (CloudCopy& copy : copies) {
                CloudShare* own = FindShare(copy.header.shares, GetInstallation());
                if (own && name != CloudSlot::player) {
                    own->values.resize(known);
                    const bool isBeside = copy.file.stem().string().ends_with(GetInstallation());
                    CloudFolder::Write(cloud, name, copy.header, copy.text, {}, isBeside ? GetInstallation() : "");
                }
            }
        }
    }
    // Bought here and in an older version on the lap, which has the current one when it starts again.
    void ExpectPaidOnce(const Purchase& purchase, std::initializer_list<const char*> starts) {
        const auto getMoney = [] { return std::pair(GetCash(), PlayerData::Instance()->keys); };
        SCOPED_TRACE(purchase.name);
        Drive("desk");
        EXPECT_TRUE(purchase.buy());
        const auto here = getMoney();
        Save();
        BuyInOlderVersion("lap", purchase);
        for (CloudSlotMemory& slot : CloudMemory::Instance()->slots) {
            if (CloudShare* own = FindShare(slot.shares, GetInstallation()); own && slot.name != CloudSlot::player) {
                own->values.clear();
            }
        }
        CloudMemory::Save();
        const auto left = std::min(here, getMoney());
        for (const char* machine : starts) {
            GoTo(machine);
            Load();
            EXPECT_EQ(getMoney(), left) << machine;
        }
    }
    // While he drives, without having heard of the other machine.
    void Drive(const std::string& machine) {
        GoTo(machine);
        CloudSaveService::Get();
        career::SkillTreeInfoSO::Get().Initialize();
        GarageSaveData::ApplyDamage(GetFirstBus(), 10, 10);
    }
};

TEST_F(CloudPurchases, ABusThatTheOtherMachineDroveHasWhatWasBoughtForIt) {
    for (const Purchase& purchase : forBuses) {
        for (const bool wasSavedThere : {false, true}) {
            SCOPED_TRACE(purchase.name);
            GoTo("desk");
            Load();
            const std::string before = ListPurchases();
            EXPECT_TRUE(purchase.buy());
            const std::string all = ListPurchases();
            EXPECT_NE(all, before);
            Save();
            Drive("lap");
            if (wasSavedThere) {
                Save();
            }
            for (const char* machine : {"lap", "desk", "lap"}) {
                GoTo(machine);
                Load();
                EXPECT_EQ(ListPurchases(), all) << machine;
            }
        }
    }
}

TEST_F(CloudPurchases, WhatSeveralMachinesBoughtIsPaidOnce) {
    const auto getMoney = [] { return std::pair(GetCash(), PlayerData::Instance()->keys); };
    std::vector<Purchase> purchases = GetAllPurchases();
    purchases.push_back({"several paints", &BuySeveralPaints, [] {
                             return BuyLook<Color, garage::CustomizablePartType::Cabin>() &&
                                    BuyLook<Color, garage::CustomizablePartType::Cabin, 1>();
                         }});
    for (const Purchase& purchase : purchases) {
        SCOPED_TRACE(purchase.name);
        const auto before = getMoney();
        auto left = before;
        for (const char* machine : {"desk", "lap", "tablet"}) {
            Drive(machine);
            const bool isOther = purchase.buyOnLap && machine == std::string("lap");
            EXPECT_TRUE((isOther ? purchase.buyOnLap : purchase.buy)());
            left = std::min(left, getMoney());
            Save();
        }
        EXPECT_LT(left, before);
        Load();
        const std::string all = ListPurchases();
        EXPECT_NE(CloudReceipts::GetNews(), "");
        CloudReceipts::ForgetNews();
        for (const char* machine : {"tablet", "desk", "lap", "tablet", "desk", "lap"}) {
            GoTo(machine);
            Load();
            EXPECT_EQ(getMoney(), left) << machine;
            EXPECT_EQ(ListPurchases(), all) << machine;
            EXPECT_EQ(CloudReceipts::GetNews(), "") << "he has read it where it came back";
        }
    }
}

TEST_F(CloudPurchases, WhatAnOlderVersionBoughtTooIsPaidOnce) {
    for (const Purchase& purchase : GetAllPurchases()) {
        ExpectPaidOnce(purchase, {"desk", "lap", "tablet", "desk", "lap"});
    }
}

// Of paints its own record says nothing.
TEST_F(CloudPurchases, WhatWasBoughtTooBeforeAnUpdateIsPaidOnce) {
    std::vector<Purchase> purchases = GetAllPurchases();
    std::erase_if(purchases,
                  [](const Purchase& each) { return std::string(each.name).find("paint") != std::string::npos; });
    for (const Purchase& purchase : purchases) {
        ExpectPaidOnce(purchase, {"lap", "desk", "tablet", "lap", "desk"});
    }
}

// Once it has taken over what was bought here, its copies tell nothing any more, but for drivers: they know who has
// hired them. So each save looks at what others have written.
TEST_F(CloudPurchases, WhatAnOlderVersionHearsOfFirstIsPaidOnceWhereItCanBeKnown) {
    const std::pair<Purchase, bool> cases[] = {{{"driver", &Hire}, false}, {{"amenity", &BuyAmenity}, true}};
    for (const auto& [purchase, isSeenInSave] : cases) {
        SCOPED_TRACE(purchase.name);
        Drive("desk");
        EXPECT_TRUE(purchase.buy());
        Save();
        BuyInOlderVersion("lap", purchase);
        const int left = GetCash();
        if (isSeenInSave) {
            GoTo("desk");
            Save();
        }
        for (const char* machine : {"lap", "desk", "lap", "desk"}) {
            GoTo(machine);
            Load();
            if (machine == std::string("lap")) {
                ForgetReceipts();
            }
        }
        EXPECT_EQ(GetCash(), left);
    }
}

// Else what he costs the second time would count as bought on both machines.
TEST_F(CloudPurchases, WhoIsHiredAgainIsAnotherPurchaseAlsoIfAnOlderVersionHadHiredHim) {
    using company::EmployeeSaveData;
    constexpr auto driver = company::EmployeeID::Arjun;
    for (const char* hiring : {"Arjun 1f3a", "5c07"}) {
        EmployeeSaveData::Instance()->employeeSaveDatas = {{.employeeID = driver, .hirings = {hiring}}};
        const std::string first = EmployeeSaveData::Instance()->GetSaleName(driver);
        EmployeeSaveData::Fire(driver);
        EXPECT_NE(EmployeeSaveData::Instance()->GetSaleName(driver), first) << hiring;
    }
}

TEST_F(CloudPurchases, ABusThatSeveralMachinesHaveSoldIsPaidOnce) {
    GoTo("desk");
    Buy(); // so that he keeps one
    Save();
    for (const char* machine : {"lap", "tablet"}) {
        GoTo(machine);
        Load();
        Save();
    }
    const std::string bus = GetFirstBus();
    int paid = 0;
    for (const char* machine : {"desk", "lap", "tablet"}) {
        GoTo(machine);
        CloudSaveService::Get();
        garage::BusDeals::Sell(bus, wallet);
        paid = GetCash();
        Save();
    }
    for (const char* machine : {"tablet", "desk", "lap", "tablet"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(GetCash(), paid) << machine;
        EXPECT_EQ(CloudSaveService::Get()->GetQuestion(), "") << "he loses nothing";
        EXPECT_EQ(CountBuses(), 1u) << machine;
    }
}

// What was paid there stays.
TEST_F(CloudPurchases, ABusThatAnOlderVersionSoldTooIsPaidOnce) {
    const auto loadOnLap = [this] {
        GoTo("lap");
        Load();
        Save();
        ForgetReceipts(1);
    };
    for (const bool isHeardThereFirst : {false, true}) {
        SCOPED_TRACE(isHeardThereFirst);
        GoTo("desk");
        Buy(); // so that he keeps one
        Save();
        loadOnLap();
        GoTo("desk");
        Load();
        const std::string bus = GetFirstBus();
        garage::BusDeals::Sell(bus, wallet);
        Save();
        GoTo("lap");
        garage::BusDeals::Sell(bus, wallet); // nobody listens to sales yet
        const int paid = GetCash();
        Save();
        ForgetReceipts(1);
        if (isHeardThereFirst) {
            loadOnLap();
            EXPECT_GT(GetCash(), paid) << "nothing tells it yet";
        }
        for (int i = 0; i < 2; ++i) {
            for (const char* machine : {"desk", "tablet"}) {
                GoTo(machine);
                Load();
                CloudSaveService::Get()->Answer(true); // that the bus is sold
                Load();
                EXPECT_EQ(GetCash(), paid) << machine;
                EXPECT_EQ(CountBuses(), 1u) << machine;
            }
            loadOnLap();
            EXPECT_EQ(GetCash(), paid);
        }
    }
}

// Older versions say the same of buses that they have sold before the cloud knew them, and a copied data folder of
// those that were sold before it was made.
TEST_F(CloudPurchases, ABusThatWasPaidOnceInTheCloudStaysPaid) {
    const auto copyFolder = [this](const char* from, const char* to) {
        World::Clear();
        StoredSettings::Save();
        std::filesystem::copy(root / from, root / to, std::filesystem::copy_options::recursive);
    };
    GoTo("home");
    PlayerData::Instance()->gameLevel = 30;
    GarageSaveData::Instance()->slots.first = 5;
    const std::string bus = Buy();
    Buy();
    PlayerData::Save();
    copyFolder("home", "old");
    GoTo("home");
    CloudSaveService::Get()->SignIn(cloud);
    Load();
    garage::BusDeals::Sell(bus, wallet);
    Save();
    int all = GetCash();
    copyFolder("home", "new");
    GoTo("old");
    garage::BusDeals::Sell(bus, wallet);
    CloudSaveService::Get()->SignIn(cloud);
    for (int i = 0; i < 3; ++i) {
        for (const char* machine : {"old", "home", "new", "home"}) {
            GoTo(machine);
            Load();
            EXPECT_EQ(GetCash(), all) << machine;
            Earn(10);
            all += 10;
            Save();
            if (machine == std::string("old")) {
                ForgetReceipts(1);
            }
        }
    }
}

TEST_F(CloudPurchases, WhatIsBoughtAndSoldOnceMoreAfterABackupWasPutBackIsPaidOnce) {
    constexpr std::pair<bool, world::StateID> cases[] = {{true, world::StateID::Kerala},
                                                         {false, world::StateID::Maharashtra}};
    for (const auto& [isFolderNew, state] : cases) {
        SCOPED_TRACE(isFolderNew);
        GoTo("desk");
        Buy(); // so that he keeps one
        Save();
        BackUp("desk");
        const std::string bus = GetFirstBus();
        const auto trade = [&bus, permit = state] {
            CloudSaveService::Get();
            EXPECT_TRUE(company::CompanyDeals::TryBuyPermit(permit, wallet, ""));
            garage::BusDeals::Sell(bus, wallet);
        };
        trade();
        Save();
        PutBackupBack("desk", isFolderNew);
        trade();
        const int left = GetCash();
        for (const char* machine : {"desk", "lap", "desk"}) {
            GoTo(machine);
            Load();
            if (machine == std::string("lap")) {
                CloudSaveService::Get()->Answer(true); // that the bus is sold
                Load();
            }
            EXPECT_EQ(GetCash(), left) << machine;
        }
    }
}

TEST_F(CloudPurchases, NothingComesBackForWhatTheOtherMachineGotAsAGift) {
    Drive("desk");
    EXPECT_TRUE((BuyLook<Wheel, garage::CustomizablePartType::Tyres>()));
    const std::string all = ListPurchases();
    const int left = GetCash();
    Save();
    Drive("lap");
    EXPECT_TRUE(career::Gifts::Give({career::GiftKind::BusPart, "Exterior Wheel Tyres Type1"}));
    Save();
    for (const char* machine : {"desk", "lap", "desk"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(GetCash(), left) << machine;
        EXPECT_EQ(ListPurchases(), all) << machine;
    }
}

// Neither the other one's skill nor its own purchases offer anything for sale again.
TEST_F(Cloud, SlotsThatWerePaidForOnAnyMachineStay) {
    const auto getSlots = [] {
        return std::tuple(GarageSaveData::GetNumberOfSlots(), GarageSaveData::GetSlotsInHeadquarters(),
                          company::EmployeeSaveData::GetNumberOfSlots());
    };
    const auto openSkill = [] { // one more bus
        career::SkillTreeData::Instance()->skillTreeSaveDatas = {{.skillTreeId = 2, .isBought = true}};
        career::SkillTreeData::Save();
    };
    GoTo("desk");
    openSkill();
    GarageSaveData::Instance()->slots = {.first = 1};
    GarageSaveData::Instance()->noOfTruckCanBuy2 = 7; // as an older version counted them: with that of the skill
    GarageSaveData::Save();
    Save();
    for (const char* machine : {"lap", "desk", "lap"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(getSlots(), std::tuple(7, 6, 0)) << machine;
    }
    for (const char* machine : {"lap", "desk"}) {
        GoTo(machine);
        GarageSaveData::AddNumberOfTruckCanBuyCount();
        company::EmployeeSaveData::AddNumberOfEmployeeCanBuyCount();
        Save();
    }
    for (const char* machine : {"lap", "desk", "lap"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(getSlots(), std::tuple(9, 8, 2)) << machine;
    }
}

// And he frees his place for another one, whom nobody has to buy a slot.
TEST_F(Cloud, ADriverWhoWasLetGoStaysAwayUntilHeIsHiredAgain) {
    using company::EmployeeID;
    using company::EmployeeSaveData;
    using company::EmployeeState;
    const auto getAll = [] {
        std::vector<EmployeeID> drivers;
        for (const company::EmployeeSaveItem& driver : EmployeeSaveData::Instance()->employeeSaveDatas) {
            drivers.push_back(driver.employeeID);
        }
        return std::pair(drivers, EmployeeSaveData::GetNumberOfSlots());
    };
    const auto both = [](EmployeeID driver) { return std::pair(std::vector{driver}, 1); };
    for (const char* machine : {"desk", "lap"}) {
        GoTo(machine);
        EmployeeSaveData::Instance()->slots.first = 1;
        EmployeeSaveData::Instance()->employeeSaveDatas = {{.employeeID = EmployeeID::Arjun}}; // by an older version
        EmployeeSaveData::Save();
        GoTo(machine);
        Save();
    }
    EmployeeSaveData::TryGetEmployeeSaveData(EmployeeID::Arjun)->employeeState = EmployeeState::Driving;
    EmployeeSaveData::Save();
    GoTo("desk");
    Load();
    EmployeeSaveData::Fire(EmployeeID::Arjun);
    EmployeeSaveData::Hire(EmployeeID::Kavya);
    Save();

    GoTo("lap");
    LoadAndAnswer(true, "Your other machine dismissed Arjun. Take that over?");
    EXPECT_EQ(getAll(), std::pair(std::vector{EmployeeID::Arjun, EmployeeID::Kavya}, 1)) << "he ends his trip";
    EmployeeSaveData::TryGetEmployeeSaveData(EmployeeID::Arjun)->employeeState = EmployeeState::Bought;
    EXPECT_TRUE(EmployeeSaveData::ReleaseDrivers());
    for (const char* machine : {"lap", "desk", "lap"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(getAll(), both(EmployeeID::Kavya)) << machine;
    }
    EmployeeSaveData::Fire(EmployeeID::Kavya);
    EmployeeSaveData::Hire(EmployeeID::Arjun);
    Save();
    GoTo("desk");
    LoadAndAnswer(true, "Your other machine dismissed Kavya. Take that over?");
    EXPECT_EQ(getAll(), both(EmployeeID::Arjun)) << "he was hired once more";
}

// Else the next slot that he buys would bring him no bus.
TEST_F(Cloud, BusesOfBothMachinesHaveTheirSlots) {
    for (const char* machine : {"desk", "lap"}) {
        GoTo(machine);
        while (GarageSaveData::CanBuy()) {
            Buy();
        }
        Save();
    }
    Load();
    EXPECT_EQ(CountBuses(), 10u);
    EXPECT_EQ(GarageSaveData::GetNumberOfSlots(), 10);
}

TEST_F(Cloud, ANewMachineTakesNothingFromTheOthers) {
    GoTo("desk");
    PlayerData::Instance()->keys = 10;
    PlayerData::Instance()->gameLevel = 5;
    PlayerData::Instance()->unclaimedPay.cash = 700;
    PlayerData::Save();
    Save();
    GoTo("new");
    PlayerData::Instance()->keys = 0;
    CloudSaveService::Get()->SignIn(cloud);
    World::StepFor(0.2);
    Load();
    EXPECT_EQ(PlayerData::Instance()->keys, 10);
    EXPECT_EQ(career::LevelSystemSO::Get().GetUntoldPay(), 0) << "his levels were celebrated there";
    Earn(100);
    Save();
    GoTo("desk");
    Load();
    EXPECT_EQ(PlayerData::Instance()->keys, 10);
    EXPECT_EQ(PlayerData::Instance()->unclaimedPay.cash, 700) << "the pay of a ride that ended here";
}

TEST_F(Cloud, MachinesThatBeganApartHaveTheirStartMoneyOnce) {
    const std::filesystem::path late = root / "late"; // a folder whose sync program hasn't brought anything yet
    std::filesystem::create_directories(late);
    GoTo("new");
    PlayerData::Instance()->cash = 5000;
    CloudSaveService::Get()->SignIn(late);
    World::StepFor(0.2);
    Earn(100);
    Save();
    const std::filesystem::path file = "PlayerData2028.save";
    std::filesystem::copy_file(late / file, cloud / "PlayerData2028 (conflict).save");
    std::filesystem::copy_file(cloud / file, late / "PlayerData2028 (conflict).save");
    for (const char* machine : {"desk", "new", "desk"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(GetCash(), 5100) << machine;
    }
    Earn(-5000);
    Save();
    std::filesystem::copy_file(cloud / file, late / file, std::filesystem::copy_options::overwrite_existing);
    GoTo("new");
    LoadAndAnswer(true, "Your other machine spent 5,000. Take that over?");
    EXPECT_EQ(GetCash(), 100);
}

// In play no frame waits for the folder: the game may end at any point of a save.
TEST_F(Cloud, WhatWasEarnedLastIsThereWhereverTheGameEndsInASave) {
    GoTo("desk");
    for (int frames = 0; frames < 6; ++frames) {
        const Ref<CloudSaveService> service = CloudSaveService::Get();
        service->StartRoutine(service->Initialize(nullptr));
        World::StepFor(0.2);
        FrameBudget::SetLimit(FrameBudget::inPlay);
        Earn(100);
        service->SaveData();
        for (int i = 0; i < frames; ++i) {
            World::Step();
        }
        Earn(10);
        World::Quit();
        FrameBudget::SetLimit(std::numeric_limits<double>::infinity());
        GoTo("lap");
        Load();
        EXPECT_EQ(GetCash(), 5000 + (frames + 1) * 110);
        GoTo("desk");
    }
}

TEST_F(Cloud, SpoiltAndDoubleCopiesCostNothing) {
    GoTo("desk");
    Earn(1000);
    Save();
    const std::filesystem::path file = cloud / "PlayerData2028.save";
    std::filesystem::copy_file(file, cloud / "kept");
    GoTo("lap");
    Earn(20); // while the sync program is away: it finds the older copy there
    std::filesystem::rename(file, cloud / "PlayerData2028 (conflict of desk).save");
    Load();
    EXPECT_EQ(GetCash(), 6020);
    EXPECT_FALSE(std::filesystem::exists(cloud / "PlayerData2028 (conflict of desk).save"));

    std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
    std::ofstream(cloud / "GarageSaveData2028.save") << "{\"shares\": 5}\nnonsense";
    Load();
    EXPECT_EQ(GetCash(), 6020);
    GoTo("desk");
    Load();
    EXPECT_EQ(GetCash(), 6020);
}

// It has one when its settings were lost.
TEST_F(Cloud, UnderANewNameAMachineKeepsWhatWasEarnedThere) {
    GoTo("lap");
    Earn(20);
    Save();
    GoTo("desk");
    Earn(1000);
    ForgetInstallation();
    for (const char* machine : {"desk", "lap", "desk"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(GetCash(), 6020) << machine;
    }
}

// As when a home folder goes to a new computer, and the old one is still used.
TEST_F(Cloud, ACopyOfTheDataFolderIsAnotherMachine) {
    GoTo("desk");
    Load();
    StoredSettings::Save();
    std::filesystem::copy(root / "desk", root / "new", std::filesystem::copy_options::recursive);
    PlayApart({"desk", "new", "lap"}, [] {
        Load();
        Earn(1000);
        Save();
    });
    for (const char* machine : {"desk", "new", "lap", "desk"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(GetCash(), 8000) << machine;
    }
}

TEST_F(Cloud, WhatWasDoneSinceABackupCountsBesideWhatIsDoneAfterIt) {
    int all = 5000;
    for (const bool isFolderNew : {true, false}) {
        for (const int amount : {1000, -700}) {
            BackUp("desk");
            Earn(amount);
            Save();
            PutBackupBack("desk", isFolderNew);
            EXPECT_EQ(GetCash(), all);
            Earn(20); // before the cloud is there again
            all += amount + 20;
            for (const char* machine : {"desk", "lap", "desk"}) {
                GoTo(machine);
                Load();
                EXPECT_EQ(GetCash(), all) << machine << (isFolderNew ? ", " : ", in the same folder, ") << amount;
            }
        }
    }
}

// What the next start finds here is older than what the cloud would have been told.
TEST_F(Cloud, WhatWasSpentOnAFullDiskCountsOnce) {
    const std::filesystem::path noRoom = root / "desk" / "Temp" / "AllTogether.dat.new";
    GoTo("desk");
    Earn(-700); // a small record still finds room
    std::filesystem::create_directories(noRoom / "full");
    for (int start = 0; start < 3; ++start) {
        GoTo("desk");
        Load();
        EXPECT_EQ(GetCash(), 4300) << start;
    }
    std::filesystem::remove_all(noRoom);
    for (const char* machine : {"desk", "lap", "desk"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(GetCash(), 4300) << machine;
    }
}

// Each buys a bus for the money that sufficed for one. Then all of them find out at the same time.
TEST_F(Cloud, WhatSeveralMachinesHaveSpentTooMuchIsForgivenOnce) {
    GoTo("tablet");
    CloudSaveService::Get()->SignIn(cloud);
    Load();
    EXPECT_EQ(GetCash(), 5000);
    PlayApart({"desk", "lap", "tablet"}, [] {
        Earn(-GetCash());
        Buy();
        Save();
    });
    PlayApart({"desk", "lap", "tablet"}, [] {
        Load();
        Save();
    });
    for (const char* machine : {"desk", "lap", "tablet", "desk"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(GetCash(), 0) << machine;
        EXPECT_EQ(CountBuses(), 3u) << machine;
    }
    Earn(100);
    Save();
    GoTo("lap");
    Load();
    EXPECT_EQ(GetCash(), 100) << "nothing of it is owed any more";
}

// One file after the other is spoilt or lost on one machine, each with its copy, and at last all of them.
TEST_F(Cloud, ALostRecordComesBackAndCostsNobodyAnything) {
    using company::HeadQuartersSaveData;
    const auto getAll = [] {
        return std::tuple(GetCash(), CountBuses(), career::LevelSystemSO::Get().GetTotalXPSpent(),
                          HeadQuartersSaveData::GetBoughtBranchOfficeCount(), career::StatePermitData::GetBoughtCount(),
                          career::SkillTreeData::IsBought(7));
    };
    GoTo("desk");
    Buy();
    HeadQuartersSaveData::RegisterCities({world::TerrainID::Salem});
    HeadQuartersSaveData::SetBranchOfficeAsBought(world::TerrainID::Salem);
    career::StatePermitData::GrantPermit(world::StateID::Kerala);
    career::SkillTreeData::Instance()->skillTreeSaveDatas = {{.skillTreeId = 7, .isBought = true}};
    career::SkillTreeData::Save();
    career::LevelSystemSO::Get().AddExp(25, false, "Ride");
    const auto all = getAll();
    Save();
    GoTo("lap");
    Load();
    EXPECT_EQ(getAll(), all);
    GoTo("desk");
    Load();

    std::set<std::string> records = {""}; // each of them
    for (const auto& file : std::filesystem::directory_iterator(root / "desk" / "Temp")) {
        records.insert(file.path().stem().stem().string());
    }
    EXPECT_GE(records.size(), 10u);
    for (const std::string& record : records) {
        for (const bool isRemoved : {false, true}) {
            SCOPED_TRACE(record + (isRemoved ? " is removed" : " is spoilt"));
            GoTo("desk");
            for (const auto& file : std::filesystem::directory_iterator(root / "desk" / "Temp")) {
                if (!file.path().filename().string().starts_with(record)) {
                    continue;
                }
                if (isRemoved) {
                    std::filesystem::remove(file.path());
                } else {
                    std::ofstream(file.path()) << "spoilt";
                }
            }
            Restart();
            Save(); // an empty record is no news for anybody
            for (const char* machine : {"lap", "desk", "lap"}) {
                GoTo(machine);
                Load();
                EXPECT_EQ(getAll(), all) << machine;
            }
        }
    }
}

TEST_F(Cloud, WhatTakesMuchWaitsForHisYes) {
    const std::string question = "Your other machine sold Karo Express and spent 4,000 and 6 keys. Take that over?";
    GoTo("desk");
    const std::string bus = Buy();
    PlayerData::UpdateKeys(10);
    Save();
    GoTo("lap");
    Load();
    GarageSaveData::DeleteTruckSaveData(bus);
    Earn(-4000);
    PlayerData::UpdateKeys(-6);
    PlayerData::Instance()->gameLevel = 3;
    PlayerData::Save();
    Save();

    const auto hasAll = [&] { return CountBuses() == 1 && GetCash() >= 5000 && PlayerData::Instance()->keys == 10; };
    for (int start = 0; start < 2; ++start) { // as long as he hasn't answered, he plays on with what he has
        GoTo("desk");
        Load();
        EXPECT_EQ(CloudSaveService::Get()->GetQuestion(), question);
        EXPECT_TRUE(hasAll());
        EXPECT_EQ(career::LevelSystemSO::GetToldLevel(), 1) << "its levels aren't here either";
        Earn(100);
        Save();
    }
    LoadAndAnswer(false, question);
    EXPECT_TRUE(hasAll());
    GoTo("desk");
    Load();
    EXPECT_EQ(CloudSaveService::Get()->GetQuestion(), "") << "nobody says so any more";
    EXPECT_TRUE(hasAll());

    GoTo("lap"); // where it really was sold
    Load();
    EXPECT_EQ(GetCash(), 1200);
    GoTo("desk");
    LoadAndAnswer(true, question);
    EXPECT_EQ(GetCash(), 1200);
    EXPECT_EQ(CountBuses(), 0u);
}

TEST_F(Cloud, HalfOfHisMoneyIsHalfHoweverManyStartsItTakes) {
    const auto spendOnLap = [&](int amount) {
        GoTo("lap");
        Load();
        Earn(-amount);
        Save();
        GoTo("desk");
        Load();
        return CloudSaveService::Get()->GetQuestion();
    };
    EXPECT_EQ(spendOnLap(2000), "");
    EXPECT_EQ(GetCash(), 3000);
    EXPECT_EQ(spendOnLap(1200), "Your other machine spent 1,200 more (3,200 in all). Take that over?");
    EXPECT_EQ(GetCash(), 3000);
    CloudSaveService::Get()->Answer(true);
    Load();
    EXPECT_EQ(spendOnLap(700), "") << "he has agreed to all before it";
    EXPECT_EQ(GetCash(), 1100);

    GoTo("lap");
    Load();
    Buy();
    EXPECT_EQ(spendOnLap(1000), "") << "he has a bus for it";
    EXPECT_EQ(CountBuses(), 1u);
}

TEST_F(Cloud, MilestonesThatSomebodyElseClaimsAreAskedAbout) {
    using career::MilestoneData;
    GoTo("lap");
    Load();
    for (const career::MilestoneSO& milestone : career::MilestoneTable::Get().milestones) {
        MilestoneData::Instance()->completedMilestoneIDs.push_back(milestone.milestoneID);
    }
    MilestoneData::Save();
    Save();
    GoTo("new");
    CloudSaveService::Get()->SignIn(cloud);
    Load();
    EXPECT_FALSE(MilestoneData::Instance()->completedMilestoneIDs.empty()) << "he has nothing to lose there yet";
    GoTo("desk");
    PlayerData::Instance()->noOfTripFinishCount = 1;
    PlayerData::Save();
    LoadAndAnswer(false, Format("Your other machine claimed {0} milestones. Take that over?",
                                career::MilestoneTable::Get().milestones.size()));
    EXPECT_TRUE(MilestoneData::Instance()->completedMilestoneIDs.empty());
}

TEST_F(Cloud, EachTaskOfAMilestoneIsAsFarAsOnTheMachineWhereItIsFarthest) {
    using career::MilestoneData;
    using career::MilestoneManager;
    const auto getTask = [](const std::string& id) {
        const career::TaskData* task = MilestoneData::GetTaskData(id);
        return task ? std::pair(task->currentProgress, task->taskState) : std::pair(-1, career::TaskState::Active);
    };
    const career::MilestoneSO& first = career::MilestoneTable::Get().milestones.front();
    const auto workOn = [&first](std::size_t task, int amount) {
        MilestoneManager::OnTaskCompleted.Raise(first.tasks[task].taskType, amount);
    };
    for (const char* machine : {"desk", "lap"}) {
        GoTo(machine);
        MilestoneManager::Refresh();
    }
    workOn(0, first.tasks[0].taskProgressCount); // and claims it, on the laptop
    EXPECT_FALSE(MilestoneManager::ClaimTask(first.tasks[0].taskID).empty());
    Save();
    GoTo("desk");
    workOn(0, 1);
    for (std::size_t i = 1; i < first.tasks.size(); ++i) {
        workOn(i, first.tasks[i].taskProgressCount);
    }
    Save();
    for (const char* machine : {"desk", "lap", "desk"}) {
        GoTo(machine);
        Load();
        EXPECT_EQ(getTask(first.tasks[0].taskID).second, career::TaskState::Collected) << machine;
        for (std::size_t i = 1; i < first.tasks.size(); ++i) {
            EXPECT_EQ(getTask(first.tasks[i].taskID),
                      std::pair(first.tasks[i].taskProgressCount, career::TaskState::Completed))
                << machine;
        }
    }
    for (std::size_t i = 1; i < first.tasks.size(); ++i) { // some here, the rest there
        EXPECT_FALSE(MilestoneManager::ClaimTask(first.tasks[i].taskID).empty());
        Save();
        GoTo(i % 2 == 0 ? "desk" : "lap");
        Load();
    }
    EXPECT_FALSE(MilestoneManager::ClaimMilestone().empty());
}

TEST_F(Cloud, EachRewardOfAnEventIsHadOnceWhereverItWasReached) {
    using career::LiveEventData;
    using career::ProgressState;
    auto& event = career::LiveEventSystemSO::Get();
    const auto setClock = [&event](int month, int day) {
        WallClock::Set(DateTime::FromDate(2031, month, day, 9, 0, 0, ClockKind::Local).ToUtc());
        event.Refresh();
    };
    const auto getAll = [&event] {
        std::vector<ProgressState> levels;
        for (const career::LiveEventLevelSO& level : event.levels) {
            levels.push_back(event.GetLevelState(level.levelId));
        }
        return std::tuple(levels, event.GetPointsNeeded(), LiveEventData::IsCabinPropUnlocked("AudioJukeBox"),
                          GetCash());
    };
    GoTo("desk");
    setClock(5, 1);
    event.AddEventPoints(650);
    for (int level = 1; level <= 5; ++level) {
        EXPECT_FALSE(event.Collect(level).empty());
    }
    setClock(5, 2); // draws from all tasks
    Save();
    const auto all = getAll();
    GoTo("lap");
    setClock(5, 2); // before it hears of the other one: it draws from the first three
    event.AddEventPoints(30);
    for (const char* machine : {"lap", "desk", "lap"}) {
        GoTo(machine);
        Load();
        event.Refresh();
        EXPECT_EQ(getAll(), all) << machine;
        EXPECT_EQ(LiveEventData::Instance()->tasks.size(), 3u) << machine;
    }

    event.AddEventPoints(event.GetPointsNeeded()); // a reward that only this machine knows of
    const int cash = GetCash();
    GoTo("desk");
    setClock(6, 2);
    event.AddEventPoints(40);
    EXPECT_FALSE(event.Collect(1).empty());
    Save();
    const int reward = GetCash() - cash;
    GoTo("lap");
    Load();
    event.Refresh();
    EXPECT_EQ(event.GetLevelState(1), ProgressState::Collected) << "of the next month";
    EXPECT_EQ(GetCash(), cash + reward + 20'000);
    for (const char* machine : {"lap", "desk", "lap"}) {
        GoTo(machine);
        Load();
        event.Refresh();
        EXPECT_EQ(GetCash(), cash + reward + 20'000) << machine;
    }
    WallClock::UseSystemClock();
}

TEST_F(Cloud, WhatWasBoughtForABusStaysInIt) {
    GoTo("desk");
    const std::string bus = Buy();
    const garage::AmenityType amenity =
        GarageSaveData::TryGetTruckSaveData(bus)->vehicleAmenitiesSaveItems.front().amenityType;
    GarageSaveData::SetAmenityAsBought(bus, amenity);
    Save();
    GoTo("lap");
    Load();
    GarageSaveData::TryGetTruckSaveData(bus)->TryGetAmenity(amenity)->isBought = false;
    GarageSaveData::SetTruckName(bus, "Kaveri");
    Save();
    GoTo("desk");
    Load();
    EXPECT_EQ(GarageSaveData::TryGetTruckSaveData(bus)->truckName, "Kaveri");
    EXPECT_TRUE(GarageSaveData::TryGetTruckSaveData(bus)->TryGetAmenity(amenity)->isBought);
}

// Weeks of somebody who plays here and there, while all goes wrong that can: his machines have the same money in the
// end, and all of it.
TEST_F(Cloud, MachinesAgreeWhateverIsLateDamagedOrLost) {
    const std::filesystem::path away = root / "away";
    const std::filesystem::path file = cloud / "PlayerData2028.save";
    const auto loseRecord = [&](const std::string& machine, Random& random) {
        std::set<std::string> records;
        for (const auto& entry : std::filesystem::directory_iterator(root / machine / "Temp")) {
            records.insert(entry.path().stem().stem().string());
        }
        const std::string lost = *std::next(records.begin(), random.Range(0, static_cast<int>(records.size())));
        for (const char* ending : {".dat", ".dat.copy"}) {
            std::filesystem::remove(root / machine / "Temp" / (lost + ending));
        }
        return lost;
    };
    for (std::uint64_t seed = 1; seed <= 5; ++seed) {
        Random random(seed);
        const int before = GetCash();
        std::string story = std::to_string(seed) + ":";
        int all = 0;
        std::map<std::string, int> unsaved; // by machine: known to nobody else
        for (int day = 0; day < 14; ++day) {
            const std::string machine = random.Range(0, 2) == 0 ? "desk" : "lap";
            const bool isAway = std::filesystem::exists(away);
            story += " " + machine;
            switch (random.Range(0, 6)) {
            case 0:
                std::filesystem::rename(isAway ? away : cloud, isAway ? cloud : away);
                story += isAway ? " (folder back)" : " (folder away)";
                break;
            case 1:
                if (std::filesystem::exists(file)) {
                    std::filesystem::copy_file(file, cloud / ("PlayerData2028 " + std::to_string(day) + ".save"));
                    story += " (late copy)";
                }
                break;
            case 2:
                if (std::filesystem::exists(file)) {
                    std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
                    story += " (half a copy)";
                }
                break;
            case 3: {
                const std::string lost = loseRecord(machine, random);
                story += " (" + lost + " lost)";
                if (lost == "PlayerData2022" || lost == "AssetInfosNew") {
                    all -= std::exchange(unsaved[machine], 0);
                }
                break;
            }
            case 4:
                std::filesystem::remove(root / machine / "settings.json");
                story += " (settings lost)";
                break;
            default:
                break;
            }
            GoTo(machine);
            const int earned = random.Range(-300, 900);
            Load();
            CloudSaveService::Get()->Answer(true);
            Load();
            Earn(earned);
            Save();
            all += earned;
            unsaved[machine] = std::filesystem::exists(cloud) ? 0 : unsaved[machine] + earned;
        }
        if (std::filesystem::exists(away)) {
            std::filesystem::rename(away, cloud);
        }
        std::vector<int> cash;
        for (const char* machine : {"desk", "lap", "desk", "lap"}) {
            GoTo(machine);
            Load();
            CloudSaveService::Get()->Answer(true);
            Load();
            cash.push_back(GetCash());
        }
        EXPECT_EQ(cash[2], before + all) << story;
        EXPECT_EQ(cash[3], before + all) << story;
    }
}

// As somebody could write it who knows how. What a copy says of money must follow from who has earned it; no number in
// it keeps the game busy, and what would take something is asked about.
TEST_F(Cloud, AForgedCopyTakesNothing) {
    auto& levels = career::LevelSystemSO::Get();
    GoTo("desk");
    Buy();
    Earn(1000);
    levels.AddExp(25, false, "Ride");
    Save();
    const CloudFolder::Copies copies = CloudFolder::Read(cloud, {"PlayerData", "GarageSaveData"});
    const auto rewrite = [](const std::string& text, const std::function<void(PlayerData&)>& change) {
        PlayerData player = *PlayerData::DeSerialize<PlayerData>(text);
        change(player);
        return std::string(player.Serialize(player));
    };
    struct Forgery {
        const char* what;
        std::function<void(CloudHeader& header, std::string& text)> forge;
    };
    const auto addReceipts = [](const char* name) {
        return [name](CloudHeader& header, std::string&) {
            for (std::size_t i = 0; i < CloudHeader::mostGone; ++i) {
                header.gone.push_back(Format("0 0 x {0} {1}", name, i));
            }
        };
    };
    const Forgery forgeries[] = {
        {"who has nothing", [](auto& header, auto&) { header.shares.front().values = {-9'000'000, -9, -9}; }},
        {"another machine that has spent it all",
         [&](auto& header, auto& text) {
             header.shares.push_back({.installation = "x", .count = 1, .values = {-6000}});
             text = rewrite(text, [](PlayerData& player) { player.cash = 0; });
         }},
        {"no money in the record",
         [&](auto&, auto& text) { text = rewrite(text, [](PlayerData& player) { player.cash = 0; }); }},
        {"a level below the first",
         [&](auto&, auto& text) { text = rewrite(text, [](PlayerData& player) { player.gameLevel = -1'000'000; }); }},
        {"money that came back, and goes again",
         [&](auto& header, auto& text) {
             header.shares.push_back({.installation = "refunds", .count = 1'000, .values = {-1000}});
             text = rewrite(text, [](PlayerData& player) { player.cash -= 1000; });
         }},
        {"a bus that was sold twice elsewhere",
         [](auto& header, auto&) {
             header.gone.push_back("0 -2147483647 x sold Cash a");
             header.gone.push_back("0 -2147483647 y sold Cash a");
         }},
        {"as many purchases as a copy may hold", addReceipts("office")},
        {"others, which find no room beside them", addReceipts("permit")},
        {"more copies than anybody can write",
         [](auto& header, auto&) { header.shares.front().count = CloudShare::mostWrites; }},
        {"more experience than there is", [&](auto& header, auto& text) {
             text = rewrite(text, [](PlayerData& player) { player.gameExp = player.skillPoints = 2'147'483'647; });
             header.shares.push_back(
                 {.installation = "x", .count = 1, .values = {0, 0, 0, 0, 0, 0, 0, 0, 2'147'483'647}});
         }}};
    for (const Forgery& forgery : forgeries) {
        SCOPED_TRACE(forgery.what);
        const int cash = GetCash();
        const int experience = levels.GetTotalXPSpent();
        CloudCopy copy = copies.at("PlayerData").front();
        for (CloudShare& share : copy.header.shares) {
            share.count += 1'000;
        }
        forgery.forge(copy.header, copy.text);
        CloudFolder::Write(cloud, "PlayerData", copy.header, copy.text, {});
        for (int i = 0; i < 2; ++i) { // the second time has nothing new
            const int before = GetCash();
            Load();
            EXPECT_GE(GetCash(), cash);
            EXPECT_GE(levels.GetTotalXPSpent(), experience);
            EXPECT_TRUE(i == 0 || GetCash() == before);
            if (!CloudSaveService::Get()->GetQuestion().empty()) {
                CloudSaveService::Get()->Answer(false);
                Save();
            }
        }
    }
    EXPECT_LE(PlayerData::Instance()->gameLevel, levels.GetMaxLevel());

    garage::GarageSaveData full;
    for (int i = 0; i < 500; ++i) {
        full.truckSaveDatas.push_back(std::make_shared<garage::GarageSaveItem>());
        full.truckSaveDatas.back()->uniqueID = std::to_string(i);
    }
    const std::string own = GarageSaveData::Instance()->truckSaveDatas.front()->uniqueID;
    for (const bool isNews : {true, false}) {
        CloudHeader header = copies.at("GarageSaveData").front().header;
        header.shares.front().count += isNews ? 1'000 : 0;
        header.gone = {own};
        CloudFolder::Write(cloud, "GarageSaveData", header, full.Serialize(full), {});
        LoadAndAnswer(false, "Your other machine sold Karo Express. Take that over?");
        EXPECT_EQ(CountBuses(), 1u);
    }
    CloudHeader header = copies.at("GarageSaveData").front().header;
    header.shares.front().count += 1'000;
    CloudFolder::Write(cloud, "GarageSaveData", header, full.Serialize(full), {});
    Load();
    EXPECT_TRUE(GarageSaveData::TryGetTruckSaveData(own)) << "others take no place of his";
    EXPECT_LE(CountBuses(), 20u);

    const int cash = GetCash();
    Earn(500);
    Save();
    GoTo("lap");
    Load();
    EXPECT_EQ(GetCash(), cash + 500) << "nobody keeps his machines apart";
}

TEST_F(Cloud, ALoadSaysWhetherItBroughtAnything) {
    std::vector<bool> changes;
    const Token listener =
        CloudSaveService::restoredSaveData.Add([&changes](bool hasChanged) { changes.push_back(hasChanged); });
    const auto getStatus = [] { return CloudSaveService::Get()->GetStatus(); };
    GoTo("desk");
    Load();
    Load();
    EXPECT_TRUE(getStatus().starts_with("Nothing new at ")) << getStatus();
    Earn(1000);
    Save();
    GoTo("lap");
    Load();
    EXPECT_TRUE(getStatus().starts_with("Loaded at ")) << getStatus();
    EXPECT_EQ(changes.back(), true);
    std::filesystem::create_directories(root / "other cloud");
    CloudSaveService::Get()->SignIn(root / "other cloud");
    World::StepFor(0.2);
    EXPECT_TRUE(getStatus().starts_with("There was no progress in this folder.")) << getStatus();
    EXPECT_EQ(changes.back(), false) << "the menu stays as it is";
    CloudSaveService::restoredSaveData.Remove(listener);
}

TEST_F(Cloud, OnlyFoldersThatCanBeWrittenToAreClouds) {
    for (const std::string& folder :
         {std::string("cloud"), std::string("/nowhere/at all"), Files::GetDataFolder().string()}) {
        EXPECT_THROW(CloudSaveService::Get()->SignIn(folder), std::invalid_argument) << folder;
    }
    std::filesystem::remove_all(cloud); // a stick that was pulled out
    int failures = 0;
    const Token listener = CloudSaveService::OnCloudOperationFailed.Add([&failures] { ++failures; });
    Save();
    CloudSaveService::OnCloudOperationFailed.Remove(listener);
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(GetCash(), 5000);
}

} // namespace liveops
