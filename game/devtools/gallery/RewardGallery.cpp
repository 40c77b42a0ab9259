/*
 * Puts the game's messages, notices, badges and reward animations behind switches and buttons, so
 * that each can be set off by hand. RegisterRewardGallery hands over the screen table and the
 * scene; BuildScene makes the interface, and RewardGalleryStart opens the page once it starts.
 * Build makes three columns and OnInit fills them, so the column references must be set before
 * OnInit runs. From there the controls work through the event bus, the screen controller or the
 * badge data.
 */
#include "game/devtools/gallery/RewardGallery.h"

#include "engine/assets/Resources.h"
#include "game/career/player/PlayerData.h"
#include "game/career/topbar/DisplayCurrencyValue.h"
#include "game/career/topbar/TopBar.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/devtools/demo/DemoMessages.h"
#include "game/devtools/demo/DemoRewards.h"
#include "game/devtools/gallery/GalleryWindows.h"
#include "game/foundation/events/EventID.h"
#include "game/ui/Theme.h"
#include "game/ui/buttons/CanvasScreenIDToggler.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/messages/MessageSO.h"
#include "game/ui/messages/RideMessages.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/rewards/FlyAnimationController.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"

using namespace engine;
using namespace ui;
using career::ItemBuyValue;
using foundation::EventBus;
using Keys = foundation::EventID::InGameMessage;

