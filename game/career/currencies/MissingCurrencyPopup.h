#pragma once
// MissingCurrencyPopup: tells the player what he can't pay, and shows him the way to the store.

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/career/currencies/CurrencyInfoSO.h"
#include "game/ui/popups/ConfirmationScreen.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

namespace career {

class MissingCurrencyPopup : public engine::Component {
    COMPONENT(MissingCurrencyPopup, Component)

public:
    engine::Ref<ui::CanvasScreenIdSO> _storeScreenId;
    engine::Ref<ui::CanvasScreenControllerSO> _screenController;
    engine::Ref<CurrencyInfoSO> _currencyInfoSO;
    engine::Ref<engine::Image> _currencyIcon;
    engine::Ref<engine::Label> _missingCurrencyAmountText;

    void Open(const std::string& itemName, ItemBuyValue deficitCurrency, int missingCurrencyAmount,
              std::function<void()> onGoToStoreBtnClicked);
    void Close();
    bool IsOpen() const { return _isOpen; }
    engine::Ref<ui::ConfirmationScreen> GetConfirmationPopup(); // on the same object

    FIELDS(_storeScreenId, _screenController, _currencyInfoSO, _currencyIcon, _missingCurrencyAmountText)

private:
    engine::Ref<ui::ConfirmationScreen> _confirmationScreen;
    bool _isOpen = false;
};

} // namespace career
