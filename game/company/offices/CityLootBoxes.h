#pragma once
// CityLootBoxes: three boxes with an office in a city that the player doesn't choose himself: in any but a large one,
// in one that is near to his own, and in a large one.

#include "game/career/currencies/ICurrencyResolver.h"
#include "game/company/HeadQuartersSaveData.h"

#include <optional>
#include <utility>
#include <vector>

namespace world {
class RouteInfo;
}

namespace company {

class CityLootBoxes {
public:
    static constexpr int levelOfRandomCities = 3; // the player's, from which they are to be had

    // The player waits for an office in some cities, as for contracts: the box near home has one of these if it can.
    explicit CityLootBoxes(world::RouteInfo& map, std::vector<world::TerrainID> wanted = {})
        : _map(map), _wanted(std::move(wanted)) {}

    // In keys, or in gems for whoever has none.
    static career::ItemBuyValueData GetPrice(CityLootBoxType box, career::ICurrencyResolver& wallet);

    // Empty when nothing is left of it.
    std::vector<world::TerrainID> GetChoice(CityLootBoxType box) const;
    // The city in it. None when it isn't paid for, or empty.
    std::optional<world::TerrainID> Open(CityLootBoxType box, career::ICurrencyResolver& wallet) const;

private:
    std::vector<world::TerrainID> GetRandomCities() const;
    // Of the states where he has offices first, then beyond, then anywhere; of these the wanted ones, else the nearest.
    std::vector<world::TerrainID> GetNearByCities() const;

    world::RouteInfo& _map;
    std::vector<world::TerrainID> _wanted;
};

} // namespace company
