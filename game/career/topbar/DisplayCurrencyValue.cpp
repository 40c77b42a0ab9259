#include "game/career/topbar/DisplayCurrencyValue.h"

#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/Theme.h"

#include <algorithm>

using namespace engine;
using namespace ui;

namespace career {

COMPONENT_CODE(DisplayCurrencyValue)

void DisplayCurrencyValue::UpdateCurrencyValue(const std::vector<ItemBuyValueData>& price, bool deactivate) {
    const auto costsSomething = [](const ItemBuyValueData& part) { return part.buyingValue != 0; };
    const bool isFree = std::ranges::none_of(price, costsSomething);
    _canvasGroup->Show(!isFree);
    if (isFree) {
        return;
    }
    for (const DisplayCurrencyValueData& row : displayCurrencyValueDatas) {
        bool isPartOfPrice = false;
        std::int64_t sum = 0;
        for (const ItemBuyValueData& part : price) {
            if (part.itemBuyValue == row.itemBuyValue && costsSomething(part)) {
                isPartOfPrice = true;
                sum += part.buyingValue;
            }
        }
        row.singleParameterCanvas->Show(isPartOfPrice);
        if (isPartOfPrice || deactivate) {
            row.singleParameterCanvas->GetObject().SetActive(isPartOfPrice);
        }
        row.itemBuyValueText->SetText(foundation::CashFormatUtility::ToCashFormat(sum));
    }
}

const DisplayCurrencyValueData* DisplayCurrencyValue::GetDisplayCurrencyValueData(ItemBuyValue itemBuyValue) const {
    const auto found =
        std::ranges::find(displayCurrencyValueDatas, itemBuyValue, &DisplayCurrencyValueData::itemBuyValue);
    return found != displayCurrencyValueDatas.end() ? &*found : nullptr;
}

DisplayCurrencyValue& AddPrice(SceneObject& parent, Color color) {
    SceneObject& object = AddRow(parent, gap).GetObject();
    object.SetName("Price");
    DisplayCurrencyValue& price = object.AddComponent<DisplayCurrencyValue>();
    price._canvasGroup = &object.AddComponent<CanvasGroup>();
    for (const auto& [currency, icon] : {std::pair(ItemBuyValue::Cash, Icon::Cash), {ItemBuyValue::Gems, Icon::Gem}}) {
        SceneObject& row = AddRow(object, 8.0f).GetObject();
        AddIcon(row, icon, 44.0f);
        Label& text = AddText(row, "0", TextKind::Number, color);
        price.displayCurrencyValueDatas.push_back({&row.AddComponent<CanvasGroup>(), currency, &text});
    }
    return price;
}

} // namespace career
