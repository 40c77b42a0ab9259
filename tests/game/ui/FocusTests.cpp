// Menus without fingers: the ring that arrows and the gamepad move.

#include "engine/core/StoredSettings.h"
#include "engine/device/Window.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusWays.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/popups/Dialog.h"
#include "game/ui/ride/RideParts.h"
#include "tests/game/ui/Player.h"

using namespace engine;
using namespace ui;

namespace {

class Focus : public testing::Test {
protected:
    Focus() {
        Window::SetSize(1920, 1080);
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
        screen = &canvas->AddChild("Screen");
        screen->AddComponent<RectTransform>().Stretch();
        screen->AddComponent<FocusArea>();
    }

    ~Focus() override {
        Window::SetSize(1280, 720);
        World::Clear();
    }

    // Says its name when it is pressed.
    Button& Add(SceneObject& parent, const std::string& name) {
        Button& button = AddButton(parent, name);
        button.OnClicked.Add(&button, [this, name] { pressed += name + " "; });
        return button;
    }

    Button& Sell(SceneObject& parent, const std::string& name, const Cost& cost) {
        Button& button = Add(parent, name);
        SetOffer(button, name, cost);
        return button;
    }

    static void Press(Key key) {
        Input::InjectKey(key, true);
        player::Wait(0.05);
        Input::InjectKey(key, false);
        player::Wait(0.05);
    }

    static void Press(GamepadButton button) {
        Input::InjectGamepad(true);
        Input::InjectButton(button, true);
        player::Wait(0.05);
        Input::InjectButton(button, false);
        player::Wait(0.05);
    }

    SceneObject* canvas;
    SceneObject* screen;
    std::string pressed;
};

} // namespace

TEST_F(Focus, ArrowsMoveItAndEnterPresses) {
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    SceneObject& upper = AddRow(rows.GetObject()).GetObject();
    SceneObject& lower = AddRow(rows.GetObject()).GetObject();
    Add(upper, "A");
    Add(upper, "B").SetInteractable(false);
    Add(upper, "C");
    Add(lower, "D");
    AddMenuKey(Add(lower, "Next"), MenuKey::Yes);
    Input::InjectTap({5, 5});
    player::Wait();
    EXPECT_FALSE(FocusArea::TakesKeys()); // fingers need no ring

    Press(Key::Enter);
    EXPECT_EQ(pressed, "") << "it has pressed what nobody saw marked";
    EXPECT_TRUE(FocusArea::TakesKeys());
    player::Wait();
    Press(Key::Enter);
    Press(Key::Left);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Next D ");
    Press(GamepadButton::Up);
    Press(GamepadButton::South);
    Press(GamepadButton::Right); // past what can't be used
    Press(GamepadButton::South);
    EXPECT_EQ(pressed, "Next D A C ");

    // What lies over it has the keys until it is gone.
    SceneObject& cover = canvas->AddChild("Cover");
    cover.AddComponent<RectTransform>().Stretch();
    const Dialog dialog = AddDialog(cover, 600);
    AddMenuKey(Add(dialog.window, "OK"), MenuKey::Yes);
    player::Wait();
    Press(Key::Enter);
    Press(Key::Up);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Next D A C OK OK ");
    cover.Destroy();
    for (int i = 0; i < 5; ++i) {
        Press(Key::Enter);
        player::Wait(0.2);
    }
    EXPECT_EQ(pressed, "Next D A C OK OK ") << "what was pressed to get through it went on";
    player::Wait();
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Next D A C OK OK C ") << "it doesn't return to where it was";

    player::Wait(6);
    Input::InjectTap({5, 5});
    player::Wait();
    EXPECT_FALSE(FocusArea::TakesKeys());
}

