#include "game/menus/AskToBuy.h"

#include "engine/core/Format.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/currencies/PriceText.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;
using ui::PopUpData;

namespace menus {

void AskToBuy(ui::CanvasScreenControllerSO& screens, const Purchase& purchase, const std::function<void()>& buy) {
    const std::string deal = Format("{0}, for {1}.", purchase.gain, GetPriceText(purchase.price));
    AskToBuy(screens, purchase.price,
             PopUpData::YesAndNo(purchase.question, purchase.terms.empty() ? deal : deal + "\n" + purchase.terms, buy,
                                 purchase.yes, "No"));
}

void AskToBuy(ui::CanvasScreenControllerSO& screens, const career::ItemBuyValueData& price, PopUpData question) {
    if (price.buyingValue < 1 || !career::CurrencyHelper::CanBuy({price})) {
        return question.onConfirm(); // which tells him what he lacks
    }
    ui::ShowPopUp(screens, question.SetPrice(GetCost(price)));
}

Button& PressInRow(SceneObject& row, Button& price) {
    ui::SetPayment(price, ui::Payment::Asked);
    Button& rest = row.AddComponent<Button>();
    rest.OnClicked.Add(&rest, [price = Ref(&price)] {
        if (price) { // it goes once that is his
            price->Click();
        }
    });
    return rest;
}

} // namespace menus
