#pragma once
// InGameMessageService: turns the message ids that the game publishes into messages. MessageRouter: hands these to the
// toasts, the objectives, or both.

#include "engine/scene/Component.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/messages/MessageSO.h"

namespace ui {

class ObjectiveMessageSystem;
class ToastMessageSystem;

class InGameMessageService : public engine::Component {
    COMPONENT(InGameMessageService, Component)

public:
    engine::Ref<MessageDatabase> _database;
    FIELDS(_database)

    void Show(const std::string& messageId, MessageDisplayPriority priority);
    void Disable(const std::string& messageId);

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
};

class MessageRouter : public engine::Component {
    COMPONENT(MessageRouter, Component)

public:
    engine::Ref<ToastMessageSystem> _toastSystem;
    engine::Ref<ObjectiveMessageSystem> _objectiveSystem;
    FIELDS(_toastSystem, _objectiveSystem)

    void OnDisplayRequested(engine::Ref<MessageSO> message, MessageDisplayPriority priority);
    void OnDisableRequested(engine::Ref<MessageSO> message);
    void Withdraw(const std::string& messageId);
    void UpdateObjective(const std::string& messageId, const std::string& info);
    // An objective waits until its toast has been read.
    void OnToastCompleted(const std::string& messageId);

private:
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace ui
