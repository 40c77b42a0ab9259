// The driver's hunger and sleep: when he is warned, what he pays, and what he gets for it.

#include "engine/core/Time.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/driver/PlayerParameterUI.h"
#include "game/facilities/rest/RestStopMenu.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"
#include "tests/game/ui/Player.h"

using namespace player;
using career::PlayerData;

namespace facilities {
namespace {

constexpr auto hungry = PlayerParameterType::Hungry;
constexpr auto sleep = PlayerParameterType::Sleep;

struct Wallet : career::CurrencyResolver {
    void InsufficientCash(int cashRequired, const std::string& /*actionLabel*/) override { missed += cashRequired; }
    int missed = 0;
};

class DriverNeeds : public testing::Test {
protected:
    DriverNeeds() {
        PlayerData::Load();
        Scenes::Register({.buildIndex = 909, .name = "driver", .build = [](Scene& scene) {
                              SceneObject& canvas = scene.AddObject("HUD");
                              canvas.AddComponent<Canvas>();
                              PlayerParameterUI::Add(canvas);
                              RestStopMenu::Add(scene);
                          }});
        Scenes::Load("driver");
        World::Step();
        needs = Scenes::FindFirst<PlayerParameter>();
        menu = Scenes::FindFirst<RestStopMenu>();
        needs->OnLessThanThirtyPercentPlayerParameter.Add(needs.Get(), [this] { ++warnings; });
        ui::GamePlayNotification::OnGamePlayNotification.Add(
            needs.Get(), [this](ui::GamePlayNotification::Data, bool) { ++complaints; });
    }
    ~DriverNeeds() override { World::Clear(); }

    static int GetCash() { return PlayerData::Instance()->cash; }
    static void SetCash(int cash) { PlayerData::Instance()->cash = cash; }
    float Get(PlayerParameterType type) const { return needs->GetAmount(type); }