TEST_F(Focus, TheOnlyWayOnIsTakenAsSoonAsItWasSeen) {
    Press(Key::LeftShift);
    AddMenuKey(Add(*screen, "OK"), MenuKey::Yes);
    player::Wait(0.1);
    Press(Key::Enter); // the second half of a double tap
    player::Wait(0.13);
    EXPECT_EQ(pressed, "");
    Press(Key::Enter);
    player::Wait(0.2);
    EXPECT_EQ(pressed, "OK ");

    Press(GamepadButton::RightShoulder);
    screen->SetActive(false);
    player::Wait();
    screen->GetComponent<FocusArea>()->kind = AreaKind::OverRoad; // beside the road
    screen->SetActive(true);
    player::Wait(0.5);
    Press(GamepadButton::South); // for the handbrake
    player::Wait(2);
    EXPECT_EQ(pressed, "OK ");
    Press(GamepadButton::South);
    EXPECT_EQ(pressed, "OK OK ");
}

TEST_F(Focus, ItGoesNeitherAsideToWhatLiesAboveNorOffTheScreen) {
    const auto place = [this](const std::string& name, Vector2 position, Vector2 size) -> Button& {
        Button& button = Add(*screen, name);
        button.GetComponent<RectTransform>()->Place({0, 0}, position, size);
        return button;
    };
    AddMenuKey(place("Below", {100, -300}, {300, 100}), MenuKey::Yes); // a menu that only comes in
    Press(Key::LeftShift);
    EXPECT_FALSE(FocusArea::TakesKeys());

    place("Tab", {300, 800}, {200, 100});
    AddMenuKey(place("Card", {100, 500}, {1000, 200}), MenuKey::Yes);
    player::Wait();
    Press(Key::LeftShift);
    player::Wait();
    Press(Key::Left);
    Press(Key::Enter);
    player::Wait();
    Press(Key::Up);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Card Tab ");
}

TEST_F(Focus, ItStaysInItsRowWhereNothingElseStandsThere) {
    const auto place = [this](const std::string& name, Vector2 position) {
        Add(*screen, name).GetComponent<RectTransform>()->Place({0, 0}, position, {120, 120});
    };
    place("Wheel", {100, 500});
    place("More", {250, 500});
    place("Settings", {550, 750}); // another row
    Press(Key::LeftShift);
    player::Wait();
    Press(Key::Down);
    Press(Key::Right);
    Press(Key::Right);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "More ");

    Press(Key::Up);
    place("Map", {300, 100});
    place("Savings", {900, 300}); // nothing stands beside it
    player::Wait();
    Press(Key::Down);
    Press(Key::Down);
    Press(Key::Right);
    Press(Key::Enter);
    Press(Key::Left);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "More Savings Map ");
}

// Its yellow button, for whoever has used nothing else yet; but no price.
TEST_F(Focus, TheFirstKeyOfAllPressesWhatThePageIsFor) {
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    Add(rows.GetObject(), "Terms");
    Button& agree = Add(rows.GetObject(), "Agree");
    AddMenuKey(agree, MenuKey::Yes);
    player::Wait();
    Press(GamepadButton::South);
    EXPECT_EQ(pressed, "Agree ");
}

TEST_F(Focus, WhoHasWrittenANameGoesOnToWhatItIsFor) {
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    InputField& name = AddInputField(rows.GetObject(), "Name");
    name.SetText("Anand");
    Add(rows.GetObject(), "Another face");
    AddMenuKey(Add(rows.GetObject(), "Create"), MenuKey::Yes);
    Press(Key::LeftShift);
    player::Wait();
    Press(Key::Up);
    Press(Key::Up);
    Input::InjectText("Priya"); // without another key before it
    player::Wait(0.05);
    EXPECT_TRUE(Input::isTyping);
    EXPECT_EQ(name.GetText(), "Priya");
    Press(Key::Enter);
    player::Wait();
    Press(Key::Down); // without a look, as from the field
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Another face ");
    Press(Key::Up);
    Press(Key::Enter);
    Press(Key::Enter);
    player::Wait();
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Another face Create ");
}

