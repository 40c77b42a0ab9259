/*
 * Sends sample messages by three ways: the event bus for objectives and toasts, a static event for
 * banners, and an event asset for the fade. None of the functions uses the controller; they take
 * it so that the table in DemoFeatures.cpp can hold them.
 */
#include "game/devtools/demo/DemoMessages.h"

#include "engine/assets/Resources.h"
#include "game/foundation/events/EventID.h"
#include "game/ui/fades/UIFadeController.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"
#include "game/ui/messages/MessageDisplayPriority.h"

#include <array>

using namespace engine;
using namespace ui;
using foundation::EventBus;
using Keys = foundation::EventID::InGameMessage;

namespace devtools {

void ShowNextObjective(CanvasScreenControllerSO&) {
    static constexpr std::array objectives = {"PickUpPassengers", "GotoRestStop", "DropPassengers"};
    // Kept between calls, so that each call goes one objective further and begins again after the
    // third.
    static std::size_t next = 0;
    // Takes away the objective before this one. At next = 0 that is (0 + 3 - 1) % 3 = 2,
    // "DropPassengers"; adding the size first keeps the unsigned number from wrapping below 0. On
    // the very first call it disables one that this function hasn't shown yet.
    EventBus::Publish(Keys::Disable, objectives[(next + objectives.size() - 1) % objectives.size()]);
    EventBus::Publish(Keys::Show, objectives[next], MessageDisplayPriority::Medium);
    next = (next + 1) % objectives.size();
}

void ShowToasts(CanvasScreenControllerSO&) {
    EventBus::Publish(Keys::Show, "OpenDoor", MessageDisplayPriority::High);
    EventBus::Publish(Keys::Show, "CloseDoor", MessageDisplayPriority::High);
    EventBus::Publish(Keys::Show, "GotoRestStop", MessageDisplayPriority::Medium);
}

static void ShowNotification(std::string_view path, bool isPositive) {
    // The flag tells praise from warning; the asset at the path says which banner.
    GamePlayNotification::OnGamePlayNotification.Raise(Resources::Load<GamePlayerNotificationDataSO>(path), isPositive);
}

void ShowPraise(CanvasScreenControllerSO&) { ShowNotification("Ride/Notifications/SmoothRide", true); }

void ShowLowFuel(CanvasScreenControllerSO&) { ShowNotification("Ride/Notifications/LowFuel", false); }

void FadeToBlack(CanvasScreenControllerSO&) {
    Resources::Load<UIFadeInOutEvent>("Events/Fade")->RaiseEvent(UIFadeParams(0.5f, {}, {}));
}

} // namespace devtools
