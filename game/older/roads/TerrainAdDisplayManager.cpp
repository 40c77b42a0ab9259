/*
 * Stops the game with a popup when a tile arrives. Each tile has a flag: the routine sets it after
 * a wait, PlayAdOnTerrainLoading uses it up for one break, and EndBreak lets time run again,
 * called by the popup's button or by the destruction of this component.
 */
#include "game/older/roads/TerrainAdDisplayManager.h"

#include "engine/core/Time.h"
#include "game/career/player/PlayerData.h"
#include "game/ui/popups/CommonPopup.h"

#include <algorithm>

namespace older {

COMPONENT_CODE(TerrainAdDisplayManager)

engine::Routine TerrainAdDisplayManager::TerrainLoadingCoroutine() {
    co_await engine::Seconds(20);
    for (std::size_t i = 1; i < terrainLoadDatas.size(); ++i) {
        terrainLoadDatas[i].canPlayAd = true;
    }
}

void TerrainAdDisplayManager::PlayAdOnTerrainLoading(world::TerrainID terrainID) {
    const auto tile = std::ranges::find(terrainLoadDatas, terrainID, &TerrainLoadData::terrainID);
    const engine::Ref<ui::CommonPopup> popup = ui::CommonPopup::GetInstance();
    if (!career::PlayerData::Instance()->canPlayAdAtTerrrainLoading || tile == terrainLoadDatas.end() ||
        !tile->canPlayAd || !popup) {
        return;
    }
    // Used up before the popup opens, so the same tile doesn't ask again when it is loaded once
    // more.
    tile->canPlayAd = false;
    _isBreak = true;
    engine::Time::SetScale(0);
    // The popup may outlive this component, so the button checks the reference first.
    const auto goOn = [manager = engine::Ref(this)] {
        if (manager) {
            manager->EndBreak();
        }
    };
    popup->GetConfirmationScreen()->InitializeOkay("Take A Break", "Watch Ad To Continue", "Okay", goOn);
}

void TerrainAdDisplayManager::EndBreak() {
    // Without a break of its own it leaves the time scale alone.
    if (_isBreak) {
        _isBreak = false;
        engine::Time::SetScale(1);
    }
}

// Whoever leaves the scene meanwhile finds a world that moves.
void TerrainAdDisplayManager::WhenDestroyed() { EndBreak(); }

} // namespace older
