#include "game/world/map/TerrainItem.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace world {

using engine::Format;
using engine::Log;
using engine::Ref;

COMPONENT_CODE(TerrainItem)
COMPONENT_CODE(TerrainItemInfo)

bool TerrainItem::IsCity(TerrainType type) {
    return type == TerrainType::CityLarge || type == TerrainType::CityMedium || type == TerrainType::CitySmall ||
           type == TerrainType::CityInHill;
}

void TerrainItemInfo::Init() {
    _allTerrainItems = _terrainItemsParent->GetComponentsInChildren<TerrainItem>(true);
    InitializeCaches();
}

void TerrainItemInfo::AddTerrainItems(const std::vector<Ref<TerrainItem>>& items) {
    _allTerrainItems.insert(_allTerrainItems.end(), items.begin(), items.end());
}

// Of two places with one id the later one is found.
void TerrainItemInfo::InitializeCaches() {
    _terrainIdToItemCache.clear();
    for (const Ref<TerrainItem>& item : _allTerrainItems) {
        _terrainIdToItemCache[item->terrainID] = item;
    }
}

bool TerrainItemInfo::TryGetTerrainItem(const std::string& terrainID, Ref<TerrainItem>& item) const {
    const auto place = _terrainIdToItemCache.find(terrainID);
    if (place == _terrainIdToItemCache.end()) {
        Log::Error("[TerrainItemInfo/TerrainItem]: Unable to find TerrainItem for terrainID " + terrainID);
        item = nullptr;
        return false;
    }
    item = place->second;
    return true;
}

void TerrainItemInfo::ValidateTerrainIDs() const {
    if (!_terrainItemsParent) {
        Log::Error("[TerrainItemInfo/ValidateTerrainIDs]: _terrainItemsParent is not assigned.");
        return;
    }
    const std::vector<Ref<TerrainItem>> items = _terrainItemsParent->GetComponentsInChildren<TerrainItem>(true);
    std::map<std::string, int> counts;
    int emptyCount = 0;
    for (const Ref<TerrainItem>& item : items) {
        if (engine::IsBlank(item->terrainID)) {
            Log::Error("[TerrainItemInfo/ValidateTerrainIDs]: TerrainItem has an empty terrainID.");
            ++emptyCount;
        } else {
            ++counts[item->terrainID];
        }
    }
    std::erase_if(counts, [](const auto& entry) { return entry.second < 2; });
    for (const auto& [id, count] : counts) {
        for (int i = 0; i < count; ++i) {
            Log::Error(
                Format("[TerrainItemInfo/ValidateTerrainIDs]: Duplicate terrainID '{0}' ({1} items).", id, count));
        }
    }
    if (counts.empty() && emptyCount == 0) {
        Log::Info(Format("[TerrainItemInfo/ValidateTerrainIDs]: {0} terrain items, all ids unique.", items.size()));
    } else {
        Log::Error(
            Format("[TerrainItemInfo/ValidateTerrainIDs]: {0} terrain items — {1} duplicated id(s), {2} empty id(s).",
                   items.size(), counts.size(), emptyCount));
    }
}

} // namespace world
