// What the driver is told during a ride: toasts, objectives, the banner, and the queue.

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/events/EventID.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"
#include "game/ui/messages/InGameMessageService.h"
#include "game/ui/messages/MessageQueue.h"
#include "game/ui/messages/ObjectiveMessageSystem.h"
#include "game/ui/messages/RideMessages.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/messages/ToastMessageSystem.h"
#include "game/ui/popups/CommonPopup.h"
#include "tests/game/ui/Player.h"

#include <gmock/gmock.h>

using namespace player;
using namespace ui;
using foundation::EventBus;
using Keys = foundation::EventID::InGameMessage;
using Priority = MessageDisplayPriority;

namespace {

constexpr const char* pickUp = "Pick up passengers";
constexpr const char* restStop = "Drive to the rest stop";
constexpr const char* openDoor = "Open the door";
constexpr const char* closeDoor = "Close the door";

class Messages : public testing::Test {
protected:
    Messages() {
        Scenes::Register({.buildIndex = 80, .name = "messages", .build = [](Scene& scene) { AddRideMessages(scene); }});
        Scenes::Load("messages");
        World::Step();
    }

    ~Messages() override { World::Clear(); }

    static void Show(const char* id, Priority priority = Priority::Medium) {
        EventBus::Publish(Keys::Show, id, priority);
        Wait(0.4);
    }

    static void Disable(const char* id) {
        EventBus::Publish(Keys::Disable, id);
        Wait(0.4);
    }

    // Toasts stand in the middle, objectives at the left edge.
    static int CountToasts(std::string_view words) { return Count(words, 0.3f, 0.7f); }
    static int CountObjectives(std::string_view words) { return Count(words, 0.0f, 0.3f); }

    LogRecorder log;

private:
    static int Count(std::string_view words, float from, float to) {
        int count = 0;
        for (const Ref<Label>& label : Scenes::FindAll<Label>()) {
            const float place = GetMiddle(*label).x / Window::GetSize().x;
            const bool isThere = place > from && place < to && label->GetObject().GetWorldScale().x > 0.1f;
            count += isThere && label->GetLayout().plainText.find(words) != std::string::npos;
        }
        return count;
    }
};

} // namespace

TEST_F(Messages, ComeAsAToastAndStayAsAnObjectiveUntilTheyAreDone) {
    Show("PickUpPassengers");
    Show("PickUpPassengers");
    EXPECT_EQ(CountToasts(pickUp), 1);
    EXPECT_EQ(CountObjectives(pickUp), 0);
    Wait(3.2);
    EXPECT_EQ(CountToasts(pickUp), 0);
    EXPECT_EQ(CountObjectives(pickUp), 1);
    EventBus::Publish(Keys::UpdateObjective, "PickUpPassengers", "3 of 12");
    EXPECT_EQ(CountObjectives("3 of 12"), 1);

    Disable("PickUpPassengers");
    EXPECT_EQ(CountObjectives(pickUp), 1) << "ticked off before his eyes";
    Show("GotoRestStop");
    Wait(6); // its card is another one
    EXPECT_EQ(CountObjectives(pickUp), 0);
    EXPECT_EQ(CountObjectives("rest stop"), 1);
    Disable("GotoRestStop");
    Wait(3);
    Show("PickUpPassengers");
    Disable("PickUpPassengers"); // before its objective came
    Wait(4);
    EXPECT_EQ(CountToasts(pickUp) + CountObjectives(pickUp), 0);
}

TEST_F(Messages, AreTickedOffOnlyWhenTheyAreDone) {
    for (const auto& [key, isTicked] : {std::pair{Keys::Disable, true}, {Keys::Withdraw, false}}) {
        Show("PickUpPassengers");
        Wait(3.2);
        ASSERT_EQ(CountObjectives(pickUp), 1);
        const Ref<ObjectiveMessage> card = Scenes::FindFirst<ObjectiveMessage>();
        EventBus::Publish(key, "PickUpPassengers");
        Wait(0.1);
        EXPECT_EQ(card->_tick->GetObject().IsActiveSelf(), isTicked);
        Wait(3);
        EXPECT_EQ(CountObjectives(pickUp), 0);
    }
}

