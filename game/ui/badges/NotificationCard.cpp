/*
 * Switches a badge image on or off for its caller and writes a count for the number kind; without
 * an image it does nothing.
 */
#include "game/ui/badges/NotificationCard.h"

#include "engine/scene/SceneObject.h"

namespace ui {

COMPONENT_CODE(NotificationCard)

engine::Ref<engine::Image> NotificationCard::GetNotificationImage() {
    if (!_notificationImage) {
        _notificationImage = GetComponent<engine::Image>();
    }
    return _notificationImage;
}

void NotificationCard::ToggleNotification(bool status, NotificationID notificationID, int count) {
    if (!GetNotificationImage()) {
        return;
    }
    _notificationImage->GetObject().SetActive(status);
    // The text changes even while the badge is being hidden.
    if (notificationID == NotificationID::Number && _countText) {
        _countText->SetText(std::to_string(count));
    }
}

} // namespace ui
