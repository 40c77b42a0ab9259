/*
 * Carries a message id from the event bus to the cards on the screen in two hops. Show and Disable
 * look the id up in the database and publish the message they find; MessageRouter receives it and
 * picks toasts, objectives or both by its type flags. Withdraw and UpdateObjective skip the lookup
 * and reach the router by id alone. When a toast has been shown, the toast system calls back into
 * the router, which then releases the objective queued under that id.
 */
#include "game/ui/messages/InGameMessageService.h"

#include "game/foundation/events/EventID.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/messages/ObjectiveMessageSystem.h"
#include "game/ui/messages/ToastMessageSystem.h"

using namespace engine;
using foundation::EventBus;
using foundation::GameDebug;
using Keys = foundation::EventID::InGameMessage;

namespace ui {

COMPONENT_CODE(InGameMessageService)
COMPONENT_CODE(MessageRouter)

void InGameMessageService::WhenCreated() {
    // Only brings the work forward: TryGet builds the cache itself when it is first asked.
    if (_database) {
        _database->BuildCacheIfNeeded();
    }
}

void InGameMessageService::WhenEnabled() {
    // Each subscription needs its counterpart in WhenDisabled, with the same key and method.
    EventBus::Subscribe(Keys::Show, this, &InGameMessageService::Show);
    EventBus::Subscribe(Keys::Disable, this, &InGameMessageService::Disable);
}

void InGameMessageService::WhenDisabled() {
    EventBus::Unsubscribe(Keys::Show, this, &InGameMessageService::Show);
    EventBus::Unsubscribe(Keys::Disable, this, &InGameMessageService::Disable);
}

void InGameMessageService::Show(const std::string& messageId, MessageDisplayPriority priority) {
    if (!_database) {
        GameDebug::LogError("InGameMessageService: No database assigned.");
        return;
    }
    if (const Ref<MessageSO> message = _database->TryGet(messageId)) {
        EventBus::Publish(Keys::DisplayRequested, message, priority);
    } else {
        GameDebug::LogWarning("InGameMessageService: MessageId not found: " + messageId);
    }
}

void InGameMessageService::Disable(const std::string& messageId) {
    // Without a database or for an unknown id nothing is published, and unlike Show this logs
    // nothing.
    if (const Ref<MessageSO> message = _database ? _database->TryGet(messageId) : Ref<MessageSO>()) {
        EventBus::Publish(Keys::DisableRequested, message);
    }
}

void MessageRouter::WhenEnabled() {
    EventBus::Subscribe(Keys::DisplayRequested, this, &MessageRouter::OnDisplayRequested);
    EventBus::Subscribe(Keys::DisableRequested, this, &MessageRouter::OnDisableRequested);
    EventBus::Subscribe(Keys::Withdraw, this, &MessageRouter::Withdraw);
    EventBus::Subscribe(Keys::UpdateObjective, this, &MessageRouter::UpdateObjective);
    _toastSystem->OnToastMessageShowed.Add(this, &MessageRouter::OnToastCompleted);
}

void MessageRouter::WhenDisabled() {
    EventBus::Unsubscribe(Keys::DisplayRequested, this, &MessageRouter::OnDisplayRequested);
    EventBus::Unsubscribe(Keys::DisableRequested, this, &MessageRouter::OnDisableRequested);
    EventBus::Unsubscribe(Keys::Withdraw, this, &MessageRouter::Withdraw);
    EventBus::Unsubscribe(Keys::UpdateObjective, this, &MessageRouter::UpdateObjective);
    if (_toastSystem) { // may go first when the scene ends
        _toastSystem->OnToastMessageShowed.Remove(this, &MessageRouter::OnToastCompleted);
    }
}

void MessageRouter::OnDisplayRequested(Ref<MessageSO> message, MessageDisplayPriority priority) {
    if (!message) {
        return;
    }
    const bool isObjective = message->HasMessageType(MessageType::Objective);
    // Flags of 48 (16 + 32) show the toast now and queue the objective until OnToastCompleted; 32
    // alone shows the objective at once. A message with neither flag shows nothing.
    if (message->HasMessageType(MessageType::Toast)) {
        _toastSystem->ShowToast(message, priority);
        if (isObjective) {
            _objectiveSystem->QueueObjective(message->messageId, message->GetMessage(MessageType::Objective), priority);
        }
    } else if (isObjective) {
        _objectiveSystem->ShowObjective(message->messageId, message->GetMessage(MessageType::Objective), priority);
    }
}

void MessageRouter::OnDisableRequested(Ref<MessageSO> message) {
    if (!message) {
        return;
    }
    // Not an else-chain: a message that is both may still have its toast up or its objective
    // queued, so both systems must let go of it.
    if (message->HasMessageType(MessageType::Toast)) {
        _toastSystem->DisableToastByMessageID(message->messageId);
    }
    if (message->HasMessageType(MessageType::Objective)) {
        _objectiveSystem->DisableObjective(message->messageId);
    }
}

void MessageRouter::Withdraw(const std::string& messageId) {
    // There is only an id here and no flags to go by, so both systems are asked. The objective
    // leaves without being ticked off.
    _toastSystem->DisableToastByMessageID(messageId);
    _objectiveSystem->WithdrawObjective(messageId);
}

void MessageRouter::UpdateObjective(const std::string& messageId, const std::string& info) {
    _objectiveSystem->UpdateObjectiveInfo(messageId, info);
}

void MessageRouter::OnToastCompleted(const std::string& messageId) {
    _objectiveSystem->ShowObjectiveIfQueued(messageId);
}

} // namespace ui