TEST_F(Messages, KeepTheirTimeWhileAPaperLiesInTheirPlace) {
    Show("PickUpPassengers");
    ObjectiveMessageSystem& objectives = *Scenes::FindFirst<ObjectiveMessageSystem>();
    World::StepFor(10.0, [&] { return objectives.IsInSight(); });
    ASSERT_TRUE(objectives.IsInSight());
    const CanvasGroup& cards = *objectives._parent->GetComponent<CanvasGroup>();
    objectives.SetHeldBack(true);
    Wait(2.0 * ObjectiveMessage::shownSeconds);
    EXPECT_EQ(cards.alpha, 0.0f);
    objectives.SetHeldBack(false);
    Wait(ObjectiveMessage::shownSeconds - 1.0);
    EXPECT_EQ(cards.alpha, 1.0f);
    EXPECT_TRUE(objectives.IsInSight());
    Wait(2.0);
    EXPECT_FALSE(objectives.IsInSight());
}

TEST_F(Messages, ComeAndGoByATap) {
    Scenes::Load("rewards"); // has a switch for each
    Wait(1);
    const auto tapSwitch = [] {
        Input::InjectTap(GetMiddle(*Scenes::FindFirst<Toggle>()));
        Wait(0.5);
    };
    const int before = CountToasts(pickUp);
    tapSwitch();
    EXPECT_EQ(CountToasts(pickUp), before + 1);
    Wait(3);
    EXPECT_EQ(CountToasts(pickUp), before);
    EXPECT_EQ(CountObjectives(pickUp), 2) << "beside the switch and at the edge";
    tapSwitch();
    Wait(3); // ticked off
    EXPECT_EQ(CountObjectives(pickUp), 1);
}

TEST_F(Messages, WaitByTheirPriority) {
    Show("PickUpPassengers");
    Show("OpenDoor");
    Show("GotoRestStop", Priority::Low);
    Show("CloseDoor", Priority::High);
    EXPECT_EQ(CountToasts(closeDoor) + CountToasts(restStop), 0) << "two at a time";
    Disable("OpenDoor"); // gives its place free at once
    EXPECT_EQ(CountToasts(closeDoor), 1);
    EXPECT_EQ(CountToasts(restStop), 0);
    Wait(2.2);
    EXPECT_EQ(CountToasts(restStop), 1);

    Show("OpenDoor", Priority::Mono);
    EXPECT_EQ(CountToasts(openDoor), 1);
    EXPECT_EQ(CountToasts(restStop) + CountToasts(closeDoor), 0) << "alone";
    Wait(4);
    Show("CloseDoor");
    EXPECT_EQ(CountToasts(closeDoor), 1) << "what was cleared can come again";
}

TEST_F(Messages, ThatNobodyKnowsAreLogged) {
    Show("Fly");
    Disable("Fly");
    EXPECT_TRUE(log.Contains("InGameMessageService: MessageId not found: Fly"));
    Scenes::FindFirst<InGameMessageService>()->_database = {};
    Show("OpenDoor");
    EXPECT_TRUE(log.Contains("InGameMessageService: No database assigned."));
    EXPECT_EQ(CountToasts(openDoor), 0);
}

TEST_F(Messages, ReachTheDriverAsABanner) {
    const auto notify = [](const char* name, bool isPositive) {
        GamePlayNotification::OnGamePlayNotification.Raise(
            Resources::Load<ui::GamePlayerNotificationDataSO>(std::string("Ride/Notifications/") + name), isPositive);
    };
    notify("SmoothRide", true);
    Wait(1);
    EXPECT_TRUE(Sees("Smooth driving"));
    EXPECT_TRUE(Sees("1,500"));
    notify("LowFuel", false); // starts anew
    Wait(2.3);
    EXPECT_TRUE(Sees("The bus is low on fuel"));
    EXPECT_FALSE(Sees("Smooth driving"));
    EXPECT_FALSE(Sees("1,500"));
    Wait(0.9);
    EXPECT_FALSE(Sees("The bus is low on fuel"));
}

