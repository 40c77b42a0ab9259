#pragma once
// TerrainItem: makes an object a place of the map: a city, or a stretch of highway between two. TerrainItemInfo lists
// all places of a map and finds them by their ids.

#include "engine/scene/Component.h"
#include "game/world/tiles/TerrainTypes.h"

#include <map>
#include <string>
#include <vector>

namespace world {

class TerrainItem : public engine::Component {
    COMPONENT(TerrainItem, Component)

public:
    std::string terrainID; // the name of a TerrainID
    TerrainType terrainType = TerrainType::None;
    FIELDS(terrainID, terrainType)

    static bool IsCity(TerrainType type);
    bool IsCity() const { return IsCity(terrainType); }
};

class TerrainItemInfo : public engine::Component {
    COMPONENT(TerrainItemInfo, Component)

public:
    engine::Ref<engine::SceneObject> _terrainItemsParent; // above all places
    FIELDS(_terrainItemsParent)

    // Finds the places below the parent anew.
    void Init();
    const std::vector<engine::Ref<TerrainItem>>& GetAllTerrainItems() const { return _allTerrainItems; }
    void AddTerrainItems(const std::vector<engine::Ref<TerrainItem>>& items); // found by id after InitializeCaches
    void InitializeCaches();
    // A missing one is logged.
    bool TryGetTerrainItem(const std::string& terrainID, engine::Ref<TerrainItem>& item) const;

    // Logs empty ids and those that several places have.
    void ValidateTerrainIDs() const;

private:
    std::vector<engine::Ref<TerrainItem>> _allTerrainItems;
    std::map<std::string, engine::Ref<TerrainItem>, std::less<>> _terrainIdToItemCache;
};

} // namespace world
