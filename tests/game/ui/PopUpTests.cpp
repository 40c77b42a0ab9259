// What pop-ups say, and what their buttons do.

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/device/Window.h"
#include "engine/ui/Button.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/currencies/MissingCurrencyPopup.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/ui/Icons.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/popups/PopUpText.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/ui/Player.h"

using namespace player;
using namespace ui;
using career::MissingCurrencyPopup;

namespace {

class PopUps : public testing::Test {
protected:
    PopUps() {
        Window::SetSize(1920, 1080);
        RegisterScreens({.name = "Test",
                         .defaultScreen = screens::store,
                         .popUp = screens::popUp,
                         .screens = {{screens::store, [](SceneObject& root) { root.AddComponent<CanvasScreen>(); }},
                                     {screens::popUp, &PopUpController::Build}}});
        controller = GetScreenController("Test");
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
        AddScreenHolders(*canvas, "Test");
        controller->PreloadScreenAsync(screens::popUp);
        Wait();
    }

    ~PopUps() override { World::Clear(); }

    template <class Data>
    PopUpController& Show(Data data) {
        ShowPopUp(*controller, data);
        Wait();
        return *controller->TryGetScreen<PopUpController>(screens::popUp);
    }

    Ref<CanvasScreenControllerSO> controller;
    Ref<SceneObject> canvas;
};

} // namespace

