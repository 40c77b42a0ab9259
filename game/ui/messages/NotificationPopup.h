#pragma once
// NotificationPopup: small cards that tell a driver something, one after the other. Senders put a message of the kind
// NotificationPopup into the queue that the listener reads.

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/ui/messages/MessageQueue.h"

#include <vector>

namespace ui {

class NotificationPopup : public engine::Component {
    COMPONENT(NotificationPopup, Component)

public:
    // At the left edge of a screen, with room for three cards. What comes then waits.
    static NotificationPopup& Add(engine::SceneObject& screen);

    engine::Ref<MessageQueue> GetQueue() const { return _messageQueueListener->_messageQueue; }
    int GetCardCount() const { return static_cast<int>(notificationPanels.size()); }

private:
    void WhenDisabled();
    void ShowCard(const Message& message);
    engine::Routine PenaltyNotification(engine::Ref<engine::CanvasGroup> card);
    void Relocate();
    engine::Routine Leave(engine::Ref<engine::CanvasGroup> card);

    static constexpr int _queuePositions = 3; // the first card leaves next

    engine::Ref<MessageQueueListener> _messageQueueListener;
    std::vector<engine::Ref<engine::CanvasGroup>> notificationPanels; // the first one in front
    std::vector<engine::Ref<engine::CanvasGroup>> _settled;           // that have been there long enough
    std::vector<Message> _waiting;                                    // until there is room
};

} // namespace ui
