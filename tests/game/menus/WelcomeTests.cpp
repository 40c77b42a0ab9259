// The first start of the game, from the terms to the yard.

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/career/player/Names.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/menus/onboarding/CompanyNameSelectionMenu.h"
#include "game/menus/onboarding/PlayerNameSelectionMenu.h"
#include "game/ui/focus/FocusArea.h"
#include "tests/game/menus/MenuTest.h"

#include <algorithm>

using namespace player;
using career::PlayerData;
using company::HeadQuartersSaveData;

namespace menus {
namespace {

// Plays the first start through the real menus, by tapping texts and reading what the screen
// shows. Each test begins on a fresh game with the menu already open, since the constructor sees
// to that. LoseThePower and Listen carry the long walk: the first proves that a step survives a
// restart, the second gets through the spoken lines. What the player has done is then read from
// PlayerData and HeadQuartersSaveData, so a step must be both seen and saved.
class WelcomeTest : public MenuTest {
protected:
    WelcomeTest() {
        StartAnew();
        OpenMenu();
        Wait(1);
    }

    // The back key leads nowhere; then the power fails, and the next start shows the same again.
    static void LoseThePower(const char* seenAgain) {
        // Back is pressed before the restart, so a step that it could skip shows up here as the
        // yard's "Buy a bus".
        PressBack();
        Wait(1);
        EXPECT_FALSE(Sees("Buy a bus")) << "past " << seenAgain;
        Restart();
        OpenMenu();
        Wait(4);
        EXPECT_TRUE(Sees(seenAgain));
    }
    static void Listen(int lines) {
        // Each line needs its own wait and tap, so lines must be the exact number she speaks at
        // this step.
        for (int i = 0; i < lines; ++i) {
            Wait(4); // she has spoken
            Tap("Continue");
        }
        Wait(2);
    }
};

} // namespace

// The steps build on one another: every LoseThePower leaves the menu freshly opened at the step
// that it names, and the next taps start from there.
TEST_F(WelcomeTest, EachStepIsGoneOnWithAfterAPowerCutAndNothingComesTwice) {
    LoseThePower("Welcome aboard");
    Tap("I have played on another machine");
    Wait(1);
    EXPECT_TRUE(Sees("Cloud folder"));
    PressBack(); // only out of the settings
    Wait(1);
    EXPECT_TRUE(Sees("Welcome aboard") && !Sees("Cloud folder"));
    TapTwice("Agree", 2 / 60.0);
    Wait(3);
    LoseThePower("Hello! I am Asha");
    Listen(2);
    // Hearing her out is no step of its own. Until "Create" is tapped a restart leads back to her
    // greeting, so both lines are heard again.
    LoseThePower("Hello! I am Asha");
    Listen(2);
    TapTwice("Create", 2 / 60.0);
    Wait(3);
    LoseThePower("And where are you coming from?");
    Listen(1);
    // The second tap must not fall through to the list of cities that opens under the finger; the
    // count of 0 below shows that it didn't.
    TapTwice("Choose"); // a region
    Wait(1);
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtBranchOfficeCount(), 0) << "nobody has chosen a city";
    PressBack(); // from its cities to the regions
    Wait(1);
    EXPECT_TRUE(Sees("Regions"));
    Tap("Choose");
    Wait(1);
    // Now a city is meant, and the second tap must neither buy another office nor leave the
    // question about unlocking on the screen.
    TapTwice("Choose");
    Wait(2);
    EXPECT_TRUE(Sees("Congratulations!") && !Sees("Unlock This City?"));
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtBranchOfficeCount(), 1);

    LoseThePower("From Chennai, Awesome! Okay");
    // No ride is driven here; the count is set by hand and saved, because the restart that follows
    // has to find it in the record.
    PlayerData::Instance()->noOfTripFinishCount = 1; // he has driven his first passengers
    PlayerData::Save();
    LoseThePower("They got there, and they were smiling!");
    Listen(3);
    // A copy of the suggested name, to be typed again after the refused one and looked for in the
    // yard at the end.
    const std::string name = PlayerData::Instance()->companyName;
    const auto field = engine::Scenes::FindFirst<CompanyNameSelectionMenu>()->companyName;
    field->SetText("Damn Travels");
    Tap("Create");
    EXPECT_TRUE(Sees("Nobody wants to read that on a bus"));
    Tap("Ok");
    field->SetText(name);
    Tap("Create");
    Wait(2);
    // The joined string lives until the call returns, so the pointer into it holds through the
    // restart.
    LoseThePower((name + " Travels... sounds like a VIP fleet already!").c_str());
    Listen(2);
    TapTwice("Paint my buses", 2 / 60.0);
    Wait(1);
    Listen(1);
    EXPECT_TRUE(Sees("Buy a bus"));
    EXPECT_TRUE(Sees(name));
    EXPECT_EQ(PlayerData::Instance()->cash, 0) << "the ride was to pay";
    EXPECT_EQ(HeadQuartersSaveData::GetBoughtBranchOfficeCount(), 1);

    // With all steps done, a further start must open on the yard and not on any part of the
    // welcome.
    Restart();
    OpenMenu();
    Wait(1);
    EXPECT_TRUE(Sees("Buy a bus"));
}

