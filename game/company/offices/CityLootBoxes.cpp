#include "game/company/offices/CityLootBoxes.h"

#include "engine/core/Random.h"
#include "game/company/CompanyDeals.h"
#include "game/company/offices/BranchOffices.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>
#include <tuple>

using career::ItemBuyValueData;
using career::ResourceArg;
using world::TerrainID;

namespace company {

ItemBuyValueData CityLootBoxes::GetPrice(CityLootBoxType box, career::ICurrencyResolver& wallet) {
    const bool hasKeys = wallet.CanBuy({ItemBuyValueData::Key(1)});
    switch (box) {
    case CityLootBoxType::Classic:
        return hasKeys ? ItemBuyValueData::Key(1) : ItemBuyValueData::Gems(5);
    case CityLootBoxType::Epic:
        return hasKeys ? ItemBuyValueData::Key(2) : ItemBuyValueData::Gems(10);
    default:
        return ItemBuyValueData::Key(10);
    }
}

// --- What may be in them ---

static std::vector<TerrainID> GetFreeCities(bool areLarge) {
    const std::vector<TerrainID> gifts = CompanyDeals::FindMissingAtHome(); // soon his for nothing
    std::vector<TerrainID> cities;
    for (const career::CityInfoData& city : career::CityInfo::Get().cityDatas) {
        const bool isLarge = city.terrainType == world::TerrainType::CityLarge;
        if (isLarge == areLarge && !HeadQuartersSaveData::IsBranchOfficeBought(city.terrainID) &&
            std::ranges::count(gifts, city.terrainID) == 0) {
            cities.push_back(city.terrainID);
        }
    }
    return cities;
}

std::vector<TerrainID> CityLootBoxes::GetRandomCities() const { return GetFreeCities(false); }

static int GetState(TerrainID city) {
    career::CityInfoData info;
    const world::State* state = nullptr;
    const bool isKnown = career::CityInfo::Get().TryGetCityInfo(city, info) &&
                         world::RegionSO::Get().TryGetState(static_cast<int>(info.cityID), state);
    return isKnown ? state->stateID : 0;
}

struct NearCity {
    TerrainID city;
    int citiesAway;
};

static std::vector<NearCity> FindAround(world::RouteInfo& map, TerrainID office) {
    constexpr int farthest = 3; // cities away
    std::vector<NearCity> found;
    for (int citiesAway = 1; citiesAway <= farthest; ++citiesAway) {
        const world::RouteInfo::Nearby nearby = map.GetNearbyCitiesInLayersFor(office, nullptr, citiesAway);
        for (const world::TerrainItemAndDistance& near :
             nearby ? nearby->cities : std::vector<world::TerrainItemAndDistance>()) {
            const auto city = engine::FromText<TerrainID>(near.terrainItem->terrainID);
            if (city && std::ranges::count(found, *city, &NearCity::city) == 0) {
                found.push_back({*city, citiesAway});
            }
        }
    }
    return found;
}

// One that is near to several offices stands there several times: it comes more easily.
std::vector<TerrainID> CityLootBoxes::GetNearByCities() const {
    using Rank = std::tuple<bool, bool, int>; // the lowest is the best
    const std::vector<TerrainID> free = GetFreeCities(false);
    std::vector<std::pair<Rank, TerrainID>> near;
    for (const TerrainID office : HeadQuartersSaveData::GetBoughtTerrainID()) {
        for (const auto& [city, citiesAway] : FindAround(_map, office)) {
            if (std::ranges::count(free, city) > 0) {
                const bool isWanted = std::ranges::count(_wanted, city) > 0;
                near.push_back({{GetState(city) != GetState(office), !isWanted, isWanted ? 0 : citiesAway}, city});
            }
        }
    }
    if (near.empty()) {
        return free;
    }
    const Rank best = std::ranges::min(near).first;
    std::vector<TerrainID> cities;
    for (const auto& [rank, city] : near) {
        if (rank == best) {
            cities.push_back(city);
        }
    }
    return cities;
}

std::vector<TerrainID> CityLootBoxes::GetChoice(CityLootBoxType box) const {
    switch (box) {
    case CityLootBoxType::Classic:
        return GetRandomCities();
    case CityLootBoxType::Epic:
        return GetNearByCities();
    default:
        return GetFreeCities(true);
    }
}

// --- Opening them ---

std::optional<TerrainID> CityLootBoxes::Open(CityLootBoxType box, career::ICurrencyResolver& wallet) const {
    constexpr float nearChance = 0.05f; // that a random city is a near one
    engine::Random& dice = engine::Random::Shared();
    const bool isNear = box == CityLootBoxType::Classic && dice.Range(0.0f, 1.0f) < nearChance;
    const std::vector<TerrainID> choice = GetChoice(isNear ? CityLootBoxType::Epic : box);
    if (choice.empty()) {
        return std::nullopt;
    }
    const TerrainID city = choice[static_cast<std::size_t>(dice.Range(0, static_cast<int>(choice.size())))];
    const ItemBuyValueData price = GetPrice(box, wallet);
    const bool isPaid =
        wallet.TrySell<HeadQuartersSaveData>(price, ResourceArg::ItemType("CityLootBox"),
                                             [city, box] {
                                                 HeadQuartersSaveData::RegisterCities({city});
                                                 HeadQuartersSaveData::SetBranchOfficeAsBought(city);
                                                 HeadQuartersSaveData::AddLootBoxCount(box);
                                             },
                                             {.once = {{BranchOfficeHelper::GetSaleName(city), price.buyingValue}}});
    if (!isPaid) {
        return std::nullopt;
    }
    CompanyDeals::RefreshContracts();
    return city;
}

} // namespace company
