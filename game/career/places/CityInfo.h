#pragma once
// CityInfo: what the menus tell of cities, and what they cost. It is the data asset "Career/Cities". Every city of the
// map has a row, made from its size; the file only lists those of which there is more to tell.

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/world/ids/WorldIds.h"
#include "game/world/tiles/TerrainTypes.h"

#include <string>
#include <vector>

namespace career {

GAME_ENUM(CityTier, int, None, Tier1, Tier2, Tier3)

struct CityInfoData {
    world::TerrainID terrainID = world::TerrainID::None;
    world::TerrainType terrainType = world::TerrainType::None;
    world::CityID cityID = world::CityID::Default;
    std::string cityName;
    engine::Ref<engine::Sprite> cityIcon;
    std::string cityDescription;
    float buyingPrice = 0.0f;       // cash
    std::int32_t unlockAtLevel = 0; // of the player, from which cash buys an office there
    RECORD(CityInfoData, terrainID, terrainType, cityID, cityName, cityIcon, cityDescription, buyingPrice,
           unlockAtLevel)
};

// What a city of this size costs when its own row doesn't say.
struct CityPrice {
    world::TerrainType size = world::TerrainType::None;
    float price = 0.0f; // cash
    RECORD(CityPrice, size, price)
};

struct CityBuyCost {
    CityTier cityTier = CityTier::None;
    std::int32_t cityBuyCost = 0; // keys
    RECORD(CityBuyCost, cityTier, cityBuyCost)
};

class CityInfo : public engine::DataAsset {
    DATA_ASSET(CityInfo, DataAsset)

public:
    std::vector<CityInfoData> cityDatas;
    std::vector<CityPrice> cityPrices;
    std::vector<CityBuyCost> cityBuyCosts;
    engine::Ref<engine::Sprite> tierTwoIcon;
    std::string tierTwoDescription;
    engine::Ref<engine::Sprite> tierThreeIcon;
    std::string tierThreeDescription;
    FIELDS(cityDatas, cityPrices, cityBuyCosts, tierTwoIcon, tierTwoDescription, tierThreeIcon, tierThreeDescription)

    static CityInfo& Get();

    bool TryGetCityIcon(world::TerrainID place, world::TerrainType type, engine::Ref<engine::Sprite>& icon,
                        std::string& description) const;
    bool TryGetCityInfo(world::CityID city, CityInfoData& info) const;
    bool TryGetCityInfo(world::TerrainID place, CityInfoData& info) const;
    bool TryGetBuyingCost(CityTier tier, int& cost) const;

protected:
    void WhenLoaded() override;
};

// Empty for a city that isn't in the asset.
CityInfoData GetCityInfo(world::CityID city);
CityInfoData GetCityInfo(world::TerrainID place);

} // namespace career
