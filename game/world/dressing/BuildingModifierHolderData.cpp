#include "game/world/dressing/BuildingModifierHolderData.h"

#include <algorithm>

namespace world {

using engine::Quaternion;
using engine::Vector3;

COMPONENT_CODE(BuildingModifierHolderData)

BuildingModifierHolderItem* BuildingModifierHolderData::TryGetBuildingModifierDataForType(int mapItemBuildingType) {
    const auto item = std::ranges::find(buildingModifierHolderItems, mapItemBuildingType,
                                        &BuildingModifierHolderItem::mapItemBuildingType);
    return item == buildingModifierHolderItems.end() ? nullptr : &*item;
}

void BuildingModifierHolderData::SetOriginalPosition() {
    orginalPosition = GetObject().GetPosition();
    orginalRotation = GetObject().GetRotation();
}

// Turns the plots by the tile's whole rotation: they are authored in a tile that isn't turned.
void BuildingModifierHolderData::UpdateOrginalPosition() {
    const Vector3 position = GetObject().GetPosition();
    const Quaternion rotation = GetObject().GetRotation();
    const Quaternion before = orginalRotation.Inverse();
    const bool isTurned = rotation != Quaternion();
    for (BuildingModifierHolderItem& item : buildingModifierHolderItems) {
        for (BuildingModifierPositonData& plot : item.buildingModifierPositonDatas) {
            plot.position = rotation * (before * (plot.position - orginalPosition)) + position;
            if (isTurned) {
                plot.rotation = rotation * plot.rotation;
            }
        }
    }
    SetOriginalPosition();
}

} // namespace world