TEST_F(WelcomeTest, ReportsKnowWhoWentOnWithHisProgressOfAnotherMachine) {
    // The default "none" differs from every value expected below, so a choice that was never
    // stored can't pass for one.
    const auto getChoice = [] { return engine::StoredSettings::GetText("zel_cloud_save_choice", "none"); };
    Tap("I have played on another machine");
    EXPECT_EQ(getChoice(), "skipped") << "until he names a folder";
    // The event is raised by hand in place of the service: false stands for a folder without a
    // save, true for one that was loaded.
    liveops::CloudSaveService::restoredSaveData.Raise(false);
    EXPECT_EQ(getChoice(), "unavailable") << "nothing was in it";
    Restart();
    OpenMenu();
    Wait(1);
    Tap("I have played on another machine");
    // Plays the restored save: the record already stands at a later step when the event says that
    // it was loaded.
    PlayerData::Instance()->onBoardingStep = career::OnBoardingStep::CompanySelection;
    PlayerData::Save();
    liveops::CloudSaveService::restoredSaveData.Raise(true);
    EXPECT_EQ(getChoice(), "loaded");
}

// A bus alone isn't enough to count as an old player. Only with a company name as well is the
// welcome left out, and then just the missing city is asked for.
TEST_F(WelcomeTest, WhoHasABusAndACompanyHasPlayedBeforeWhateverHisRecordLacks) {
    std::string id;
    engine::Ref<garage::VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::Private_Deluxe_3x2, model);
    garage::GarageSaveData::CreateTruckSaveData(model->GenerateBaseTruck(), id);
    OpenMenu();
    Wait(1);
    EXPECT_TRUE(Sees("Welcome aboard")) << "his name was lost: he is asked again";
    PlayerData::Instance()->companyName = "Neem Travels";
    PlayerData::Save();
    OpenMenu();
    Wait(1);
    EXPECT_FALSE(Sees("Welcome aboard"));
    EXPECT_TRUE(Sees("Choose")) << "all that he lacks is a city";
    EXPECT_FALSE(PlayerData::Instance()->IsTutorialRunning);
}

TEST_F(WelcomeTest, SuggestedNamesFitTheFaceAndTypedOnesStay) {
    Tap("Agree");
    Wait(2);
    Listen(2);
    const engine::Ref<engine::InputField> name = engine::Scenes::FindFirst<PlayerNameSelectionMenu>()->playerName;
    // Exactly one match is wanted, so a name that stands twice in its table fails as well as one
    // that is missing.
    const auto isOf = [&](const char* table) {
        const auto names = engine::Resources::Load<career::DefaultNamesData>(table);
        return std::ranges::count(names->_defaultNames, name->GetText()) == 1;
    };
    EXPECT_TRUE(isOf("Career/NamesOfMen")) << name->GetText();
    TapIcon("AvatarTwo");
    EXPECT_TRUE(isOf("Career/NamesOfWomen")) << name->GetText();
    name->SetText("Mohan");
    // He goes to another face and back, so the face changes twice and each change could have put a
    // suggestion over the typed name.
    TapIcon("AvatarThree");
    TapIcon("AvatarTwo");
    EXPECT_EQ(name->GetText(), "Mohan");
}

TEST_F(WelcomeTest, FacesOpenWithLevels) {
    Tap("Agree");
    Wait(2);
    Listen(2);
    TapIcon("AvatarFive");
    EXPECT_TRUE(Sees("Level 3 Required"));
    EXPECT_FALSE(Sees("Create"));
    TapIcon("AvatarOne");
    // Each key gets a wait of its own, so that the focus has moved before the next key is pressed.
    for (const Key key : {Key::LeftShift, Key::Up, Key::Up, Key::Enter}) { // from Create past those that are locked
        Press(key);
        Wait();
    }
    EXPECT_EQ(ui::FocusArea::GetFocus(), engine::Scenes::FindFirst<PlayerNameSelectionMenu>()->paper.createButton)
        << "he would have to go past all of them again";
    TapIcon("AvatarTwo");
    // Were the tags obeyed, the plain text of the greeting would hold only "Bo" and the search
    // below would find nothing.
    engine::Scenes::FindFirst<PlayerNameSelectionMenu>()->playerName->SetText("<b>Bo</b>");
    Tap("Create");
    Wait(6);
    const engine::Ref<engine::Label> greeting = Find("And where are you coming from?");
    ASSERT_TRUE(greeting);
    EXPECT_NE(greeting->GetLayout().plainText.find("<b>Bo</b>"), std::string::npos) << "names are no tags";
    EXPECT_EQ(PlayerData::Instance()->avatarSaveItem.playerAvatarID, career::AvatarID::AvatarTwo);
    EXPECT_TRUE(PlayerData::Instance()->isPlayerInfoCreated);
}

} // namespace menus
