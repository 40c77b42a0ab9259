// Pages for what the game says in passing.

#include "engine/ui/Canvas.h"
#include "game/devtools/testground/TestGround.h"
#include "game/ui/messages/NotificationPopup.h"

using namespace engine;

namespace devtools {

namespace {

// Queues two messages as soon as the page opens, so that the second has to wait for the first.
// Nothing else is needed from the tester: the popup and its queue do the showing.
class NewNotificationSystemTesting : public Component {
    COMPONENT(NewNotificationSystemTesting, Component)

private:
    void WhenStarted() {
        // The canvas goes on the tester's own object, the same one that is handed to the popup
        // below.
        GetObject().AddComponent<Canvas>().order = 50; // over the screens
        const Ref<ui::MessageQueue> messageQueue = ui::NotificationPopup::Add(GetObject()).GetQueue();
        messageQueue->EnqueueMessage({ui::MessageQueueType::NotificationPopup, "Hello message 1", 0});
        messageQueue->EnqueueMessage({ui::MessageQueueType::NotificationPopup, "Hello message 2", 2});
    }
};

COMPONENT_CODE(NewNotificationSystemTesting)

const TestPages pages = {
    {"notifications", TestBase::Menu, "two cards, one after the other", &AddTester<NewNotificationSystemTesting>},
};

} // namespace

} // namespace devtools
