/*
 * Init refreshes the top bar elements whose itemType equals the given one; the two element methods
 * defined here ignore the count they are given and call PlayerData's DeSerializedPlayerData
 * instead.
 */
#include "game/ui/topbar/GarageTopBar.h"

#include "game/career/player/PlayerData.h"

namespace ui {

COMPONENT_CODE(TopBarElements)
COMPONENT_CODE(GarageTopBar)

void TopBarElements::Initialize(int /*count*/) { career::PlayerData::DeSerializedPlayerData(); }

void TopBarElements::UpdateTopBarElements(int /*count*/) { career::PlayerData::DeSerializedPlayerData(); }

void GarageTopBar::Init(career::ItemBuyValue itemType, int count) {
    for (const engine::Ref<TopBarElements>& element : topBarElements) {
        if (element->itemType == itemType) {
            element->UpdateTopBarElements(count);
        }
    }
}

} // namespace ui