// His first key is the first letter, and two Enters are all that he needs besides.
TEST_F(Focus, APageThatAsksForANameTakesItFromAnywhere) {
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    InputField& name = AddInputField(rows.GetObject(), "Name");
    name.SetText("Anand");
    screen->GetComponent<FocusArea>()->named = &name;
    Add(rows.GetObject(), "Another face");
    AddMenuKey(Add(rows.GetObject(), "Create"), MenuKey::Yes);
    Input::InjectTap({5.0f, 5.0f}); // he came there with the mouse
    player::Wait();
    Input::InjectKey(Key::P, true);
    Input::InjectText("P");
    Input::InjectKey(Key::P, false); // over before a slow frame sees it held
    player::Wait(0.05);
    Input::InjectText("riya");
    player::Wait(0.05);
    EXPECT_EQ(name.GetText(), "Priya");
    Input::InjectTap({5.0f, 5.0f});
    player::Wait();
    Input::InjectText("प्रिया"); // from a keyboard whose keys have no names here
    player::Wait(0.05);
    EXPECT_EQ(name.GetText(), "प्रिया");
    for (int i = 0; i < 2; ++i) {
        Input::InjectKey(Key::Enter, true);
        Input::InjectKey(Key::Enter, false); // over before a slow frame sees it held
        player::Wait(0.5);
    }
    EXPECT_EQ(pressed, "Create ");
}

// As at a rest stop, once all passengers are back.
TEST_F(Focus, ItGoesToTheYellowButtonThatHasComeWhileSomethingCoveredThePage) {
    SceneObject& row = AddRow(*screen).GetObject();
    Add(row, "Eat");
    Add(row, "Sleep");
    Button& start = Add(row, "Start trip");
    Button& name = Add(row, "Name your bus");
    for (Button* yellow : {&start, &name}) {
        AddMenuKey(*yellow, MenuKey::Yes);
        yellow->GetObject().SetActive(false);
    }
    Press(Key::LeftShift);
    player::Wait();
    Press(Key::Right);
    for (const Button* yellow : std::initializer_list<const Button*>{nullptr, &start, &name}) {
        SceneObject& cover = canvas->AddChild("Cover");
        cover.AddComponent<RectTransform>().Stretch();
        AddMenuKey(Add(AddDialog(cover, 600).window, "Collect"), MenuKey::Yes);
        player::Wait();
        start.GetObject().SetActive(yellow == &start);
        name.GetObject().SetActive(yellow == &name);
        cover.Destroy();
        player::Wait(1.0);
        Press(Key::Enter);
        Press(Key::Left); // back onto the others
    }
    EXPECT_EQ(pressed, "Sleep Start trip Name your bus ");
}

TEST_F(Focus, ASecondPressIsNotForWhereItWentByItself) {
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    Button& claim = Add(rows.GetObject(), "Claim");
    Add(rows.GetObject(), "Go");
    claim.OnClicked.Add(&claim, [&claim] { claim.GetObject().SetActive(false); });
    Press(Key::LeftShift); // brings the ring
    player::Wait();
    Press(Key::Enter);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Claim ");
    player::Wait();
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Claim Go ");
}

TEST_F(Focus, ItStaysOnAnAmountThatIsAtItsEnd) {
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    std::vector<Ref<Button>> more;
    for (const std::string dish : {"tea", "rice"}) {
        SceneObject& row = AddRow(rows.GetObject()).GetObject();
        Add(row, "Less " + dish);
        more.emplace_back(&Add(row, "More " + dish));
    }
    more[1]->OnClicked.Add(screen, [&more] { // he is full
        more[0]->SetInteractable(false);
        more[1]->SetInteractable(false);
    });
    Press(Key::LeftShift);
    player::Wait();
    Press(Key::Down);
    Press(Key::Right);
    Press(Key::Enter);
    player::Wait();
    Press(Key::Enter);
    EXPECT_EQ(pressed, "More rice ");
    Press(Key::Left);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "More rice Less rice ");
}