namespace devtools {

COMPONENT_CODE(RewardGallery)

namespace {

constexpr ScreenName page{"Messages and rewards"};

// The name doubles as the key: the screen holders and each GetScreenController call with a name
// use galleryScreens.name, so they all reach the same controller.
const ScreenTable galleryScreens = {.name = "Gallery",
                                    .defaultScreen = page,
                                    .popUp = screens::popUp,
                                    .screens = {{page, &RewardGallery::Build, ScreenRow::never},
                                                {screens::rewards, &RewardCollectionCanvas::Build},
                                                {screens::popUp, &PopUpController::Build}}};

class RewardGalleryStart : public Component {
    COMPONENT(RewardGalleryStart, Component)

private:
    // Needs the top bar to be there, as the result of FindFirst is used at once. BuildScene
    // attaches this component before it adds the bar, so this work can't be done at the moment of
    // attaching.
    void WhenStarted() {
        OpenWallet();
        Scenes::FindFirst<career::TopBarMenu>()->SetMenuTitle(page.GetId(), true);
        GetScreenController(galleryScreens.name)->OpenScreen(page);
    }
};

COMPONENT_CODE(RewardGalleryStart)

// Both balances of the bar at once, from nothing to what the player has.
void CountBalances(CanvasScreenControllerSO& /*controller*/) {
    const auto player = career::PlayerData::Instance();
    career::TopBarMenu& bar = *Scenes::FindFirst<career::TopBarMenu>();
    // Each entry is currency, start and end: a player with 2000 cash and 5 gems gets one count
    // from 0 to 2000 and one from 0 to 5. The data has to be in place before Animate.
    bar.SetAnimationData({{{ItemBuyValue::Cash, 0, player->cash}, {ItemBuyValue::Gems, 0, player->gems}}});
    bar.Animate();
}

// With a place for a control at its end.
SceneObject& AddNamedRow(SceneObject& column, std::string text) {
    LinearLayout& row = AddRow(column, smallGap);
    row.GetObject().AddComponent<LayoutElement>().preferredSize.y = 84.0f;
    // The text takes the spare width of the row, which pushes whatever the caller adds next to the
    // far end.
    AddText(row.GetObject(), std::move(text)).GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    return row.GetObject();
}

void BuildScene(Scene& scene) {
    SceneObject& interface = scene.AddObject("Interface");
    interface.AddComponent<Canvas>();
    AddBackdrop(interface);
    AddScreenHolders(interface, galleryScreens.name);
    interface.AddComponent<RewardGalleryStart>();
    // One controller serves both the top bar and the ride messages, so the two follow the same
    // screens.
    const Ref<CanvasScreenControllerSO> controller = GetScreenController(galleryScreens.name);
    career::AddTopBar(scene, controller);
    ShowWithScreens(AddRideMessages(scene).AddComponent<CanvasGroup>(), controller, {page});
    AddFlyAnimations(scene);
}

} // namespace

void RewardGallery::Build(SceneObject& root) {
    RewardGallery& screen = root.AddComponent<RewardGallery>();
    SceneObject& windows = AddGalleryWindows(root, galleryMargin);
    screen.messages = &AddGalleryWindow(windows, "Messages", 1.1f);
    screen.notices = &AddGalleryWindow(windows, "Notices", 1.05f);
    screen.rewards = &AddGalleryWindow(windows, "Rewards", 0.95f);
}

// AddBadges comes after AddNotices because both append to the notices column: the milestone row
// ends up below the notice buttons.
void RewardGallery::OnInit() {
    CanvasScreen::OnInit();
    AddMessages();
    AddNotices();
    AddBadges();
    AddRewards();
}

// A switch for each: on while it holds.
void RewardGallery::AddMessages() {
    for (const Ref<MessageSO>& message : Resources::Load<MessageDatabase>("Ride/Messages")->allMessages) {
        Toggle& toggle = AddToggle(AddNamedRow(*messages, message->GetMessage(MessageType::Toast)));
        // The handler keeps a copy of the id alone, and Show and Disable carry that same id, so a
        // switch turns off just the message it turned on.
        toggle.OnChanged.Add(this, [id = message->messageId](bool isOn) {
            if (isOn) {
                EventBus::Publish(Keys::Show, id, MessageDisplayPriority::Medium);
            } else {
                EventBus::Publish(Keys::Disable, id);
            }
        });
    }
}

void RewardGallery::AddNotices() {
    // The three functions share one signature, so a single handler can serve them all.
    struct Notice {
        const char* name;
        ButtonKind look;
        void (*show)(CanvasScreenControllerSO& controller);
    };

    for (const Notice& notice :
         {Notice{"Praise", ButtonKind::Good, &ShowPraise}, Notice{"Low fuel", ButtonKind::Danger, &ShowLowFuel},
          Notice{"Black screen", ButtonKind::Dark, &FadeToBlack}}) {
        // The list of notices is a temporary that is gone after the loop. The handler therefore
        // copies the function pointer instead of holding on to the notice.
        AddButton(*notices, notice.name, notice.look).OnClicked.Add(this, [this, show = notice.show] {
            show(*GetScreenController());
        });
    }
}

void RewardGallery::AddBadges() {
    const auto data = Resources::Load<NotificationDataSO>("Badges/Milestones");
    SceneObject& row = AddRow(*notices, gap).GetObject();
    Button& more = AddButton(row, "Milestones", ButtonKind::Quiet, Icon::Trophy);
    const Ref<NotificationCardV2> badge = &AddNotificationCard(more.GetObject(), data);
    // Both buttons hold the same data and the same card. The data changes first and the card is
    // refreshed after it: a count of 2 becomes 3, then UpdateCard runs.
    more.OnClicked.Add(this, [data, badge] {
        data->SetCount(data->count + 1);
        badge->UpdateCard();
    });
    AddIconButton(row, Icon::Check).OnClicked.Add(this, [data, badge] {
        data->ClearData();
        badge->UpdateCard();
    });
}

void RewardGallery::AddRewards() {
    Button& earn = AddButton(*rewards, "Earn cash", ButtonKind::Good, Icon::Plus);
    // The handler outlives this method, so it holds a Ref to the button's object, which EarnCash
    // gets as its origin along with the amount of 1500.
    earn.OnClicked.Add(this, [origin = Ref<SceneObject>(&earn.GetObject())] { EarnCash(1500, origin); });
    // Makes a button for any function that takes the controller. CountBalances has an unused
    // parameter just to fit this signature. The controller is looked up at the click, not while
    // the page is being built.
    const auto add = [this](const char* name, Icon icon, void (*show)(CanvasScreenControllerSO&)) {
        AddButton(*rewards, name, ButtonKind::Quiet, icon).OnClicked.Add(this, [this, show] {
            show(*GetScreenController());
        });
    };
    add("Spend gems", Icon::Minus, &SpendGems);
    add("Count balances", Icon::Chart, &CountBalances);
    add("Find a key", Icon::Key, &FindKey);
    add("New city", Icon::Company, &ShowNewCity);
    add("Daily reward", Icon::Gift, &ShowDailyReward);
    // Cash is listed twice, as 45000 and 5000, next to 12 gems, so the price is tried with a
    // repeated currency as well as a mixed one.
    career::AddPrice(*rewards, colors::ink)
        .UpdateCurrencyValue({{45000, ItemBuyValue::Cash}, {5000, ItemBuyValue::Cash}, {12, ItemBuyValue::Gems}});
}

void RegisterRewardGallery() {
    RegisterScreens(galleryScreens);
    // Only the function is handed over; no object of the scene is made here.
    Scenes::Register({.buildIndex = 94, .name = "rewards", .build = BuildScene});
}

} // namespace devtools
