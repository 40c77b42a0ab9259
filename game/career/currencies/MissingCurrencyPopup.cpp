#include "game/career/currencies/MissingCurrencyPopup.h"

#include "engine/core/Format.h"
#include "game/ui/popups/PopUpData.h"

using namespace engine;
using namespace ui;

namespace career {

COMPONENT_CODE(MissingCurrencyPopup)

void MissingCurrencyPopup::Open(const std::string& itemName, ItemBuyValue deficitCurrency, int missingCurrencyAmount,
                                std::function<void()> onGoToStoreBtnClicked) {
    const auto goToStore = [controller = _screenController, store = _storeScreenId, then = onGoToStoreBtnClicked] {
        controller->UpdateScreen(store, ScreenParameter::OpenExclusive());
        if (then) {
            then();
        }
    };
    const std::string message = Format("You don't have enough {0} to buy this {1}!", deficitCurrency, itemName);
    ShowPopUp(*_screenController,
              PopUpData::YesAndNo("Insufficient Currency", message, goToStore, "Go to Store", "Cancel"));
    _missingCurrencyAmountText->SetText(Format("{0}", missingCurrencyAmount));
    if (const auto info = _currencyInfoSO->GetCurrencyItemInfo(deficitCurrency)) {
        _currencyIcon->SetSprite(info->GetIcon());
    }
}

void MissingCurrencyPopup::Close() {
    _isOpen = false;
    GetConfirmationPopup()->CancelBtnFun();
}

Ref<ConfirmationScreen> MissingCurrencyPopup::GetConfirmationPopup() {
    if (!_confirmationScreen) {
        _confirmationScreen = GetComponent<ConfirmationScreen>();
    }
    return _confirmationScreen;
}

} // namespace career
