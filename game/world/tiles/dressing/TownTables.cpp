#include "game/world/tiles/dressing/TownTables.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <set>
#include <stdexcept>

namespace world {

DATA_ASSET_CODE(TownTables)

const TownTable& TownTables::Find(TerrainType size) {
    static const engine::Ref<TownTables> tables = engine::Resources::Load<TownTables>("World/Towns");
    const auto table = std::ranges::find(tables->towns, size, &TownTable::size);
    if (table != tables->towns.end()) {
        return *table;
    }
    static std::set<TerrainType> missing;
    if (missing.insert(size).second) {
        engine::Log::Warning("TownTables: there is no table for " + std::string(engine::ToText(size)) +
                             "; the default one is used");
    }
    return tables->towns.front();
}

void TownTables::WhenLoaded() {
    if (towns.empty() || towns.front().size != TerrainType::None) {
        throw std::invalid_argument("towns: the first one must be None");
    }
    for (const TownTable& town : towns) {
        if (town.street.empty() || town.behind.empty() || town.outskirts.empty() || town.trees.empty()) {
            throw std::invalid_argument("towns: " + std::string(engine::ToText(town.size)) + " has an empty list");
        }
    }
}

HouseKind ChooseHouse(const std::vector<HouseShare>& houses, float chance) {
    int all = 0;
    for (const HouseShare& house : houses) {
        all += house.share;
    }
    float left = chance * static_cast<float>(all);
    for (const HouseShare& house : houses) {
        left -= static_cast<float>(house.share);
        if (left < 0) {
            return house.kind;
        }
    }
    return houses.back().kind;
}

} // namespace world
