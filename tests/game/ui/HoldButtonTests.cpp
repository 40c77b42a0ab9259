#include "game/ui/ride/HoldButton.h"

#include "game/ui/Theme.h"
#include "tests/game/ui/Player.h"

#include <gtest/gtest.h>

using namespace engine;

namespace ui {

TEST(HoldButton, ATapIsATapUntilItWasHeldForLongEnough) {
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    Button& button = AddIconButton(canvas, Icon::Camera, ButtonKind::Dark);
    button.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {88, 88});
    HoldButton& hold = AddHold(button, RideKey::View);
    int taps = 0, holds = 0;
    button.OnClicked.Add(&button, [&taps] { ++taps; });
    hold.OnHeld.Add(&button, [&holds] { ++holds; });
    World::Step();
    const Vector2 place = player::GetMiddle(button);
    const auto press = [&](double seconds, Vector2 end) {
        Input::InjectTouch(1, TouchPhase::Began, place);
        World::StepFor(0.5);
        Input::InjectTouch(1, TouchPhase::Moved, end);
        World::StepFor(seconds - 0.5);
        Input::InjectTouch(1, TouchPhase::Ended, end);
        World::StepFor(0.2);
        return std::pair(std::exchange(taps, 0), std::exchange(holds, 0));
    };
    EXPECT_EQ(press(4.8, place), std::pair(1, 0));
    EXPECT_EQ(press(7, place), std::pair(0, 1)) << "once, and lifting the finger is no tap";
    EXPECT_EQ(press(7, place + Vector2{300, 0}), std::pair(0, 0)) << "the finger slid off";
    EXPECT_EQ(press(0.6, place), std::pair(1, 0)) << "it can't be tapped any more";
    // Its key does the same.
    const auto holdKey = [&](double seconds) {
        Input::InjectKey(Key::V, true);
        World::StepFor(seconds);
        EXPECT_EQ(taps, 0) << "it may still be held for longer";
        Input::InjectKey(Key::V, false);
        World::StepFor(0.1);
        return std::pair(std::exchange(taps, 0), std::exchange(holds, 0));
    };
    EXPECT_EQ(holdKey(1), std::pair(1, 0));
    EXPECT_EQ(holdKey(6), std::pair(0, 1));
    SceneObject& cover = canvas.AddChild("Cover");
    cover.AddComponent<Image>();
    cover.GetComponent<RectTransform>()->Stretch();
    EXPECT_EQ(holdKey(6), std::pair(0, 0)) << "behind a menu";
    cover.Destroy();
    hold.SetHoldEnabled(false);
    EXPECT_EQ(press(7, place), std::pair(1, 0));
    World::Clear();
}

} // namespace ui