TEST_F(PopUps, OneKeySaysYesToAPriceAndToNothingElse) {
    bool isSold = false;
    const auto sell = [&isSold] { isSold = true; };
    Press(Key::LeftShift); // now buttons show their keys
    PopUpData repair = PopUpData::YesAndNo("Repair it?", "It is worn.", sell, "Repair", "Free");
    repair.confirmCost = Cost{Icon::Cash, 900};
    repair.cancelCost = Cost::Film();
    const Cost price{Icon::Cash, 25'000};
    for (const auto& [question, isPrice] : std::initializer_list<std::pair<PopUpData, bool>>{
             {PopUpData::YesAndNo("Buy this bus?", "A bus.", sell, "Buy", "No").SetPrice(price), true},
             {repair, true},
             {PopUpData::YesAndNo("Sell it?", "For good.", sell, "Sell", "Keep"), false},
             {PopUpData::YesAndNo("Change it?", "For good.", sell, "Yes", "No").SetWaring(true).SetPrice(price),
              false}}) {
        isSold = false;
        Show(question);
        player::Wait(2);
        Press(Key::R);
        EXPECT_EQ(isSold, isPrice) << question.message;
        controller->UpdateScreen(screens::popUp, ScreenParameter::CloseAdditive());
        Wait();
    }
}

TEST_F(PopUps, WithoutAPriceMaySellNothing) {
    career::PlayerData::Instance()->cash = 100;
    const auto sell = [] {
        career::CurrencyResolver().TrySell(career::ItemBuyValueData::Cash(10), career::ResourceArg::ItemType("Wash"),
                                           [] {});
    };
    const PopUpData question = PopUpData::YesAndNo("Wash it?", "For 10.", sell, "Wash", "No");
    for (const auto& [asked, errors] : {std::pair{question, 1}, {PopUpData(question).SetPrice({Icon::Cash, 10}), 0}}) {
        const int before = Log::GetErrorCount();
        Show(asked);
        Tap("Wash");
        Wait();
        EXPECT_EQ(Log::GetErrorCount() - before, errors);
    }
    EXPECT_EQ(career::PlayerData::Instance()->cash, 80);
}

TEST_F(PopUps, BeginOnWhatCostsNothing) {
    struct Case {
        std::optional<Cost> yes;
        const char* no;
        std::optional<Cost> noCost;
        const char* first;
    };
    const Cost price{Icon::Cash, 900};
    Press(Key::LeftShift);
    for (const Case& each : {Case{price, "Free", Cost::Film(), ""}, Case{price, "", {}, ""},
                             Case{Cost::Film(), "Take the plain one", {}, "Take the plain one"}}) {
        PopUpData question = PopUpData::YesAndNo("Repair it?", "It is worn.", {}, "Repair", each.no);
        question.confirmCost = each.yes;
        question.cancelCost = each.noCost;
        const PopUpController& popUp = Show(question);
        player::Wait(1);
        ASSERT_TRUE(FocusArea::GetFocus());
        const Ref<Label> words = FocusArea::GetFocus()->GetComponentInChildren<Label>();
        EXPECT_EQ(words ? words->GetText() : "", each.first) << "the cross has no words";
        controller->UpdateScreen(popUp.screenId, ScreenParameter::CloseAdditive());
        Wait();
    }
}

TEST_F(PopUps, RunTheCallbackOfTheButtonAndClose) {
    std::string answer;
    const auto say = [&answer](const char* word) { return [&answer, word] { answer = word; }; };
    const PopUpData question =
        PopUpData::YesAndNo("Sell it?", "For good.", say("yes"), say("no"), "Sell", "Keep").SetOnCloseAction(say("-"));
    for (const auto& [button, expected] : {std::pair("Sell", "yes"), std::pair("Keep", "no")}) {
        Show(question);
        Tap(button);
        EXPECT_EQ(answer, expected);
        EXPECT_FALSE(Sees("For good."));
    }
    PopUpController& popUp = Show(question);
    popUp._closeButton->Click();
    EXPECT_EQ(answer, "-");
    Wait();

    Show(PopUpData::Ok("Oh", "", [] { throw std::runtime_error("no bus"); }, "Fine"));
    EXPECT_FALSE(Sees("Keep"));
    Tap("Fine");
    EXPECT_FALSE(controller->IsScreenOpened(screens::popUp)) << "a callback that fails must not keep it open";
}

TEST_F(PopUps, FollowOneAnother) {
    const auto refuse = [this] { ShowPopUp(*controller, PopUpData::Ok("Insufficient Cash", "", {}, "Pity")); };
    Show(PopUpData::Ok("Buy it?", "", refuse, "Buy"));
    Tap("Buy");
    EXPECT_TRUE(Sees("Insufficient Cash"));
    EXPECT_FALSE(Sees("Buy it?"));
    Tap("Pity");
    EXPECT_FALSE(controller->IsScreenOpened(screens::popUp));

    controller->UpdateScreen(screens::popUp, ScreenParameter::OpenAdditive().SetData("What is this?"));
    Wait();
    Tap("Pity");
    EXPECT_FALSE(controller->IsScreenOpened(screens::popUp));
}

TEST_F(PopUps, AskedForTogetherComeOneAfterTheOther) {
    controller->UnloadScreen(screens::popUp); // the first request loads it
    const std::vector<std::string> titles{"Bus sold", "Level 4", "Bus sold"};
    for (const std::string& title : titles) {
        ShowPopUp(*controller, PopUpData::Ok(title, "", {}, "Fine"));
    }
    for (const std::string& title : titles) {
        Wait();
        EXPECT_TRUE(Sees(title));
        Tap("Fine");
    }
    EXPECT_FALSE(controller->IsScreenOpened(screens::popUp));
}

// Also while it is loaded for the first one.
TEST_F(PopUps, AskOnceWhatWasTappedTwice) {
    int answers = 0;
    const PopUpData question = PopUpData::YesAndNo("Buy it?", "For 15,000.", [&] { ++answers; }, "Yes", "No");
    Button& price = AddButton(*canvas, "15,000");
    price.GetComponent<RectTransform>()->Place({0, 0}, {0, 0}, {200, 80});
    price.OnClicked.Add(&price, [&] { ShowPopUp(*controller, question); });
    price.GetObject().SetSiblingIndex(0); // below the pop-up
    for (const int tapped : {1, 2}) {
        TapTwice(price, 1 / 60.0);
        Tap("Yes");
        EXPECT_FALSE(controller->IsScreenOpened(screens::popUp));
        EXPECT_EQ(answers, tapped);
        controller->UnloadScreen(screens::popUp);
    }
}

// As two fingers do on a slow device.
TEST_F(PopUps, TakeOneAnswer) {
    int answers = 0;
    const auto count = [&answers] { ++answers; };
    PopUpController& popUp = Show(PopUpData::YesAndNo("Buy it?", "", count, count, "Yes", "No"));
    popUp._confirmButton_PopUp->Click();
    popUp._confirmButton_PopUp->Click();
    popUp._cancelButton_PopUp->Click();
    EXPECT_EQ(answers, 1);
}

TEST_F(PopUps, ShowAPicture) {
    PopUpController& popUp = Show(PopUpDataWithImage::Ok("Full", "No room.", "TruckSlot", {}, "OK"));
    EXPECT_EQ(popUp._redirectImage->GetSprite(), GetIcon(Icon::Bus));
    EXPECT_TRUE(Sees("No room."));
    Tap("OK");
    Show(PopUpDataWithImage::Ok("Full", "No room.", "Nothing", {}, "OK"));
    EXPECT_EQ(popUp._redirectImage->GetSprite(), GetIcon(Icon::Bus)) << "an unknown one leaves what was there";
}

// A long title shrinks and stays in the middle, clear of the cross.
TEST_F(PopUps, FitTheirTitle) {
    const PopUpController& popUp = Show(PopUpData::Ok("Your company has grown up", "", {}, "OK"));
    const Label& title = *popUp._title;
    const auto cross = popUp._closeButton->GetComponent<RectTransform>()->GetWorldCorners();
    const float right = title.GetObject().TransformPoint({title.GetTextRect().max.x, 0, 0}).x;
    EXPECT_NEAR(right, cross[0].x - popUp._titleCloseButtonGap, 0.5f);
    EXPECT_EQ(title.GetMargin().x, title.GetMargin().z);
    EXPECT_LE(title.GetLayout().size.x, title.GetTextRect().GetSize().x + 0.5f);
    Tap("OK");

    Show(PopUpData::Ok("Your company has grown up and may open an office in another city", "", {}, "OK"));
    EXPECT_LE(title.GetLayout().size.x, title.GetTextRect().GetSize().x + 0.5f) << "goes on in a second line";
    EXPECT_GT(title.GetLayout().lines.size(), 1u);
    Tap("OK");
    Show(PopUpData::Ok("Sold", "", {}, "OK"));
    EXPECT_EQ(title.GetLayout().lines.size(), 1u);
}

TEST_F(PopUps, HaveASmallTextAtAPicture) {
    PopUpController& popUp = *controller->TryGetScreen<PopUpController>(screens::popUp);
    popUp._supTexts = {"bonus"};
    popUp._textSpriteDatas = {{"[gift]", "Gift"}};
    Show(PopUpData::Ok("Gift", "Take this [gift] with you</bonus|+5/>", {}, "OK"));
    EXPECT_EQ(popUp._message_PopUp->GetText(), "Take this <sprite name=\"Gift\"> with you");
    EXPECT_TRUE(Sees("+5"));
    const Rect text = popUp._message_PopUp->GetTextRect();
    const Vector3 place = popUp.subText->GetObject().GetLocalPosition();
    EXPECT_TRUE(text.Contains({place.x, place.y}));
    Tap("OK");
    Show(PopUpData::Ok("Gift", "Take this [gift]</other|+5/>", {}, "OK"));
    EXPECT_FALSE(popUp.subText->GetObject().IsActive());
    EXPECT_TRUE(Sees("</other|+5/>"));
}

TEST(PopUpText, MarkersNeedAKnownKeyAndAText) {
    for (const char* broken : {"plain", "</a|b", "a|b/>", "/></a|b", "</|b/>", "</ab/>", "</x|b/>"}) {
        EXPECT_FALSE(FindSubText(broken, {"a"})) << broken;
    }
    const auto marker = FindSubText("12</a|b/>3", {"a"});
    ASSERT_TRUE(marker);
    EXPECT_EQ(marker->text, "b");
    EXPECT_EQ(marker->begin, 2u);
    EXPECT_EQ(marker->end, 9u);
}

TEST_F(PopUps, LeadToTheStoreWhenMoneyIsMissing) {
    MissingCurrencyPopup& missing = canvas->AddComponent<MissingCurrencyPopup>();
    missing._screenController = controller;
    missing._storeScreenId = screens::store;
    missing._currencyInfoSO = Resources::Load<career::CurrencyInfoSO>("Career/Currencies");
    missing._currencyIcon = &canvas->AddChild("Icon").AddComponent<Image>();
    missing._missingCurrencyAmountText = &canvas->AddChild("Amount").AddComponent<Label>();
    missing.Open("bus", career::ItemBuyValue::Gems, 250, {});
    Wait();
    EXPECT_TRUE(Sees("You don't have enough Gems to buy this bus!"));
    EXPECT_TRUE(Sees("250"));
    EXPECT_EQ(missing._currencyIcon->GetSprite(), GetIcon(Icon::Gem));
    Tap("Go to Store");
    EXPECT_TRUE(controller->IsScreenOpened(screens::store));
    EXPECT_EQ(analytics::AnalyticsHelper::LastScreen, "store");
}

TEST_F(PopUps, WarnOfAFullDevice) {
    CommonPopup::Create();
    CommonPopup::Create(); // a second one goes away
    Wait();
    EXPECT_EQ(Scenes::FindAll<CommonPopup>().size(), 1u);
    EXPECT_FALSE(Sees("Storage Full"));
    for (int save = 0; save < 3; ++save) {
        foundation::saving::SaveTextFile::OnSaveFailedDiskFull.Raise();
    }
    World::Step();
    EXPECT_TRUE(Sees("Storage Full"));
    Tap("Okay");
    EXPECT_FALSE(Sees("Storage Full"));

    int answers = 0;
    ConfirmationScreen& dialog = *CommonPopup::GetInstance()->GetConfirmationScreen();
    dialog.InitializeYesOrNo("Alert", "Leave?", "Yes", "No", [&] { ++answers; }, {});
    Wait();
    Tap("Yes");
    dialog.ConformBtnFun();
    EXPECT_EQ(answers, 1);

    dialog.InitializeYesOrNo("Alert", "Leave?", "Yes", "No", [&] { ++answers; }, {});
    foundation::saving::SaveTextFile::OnSaveFailedDiskFull.Raise(); // waits for the answer
    Wait();
    Tap("Yes");
    EXPECT_EQ(answers, 2);
    Tap("Okay");
    EXPECT_FALSE(dialog.IsOpen());
}

TEST_F(PopUps, TellOnceWhereSavesLieThatCantBeOpened) {
    using foundation::saving::SaveTextFile;
    career::PlayerData::Save();
    career::PlayerStatsData::Save();
    for (const char* password : {"AssetInfosNew.dat", "AssetInfosNew.dat.copy"}) {
        std::filesystem::remove(Files::GetDataFolder() / "Temp" / password);
    }
    SaveTextFile::Reset();
    CommonPopup::Create();
    career::PlayerData::Instance();
    Wait();
    EXPECT_TRUE(Sees("Your saves can't be opened on this computer, so you begin anew. They are kept in " +
                     (Files::GetDataFolder() / "Temp").string() +
                     ". If you brought them from another computer, start this version of the game there once, and copy "
                     "them again."));
    Tap("Okay");
    career::PlayerStatsData::Instance();
    Wait();
    EXPECT_FALSE(CommonPopup::GetInstance()->GetConfirmationScreen()->IsOpen());
}

TEST_F(PopUps, TheKeyThatClosesANoticeDoesNothingElse) {
    CommonPopup::Create();
    int presses = 0;
    Button& below = AddButton(*canvas, "Close");
    AnswerKeys(below, Key::Escape);
    below.OnClicked.Add(canvas.Get(), [&] { ++presses; });
    Wait();
    const ConfirmationScreen& notice = *CommonPopup::GetInstance()->GetConfirmationScreen();
    CommonPopup::GetInstance()->ShowStorageFullAlert();
    Wait();
    PressBack();
    EXPECT_FALSE(notice.IsOpen());
    EXPECT_EQ(presses, 0);
    PressBack();
    EXPECT_EQ(presses, 1);
}
