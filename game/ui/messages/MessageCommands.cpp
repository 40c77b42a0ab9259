/*
 * Adds console commands that send messages by hand. message.show and message.hide publish the same
 * events as game code and so take the whole way through the service and the router, while
 * message.banner loads its asset by name and raises the banner event directly. A missing argument
 * throws before anything is sent.
 */
#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "game/foundation/events/EventID.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/messages/MessageSO.h"
#include "game/ui/messages/RideMessages.h"

#include <stdexcept>

using namespace engine;
using foundation::EventBus;
using Keys = foundation::EventID::InGameMessage;

namespace ui {

static const std::string& GetName(const std::vector<std::string>& arguments) {
    if (arguments.empty()) {
        throw std::invalid_argument("which message?");
    }
    return arguments.front();
}

// Returns a reference into the arguments, which must outlive its use. For an unknown id it throws
// with the ids from allMessages, so an id that is there twice is listed twice.
static const std::string& GetKnownId(const std::vector<std::string>& arguments) {
    const std::string& id = GetName(arguments);
    MessageDatabase& messages = *Resources::Load<MessageDatabase>("Ride/Messages");
    if (messages.TryGet(id)) {
        return id;
    }
    std::string known;
    for (const Ref<MessageSO>& message : messages.allMessages) {
        known += " " + message->messageId;
    }
    throw std::invalid_argument("There is no message \"" + id + "\". There are:" + known);
}

void AddMessageCommands() {
    Console::Add("message.show", "ID: tells the driver something", [](const std::vector<std::string>& arguments) {
        EventBus::Publish(Keys::Show, GetKnownId(arguments), MessageDisplayPriority::Medium);
        return std::string();
    });
    Console::Add("message.hide", "ID: takes it back", [](const std::vector<std::string>& arguments) {
        // The id isn't checked as in message.show; InGameMessageService::Disable ignores one that
        // it doesn't know.
        EventBus::Publish(Keys::Disable, GetName(arguments));
        return std::string();
    });
    Console::Add("message.banner", "NAME: drops a banner in", [](const std::vector<std::string>& arguments) {
        GamePlayNotification::OnGamePlayNotification.Raise(
            Resources::Load<GamePlayerNotificationDataSO>("Ride/Notifications/" + GetName(arguments)), true);
        return std::string();
    });
}

} // namespace ui
