#pragma once
// GamePlayNotification: a banner that drops in from above for two seconds, green or red: praise, fines, low fuel.
//
//   GamePlayNotification::OnGamePlayNotification.Raise(lowFuel, false);

#include "engine/animation/Tween.h"
#include "engine/ui/Controls.h"
#include "game/ui/screens/CanvasElement.h"

namespace career {
class ICurrencyResolver;
}
namespace ui {

class GamePlayerNotificationDataSO;

class GamePlayNotification : public CanvasElement {
    COMPONENT(GamePlayNotification, CanvasElement)

public:
    using Data = engine::Ref<GamePlayerNotificationDataSO>;

    static inline engine::Event<Data, bool /*isPositive*/> OnGamePlayNotification;

    void Initialize(career::ICurrencyResolver* currencyResolver) { _currencyResolver = currencyResolver; }
    // Takes the place of the one that shows. None closes it.
    void ShowNotification(Data sO, bool isPositive);
    // As long as something else has its place. What was to be shown last comes after that, if it isn't too late.
    void SetHeldBack(bool isHeldBack);
    bool IsInSight() const { return _notificationSequence && _notificationSequence->IsPlaying(); }

    // Optional, but for the first.
    engine::Ref<engine::RectTransform> _notificationParent; // slides
    engine::Ref<engine::CanvasGroup> _notificationParentContainer;
    engine::Ref<engine::Image> _notificationIcon;
    engine::Ref<engine::Label> _notificationText;
    engine::Ref<engine::SceneObject> _currencyContainer;
    engine::Ref<engine::Label> _currencyAmountText;
    engine::Ref<engine::Image> _currencyIcon;
    engine::Ref<engine::Image> _notificationBG;
    engine::Color _positiveNotificationColor;
    engine::Color _negativeNotificationColor;

    FIELDS(_notificationParent, _notificationParentContainer, _notificationIcon, _notificationText, _currencyContainer,
           _currencyAmountText, _currencyIcon, _notificationBG, _positiveNotificationColor, _negativeNotificationColor)

protected:
    void OnInit() override;
    void Enable() override;
    void Disable() override;

private:
    void BuildSequence();
    void KeepForLater(Data data);
    void UpdateNotificationUI();
    void EachLateFrame();

    career::ICurrencyResolver* _currencyResolver = nullptr;
    engine::Ref<engine::Sequence> _notificationSequence;
    Data _currentNotificationData;
    bool _isPositive = false;
    Data _waiting; // since it is held back
    double _waitsSince = 0.0;
    bool _isHeldBack = false;
};

// In a column, where it takes room only while it shows.
GamePlayNotification& AddGamePlayNotification(engine::SceneObject& parent);

} // namespace ui
