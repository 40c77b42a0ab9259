// Pages for the player's career, what the driver needs, his settings, and pictures of the game.

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/skills/SkillTree.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/CurrencyResolverTester.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/facilities/driver/PlayerParameterUI.h"
#include "game/foundation/events/ChannelListeners.h"
#include "game/gameflow/menu/PlayerCompensation.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/services/store/InGameUpdate.h"
#include "game/ui/widgets/ColorPicker.h"
#include "game/ui/widgets/PlayerLevelLock.h"

using namespace engine;
using garage::GarageSaveData;
using liveops::CloudSaveService;

namespace devtools {

namespace {

// His only bus is of a model that the game no longer has; another machine's progress has just come.
class PlayerCompensationTester : public Component {
    COMPONENT(PlayerCompensationTester, Component)

public:
    // Copied into the page as a field, so it can be switched off to see the event arrive without
    // anything being given.
    bool addTruck = true; // else nothing is made good
    FIELDS(addTruck)

private:
    // Leaves one bus in the garage, takes its model away and saves that, and only then listens for
    // restored data. The button raises the event by hand, so no cloud has to answer.
    void WhenStarted() {
        const auto garage = GarageSaveData::Instance();
        GiveBus();
        // Keeps the last entry alone: of 4 buses the first 3 go. std::prev needs a list that isn't
        // empty, so a bus is given before this.
        garage->truckSaveDatas.erase(garage->truckSaveDatas.begin(), std::prev(garage->truckSaveDatas.end()));
        // After the erase the front is the same entry as the back, so this is the one bus that is
        // left.
        garage->truckSaveDatas.front()->truckBuildSaveData.chasisSaveData.chasisID = garage::ChasisID::None;
        GarageSaveData::Save();
        Scenes::KeepAcrossLoads(GetObject()); // the menu begins anew with what was restored
        // Added after the garage was saved, so that RestoreData can't run against a garage that is
        // only half prepared.
        CloudSaveService::restoredSaveData.Add(this, &PlayerCompensationTester::RestoreData);

        TesterPanel& panel = TesterPanel::Add(GetObject());
        // This is the shared event and not a call of RestoreData, so whoever else listens to it is
        // told as well.
        panel.AddButton("Restore", this, [] { CloudSaveService::restoredSaveData.Raise(true); });
        panel.Say([this] { return _isGiven ? "Truck Added" : "The old bus is still there"; });
    }

    // Once something has been given, _isGiven ends the test at its first part and the check isn't
    // made again. With addTruck off the check isn't made at all, and the text stays at the old
    // bus.
    void RestoreData(bool /*hasChanged*/) {
        _isGiven = _isGiven || (addTruck && gameflow::PlayerCompensation::CheckWhetherPlayerCompensationNeedToGiven());
    }

