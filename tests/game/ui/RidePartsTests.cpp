// Tabs, key caps and other parts of a ride's screens.

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/device/Window.h"
#include "game/ui/popups/Dialog.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "tests/game/ui/Player.h"

using namespace engine;
using namespace ui;

namespace {

class RideParts : public testing::Test {
protected:
    RideParts() {
        Window::SetSize(1920, 1080);
        canvas = &SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
        column = &AddColumn(*canvas).GetObject();
        column->GetComponent<RectTransform>()->Stretch();
    }

    ~RideParts() override {
        Window::SetSize(1280, 720);
        World::Clear();
    }

    SceneObject* canvas;
    SceneObject* column;
};

} // namespace

TEST_F(RideParts, TabsAreChosenByTaps) {
    NamedTabs& sample = AddNamedTabs(*column, {"Contracts", "Quick jobs", "Drivers"}, TabSize::Large);
    NamedTabs& tabs = Instantiate(sample, column); // as screens are copies of templates
    sample.GetObject().SetActive(false);
    std::vector<int> heard;
    tabs.OnChosen.Add(&tabs, [&heard](int tab) { heard.push_back(tab); });
    player::Wait();
    player::Tap("Drivers");
    player::Tap("Drivers");
    player::Tap("Contracts");
    EXPECT_EQ(heard, (std::vector{2, 0}));
    EXPECT_EQ(tabs.GetChosen(), 0);
}

TEST_F(RideParts, KeyCapsShowWhatThePlayerHolds) {
    AddKeyCap(*column, "Enter", "A");
    AddKeyCap(*column, "R", ""); // not on the gamepad
    Input::InjectTap({5, 5});
    player::Wait();
    EXPECT_FALSE(player::Sees("Enter"));
    Input::InjectKey(Key::W, true);
    player::Wait(0.1);
    Input::InjectKey(Key::W, false);
    player::Wait(0.1);
    EXPECT_TRUE(player::Sees("Enter"));
    EXPECT_TRUE(player::Sees("R"));
    Input::InjectGamepad(true);
    Input::InjectAxis(GamepadAxis::LeftX, 0.8f);
    player::Wait(0.1);
    EXPECT_TRUE(player::Sees("A"));
    EXPECT_FALSE(player::Sees("R"));
    Input::InjectAxis(GamepadAxis::LeftX, 0.0f);
    Input::InjectGamepad(false);
    Input::InjectTap({5, 5}); // the mouse looks around
    player::Wait();
    EXPECT_TRUE(player::Sees("A"));
    player::Wait(5);
    Input::InjectTap({5, 5});
    player::Wait();
    EXPECT_FALSE(player::Sees("A"));
}

TEST_F(RideParts, AButtonOfAQuestionNamesEnterOnce) {
    Button& button = AddDialogButton(*column, ButtonKind::Quiet).button;
    AddMenuKey(button, MenuKey::Yes); // it is the only answer
    EXPECT_EQ(button.GetObject().GetComponentsInChildren<KeyCap>(true).size(), 1u);
}

TEST(RideKeys, StandInTheReadmeAsInTheSettings) {
    const std::string readme = Files::Read(Files::GetContentFolder().parent_path() / "README.md").value();
    const std::string head = "| | keyboard | gamepad |\n|---|---|---|\n";
    const std::size_t begin = readme.find(head) + head.size();
    std::string rows;
    for (const RideKeyLine& line : ListRideKeys()) {
        rows += Format("| {0} | {1} | {2} |\n", line.name, line.keys, line.buttons);
    }
    EXPECT_EQ(readme.substr(begin, readme.find("\n\n", begin) + 1 - begin), rows);
    EXPECT_EQ(NameKeys("{Doors}, {WayToFuel} or {0}", Hands::Gamepad), "X, ↓ ← A or {0}");
}

TEST_F(RideParts, KeysPressButtonsThatAFingerReaches) {
    Button& take = AddButton(*column, "Take job");
    AddMenuKey(take, MenuKey::Yes);
    int taken = 0;
    take.OnClicked.Add(&take, [&taken] { ++taken; });
    const auto pressEnter = [] {
        Input::InjectKey(Key::Enter, true);
        player::Wait(0.1);
        Input::InjectKey(Key::Enter, false);
        player::Wait(0.1);
    };
    player::Wait(0.1);
    pressEnter();
    EXPECT_EQ(taken, 1);
    AddPanel(*canvas, "Pop-up", PanelKind::Window).GetComponent<RectTransform>()->Stretch();
    pressEnter();
    EXPECT_EQ(taken, 1);
}

TEST_F(RideParts, SignsAreHiddenWithoutALimitAndComeBack) {
    SpeedSign& sign = AddSpeedSign(*column, 0, 96.0f);
    player::Wait(0.1);
    EXPECT_FALSE(player::Sees("0"));
    sign.SetLimit(60);
    player::Wait(0.1);
    EXPECT_TRUE(player::Sees("60"));
}
