#include "game/company/CompanyDeals.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/career/rewards/Gifts.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/company/offices/BranchOffices.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/ui/Icons.h"
#include "game/ui/messages/Toast.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>

using career::CityInfo;
using career::CityInfoData;
using career::ItemBuyValueData;
using career::PlayerData;
using career::ResourceArg;
using engine::ToText;
using world::TerrainID;

namespace company {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

// "BuyItems:BuyCity:Salem:Master_7".
static void ReportBought(const std::string& kind, const std::string& name, const std::string& way = {}) {
    GetReports().LogEvent(analytics::CustomEventArgs::Log(
        {"BuyItems", kind, name, engine::Format("Master_{0}", PlayerData::Instance()->gameLevel), way}));
}

// --- Offices ---

static void ReportOffice(const char* event, const CityInfoData& city, const std::string& source) {
    GetReports().LogEvent(
        analytics::CityUnlockEventArgs{.eventType = event,
                                       .cityName = std::string(ToText(city.terrainID)),
                                       .tier = std::string(ToText(city.terrainType)),
                                       .source = source,
                                       .totalCitiesOwned = HeadQuartersSaveData::GetBoughtBranchOfficeCount(),
                                       .masterLevel = PlayerData::Instance()->gameLevel});
}

static void Open(TerrainID city) {
    HeadQuartersSaveData::RegisterCities({city});
    HeadQuartersSaveData::SetBranchOfficeAsBought(city);
}

void CompanyDeals::RefreshContracts() {
    engine::Resources::Load<foundation::GameEventSO>("Events/Menu/RefreshContracts")->RaiseEvent();
}

bool CompanyDeals::IsOfficeOffered(TerrainID city) {
    return PlayerData::Instance()->gameLevel >= career::GetCityInfo(city).unlockAtLevel;
}

static const world::State* FindState(TerrainID city) {
    const world::State* state = nullptr;
    world::RegionSO::Get().TryGetState(static_cast<int>(career::GetCityInfo(city).cityID), state);
    return state;
}

static world::StateID GetStateID(TerrainID city) {
    const world::State* state = FindState(city);
    return state ? static_cast<world::StateID>(state->stateID) : world::StateID::Default;
}

int CompanyDeals::GetOfficePrice(TerrainID city) {
    const auto price = static_cast<int>(career::GetCityInfo(city).buyingPrice);
    const world::StateID state = GetStateID(city);
    return career::StatePermitData::IsStatePermitBought(state) ? price
                                                               : std::min(price, GetPermitPrice(state).buyingValue);
}

bool CompanyDeals::TryBuyOffice(TerrainID city, career::ICurrencyResolver& wallet, const std::string& source) {
    CityInfoData info;
    if (!CityInfo::Get().TryGetCityInfo(city, info) || HeadQuartersSaveData::IsBranchOfficeBought(city)) {
        return false;
    }
    if (!IsOfficeOffered(city)) {
        ui::ShowToast(engine::Format("{0} opens at Master Level {1}", info.cityName, info.unlockAtLevel));
        return false;
    }
    if (IsPermitBetter(city)) {
        return TryBuyPermit(GetStateID(city), wallet, source);
    }
    ReportOffice("city_purchase_attempt", info, source);
    const int price = GetOfficePrice(city);
    const bool isPaid = wallet.TrySell<HeadQuartersSaveData>(
        ItemBuyValueData::Cash(price), ResourceArg::ItemTypeAndID("CityBuy", std::string(ToText(city))),
        [city] { Open(city); },
        {.context = "city",
         .task = career::TaskType::BuyCity,
         .once = {{BranchOfficeHelper::GetSaleName(city), price}}});
    ReportOffice(isPaid ? "city_unlocked" : "city_purchase_fail", info, source);
    if (isPaid) {
        ReportBought("BuyCity", std::string(ToText(city)));
        RefreshContracts();
    }
    return isPaid;
}

int CompanyDeals::GetKeysForOffice(TerrainID city) {
    int keys = 0;
    CityInfo::Get().TryGetBuyingCost(BranchOfficeHelper::GetCityTier(city), keys);
    return keys;
}

bool CompanyDeals::TryBuyOfficeForKeys(TerrainID city, career::ICurrencyResolver& wallet) {
    if (HeadQuartersSaveData::IsBranchOfficeBought(city)) {
        return false; // a second tap
    }
    const int keys = GetKeysForOffice(city);
    const bool isPaid = wallet.TrySell<HeadQuartersSaveData>(
        ItemBuyValueData::Key(keys), ResourceArg::ItemTypeAndID("BuyCity", std::string(ToText(city))),
        [city] { Open(city); },
        {.context = "city",
         .task = career::TaskType::BuyCity,
         .once = {{BranchOfficeHelper::GetSaleName(city), keys}}});
    if (isPaid) {
        ReportBought("BuyCity", std::string(ToText(city)));
        RefreshContracts();
    }
    return isPaid;
}

// Where the company has no office yet.
static std::vector<TerrainID> FindFreeCities(world::StateID state) {
    std::vector<TerrainID> free;
    for (const int id : world::RegionSO::Get().GetCitiesOfTheStates(static_cast<int>(state))) {
        CityInfoData city;
        if (CityInfo::Get().TryGetCityInfo(static_cast<world::CityID>(id), city) &&
            !HeadQuartersSaveData::IsBranchOfficeBought(city.terrainID)) {
            free.push_back(city.terrainID);
        }
    }
    return free;
}

int CompanyDeals::GetKeysForState(world::StateID state) {
    int keys = 0;
    for (const TerrainID city : FindFreeCities(state)) {
        keys += GetKeysForOffice(city);
    }
    return keys;
}

// Whole states take no room from the offices that are bought one by one.
static void OpenAll(const std::vector<TerrainID>& cities) {
    for (const TerrainID city : cities) {
        Open(city);
    }
    HeadQuartersSaveData::Instance()->branchOfficeCountLimit += static_cast<std::int32_t>(cities.size());
    HeadQuartersSaveData::Save();
}

bool CompanyDeals::TryBuyStateForKeys(world::StateID state, career::ICurrencyResolver& wallet) {
    const std::vector<TerrainID> cities = FindFreeCities(state);
    if (cities.empty()) {
        return false;
    }
    std::map<std::string, std::int32_t> once;
    for (const TerrainID city : cities) {
        once[BranchOfficeHelper::GetSaleName(city)] = GetKeysForOffice(city);
    }
    const bool isPaid = wallet.TrySell<HeadQuartersSaveData>(
        ItemBuyValueData::Key(GetKeysForState(state)),
        ResourceArg::ItemTypeAndID("BuyAllCities", std::string(ToText(state))), [&cities] { OpenAll(cities); },
        {.context = "city",
         .task = career::TaskType::BuyCity,
         .taskAmount = static_cast<int>(cities.size()),
         .once = once});
    if (isPaid) {
        ReportBought("BuyAllCities", std::string(ToText(state)));
        RefreshContracts();
    }
    return isPaid;
}

bool CompanyDeals::TryUpgradeOffice(TerrainID city, career::ICurrencyResolver& wallet) {
    const int level = BranchOfficeHelper::GetLevel(city);
    const CityTier tier = BranchOfficeHelper::GetCityTier(city);
    const BranchOfficeEconomyLookUpTable& table = BranchOfficeEconomyLookUpTable::Get();
    if (level <= 0 || level >= table.GetHighestLevel(tier)) {
        return false;
    }
    const int price = table.GetUpgradeCost(tier, level);
    return wallet.TrySell<HeadQuartersSaveData>(
        ItemBuyValueData::Cash(price), ResourceArg::ItemTypeAndID("CityUpgrade", std::string(ToText(city))),
        [city] { HeadQuartersSaveData::UpgradeBranchOffice(city); },
        {.context = "city_upgrade", .once = {{BranchOfficeHelper::GetSaleName(city, level + 1), price}}});
}

// --- Permits ---

bool CompanyDeals::HasPermit(world::StateID state) {
    const bool hasCities = !world::RegionSO::Get().GetCitiesOfTheStates(static_cast<int>(state)).empty();
    return career::StatePermitData::IsStatePermitBought(state) || (hasCities && FindFreeCities(state).empty());
}

bool CompanyDeals::IsPermitOffered(world::StateID state) {
    return PlayerData::Instance()->gameLevel >= career::GetStateInfo(state).MasterLevel &&
           !career::StatePermitData::IsStatePermitBought(state) && !FindFreeCities(state).empty();
}

ItemBuyValueData CompanyDeals::GetPermitPrice(world::StateID state) {
    ItemBuyValueData price = career::GetStateInfo(state).statePermitPrice;
    for (const int id : world::RegionSO::Get().GetCitiesOfTheStates(static_cast<int>(state))) {
        const CityInfoData city = career::GetCityInfo(static_cast<world::CityID>(id));
        if (HeadQuartersSaveData::IsBranchOfficeBought(city.terrainID)) {
            price.buyingValue -= static_cast<int>(city.buyingPrice);
        }
    }
    price.buyingValue = std::max(price.buyingValue, 0);
    return price;
}

bool CompanyDeals::IsPermitBetter(TerrainID city) {
    const world::StateID state = GetStateID(city);
    return IsPermitOffered(state) && GetOfficePrice(city) >= GetPermitPrice(state).buyingValue;
}

// The offices that come with it cost as much as alone, from the cheapest on, and the permit itself is the rest: so what
// another machine has bought of it can be paid back.
static std::map<std::string, std::int32_t> SplitPermitPrice(world::StateID state, std::vector<TerrainID> cities,
                                                            std::int32_t price) {
    const auto getPrice = [](TerrainID city) {
        return static_cast<std::int32_t>(career::GetCityInfo(city).buyingPrice);
    };
    std::map<std::string, std::int32_t> parts;
    std::ranges::sort(cities, {}, getPrice);
    for (const TerrainID city : cities) {
        const std::int32_t part = std::min(price, getPrice(city));
        parts[BranchOfficeHelper::GetSaleName(city)] = part;
        price -= part;
    }
    parts[career::StatePermitData::GetSaleName(state)] = price;
    return parts;
}

bool CompanyDeals::TryBuyPermit(world::StateID state, career::ICurrencyResolver& wallet, const std::string& source) {
    return TryBuyPermit(state, GetPermitPrice(state), wallet, source);
}

bool CompanyDeals::TryBuyPermit(world::StateID state, const ItemBuyValueData& price, career::ICurrencyResolver& wallet,
                                const std::string& source) {
    if (!IsPermitOffered(state)) {
        return false;
    }
    const std::vector<TerrainID> cities = FindFreeCities(state);
    const bool isPaid = wallet.TrySell<HeadQuartersSaveData, career::StatePermitData>(
        price, ResourceArg::ItemTypeAndID("Permit", career::GetStateInfo(state).stateName),
        [&] {
            career::StatePermitData::GrantPermit(state);
            OpenAll(cities);
        },
        {.context = "permit", .once = SplitPermitPrice(state, cities, price.buyingValue)});
    if (isPaid) {
        const std::string name(ToText(state));
        ReportBought("BuyState", name, "BuyState");
        GetReports().LogEvent(analytics::ConversionEventArgs::Log("state_unlocked_" + name));
        GetReports().LogEvent(analytics::StateUnlockedEventArgs{
            .stateId = name, .masterLevel = PlayerData::Instance()->gameLevel, .source = source});
        engine::Resources::Load<foundation::GameEvent_StateID>("Events/Menu/WidenContracts")->RaiseEvent(state);
    }
    return isPaid;
}

// --- The beginning ---

void CompanyDeals::Found(TerrainID city, world::RegionType region) {
    if (HeadQuartersSaveData::GetBoughtBranchOfficeCount() > 0) {
        return;
    }
    HeadQuartersSaveData::InOneWrite([&] {
        HeadQuartersSaveData::SetSelectedRegionType(region);
        Open(city);
    });
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::BuyCity, 1);
}

