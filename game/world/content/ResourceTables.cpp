/*
 * Loads the dressing tables, checks them and answers which one holds for a tile. WhenLoaded turns
 * the area names into AreaTypeData, which the lookups compare with the areas of a tile, smallest
 * first; so it has to run before them. Single values come from the first table that fits, while
 * GetTiers gathers from all matching tables. Both end at the first table, which is why the checks
 * insist on it.
 */
#include "game/world/content/ResourceTables.h"

#include "engine/assets/Resources.h"
#include "game/world/ids/WorldIds.h"

#include <algorithm>
#include <stdexcept>

namespace world {

DATA_ASSET_CODE(ResourceTableInfo)

const ResourceTableInfo& ResourceTableInfo::Get() {
    // Loaded on the first call and held for the rest of the program.
    static const engine::Ref<ResourceTableInfo> info = engine::Resources::Load<ResourceTableInfo>("World/Dressing");
    return *info;
}

template <class Id>
static int ParseArea(const std::string& area) {
    const auto id = engine::FromText<Id>(area);
    if (!id) {
        throw std::invalid_argument("resourceTables: there is no area \"" + area + "\"");
    }
    // A plain int, because AreaTypeData keeps regions, states and cities in the same field; the
    // area type tells them apart.
    return static_cast<int>(*id);
}

static AreaTypeData GetArea(const ResourceTableSO& table) {
    switch (table.areaType) {
    case AreaType::Region:
        return {table.areaType, ParseArea<RegionType>(table.area)};
    case AreaType::State:
        return {table.areaType, ParseArea<StateID>(table.area)};
    case AreaType::City:
        return {table.areaType, ParseArea<CityID>(table.area)};
    default:
        // A name without a type would otherwise be ignored silently, so it is refused on loading.
        if (!table.area.empty()) {
            throw std::invalid_argument("resourceTables: \"" + table.area + "\" needs an areaType");
        }
        return {};
    }
}

void ResourceTableInfo::WhenLoaded() {
    if (resourceTables.empty() || resourceTables.front().areaType != AreaType::Default) {
        throw std::invalid_argument("resourceTables: the first one must be the default");
    }
    // The lookups return the default table without asking whether it fits, so it must have both.
    // GetPaints and GetTemple then never give an empty result.
    if (resourceTables.front().paints.empty() || resourceTables.front().temple.empty()) {
        throw std::invalid_argument("resourceTables: the default one needs paints and a temple");
    }
    for (ResourceTableSO& table : resourceTables) {
        table.areaTypeData = GetArea(table);
    }
}

// Of the smallest area that has one which fits.
template <class Fits>
static const ResourceTableSO& FindTable(const ResourceTableInfo& info, std::span<const AreaTypeData> areas, Fits fits) {
    // The areas are the outer loop, so their order decides and not that of the file: a city's
    // table wins even when its state's is listed before it. A table that doesn't fit is passed
    // over and the search goes on to the next area.
    for (const AreaTypeData& area : areas) {
        const auto table = std::ranges::find_if(
            info.resourceTables, [&](const ResourceTableSO& each) { return each.areaTypeData == area && fits(each); });
        if (table != info.resourceTables.end()) {
            return *table;
        }
    }
    return info.GetDefaultResourceTable();
}

const ResourceTableSO& ResourceTableInfo::GetResourceTableSO(std::span<const AreaTypeData> areas) const {
    return FindTable(*this, areas, [](const ResourceTableSO&) { return true; });
}

const std::vector<engine::Color>& ResourceTableInfo::GetPaints(std::span<const AreaTypeData> areas) const {
    return FindTable(*this, areas, [](const ResourceTableSO& table) { return !table.paints.empty(); }).paints;
}

const std::string& ResourceTableInfo::GetTemple(std::span<const AreaTypeData> areas) const {
    return FindTable(*this, areas, [](const ResourceTableSO& table) { return !table.temple.empty(); }).temple;
}

// The pointers lead into resourceTables and hold only as long as that list is unchanged.
std::vector<const TierSO*> ResourceTableInfo::GetTiers(std::span<const AreaTypeData> areas, TerrainType tile) const {
    std::vector<const TierSO*> tiers;
    const auto add = [&](const ResourceTableSO& table) {
        for (const TierSO& tier : table.tierSOs) {
            if (std::ranges::find(tier.cityTier, tile) != tier.cityTier.end()) {
                tiers.push_back(&tier);
            }
        }
    };
    for (const AreaTypeData& area : areas) {
        for (const ResourceTableSO& table : resourceTables) {
            // Default tables are left out here, since the first one is added after the loop; it
            // would otherwise be able to come twice, and before larger areas.
            if (table.areaType != AreaType::Default && table.areaTypeData == area) {
                add(table);
            }
        }
    }
    add(GetDefaultResourceTable());
    return tiers;
}

} // namespace world
