#pragma once
// DisplayCurrencyValue: a price on a button or card: one row for each currency of it.

#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "game/career/currencies/ItemBuyValue.h"

#include <vector>

namespace career {

struct DisplayCurrencyValueData {
    engine::Ref<engine::CanvasGroup> singleParameterCanvas; // the row
    ItemBuyValue itemBuyValue = ItemBuyValue::Cash;
    engine::Ref<engine::Label> itemBuyValueText;

    RECORD(DisplayCurrencyValueData, singleParameterCanvas, itemBuyValue, itemBuyValueText)
};

class DisplayCurrencyValue : public engine::Component {
    COMPONENT(DisplayCurrencyValue, Component)

public:
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    std::vector<DisplayCurrencyValueData> displayCurrencyValueDatas;
    FIELDS(_canvasGroup, displayCurrencyValueDatas)

    // Amounts of one currency are added up; a price of nothing is hidden. With `deactivate`, the rows of other
    // currencies take no room.
    void UpdateCurrencyValue(const std::vector<ItemBuyValueData>& price, bool deactivate = true);
    // The first row of a currency; null when there is none.
    const DisplayCurrencyValueData* GetDisplayCurrencyValueData(ItemBuyValue itemBuyValue) const;
};

// With a row for cash and one for gems.
DisplayCurrencyValue& AddPrice(engine::SceneObject& parent, engine::Color color);

} // namespace career
