/*
 * Hands messages on in the order they came: new ones enter at the front of the deque, and the
 * listener polls the back twice a second.
 */
#include "game/ui/messages/MessageQueue.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(MessageQueue)
COMPONENT_CODE(MessageQueueListener)

void MessageQueue::EnqueueMessage(Message message) {
    _messageQueue.push_front(std::make_shared<const Message>(std::move(message)));
}

MessagePtr MessageQueue::DequeueMessage() {
    const MessagePtr oldest = PeekMessage();
    if (oldest) {
        _messageQueue.pop_back();
    }
    return oldest;
}

Routine MessageQueueListener::Listen() {
    while (true) {
        const MessagePtr oldest = _messageQueue->PeekMessage();
        if (oldest && oldest->type == _listeningMessageType) {
            OnMessageAvailable.Raise(*oldest);
            // Compares pointers, not contents, so an equal message behind this one is still
            // announced. Holding `oldest` keeps its address from being reused meanwhile.
            while (_messageQueue->PeekMessage() == oldest) {
                co_await NextFrame();
            }
        }
        co_await Seconds(0.5);
    }
}

} // namespace ui
