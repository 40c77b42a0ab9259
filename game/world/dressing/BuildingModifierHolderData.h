#pragma once
// BuildingModifierHolderData: the plots of a tile on which buildings may be placed, by the kind of building that they
// take. The plots lie in the world; UpdateOrginalPosition brings them along when the tile was moved.

#include "engine/maths/Quaternion.h"
#include "engine/scene/Component.h"

#include <array>
#include <string>
#include <vector>

namespace world {

// Metres on the ground: a building fits where both are the same.
struct BuildingSize {
    int x = 0;
    int y = 0;
    RECORD(BuildingSize, x, y)

    bool operator==(const BuildingSize&) const = default;
};

struct BuildingModifierPositonData {
    engine::Vector3 position;
    engine::Quaternion rotation;
    engine::Vector3 localScale = engine::Vector3::One();
    BuildingSize size;
    int holderID = 0;    // within the tile
    std::string slotKey; // names a plot that something is planned for
    bool isBuildingSpawned = false;
    bool isFactory = false;       // kept for the bus stand
    bool isDepot = false;         // kept for the depot
    std::vector<int> resourceIDs; // ResourceIDs that it asks for; empty takes any of its kind and size
    RECORD(BuildingModifierPositonData, position, rotation, localScale, size, holderID, slotKey, isBuildingSpawned,
           isFactory, isDepot, resourceIDs)
};

struct BuildingModifierHolderItem {
    int mapItemBuildingType = 0;
    std::vector<BuildingModifierPositonData> buildingModifierPositonDatas;
    RECORD(BuildingModifierHolderItem, mapItemBuildingType, buildingModifierPositonDatas)
};

class BuildingModifierHolderData : public engine::Component {
    COMPONENT(BuildingModifierHolderData, Component)

public:
    std::vector<BuildingModifierHolderItem> buildingModifierHolderItems;
    engine::Vector3 orginalPosition; // where the tile lay when the plots were right
    engine::Quaternion orginalRotation;
    FIELDS(buildingModifierHolderItems, orginalPosition, orginalRotation)

    // The tile's own record, to be marked as taken; null when it has none of this kind.
    BuildingModifierHolderItem* TryGetBuildingModifierDataForType(int mapItemBuildingType);

    void SetOriginalPosition();
    void UpdateOrginalPosition();
};

} // namespace world