TEST_F(Messages, WaitWhileTheDriverReadsAPaper) {
    SceneObject& messages = *Scenes::GetActive().GetRootObjects()[0];
    GamePlayNotification& banner = *messages.GetComponentInChildren<GamePlayNotification>(true);
    ToastMessageSystem& toasts = *messages.GetComponentInChildren<ToastMessageSystem>(true);
    const auto hold = [&](bool isHeldBack) {
        banner.SetHeldBack(isHeldBack);
        toasts.SetHeldBack(isHeldBack);
        Wait(1);
    };
    hold(true);
    GamePlayNotification::OnGamePlayNotification.Raise(
        Resources::Load<ui::GamePlayerNotificationDataSO>("Ride/Notifications/HungryDriver"), false);
    Show("OpenDoor");
    Show("CloseDoor");
    Disable("CloseDoor"); // is done meanwhile
    Wait(1);
    EXPECT_FALSE(Sees("I am very hungry"));
    EXPECT_EQ(CountToasts(openDoor), 0);
    hold(false);
    EXPECT_TRUE(Sees("I am very hungry"));
    EXPECT_EQ(CountToasts(openDoor), 1);
    EXPECT_EQ(CountToasts(closeDoor), 0);
    Wait(0.5);
    hold(true);
    hold(false);
    EXPECT_EQ(CountToasts(openDoor), 0) << "he has read it already";

    for (const double seconds : {1.0, 5.0}) {
        Wait(5);
        hold(true);
        GamePlayNotification::OnGamePlayNotification.Raise(
            Resources::Load<ui::GamePlayerNotificationDataSO>("Ride/Notifications/CollisionWithEnvironmentComplaint"),
            false);
        Wait(seconds);
        hold(false);
        EXPECT_EQ(Sees("You hit something"), seconds < 3) << "he would look for it in vain";
    }
}

TEST_F(Messages, AreHandedOverOneAtATime) {
    SceneObject& object = SceneObject::Create("Queue");
    MessageQueue& queue = object.AddComponent<MessageQueue>();
    object.SetActive(false);
    MessageQueueListener& listener = object.AddComponent<MessageQueueListener>();
    listener._messageQueue = &queue;
    listener._listeningMessageType = MessageQueueType::NotificationPopup;
    std::string heard;
    listener.OnMessageAvailable.Add([&](const Message& message) { heard += *message.value.As<std::string>(); });
    for (const char* text : {"a", "b"}) {
        queue.EnqueueMessage({MessageQueueType::NotificationPopup, text, 0});
    }
    queue.EnqueueMessage({MessageQueueType::None, "c", 0});
    queue.EnqueueMessage({MessageQueueType::NotificationPopup, "d", 0});
    object.SetActive(true);

    Wait(2);
    EXPECT_EQ(heard, "a");
    listener.RemoveMessage();
    Wait(0.4);
    EXPECT_EQ(heard, "a");
    Wait(0.3);
    EXPECT_EQ(heard, "ab");
    listener.RemoveMessage();
    Wait(2);
    EXPECT_EQ(heard, "ab") << "one of another kind holds up those behind it";
    queue.DequeueMessage();
    Wait();
    EXPECT_EQ(heard, "abd");
}

// In a scene that knows nothing of it, while the world is held, and on into the next scene.
TEST(CommonToasts, ShowOverAnyScreen) {
    Time::SetScale(0.0f);
    for (const char* text : {"The bus is washed", "The bus is washed", "Fuel is low"}) {
        ui::ShowToast(text);
    }
    Wait();
    EXPECT_TRUE(Sees("The bus is washed"));
    EXPECT_FALSE(Sees("Fuel is low")) << "it would cover the screen";
    Wait(3.5);
    EXPECT_TRUE(Sees("Fuel is low"));
    EXPECT_FALSE(Sees("The bus is washed"));
    Wait(4);
    ui::ShowToast("The bus is washed");
    Wait();
    EXPECT_TRUE(Sees("The bus is washed")) << "can be said again";
    Tweens::KillAll(); // as the yard does when the player leaves it
    ui::ShowToast("Fuel is low");
    Wait();
    EXPECT_TRUE(Sees("Fuel is low"));
    EXPECT_FALSE(Sees("The bus is washed"));
    ui::CommonPopup::Create();
    ui::CommonPopup::GetInstance()->GetConfirmationScreen()->InitializeYesOrNo("Leave?", "", "Yes", "No", {}, {});
    Wait();
    EXPECT_FALSE(Sees("Fuel is low")) << "it would lie across a question";
    Tap("No");
    Wait();
    EXPECT_TRUE(Sees("Fuel is low"));
    Time::SetScale(1.0f);
    World::Clear();
}