TEST_F(Focus, ThePageThatWasWaitedForTakesTheFirstPressAndASkippedOneIsReadFirst) {
    Button& skip = Add(*screen, "Skip");
    skip.GetComponent<RectTransform>()->Stretch();
    Press(Key::LeftShift);
    for (const bool isSkipped : {false, true}) {
        pressed.clear();
        skip.GetObject().SetActive(true);
        player::Wait(2);
        if (isSkipped) {
            Press(Key::Enter);
        }
        skip.GetObject().SetActive(false);
        Button& twice = Add(*screen, "Double");
        twice.GetComponent<RectTransform>()->Place({0, 0}, {100, 300}, {400, 100});
        Button& collect = Add(*screen, "Collect");
        collect.GetComponent<RectTransform>()->Place({0, 0}, {100, 100}, {400, 100});
        AddMenuKey(collect, MenuKey::Yes);
        player::Wait(0.1);
        EXPECT_EQ(FocusArea::IsMarked(), !isSkipped);
        Press(Key::Enter);
        EXPECT_EQ(pressed, isSkipped ? "Skip " : "Collect ");
        twice.GetObject().Destroy();
        collect.GetObject().Destroy();
    }
}

TEST_F(Focus, WhoPressesThroughATalkChoosesNothingOnThePageThatComesAfterIt) {
    Button& cover = Add(*screen, "Skip");
    cover.GetComponent<RectTransform>()->Stretch();
    Button& next = Add(*screen, "Continue");
    next.GetComponent<RectTransform>()->Place({0, 0}, {100, 100}, {400, 100});
    AddMenuKey(next, MenuKey::Yes);
    Press(Key::LeftShift);
    player::Wait(2);
    Press(Key::Up);
    EXPECT_EQ(FocusArea::GetFocus().Get(), &next) << "nobody would see the ring on the cover";
    Press(Key::Enter);
    next.GetObject().SetActive(false); // the cover is there a moment longer
    player::Wait(0.1);
    cover.GetObject().SetActive(false);
    Button& create = Add(*screen, "Create");
    create.GetComponent<RectTransform>()->Place({0, 0}, {100, 100}, {400, 100});
    AddMenuKey(create, MenuKey::Yes);
    Add(*screen, "Another name").GetComponent<RectTransform>()->Place({0, 0}, {100, 300}, {400, 100});
    for (int i = 0; i < 4; ++i) {
        player::Wait(0.6);
        Press(Key::Enter);
    }
    EXPECT_EQ(pressed, "Continue ");
    player::Wait(1.2);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Continue Create ");
}

TEST_F(Focus, WhoHasTakenTheLastGiftGoesOutWithTheNextPressButNotFromThePageThatComesAfterIt) {
    SceneObject& next = canvas->AddChild("Next");
    next.AddComponent<RectTransform>().Stretch();
    next.AddComponent<FocusArea>();
    next.SetActive(false);
    Press(Key::LeftShift);
    for (const bool isNextPage : {false, true}) {
        pressed.clear();
        Button& claim = Add(*screen, "Claim");
        AddMenuKey(claim, MenuKey::Yes);
        claim.OnClicked.Add(&claim, [&claim] { claim.GetObject().SetActive(false); });
        player::Wait(2);
        Press(Key::Enter);
        next.SetActive(isNextPage);
        screen->SetActive(!isNextPage);
        Button& back = Add(isNextPage ? next : *screen, "Back");
        AddMenuKey(back, MenuKey::No);
        for (int i = 0; i < 2; ++i) {
            player::Wait(0.5);
            Press(Key::Enter);
        }
        EXPECT_EQ(pressed, isNextPage ? "Claim " : "Claim Back Back ");
        claim.GetObject().Destroy();
        back.GetObject().Destroy();
    }
}