static const world::State* FindHomeState() { return FindState(HeadQuartersSaveData::Instance()->headQuartersID); }

std::vector<TerrainID> CompanyDeals::FindMissingAtHome() {
    std::vector<TerrainID> missing;
    const world::State* state = FindHomeState();
    for (const int id : state ? state->cityID : std::vector<int>()) {
        CityInfoData city;
        if (CityInfo::Get().TryGetCityInfo(static_cast<world::CityID>(id), city) &&
            !HeadQuartersSaveData::IsBranchOfficeBought(city.terrainID)) {
            missing.push_back(city.terrainID);
        }
    }
    return missing;
}

bool CompanyDeals::ComesWithFirstBus(TerrainID city) {
    const std::vector<TerrainID> missing = FindMissingAtHome();
    return std::ranges::find(missing, city) != missing.end();
}

static std::optional<ui::RewardData> GiveHomeState(const std::string& /*name*/) {
    const std::vector<TerrainID> missing = CompanyDeals::FindMissingAtHome();
    if (missing.empty()) {
        return std::nullopt;
    }
    HeadQuartersSaveData::InOneWrite([&] { OpenAll(missing); });
    career::StateInfoData state;
    career::StateSO::Get().TryGetStateData(static_cast<world::StateID>(FindHomeState()->stateID), state);
    return ui::RewardData{.rewardType = ui::RewardType::City,
                          .rewardName = state.stateName + " is yours",
                          .rewardDescription = engine::Format("{0} comes with your first bus: {1} new offices",
                                                              state.stateName, static_cast<int>(missing.size())),
                          .rewardIcon = ui::GetIcon(ui::Icon::Map)};
}

