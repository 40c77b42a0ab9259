#pragma once
// NotificationCard: the badge that the showroom switches itself.

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace ui {

GAME_ENUM(NotificationID, int, Number, Dot)

class NotificationCard : public engine::Component {
    COMPONENT(NotificationCard, Component)

public:
    engine::Ref<engine::Image> _notificationImage; // that of its own object when unset
    engine::Ref<engine::Label> _countText;

    engine::Ref<engine::Image> GetNotificationImage();
    void ToggleNotification(bool status, NotificationID notificationID = NotificationID::Dot, int count = 0);

    FIELDS(_notificationImage, _countText)
};

} // namespace ui
