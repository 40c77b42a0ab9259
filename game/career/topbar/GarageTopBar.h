#pragma once
// GarageTopBar: the garage's variant of the top bar.

#include "engine/ui/Canvas.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/ui/widgets/UpdateNumbersTextOverTime.h"

#include <vector>

namespace career {

class TopBarElements : public engine::Component {
    COMPONENT(TopBarElements, Component)

public:
    ItemBuyValue itemType = ItemBuyValue::Cash;
    engine::Ref<ui::UpdateNumbersTextOverTime> updateNumbers;
    FIELDS(itemType, updateNumbers)

    // Both read the player's record again.
    void Initialize(int count = 0);
    void UpdateTopBarElements(int count);

private:
    void WhenStarted() { Initialize(); }
};

class GarageTopBar : public engine::Component {
    COMPONENT(GarageTopBar, Component)

public:
    std::vector<engine::Ref<TopBarElements>> topBarElements;
    engine::Ref<engine::CanvasGroup> topBarCanvasGroup;
    FIELDS(topBarElements, topBarCanvasGroup)

    void Init(ItemBuyValue itemType, int count);
    void OpenTopBar() { topBarCanvasGroup->Show(true); }
    void CloseTopBar() { topBarCanvasGroup->Show(false); }
};

} // namespace career