    bool _isGiven = false; // made at run time
};

class PlayerParameterTester : public Component {
    COMPONENT(PlayerParameterTester, Component)

private:
    // The screen is built while it is switched off, then switched on, and only then initialized.
    // An object named Interface has to be in the scene, as what is found is used at once.
    void WhenStarted() {
        Scenes::FindObject("Interface")->SetActive(false); // the menu has its tiles there
        SceneObject& screen = GetObject().AddChild("Needs");
        screen.SetActive(false); // until it is built
        screen.AddComponent<Canvas>().order = 50;
        facilities::PlayerParameter& playerParameter = facilities::PlayerParameterUI::Add(screen);
        screen.SetActive(true);
        // The wallet is a new component with 100 cash and 1 gem of its own. What is bought here is
        // taken from its fields and leaves the player's record as it was.
        playerParameter.Initialize(1.0f, GetObject().AddComponent<CurrencyResolverTester>());
    }
};

class SkillTreeTester : public Component {
    COMPONENT(SkillTreeTester, Component)

private:
    void WhenStarted() {
        // The skill data are set up first, as the command on the next line brings up the screen
        // that belongs to them.
        career::SkillTreeInfoSO::Get().Initialize();
        RunCommand("older.show First Skill Tree");
    }
};

// With two keys for the skills of the first levels.
class NewSkillTreeTester : public Component {
    COMPONENT(NewSkillTreeTester, Component)

public:
    // Goes into the player's record by way of the wallet, which raises anything below 1 to 1.
    int currentLevel = 5;
    FIELDS(currentLevel)

private:
    void WhenStarted() {
        career::SkillTreeInfoSO::Get().Initialize();
        // The screen isn't handed this wallet. The component only carries the amounts, and
        // GiveToPlayer writes them over the player's own: 100 cash, 1 gem, 2 keys and the level
        // set here. Its skill points aren't written.
        auto& currencyResolverTester = GetObject().AddComponent<CurrencyResolverTester>();
        currencyResolverTester.gameLevel = currentLevel;
        // Has to stand after the level is set and before the screen opens, or the screen would
        // start from the old record.
        currencyResolverTester.GiveToPlayer();
        OpenMenuScreen(ui::screens::skillTree);
    }
};

// A button that can't be pressed before the next level.
class LevelLockTester : public Component {
    COMPONENT(LevelLockTester, Component)

private:
    // The button comes first, then the lock that reports to it, then the lock's first check. Each
    // step uses what the one before it has made.
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Reach the next level", this, [] {
            career::LevelSystemSO& levels = career::LevelSystemSO::Get();
            // Adds just what is missing: if the level takes 500 and the player has 120, he gets
            // 380. The difference is worked out at each press, so the button can be used for one
            // level after another.
            levels.AddExp(levels.GetCurrentLevelXP() - levels.GetCurrentExp(), true, "Test");
        });
        Button& locked = panel.AddButton("Only from the next level on");
        // The lock sits on the page's object, not on the button, and reaches the button only
        // through its event.
        auto& lock = GetObject().AddComponent<ui::PlayerLevelLockEvent>();
        // Read once, when the page starts. A player at level 4 gets a lock for level 5, and it
        // stays at 5 however far he rises afterwards.
        lock._requiredLevel = career::LevelSystemSO::Get().GetCurrentGameLevel() + 1;
        lock._event.Add(&locked, &Button::SetInteractable);
        foundation::ChannelListeners::Connect(GetObject());
        // Must come after the button was added to the event, or the button would miss the first
        // answer and keep the state it was made with.
        lock.OnGameLoaded(); // it came later than that
    }
};

// Space brings a new bus in the chosen colour.
class ShowRoomColorTester : public Component {
    COMPONENT(ShowRoomColorTester, Component)

private:
    // The picker is made and set before the first AddBus, which reads its colour. Later buses come
    // from the button or from Space.
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        _picker = &ui::AddColorWheel(panel.GetColumn(), 360.0f);
        _picker->SetHSVValue(0.45f, 0.8f, 0.7f);
        panel.AddButton("A bus in this colour", this, &ShowRoomColorTester::AddBus);
        AddBus();
    }

    void EachFrame() {
        if (Input::WasKeyPressed(Key::Space)) {
            AddBus();
        }
    }

    // Gives another bus at each call, stores the picker's present colour for it and opens the
    // garage at it. The colour is saved before the screen opens, so the garage can find it there.
    void AddBus() {
        const std::string bus = GiveBus();
        // Both parts get the same colour, each by a save of its own under the name of the new bus.
        // Buses that came earlier aren't touched.
        for (const auto part : {garage::ColorCustomizablePart::Truck, garage::ColorCustomizablePart::Cargo}) {
            GarageSaveData::SaveColorData(bus, part, garage::CustomizationType::Custom,
                                          garage::SavedColorValues::FromColor(_picker->GetColor()));
        }
        OpenMenuScreen(ui::screens::garage, bus);
    }

    Ref<ui::ColorPicker> _picker; // made at run time
};

class SettingsMenuTester : public Component {
    COMPONENT(SettingsMenuTester, Component)

private:
    void WhenStarted() { RunCommand("older.show First Settings"); }
};