// The driver of a bus presses keys all the time, and its handbrake is the pad's south button.
TEST_F(Focus, WhatWasPressedForTheRoadBuysNothing) {
    screen->SetActive(false);
    SceneObject& row = AddRow(*screen).GetObject();
    AddMenuKey(Add(row, "Pay"), MenuKey::Yes);
    AddMenuKey(Add(row, "Film"), MenuKey::Second);
    Press(GamepadButton::RightShoulder);
    screen->SetActive(true);
    Press(GamepadButton::South);
    Press(GamepadButton::West);
    EXPECT_EQ(pressed, "");
    player::Wait();
    Press(GamepadButton::West);
    Press(GamepadButton::South);
    EXPECT_EQ(pressed, "Film Pay ");

    screen->SetActive(false);
    player::Wait();
    screen->GetComponent<FocusArea>()->kind = AreaKind::OverRoad; // as the bus halts, which needs its handbrake then
    screen->SetActive(true);
    player::Wait(1);
    Press(GamepadButton::South);
    EXPECT_EQ(pressed, "Film Pay ");
    player::Wait(1);
    Press(GamepadButton::South);
    EXPECT_EQ(pressed, "Film Pay Pay ");

    row.SetActive(false); // the work that he has paid for
    player::Wait(3);
    AddMenuKey(Add(*screen, "Take your bus"), MenuKey::Yes);
    player::Wait(0.5);
    Press(GamepadButton::South);
    EXPECT_EQ(pressed, "Film Pay Pay Take your bus ") << "he has waited for it";
}

// With the drawer of the HUD open, all that lies over the road is meant; with a paper, that alone.
TEST_F(Focus, APaperDoesNotLeadOntoTheHud) {
    Add(*screen, "Eat").GetComponent<RectTransform>()->Place({0, 0}, {100, 600}, {300, 100});
    SceneObject& hud = canvas->AddChild("Hud");
    hud.AddComponent<RectTransform>().Stretch();
    hud.AddComponent<FocusArea>().kind = AreaKind::Aside;
    Add(hud, "Blinker").GetComponent<RectTransform>()->Place({0, 0}, {100, 100}, {300, 100});
    Press(GamepadButton::RightShoulder);
    for (const bool isDrawer : {false, true}) {
        screen->GetComponent<FocusArea>()->kind = isDrawer ? AreaKind::Drawer : AreaKind::OverRoad;
        player::Wait(2);
        Press(GamepadButton::Down);
        Press(GamepadButton::South);
    }
    EXPECT_EQ(pressed, "Eat Blinker ");
}

// A calm player who only presses Enter keeps what he has.
TEST_F(Focus, ItGoesToNoPriceByItselfAndStaysOnOneThatAsksFromThenOn) {
    CommonPopup::Create();
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    AddMenuKey(Sell(rows.GetObject(), "Next level", {Icon::Gem, 20}), MenuKey::Yes);
    Add(rows.GetObject(), "Drive");
    AddButton(rows.GetObject(), "Free", ButtonKind::Info, Icon::Ad);
    Press(Key::LeftShift);
    player::Wait();
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Drive ");
    Press(Key::Up);
    player::Wait();
    pressed.clear();
    for (const bool isAsked : {false, true, false, true}) { // the second press, and after his No once more
        Press(Key::Enter);
        player::Wait();
        EXPECT_EQ(player::Sees("Yes"), isAsked);
    }
    EXPECT_EQ(pressed, "Next level ") << "he has paid twice";
    Press(Key::R);
    player::Wait();
    Press(Key::Down);
    Press(Key::Up);
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Next level Next level Next level ") << "he has gone there again";
}

TEST_F(Focus, ItIsThereAtOnceForWhomItWasThereLastTime) {
    Add(*screen, "Drive");
    player::Wait(0.5);
    EXPECT_FALSE(FocusArea::GetFocus()) << "he may hold a mouse";
    Input::InjectGamepad(true);
    player::Wait(0.5);
    EXPECT_TRUE(FocusArea::GetFocus()) << "a newcomer with a gamepad sees nothing to press";
    Input::InjectGamepad(false);
    StoredSettings::SetInt("LastHands", static_cast<int>(Hands::Keys));
    player::Wait(0.5);
    ASSERT_TRUE(FocusArea::GetFocus());
    Press(Key::Enter);
    EXPECT_EQ(pressed, "Drive ");
    EXPECT_EQ(StoredSettings::GetInt("LastHands"), static_cast<int>(Hands::Keys));
}

TEST_F(Focus, APriceThatIsOnlyWrittenIsNamed) {
    AddButton(*screen, "Repair  <sprite name=Cash> 900").GetObject().SetName("Repair");
    EXPECT_EQ(FindOutOfFocus().size(), 1u) << "nobody would be asked";
    SetOffer(*screen->GetComponentInChildren<Button>(), "Repair", Cost{Icon::Cash, 900});
    EXPECT_TRUE(FindOutOfFocus().empty());
}

