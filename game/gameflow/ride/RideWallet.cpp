#include "game/gameflow/ride/RideWallet.h"

#include "game/ui/popups/CommonPopup.h"

namespace gameflow {

RideWallet& RideWallet::Get() {
    static RideWallet wallet;
    return wallet;
}

void RideWallet::InsufficientCash(int /*cashRequired*/, const std::string& actionLabel) {
    const std::string purpose = actionLabel.empty() ? "buy this item" : actionLabel;
    if (const engine::Ref<ui::CommonPopup> popup = ui::CommonPopup::GetInstance()) {
        popup->GetConfirmationScreen()->InitializeOkay("Insufficient Cash", "You need more cash to " + purpose + "!",
                                                       "OK");
    }
}

} // namespace gameflow
