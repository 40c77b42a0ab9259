/*
 * Supplies the ride's side of paying: one shared wallet that groups the writes of a purchase and
 * tells the player when cash is short.
 */
#include "game/gameflow/ride/RideWallet.h"

#include "game/career/player/PlayerData.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/ui/popups/CommonPopup.h"

namespace gameflow {

RideWallet& RideWallet::Get() {
    static RideWallet wallet;
    return wallet;
}

// What is bought on the road is in the bus, or in the driver.
void RideWallet::InOneWrite(const std::function<void()>& purchase) {
    // The garage and checkpoint saves join the player's data in one write, so money and goods are
    // kept together.
    career::PlayerData::InOneWriteWith<garage::GarageSaveData, CheckPointSaveData>(purchase);
}

// "repair" gives "You need more cash to repair!". Without a popup instance nothing is shown.
void RideWallet::InsufficientCash(int /*cashRequired*/, const std::string& actionLabel) {
    const std::string purpose = actionLabel.empty() ? "buy this item" : actionLabel;
    if (const engine::Ref<ui::CommonPopup> popup = ui::CommonPopup::GetInstance()) {
        popup->GetConfirmationScreen()->InitializeOkay("Insufficient Cash", "You need more cash to " + purpose + "!",
                                                       "OK");
    }
}

} // namespace gameflow