// He presses the same keys to drive: twice by habit pays nothing, and whoever means it presses one more.
TEST_F(Focus, BesideTheRoadAPriceAsksEverybody) {
    CommonPopup::Create();
    screen->GetComponent<FocusArea>()->kind = AreaKind::OverRoad;
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    Add(rows.GetObject(), "Close");
    Sell(rows.GetObject(), "Wash", {Icon::Cash, 1300});
    CanvasGroup& paper = screen->AddComponent<CanvasGroup>();
    const auto play = [&](auto down, auto enter, auto pay) {
        pressed.clear();
        Press(down); // brings the ring
        player::Wait(2);
        Press(down);
        for (int i = 0; i < 2; ++i) {
            Press(enter);
            player::Wait();
        }
        EXPECT_EQ(pressed, "");
        EXPECT_FALSE(player::Sees("Yes")) << "he has said no";
        Press(down);
        Press(enter);
        player::Wait();
        paper.Show(false); // as a ride hides its papers behind a question
        Press(pay);
        paper.Show(true);
        player::Wait(0.1);
        EXPECT_EQ(pressed, "Wash ");
    };
    play(Key::Down, Key::Enter, Key::R);
    play(GamepadButton::Down, GamepadButton::South, GamepadButton::West);
    Input::InjectGamepad(false);

    screen->SetActive(false);
    player::Wait();
    Button& close = Add(*screen, "X");
    close.GetComponent<RectTransform>()->Place({0, 0}, {300, 600}, {100, 100});
    AddMenuKey(close, MenuKey::No);
    rows.GetObject().Destroy();
    Button& dear = Sell(*screen, "Wash", {Icon::Cash, 7400});
    dear.GetComponent<RectTransform>()->Place({0, 0}, {300, 300}, {400, 100});
    AddMenuKey(dear, MenuKey::Yes);
    dear.SetInteractable(false);
    Sell(*screen, "Free", Cost::Film()).GetComponent<RectTransform>()->Place({0, 0}, {800, 300}, {400, 100});
    screen->SetActive(true);
    player::Wait();
    EXPECT_EQ(FocusArea::GetFocus().Get(), &close) << "more than he has got";
}

// It waits on the X, beside which there is nothing.
TEST_F(Focus, WhereAllIsToBePaidTheFirstArrowLeadsToIt) {
    constexpr const char* toll = "Pay";
    constexpr const char* film = "Free";
    struct Case {
        GamepadButton arrow;
        std::string pressed;
    };
    for (const Case& each : {Case{GamepadButton::Left, toll}, Case{GamepadButton::Right, film},
                             Case{GamepadButton::Down, toll}, Case{GamepadButton::Up, "X"}}) {
        SceneObject& paper = canvas->AddChild("Paper");
        paper.AddComponent<RectTransform>().Stretch();
        paper.AddComponent<FocusArea>().kind = AreaKind::OverRoad;
        const auto add = [&](const char* name, Vector2 place) -> Button& {
            Button& button = Add(paper, name);
            button.GetComponent<RectTransform>()->Place({0, 0}, place, {200, 100});
            return button;
        };
        AddMenuKey(add("X", {700, 600}), MenuKey::No);
        Button& price = add(toll, {300, 300});
        SetOffer(price, toll, Cost{Icon::Cash, 300});
        SetPayment(price, Payment::AtOnce);
        AddMenuKey(price, MenuKey::Yes);
        const KeyCap& cap = *price.GetComponentInChildren<KeyCap>();
        const auto getCap = [&cap] {
            const bool isSeen = cap.label->GetObject().IsActive() && GroupState::At(cap.GetObject()).alpha > 0.0f;
            return isSeen ? cap.label->GetText() : "";
        };
        SetOffer(add(film, {600, 300}), film, Cost::Film());
        pressed.clear();
        Press(GamepadButton::LeftStick); // he holds it
        player::Wait(0.5);
        EXPECT_EQ(getCap(), "↓") << "how he gets to it, also while a press would do nothing yet";
        player::Wait(1.5);
        Press(each.arrow);
        player::Wait(2);
        EXPECT_EQ(getCap(), each.pressed == toll ? "A" : "");
        Press(GamepadButton::South);
        EXPECT_EQ(pressed, each.pressed + " ");
        paper.Destroy();
        player::Wait(2);
    }
}

