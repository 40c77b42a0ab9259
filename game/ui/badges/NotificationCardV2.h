#pragma once
// NotificationCardV2: a badge on a button: a red dot or a number that beats like a heart until the player has looked.

#include "engine/ui/Label.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/screens/CanvasElement.h"

namespace ui {

class NotificationCardV2 : public CanvasElement {
    COMPONENT(NotificationCardV2, CanvasElement)

public:
    engine::Ref<NotificationDataSO> notificationData;
    engine::Ref<engine::Label> countTxt; // without it the card shows only that there is something
    bool pulsingAnimation = true;

    void UpdateCard();
    void PulsingAnimation(bool status);

    FIELDS(notificationData, countTxt, pulsingAnimation)

protected:
    void Enable() override;
    void Disable() override;

private:
    void Show(std::string text);

    engine::Ref<engine::Tween> _tween;
};

// On the top right corner of a button, which it never keeps from being tapped.
NotificationCardV2& AddNotificationCard(engine::SceneObject& button, engine::Ref<NotificationDataSO> data);
// A plain red dot there, for those who switch it themselves.
engine::SceneObject& AddNewsDot(engine::SceneObject& button, float size);

} // namespace ui
