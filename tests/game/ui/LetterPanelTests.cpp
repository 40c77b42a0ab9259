// Names without a keyboard: the letters that a gamepad brings up.

#include "engine/device/Window.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/LetterPanel.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideParts.h"
#include "tests/game/ui/Player.h"

using namespace engine;
using namespace ui;

namespace {

class Letters : public testing::Test {
protected:
    Letters() {
        Window::SetSize(1920, 1080);
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.AddComponent<Canvas>();
        SceneObject& screen = canvas.AddChild("Screen");
        screen.AddComponent<RectTransform>().Stretch();
        field = &AddInputField(screen, "Your name");
        field->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 60}, {600, 80}); // where the letters come
        field->OnEndEdit.Add([this](const std::string&) { ++ends; });
        save = &AddButton(screen, "Save");
        save->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 0}, {200, 80});
        save->OnClicked.Add(save.Get(), [this] { ++pressedBelow; });
        AddMenuKey(*save, MenuKey::Yes);
        screen.AddComponent<FocusArea>();
        for (const GamepadButton button : EnumValues<GamepadButton>()) {
            Button& below = AddButton(screen, "Below");
            below.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, 0}, {200, 80});
            AnswerKeys(below, Key::None, button);
            below.OnClicked.Add(&below, [this] { ++pressedBelow; });
        }
        LetterPanel::Create();
        Input::InjectGamepad(true);
        Press({GamepadButton::RightStick, GamepadButton::Down}); // the ring comes, and goes to the field
        pressedBelow = 0;
    }

    ~Letters() override {
        Input::InjectGamepad(false);
        Window::SetSize(1280, 720);
        World::Clear();
    }

    static void Press(std::initializer_list<GamepadButton> buttons) {
        for (const GamepadButton button : buttons) {
            player::Press(button);
        }
    }

    float GetFoot() const { return field->GetComponent<RectTransform>()->GetWorldCorners()[0].y; }

    Ref<InputField> field;
    Ref<Button> save;
    int ends = 0;
    int pressedBelow = 0;
};

} // namespace

using enum GamepadButton;

TEST_F(Letters, AGamepadWritesNames) {
    const float foot = GetFoot();
    field->characterLimit = 5;
    Press({South});
    ASSERT_TRUE(LetterPanel::IsOpen());
    EXPECT_GT(GetFoot(), InputField::lettersOnScreen->GetWorldCorners()[1].y) << "nobody sees what he writes";

    Press({South, Right, South, North, South});
    EXPECT_EQ(field->GetText(), "Gh H") << "words begin with a capital";
    Press({Left, South, South});
    EXPECT_EQ(field->GetText(), "Gh Hg") << "more than the field holds";
    Press({West, West});
    EXPECT_EQ(field->GetText(), "Gh ");
    EXPECT_EQ(ends, 0);

    Press({East});
    EXPECT_FALSE(LetterPanel::IsOpen());
    EXPECT_EQ(FocusArea::GetFocus(), field);
    EXPECT_EQ(GetFoot(), foot);
    EXPECT_EQ(field->GetText(), "") << "he has taken it back";
    Press({South, South, Start});
    EXPECT_FALSE(LetterPanel::IsOpen());
    EXPECT_EQ(FocusArea::GetFocus(), save) << "he is done with it";
    Press({Down, South});
    EXPECT_TRUE(LetterPanel::IsOpen());
    Press({Down, Down, Right, Right, South}); // Done
    EXPECT_FALSE(LetterPanel::IsOpen());
    EXPECT_EQ(ends, 3);
    EXPECT_EQ(field->GetText(), "G");
    EXPECT_EQ(pressedBelow, 0) << "a press was heard below the letters, too";
}

TEST_F(Letters, CapitalsAreForNamesAndForWhoWantsThem) {
    field->placeholder->SetText("https://...");
    Press({South, South});
    player::Tap("ABC"); // fingers may use them, too
    player::Tap("Q");
    player::Tap("W");
    player::Tap("abc");
    player::Tap("e");
    EXPECT_EQ(field->GetText(), "gQWe");
    EXPECT_TRUE(LetterPanel::IsOpen());
}

// As the one that is proposed, which the first letter replaces.
TEST_F(Letters, ANewNameBeginsWithACapitalAsWell) {
    field->SetText("Raj");
    Press({South, South, South});
    EXPECT_EQ(field->GetText(), "Gg");
}

TEST_F(Letters, WhatLiesOverThemIsForKeyboards) {
    SceneObject& console = SceneObject::Create("Console");
    console.AddComponent<Canvas>().order = 2000;
    InputField& line = AddInputField(console, "help");
    line.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 60}, {600, 80});
    const float foot = GetFoot();
    line.BeginEditing();
    Press({RightStick});
    EXPECT_TRUE(line.IsEditing());
    EXPECT_FALSE(LetterPanel::IsOpen());
    EXPECT_EQ(GetFoot(), foot) << "all below ran off the screen";
}

TEST_F(Letters, WhoHasAKeyboardSeesNone) {
    player::Wait(6); // since the gamepad
    Input::InjectTap(player::GetMiddle(*field));
    player::Wait();
    Input::InjectText("Ra");
    player::Press(Key::A);
    EXPECT_TRUE(field->IsEditing());
    EXPECT_FALSE(LetterPanel::IsOpen());
    Press({Right});
    EXPECT_TRUE(LetterPanel::IsOpen()) << "he has taken up the gamepad";
    Input::InjectText("j");
    player::Press(Key::J);
    EXPECT_FALSE(LetterPanel::IsOpen());
    player::Press(Key::Enter);
    EXPECT_FALSE(field->IsEditing());
    EXPECT_EQ(field->GetText(), "Raj");
}
