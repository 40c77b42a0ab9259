/*
 * Picks the wording that suits the driver's controls, and finds messages by id through a map that
 * is filled once.
 */
#include "game/ui/messages/MessageSO.h"

#include "engine/core/Text.h"
#include "game/ui/ride/KeyCap.h"

using namespace engine;

namespace ui {

DATA_ASSET_CODE(MessageSO)
DATA_ASSET_CODE(CommonMessageSO)
DATA_ASSET_CODE(MessageDatabase)

std::string CommonMessageSO::GetMessage(MessageType type) const {
    return HasMessageType(type) ? ForHands(message, withKeys.empty() ? message : withKeys) : "";
}

void MessageDatabase::BuildCacheIfNeeded() {
    // The flag is set before the loop and not cleared again, so messages added to allMessages
    // afterwards aren't found.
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
    // Uses find, since operator[] would add an empty entry for each unknown id.
    const auto found = _lookup.find(messageId);
    return found != _lookup.end() ? found->second : Ref<MessageSO>();
}

} // namespace ui
