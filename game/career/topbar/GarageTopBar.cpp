#include "game/career/topbar/GarageTopBar.h"

#include "game/career/player/PlayerData.h"

namespace career {

COMPONENT_CODE(TopBarElements)
COMPONENT_CODE(GarageTopBar)

void TopBarElements::Initialize(int /*count*/) { PlayerData::DeSerializedPlayerData(); }

void TopBarElements::UpdateTopBarElements(int /*count*/) { PlayerData::DeSerializedPlayerData(); }

void GarageTopBar::Init(ItemBuyValue itemType, int count) {
    for (const engine::Ref<TopBarElements>& element : topBarElements) {
        if (element->itemType == itemType) {
            element->UpdateTopBarElements(count);
        }
    }
}

} // namespace career