// --- Headquarters ---

const HeadQuartersLevelUpItem* CompanyDeals::FindNextLevel() {
    return HeadQuatersLevelUpData::Get().Find(HeadQuartersSaveData::Instance()->currentLevel + 1);
}

bool CompanyDeals::TryUpgradeHeadquarters(career::ICurrencyResolver& wallet) {
    const HeadQuartersLevelUpItem* next = FindNextLevel();
    if (!next || !next->IsOpen()) {
        return false;
    }
    const ItemBuyValueData price = ItemBuyValueData::Cash(static_cast<int>(next->levelUpPrice));
    if (!wallet.TrySell<HeadQuartersSaveData>(
            price, ResourceArg::ItemTypeAndID("HqUgrade", engine::Format("HqUpgrade_{0}", next->level)),
            &HeadQuartersSaveData::UpdateHQLevel,
            {.context = "hq_upgrade",
             .task = career::TaskType::GarageLevel,
             .taskAmount = next->level,
             .once = {{HeadQuartersSaveData::GetSaleName(next->level), price.buyingValue}}})) {
        return false;
    }
    GetReports().LogEvent(analytics::HqUnlockedEventArgs{next->level, price.buyingValue});
    return true;
}

// --- Drivers ---

bool CompanyDeals::TryHire(const EmployeeSO& driver, career::ICurrencyResolver& wallet) {
    if (!EmployeeSaveData::CanBuy() || EmployeeSaveData::TryGetEmployeeSaveData(driver.employeeID)) {
        return false;
    }
    return wallet.TrySell<EmployeeSaveData>(
        ItemBuyValueData::Cash(driver.cost),
        ResourceArg::ItemTypeAndID("Employee", std::string(ToText(driver.employeeID))),
        [&driver] { EmployeeSaveData::Hire(driver.employeeID); },
        {.context = "driver_hire",
         .task = career::TaskType::HireDriver,
         .once = {{EmployeeSaveData::Instance()->GetSaleName(driver.employeeID), driver.cost}}});
}

// --- Gifts ---

void CompanyDeals::RegisterGifts() { career::Gifts::Register(career::GiftKind::HomeState, &GiveHomeState); }

} // namespace company