    Wallet wallet;
    Ref<PlayerParameter> needs;
    Ref<RestStopMenu> menu;
    int warnings = 0;
    int complaints = 0;
};

TEST_F(DriverNeeds, GrowWhileTheRideRunsAndAreSpokenOfInTime) {
    World::StepFor(1);
    EXPECT_EQ(Get(hungry), 1.0f) << "before the ride";
    needs->Initialize(0.6f, wallet);
    Time::SetScale(0);
    World::StepFor(1);
    EXPECT_EQ(Get(hungry), 1.0f) << "in a pause";
    Time::SetScale(1);
    World::StepFor(10);
    EXPECT_NEAR(Get(hungry), 1.0f - 10 * 0.0015f, 0.001f);
    EXPECT_NEAR(Get(sleep), 0.6f - 10 * 0.001f, 0.001f);

    struct Case {
        float hunger;
        float rest;
        int warnings, complaints; // so far
    };
    for (const Case& each : {Case{0.32f, 1.0f, 0, 0},
                             {0.29f, 1.0f, 1, 0},
                             {0.24f, 1.0f, 1, 1},
                             {0.23f, 1.0f, 1, 1},
                             {0.14f, 1.0f, 1, 2},
                             {0.28f, 0.2f, 1, 2},
                             {0.9f, 0.14f, 1, 2}}) {
        SCOPED_TRACE(each.hunger);
        needs->SetAmount(hungry, each.hunger);
        needs->SetAmount(sleep, each.rest);
        World::Step();
        World::Step();
        EXPECT_EQ(warnings, each.warnings);
        EXPECT_EQ(complaints, each.complaints);
    }
    needs->FillPlayerParameter(hungry, 0.1f, false);
    World::Step();
    EXPECT_EQ(warnings, 2) << "he is still tired";
}

TEST_F(DriverNeeds, AreNotSpokenOfWhereHeCanEat) {
    needs->Initialize(1.0f, wallet);
    needs->SetOnBreak(true);
    needs->SetAmount(hungry, 0.24f);
    Wait(0.1);
    EXPECT_EQ(complaints, 0);
    needs->SetOnBreak(false);
    needs->SetAmount(hungry, 0.14f);
    Wait(0.1);
    EXPECT_EQ(complaints, 1) << "he has left, and is still hungry";
}

TEST_F(DriverNeeds, LeadToARestStopByAKeyAsLongAsTheyAreShown) {
    int requests = 0;
    needs->playerParameterUI->OnGetToNearestRestStop.Add([&requests] { ++requests; });
    for (const int expected : {1, 1, 2}) {
        Press(Key::Q);
        EXPECT_EQ(requests, expected);
        needs->playerParameterUI->OpenPlayerParameter(); // folds them away, and shows them again
    }
}

TEST_F(DriverNeeds, AnEmptyOneIsFilledForWhatItCostsOrForALittleWhile) {
    needs->Initialize(1.0f, wallet);
    const auto starve = [this](int cash) {
        SetCash(cash);
        needs->SetAmount(hungry, 0.0f);
        Wait(0.1);
        EXPECT_TRUE(Sees("Eat"));
    };
    starve(99);
    EXPECT_FALSE(needs->playerParameterUI->_fillWithCashButton->IsInteractable());
    TapIcon("Close");
    EXPECT_NEAR(Get(hungry), 0.05f, 0.002f);
    EXPECT_EQ(GetCash(), 99);

    starve(250);
    TapTwice("100");
    EXPECT_GT(Get(hungry), 0.99f);
    EXPECT_EQ(GetCash(), 150);
    EXPECT_FALSE(needs->playerParameterUI->IsPopUpOpen());

    starve(100);
    SetCash(20); // a fine, meanwhile
    Tap("100");
    EXPECT_EQ(wallet.missed, 100);
    EXPECT_EQ(GetCash(), 20);
    EXPECT_EQ(Get(hungry), 0.0f);
    EXPECT_TRUE(needs->playerParameterUI->IsPopUpOpen()) << "no way out";
}

// The pad's lower button, which opens a drawer, leads him to the card once he has noticed it; the right one says no to
// it.
TEST_F(DriverNeeds, NoButtonThatDrivesTheBusPaysForAnEmptyOne) {
    needs->Initialize(1.0f, wallet);
    Button& drawer = ui::AddIconButton(*needs->GetObject().GetParent(), ui::Icon::Menu, ui::ButtonKind::Dark);
    drawer.GetComponent<RectTransform>()->Place({1, 0}, {}, {88, 88});
    ui::AnswerKeys(drawer, Key::Tab, GamepadButton::Down);
    int opened = 0;
    drawer.OnClicked.Add(needs.Get(), [&opened] { ++opened; });
    const auto press = [](GamepadButton button) {
        Input::InjectButton(button, true);
        Wait(0.1);
        Input::InjectButton(button, false);
        Wait(0.1);
    };
    ui::CommonPopup::Create();
    SetCash(150);
    Input::InjectGamepad(true);
    needs->SetAmount(hungry, 0.0f);
    Wait(0.1);
    press(GamepadButton::East);
    EXPECT_NEAR(Get(hungry), 0.05f, 0.01f);
    needs->SetAmount(hungry, 0.0f);
    Wait(0.1);
    press(GamepadButton::Down);
    EXPECT_EQ(opened, 1) << "the card has only just come";
    Wait(1.0);
    press(GamepadButton::Down);
    Wait(0.5);
    press(GamepadButton::South); // too many
    EXPECT_EQ(GetCash(), 150);
    EXPECT_TRUE(needs->playerParameterUI->IsPopUpOpen()) << "he is still hungry";
    press(GamepadButton::Down);
    press(GamepadButton::South);
    EXPECT_EQ(GetCash(), 150) << "he is asked first";
    Wait();
    press(GamepadButton::West);
    EXPECT_NEAR(Get(hungry), 1.0f, 0.01f);
    EXPECT_EQ(GetCash(), 50);
    press(GamepadButton::Down);
    EXPECT_EQ(opened, 2);
    Input::InjectGamepad(false);

    SetCash(150);
    needs->SetAmount(hungry, 0.0f);
    Wait(1.2);
    Press(Key::R);
    Wait(0.5);
    Press(Key::Enter);
    EXPECT_EQ(GetCash(), 150);
    EXPECT_TRUE(needs->playerParameterUI->IsPopUpOpen());
    Press(Key::Down);
    Press(Key::Enter);
    Press(Key::R);
    EXPECT_EQ(GetCash(), 50);
}

TEST_F(DriverNeeds, AMealIsPaidOnceAndEatenAtOnce) {
    SetCash(200);
    needs->Initialize(0.25f, wallet);
    needs->SetAmount(hungry, 0.3f);
    std::vector<float> levels;
    menu->_foodMenu->OnEatButtonClicked.Add(needs.Get(), [&](float level) { levels.push_back(level); });
    menu->Initialize(*needs, wallet);
    Wait();
    Tap("Eat");
    FoodMenu& food = *menu->_foodMenu;
    EXPECT_FALSE(food._buyButton->IsInteractable()) << "nothing chosen";
    const auto press = [](const Ref<Button>& button) {
        Input::InjectTap(GetMiddle(*button));
        Wait(0.1);
    };
    press(food._foodCards[1].addButton);
    press(food._foodCards[0].addButton);
    press(food._foodCards[0].addButton);
    press(food._foodCards[0].reduceButton);
    press(food._foodCards[2].addButton);
    EXPECT_EQ(food.GetTotalAmount(), 60 + 40 + 50);
    press(food._foodCards[3].addButton); // he is full
    EXPECT_EQ(food.GetTotalAmount(), 150);
    EXPECT_TRUE(Sees("That fills you up")) << "messages wait until the paper has gone";
    TapTwice(*food._buyButton);
    ASSERT_EQ(levels.size(), 1);
    EXPECT_EQ(levels[0], 1.0f);
    EXPECT_EQ(GetCash(), 50);
    Wait(3);
    EXPECT_TRUE(Sees("Your break"));

    Tap("Eat");
    press(food._foodCards[5].addButton);
    EXPECT_EQ(food.GetTotalAmount(), 150);
    EXPECT_FALSE(food._buyButton->IsInteractable()) << "too dear";
    press(food._foodCards[5].reduceButton);

    SetCash(40); // by keys he isn't asked for what he has just put together
    needs->SetAmount(hungry, 0.3f);
    press(food._foodCards[0].addButton);
    for (const Key key : {Key::Down, Key::Down, Key::Down, Key::Down, Key::Down, Key::Down, Key::Left}) {
        EXPECT_NE(ui::FocusArea::GetFocus().Get(), food._buyButton.Get()) << "the free meal is what lies below him";
        Press(key);
        Wait(0.1);
    }
    Press(Key::Enter);
    EXPECT_EQ(GetCash(), 0);
    EXPECT_EQ(levels.size(), 2);
    Wait(3);
    Tap("Eat");

    TapIcon("Close");
    TapIcon("Close");
    EXPECT_FALSE(menu->IsOpen());
    Tap("Your break"); // he has changed his mind
    EXPECT_TRUE(Sees("Eat"));
    TapIcon("Close");
    menu->Close(); // the bus has left
    EXPECT_FALSE(Sees("Your break"));
}

TEST_F(DriverNeeds, SleepCostsByTheHourAndIsRemembered) {
    SetCash(100);
    PlayerData::Instance()->sleepinessAmount = 0.4f;
    needs->Initialize(0.25f, wallet);
    int nights = 0;
    menu->OnSleepWithoutAd.Add(needs.Get(), [&](float level) {
        ++nights;
        needs->FillPlayerParameter(sleep, level - Get(sleep), false);
    });
    menu->Initialize(*needs, wallet);
    Wait();
    Tap("Sleep");
    EXPECT_TRUE(menu->_sleepWithoutAdButton->IsInteractable()) << "it begins with more than he can pay";
    EXPECT_GT(menu->_sleepSlider->GetValue(), 0.4f);
    PressBack();
    SetCash(300);
    Tap("Sleep");
    EXPECT_TRUE(Sees("100 %")) << "a full night";
    menu->_sleepSlider->SetValue(0.0f);
    EXPECT_FALSE(menu->_sleepWithoutAdButton->IsInteractable());
    menu->_sleepSlider->SetValue(0.5f);
    Wait(0.1);
    EXPECT_TRUE(Sees("3h 00m"));
    EXPECT_TRUE(Sees("75 %"));
    TapTwice("105");
    EXPECT_EQ(nights, 1);
    EXPECT_EQ(GetCash(), 195);
    EXPECT_NEAR(Get(sleep), 0.75f, 0.01f);
    EXPECT_NEAR(PlayerData::Instance()->sleepinessAmount, 0.9f, 0.01f);
    menu->Close(); // the bus leaves while he still yawns
    Wait(3);
    EXPECT_FALSE(Sees("Your break"));
    menu->Initialize(*needs, wallet);
    Wait();
    EXPECT_TRUE(Sees("Your break"));

    needs->SetAmount(sleep, 0.998f);
    Tap("Sleep");
    EXPECT_FALSE(menu->_sleepWithoutAdButton->IsInteractable()) << "no minute is missing";
}

TEST_F(DriverNeeds, WhoeverAsksForSleepByKeysIsntLedOnToTheTrip) {
    SceneObject& boarding = Scenes::GetActive().AddObject("Boarding");
    boarding.AddComponent<Canvas>().order = 1;
    boarding.AddComponent<ui::FocusArea>();
    Button& start = ui::AddButton(boarding, "Start trip", ui::ButtonKind::Primary);
    start.GetComponent<RectTransform>()->Place({1, 0}, {-50, 50}, {300, 90});
    ui::AddMenuKey(start, ui::MenuKey::Yes);
    int trips = 0, nights = 0;
    start.OnClicked.Add(&start, [&trips] { ++trips; });
    menu->OnSleepWithoutAd.Add(needs.Get(), [&nights](float) { ++nights; });
    ui::CommonPopup::Create();
    SetCash(0);
    needs->Initialize(0.25f, wallet);
    menu->Initialize(*needs, wallet);
    Wait();
    const auto press = [](Key key) {
        Input::InjectKey(key, true);
        Wait(0.1);
        Input::InjectKey(key, false);
        Wait(2);
    };
    press(Key::Left);
    while (ui::FocusArea::GetFocus()->GetComponentInChildren<Label>()->GetText() != "Sleep") {
        const Ref<Selectable> last = ui::FocusArea::GetFocus();
        press(Key::Left);
        ASSERT_NE(ui::FocusArea::GetFocus(), last);
    }
    press(Key::Enter);
    EXPECT_EQ(ui::FocusArea::GetFocus().Get(), menu->_sleepSlider.Get());
    press(Key::Enter);
    EXPECT_EQ(ui::FocusArea::GetFocus().Get(), menu->_sleepSlider.Get()) << "he can't pay";
    press(Key::Escape);
    SetCash(500);
    press(Key::Enter);
    press(Key::Enter);
    EXPECT_EQ(nights, 0);
    Press(Key::Enter);
    EXPECT_EQ(nights, 1);
    for (int i = 0; i < 3; ++i) { // while he falls asleep
        Press(Key::Enter);
    }
    EXPECT_EQ(trips, 0);
}

TEST_F(DriverNeeds, ABreakIsTakenUpAgainAsLongAsTheBusStandsThere) {
    needs->Initialize(0.25f, wallet);
    menu->Initialize(*needs, wallet);
    Wait();
    PressBack();
    EXPECT_FALSE(menu->IsOpen());
    EXPECT_FALSE(Sees("Eat"));
    Tap("Your break");
    EXPECT_TRUE(menu->IsOpen());
    EXPECT_TRUE(Sees("Eat"));
    PressBack();
    menu->Close(); // it drives off
    EXPECT_FALSE(Sees("Your break"));
}

} // namespace
} // namespace facilities