TEST_F(Focus, AnAdvertisementBeginsWithoutAQuestion) {
    CommonPopup::Create();
    LinearLayout& rows = AddColumn(*screen);
    rows.GetComponent<RectTransform>()->Stretch();
    Sell(rows.GetObject(), "Free", Cost::Film());
    for (const bool isByRoad : {false, true}) {
        screen->GetComponent<FocusArea>()->kind = isByRoad ? AreaKind::OverRoad : AreaKind::Menu;
        Press(Key::Up); // brings the ring, or takes it away from what the road begins on
        player::Wait(2);
        for (int i = 0; i < 2; ++i) {
            Press(Key::Enter);
            player::Wait(2);
        }
        Add(rows.GetObject(), "Close");
        Press(Key::Down);
    }
    EXPECT_EQ(pressed, "Free Free Free Free ");
}

TEST_F(Focus, AQuestionBeginsOnNoAndWhatIsOfferedForNothingOnYes) {
    CommonPopup::Create();
    ConfirmationScreen& question = *CommonPopup::GetInstance()->GetConfirmationScreen();
    const auto answer = [this](const char* word) { return [this, word] { pressed += word; }; };
    question.InitializeYesOrNo("Leave?", "", "Yes", "No", answer("left "), answer("stayed "));
    question.Offer("Back to the road?", "", answer("moved ")); // once that is answered
    question.InitializeYesOrNo("Start again?", "", "Yes", "No", answer("lost "), answer("went on "));
    for (int i = 0; i < 3; ++i) {
        Press(Key::LeftShift);
        player::Wait(2);
        Press(Key::Enter);
    }
    EXPECT_EQ(pressed, "stayed moved went on ");
}

// Its page was opened after the question's dialog was made, and hears of the key after it.
TEST_F(Focus, WhatAnswersAQuestionPressesNothingBelowIt) {
    CommonPopup::Create();
    AddMenuKey(Add(*screen, "Amenities"), MenuKey::Second);
    Press(Key::LeftShift); // now buttons show their keys
    CommonPopup::GetInstance()->GetConfirmationScreen()->AskToPay("Buy it?", "", [this] { pressed += "bought "; });
    player::Wait(2);
    Press(Key::R);
    EXPECT_EQ(pressed, "bought ");
}

// One dialog asks about every purchase: his last Yes mustn't be where the ring begins. After it he is where he was,
// also on a page that begins elsewhere.
TEST_F(Focus, AQuestionBeginsOnItsNoEachTimeAndLeadsBack) {
    SceneObject& row = AddRow(*screen).GetObject();
    screen->GetComponent<FocusArea>()->first = &Add(row, "First");
    Add(row, "Buy");
    SceneObject& cover = canvas->AddChild("Cover");
    cover.AddComponent<RectTransform>().Stretch();
    const Dialog dialog = AddDialog(cover, 600);
    SceneObject& answers = AddRow(dialog.window).GetObject();
    dialog.window.GetComponent<FocusArea>()->first = &Add(answers, "No");
    Add(answers, "Yes");
    cover.SetActive(false);
    player::Wait();
    Press(Key::Right);
    Press(Key::Enter);
    for (int i = 0; i < 2; ++i) {
        cover.SetActive(true);
        player::Wait(1.0); // until its answers have their places, and he has looked
        Press(Key::Enter);
        Press(Key::Right);
        Press(Key::Enter);
        cover.SetActive(false);
        player::Wait();
        Press(Key::Enter);
    }
    EXPECT_EQ(pressed, "Buy No Yes Buy No Yes Buy ");
}

