/*
 * Describes places as data assets in two layers: an item holds the facts of one place behind
 * read-only getters, and a table holds references to items and searches them by id. Depots and
 * factories are both identified by world::FactoryID, so the compiler doesn't notice when an id is
 * put to the wrong table.
 */
#pragma once
// The bus stands and depots between which rides go. FactoryInfo has all of them ("Career/Factories"), DepotInfo those
// where a ride can start from ("Career/Depots").

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace career {

class DepotItemSO : public engine::DataAsset {
    DATA_ASSET(DepotItemSO, DataAsset)

public:
    world::FactoryID GetDepotID() const { return _depotID; }
    world::ResourceID GetResourceID() const { return _resourceID; }
    // The reference points into the asset, so copy the string if it has to outlive the item.
    const std::string& GetDepotName() const { return _depotName; }

    FIELDS(_depotID, _resourceID, _depotName)

private:
    // An item whose id was not filled in keeps None, and a search for None would find it.
    world::FactoryID _depotID = world::FactoryID::None;
    world::ResourceID _resourceID = world::ResourceID::None; // the building
    std::string _depotName;
};

// A place that is listed only in FactoryInfo isn't found here, and TryGetDepot logs an error for
// it.
class DepotInfo : public engine::DataAsset {
    DATA_ASSET(DepotInfo, DataAsset)

public:
    // The order counts only when an id occurs twice: the search stops at the first.
    std::vector<engine::Ref<DepotItemSO>> depotDatas;
    FIELDS(depotDatas)

    bool TryGetDepot(world::FactoryID id, engine::Ref<DepotItemSO>& depot) const;
    engine::Ref<DepotItemSO> GetRandomDepotSO() const; // none of an empty table
};

class FactoryItemSO : public engine::DataAsset {
    DATA_ASSET(FactoryItemSO, DataAsset)

public:
    world::FactoryID GetFactoryID() const { return _factoryID; }
    world::ResourceID GetResourceID() const { return _resourceID; }
    const std::string& GetFactoryName() const { return _factoryName; }
    engine::Ref<engine::Sprite> GetFactoryIcon() const { return _factoryIcon; }
    engine::Color GetFactoryColor() const { return _factoryColor; }

    FIELDS(_factoryID, _resourceID, _factoryName, _factoryIcon, _factoryColor)

private:
    world::FactoryID _factoryID = world::FactoryID::None;
    world::ResourceID _resourceID = world::ResourceID::None; // the building
    std::string _factoryName;
    engine::Ref<engine::Sprite> _factoryIcon;
    engine::Color _factoryColor;
};

class FactoryInfo : public engine::DataAsset {
    DATA_ASSET(FactoryInfo, DataAsset)

public:
    std::vector<engine::Ref<FactoryItemSO>> factoryDatas;
    FIELDS(factoryDatas)

    bool TryGetFactory(world::FactoryID id, engine::Ref<FactoryItemSO>& factory) const;
    engine::Ref<FactoryItemSO> GetRandomFactorySO() const; // none of an empty table
};

} // namespace career
