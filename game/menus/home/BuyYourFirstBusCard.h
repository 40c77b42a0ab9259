#pragma once
// BuyYourFirstBusCard: how far the savings for the first bus have come. It slides in whenever the player comes home,
// bounces once he has enough, and is gone for good when he has a bus.

#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"

namespace menus {

class BuyYourFirstBusCard : public engine::Component {
    COMPONENT(BuyYourFirstBusCard, Component)

public:
    static BuyYourFirstBusCard& Add(engine::SceneObject& root, engine::Vector2 place); // from the lower right corner

    int targetValue = 0; // what the cheapest bus costs
    engine::Ref<engine::Image> _moneyFill;
    engine::Ref<engine::CanvasGroup> _moneyFillObj;
    engine::Ref<engine::Button> _moneyFillBtn;
    engine::Ref<engine::Label> _moneyCount;
    FIELDS(targetValue, _moneyFill, _moneyFillObj, _moneyFillBtn, _moneyCount)

    void UpdateMoneyFill(); // slides in with what he has now
    void HideInstant();     // until the next time
    bool IsTargetReached() const { return currentValue >= targetValue; }

private:
    void WhenCreated();
    void ShowFromRightAndFill(float fill);
    engine::Routine Stay();
    engine::Routine Bounce();

    engine::RectTransform& GetRect() const;

    int currentValue = 0;
    engine::Vector2 _shownPosition;
    engine::RoutineRef _stay;
    engine::RoutineRef _bounce;
};

} // namespace menus