// "Tap to continue", after a purchase with the mouse.
TEST_F(Focus, WhereOnlyOneWayLeadsOnTheFirstKeyTakesIt) {
    Image& all = screen->AddChild("All").AddComponent<Image>();
    all.GetComponent<RectTransform>()->Stretch();
    Button& cover = all.GetObject().AddComponent<Button>();
    cover.OnClicked.Add(&cover, [this] { pressed += "On "; });
    for (const Key key : {Key::Enter, Key::Space}) {
        player::Wait(6);
        Input::InjectTap({5, 5});
        player::Wait();
        pressed.clear();
        Press(key);
        EXPECT_EQ(pressed, "On ");
    }
}

TEST_F(Focus, DownLeadsToTheNextLineAndThroughAllOfAList) {
    LinearLayout& lines = AddColumn(*screen);
    lines.expandsWidth = true;
    lines.GetComponent<RectTransform>()->Place({0, 1}, {}, {1000, 900});
    Add(AddRow(lines.GetObject()).GetObject(), "Tab");
    SceneObject& setting = AddRow(lines.GetObject()).GetObject();
    AddSpace(setting);
    Toggle& sound = AddToggle(setting);
    LinearLayout& list = AddList(lines.GetObject(), "List");
    FixHeight(*list.GetObject().GetParent()->GetComponent<RectTransform>(), 300.0f);
    for (const char* name : {"1", "2", "3", "4", "5"}) {
        Add(list.GetObject(), name);
    }
    Add(lines.GetObject(), "Below");
    LinearLayout& ways = AddRow(lines.GetObject());
    ways.expandsWidth = true;
    Add(ways.GetObject(), "Pay");
    Add(ways.GetObject(), "Free");
    player::Wait();
    Press(Key::Down); // brings the ring, and moves it on
    EXPECT_EQ(FocusArea::GetFocus().Get(), &sound);
    Press(Key::Right);
    EXPECT_TRUE(sound.IsOn());
    Press(Key::Left);
    EXPECT_FALSE(sound.IsOn());
    for (int i = 0; i < 7; ++i) {
        Press(Key::Down);
        Press(Key::Enter);
    }
    EXPECT_EQ(pressed, "1 2 3 4 5 Below Pay ");
}

TEST_F(Focus, ListsFollowItAndSlidersObeyIt) {
    LinearLayout& list = AddList(*screen, "List");
    list.GetObject().GetParent()->GetComponent<RectTransform>()->Place({0, 0}, {}, {600, 400});
    for (int i = 0; i < 12; ++i) {
        Add(list.GetObject(), std::to_string(i));
    }
    Slider& slider = AddSlider(*screen, 0, 10, 5);
    slider.GetComponent<RectTransform>()->Place({1, 0}, {-40, 40}, {400, 88});
    player::Wait();
    for (int i = 0; i < 20; ++i) {
        Press(Key::Down);
    }
    Press(Key::Enter);
    EXPECT_EQ(pressed, "11 ");
    const auto hits = EventSystem::RaycastAll(player::GetMiddle(*FocusArea::GetFocus()));
    ASSERT_FALSE(hits.empty());
    EXPECT_TRUE(hits.front().object->IsChildOf(FocusArea::GetFocus()->GetObject()));

    Press(Key::Right); // onto the slider
    Press(Key::Right);
    Press(Key::Right);
    EXPECT_FLOAT_EQ(slider.GetValue(), 6.0f);
    Press(GamepadButton::Left);
    EXPECT_FLOAT_EQ(slider.GetValue(), 5.5f);
    Press(GamepadButton::South);
    EXPECT_FLOAT_EQ(slider.GetValue(), 5.5f) << "it was tapped in its middle";

    Dropdown& choice = AddDropdown(*screen, {"Low", "High"});
    choice.GetComponent<RectTransform>()->Place({1, 0}, {-40, 200}, {400, 88});
    player::Wait();
    Press(GamepadButton::Up);
    for (const int option : {1, 0}) { // without a list that only a finger could use
        Press(GamepadButton::South);
        EXPECT_EQ(choice.GetValue(), option);
    }
}
