#pragma once
// MessageSO: what the game can tell the driver during a ride. MessageDatabase: all of it, by id.
//
// Game code knows only the ids, and publishes them:
//
//   EventBus::Publish(EventID::InGameMessage::Show, "PickUpPassengers", MessageDisplayPriority::Medium);
//   EventBus::Publish(EventID::InGameMessage::Disable, "PickUpPassengers");

#include "engine/assets/DataAsset.h"

#include <map>
#include <vector>

namespace ui {

// Flags. A Toast is shown for a moment, an Objective until it is done; one that is both comes as a toast first.
GAME_ENUM(MessageType, int, Normal = 1, Warning = 4, Error = 8, Toast = 16, Objective = 32)

class MessageSO : public engine::DataAsset {
    DATA_ASSET(MessageSO, DataAsset)

public:
    std::string messageId;
    MessageType messageType{};

    // The text for this way of showing it; empty when it isn't shown so.
    virtual std::string GetMessage(MessageType type) const = 0;
    // Whether it has all these flags.
    bool HasMessageType(MessageType type) const {
        return (static_cast<int>(messageType) & static_cast<int>(type)) == static_cast<int>(type);
    }

    FIELDS(messageId, messageType)
};

class CommonMessageSO : public MessageSO {
    DATA_ASSET(CommonMessageSO, MessageSO)

public:
    std::string message;
    std::string withKeys; // in its place for who holds these, or a gamepad; empty where it is right for all

    std::string GetMessage(MessageType type) const override;

    FIELDS(message, withKeys)
};

class MessageDatabase : public engine::DataAsset {
    DATA_ASSET(MessageDatabase, DataAsset)

public:
    std::vector<engine::Ref<MessageSO>> allMessages; // of two with one id the later one counts

    void BuildCacheIfNeeded();
    // None for an unknown id.
    engine::Ref<MessageSO> TryGet(const std::string& messageId);

    FIELDS(allMessages)

private:
    std::map<std::string, engine::Ref<MessageSO>> _lookup;
    bool _isBuilt = false;
};

} // namespace ui
