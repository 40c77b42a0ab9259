#include "game/ui/messages/MessageSO.h"

#include "engine/core/Text.h"
#include "game/ui/ride/KeyCap.h"

using namespace engine;

namespace ui {

DATA_ASSET_CODE(MessageSO)
DATA_ASSET_CODE(CommonMessageSO)
DATA_ASSET_CODE(MessageDatabase)

std::string CommonMessageSO::GetMessage(MessageType type) const {
    const Hands hands = GetHands();
    const std::string& own = hands == Hands::Keys ? withKeys : hands == Hands::Gamepad ? withGamepad : message;
    return !HasMessageType(type) ? std::string() : own.empty() ? message : own;
}

void MessageDatabase::BuildCacheIfNeeded() {
    if (std::exchange(_isBuilt, true)) {
        return;
    }
    for (const Ref<MessageSO>& message : allMessages) {
        if (message && !IsBlank(message->messageId)) {
            _lookup[message->messageId] = message;
        }
    }
}

Ref<MessageSO> MessageDatabase::TryGet(const std::string& messageId) {
    BuildCacheIfNeeded();
    const auto found = _lookup.find(messageId);
    return found != _lookup.end() ? found->second : Ref<MessageSO>();
}

} // namespace ui