class RateItPromptTesting : public Component {
    COMPONENT(RateItPromptTesting, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Ask for a review", this, [] {
            // Looked up at the press and not when the page starts, so a manager that appears later
            // is still found. Without one the press does nothing.
            if (const Ref<services::InGameReviewManager> reviews = services::InGameReviewManager::instance) {
                reviews->RequestReviewCalling();
            }
        });
        // Asked once, when the page starts: this text is fixed, unlike those given to Say as a
        // function.
        panel.AddText(services::InGameReviewManager::CanAsk() ? "The store can be asked." : "There is no store here.");
    }
};

// Into the player's own folder "pictures", which the copy shares.
class ScreenShotTester : public Component {
    COMPONENT(ScreenShotTester, Component)

public:
    // The file's name without its ending. A series writes its own names in here, so a single
    // picture taken afterwards goes to the path of the last one in the series.
    std::string imageName = "truck";
    FIELDS(imageName)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Take one", this, &ScreenShotTester::TakeScreenShot);
        panel.AddButton("Take ten", this, [this] { StartRoutine(TakeSeries()); });
        panel.Say([this] { return Format("Taken: {0}, the last one is {1}", _taken, imageName); });
    }

    // Makes the folder if need be and passes the full path to the picture command.
    void TakeScreenShot() {
        const std::filesystem::path folder = Files::GetDataFolder() / "pictures";
        // A folder that is there already is no error. One that can't be made throws, and then no
        // picture is asked for and none is counted.
        std::filesystem::create_directories(folder);
        // The quotes keep a path with spaces together as one argument of the command.
        RunCommand("picture \"" + (folder / (imageName + ".png")).string() + "\"");
        // Counts the commands that were given, not the files that have been written.
        ++_taken;
    }

    // Ten times over it waits, picks a name and takes a picture. As the wait comes first, even the
    // first picture is 2 seconds or more away, and the whole series takes 20 to 25 seconds.
    Routine TakeSeries() {
        for (int i = 0; i < 10; ++i) {
            co_await Seconds(Random::Shared().Range(2.0f, 2.5f));
            // A drawn 48213 makes truck48213.png. The name is put into the field and not passed
            // on, as TakeScreenShot and the panel's text both read it there.
            imageName = "truck" + std::to_string(Random::Shared().Range(0, 1'100'000));
            TakeScreenShot();
        }
    }

    int _taken = 0; // made at run time
};

COMPONENT_CODE(PlayerCompensationTester)
COMPONENT_CODE(PlayerParameterTester)
COMPONENT_CODE(SkillTreeTester)
COMPONENT_CODE(NewSkillTreeTester)
COMPONENT_CODE(LevelLockTester)
COMPONENT_CODE(ShowRoomColorTester)
COMPONENT_CODE(SettingsMenuTester)
COMPONENT_CODE(RateItPromptTesting)
COMPONENT_CODE(ScreenShotTester)

const TestPages pages = {
    {"compensation", TestBase::Menu, "a retired bus is made good", &AddTester<PlayerCompensationTester>},
    {"driver's needs", TestBase::Menu, "hunger and sleep, as on the road", &AddTester<PlayerParameterTester>},
    {"first skill tree", TestBase::Menu, "that of earlier versions", &AddTester<SkillTreeTester>},
    {"skill tree", TestBase::Menu, "at level 5, with two keys", &AddTester<NewSkillTreeTester>},
    {"level lock", TestBase::Menu, "a button that opens at the next level", &AddTester<LevelLockTester>},
    {"bus colour", TestBase::Menu, "new buses in a colour of your choice", &AddTester<ShowRoomColorTester>},
    {"first settings", TestBase::Menu, "those of earlier versions", &AddTester<SettingsMenuTester>},
    {"review", TestBase::Menu, "asks the store for the card that asks for stars", &AddTester<RateItPromptTesting>},
    {"screenshots", TestBase::Menu, "one, or ten in a row", &AddTester<ScreenShotTester>},
};

} // namespace

} // namespace devtools
