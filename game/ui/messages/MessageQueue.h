#pragma once
// MessageQueue: messages that are handed over one at a time, the oldest first. A MessageQueueListener offers those of
// its kind to whoever shows them, who takes each away when he is done with it.

#include "engine/scene/Component.h"
#include "game/ui/screens/ScreenData.h"

#include <deque>
#include <memory>

namespace ui {

GAME_ENUM(MessageQueueType, int, None, NotificationPopup)

struct Message {
    MessageQueueType type = MessageQueueType::None;
    ScreenData value; // what it says
    int intValue = 0; // for notifications: 0 neutral, 1 negative, 2 positive
};

using MessagePtr = std::shared_ptr<const Message>;

class MessageQueue : public engine::Component {
    COMPONENT(MessageQueue, Component)

public:
    void EnqueueMessage(Message message);
    // The oldest; none when it is empty.
    MessagePtr DequeueMessage();
    MessagePtr PeekMessage() const { return _messageQueue.empty() ? nullptr : _messageQueue.back(); }
    int GetMessageCount() const { return static_cast<int>(_messageQueue.size()); }

private:
    std::deque<MessagePtr> _messageQueue; // the newest first
};

class MessageQueueListener : public engine::Component {
    COMPONENT(MessageQueueListener, Component)

public:
    engine::Ref<MessageQueue> _messageQueue;
    MessageQueueType _listeningMessageType = MessageQueueType::None;
    FIELDS(_messageQueue, _listeningMessageType)

    // Once for each message, when it is the oldest. Messages of other kinds hold up those behind them.
    engine::Event<const Message&> OnMessageAvailable;
    // To be called by whoever has shown the message.
    void RemoveMessage() { _messageQueue->DequeueMessage(); }

private:
    void WhenEnabled() { StartRoutine(Listen()); }
    void WhenDisabled() { StopAllRoutines(); }
    engine::Routine Listen();
};

} // namespace ui
