// Rides from the yard and back, without a finger on the screen or a hand on the mouse.

#include "game/ui/focus/FocusArea.h"
#include "tests/rides/WholeRide.h"

using namespace rides;

namespace {

// What the player presses for the same thing.
struct Control {
    Key key;
    GamepadButton button;
};

constexpr Control engineSwitch{Key::E, GamepadButton::North};
constexpr Control doors{Key::F, GamepadButton::West};
constexpr Control yes{Key::Enter, GamepadButton::South};
constexpr Control down{Key::Down, GamepadButton::Down};
constexpr Control nothing{Key::LeftShift, GamepadButton::RightStick}; // in menus
constexpr Control halt{Key::Escape, GamepadButton::Start};
constexpr Control back{Key::Escape, GamepadButton::East};

class WithoutFingers : public WholeRide {
protected:
    void Press(const Control& control) const {
        for (const bool isDown : {true, false}) {
            hasGamepad ? Input::InjectButton(control.button, isDown) : Input::InjectKey(control.key, isDown);
            Wait(0.1);
        }
        Wait();
    }

    static bool HasFocus(const std::string& words) {
        const Ref<Label> label = Find(words);
        const Ref<Selectable> focus = ui::FocusArea::GetFocus();
        return label && focus && label->GetObject().IsChildOf(focus->GetObject());
    }

    // Once the player sees the ring on it.
    void PressYesAt(const std::string& words) const {
        Await("\"" + words + "\" has the focus", 200,
              [&] { return HasFocus(words) && !ui::FocusArea::IsFirstLook() && ui::FocusArea::IsMarked(); });
        Press(yes);
    }

    void GoDownTo(const std::string& words) const {
        for (int i = 0; i < 5 && !HasFocus(words); ++i) {
            Press(down);
        }
    }

    bool hasGamepad = false;
};

} // namespace

TEST_F(WithoutFingers, ARideIsPlayedWithKeysAndOneWithAGamepad) {
    const LogRecorder log;
    StartGame();
    for (hasGamepad = false;; hasGamepad = true) {
        Log::Info(hasGamepad ? "[Whole ride] with a gamepad" : "[Whole ride] with keys");
        Input::InjectGamepad(hasGamepad);
        AwaitLoaded();
        Press(nothing); // but the game knows now what he holds
        // Later the board comes up by itself, and asks how far he wants to drive.
        PressYesAt(hasGamepad ? "Show me the board" : "Jobs");
        PressYesAt("Take Job");
        if (hasGamepad) { // and offers another one, for an advertisement
            PressYesAt("Take Regular Job");
        }
        Boot();
        AwaitWords("Start engine", 10);
        Press(engineSwitch);
        Await("the ride has begun", 10, [] { return Ride().HasRideStarted(); });

        Await("the HUD is shown", 10, [] { return Sees("km/h"); });
        Press(halt);
        GoDownTo("Settings");
        PressYesAt("Settings");
        AwaitWords("Gearbox", 5);
        EXPECT_FALSE(Sees("Steering by")) << "there is no wheel on his screen";
        Press(back);
        GoDownTo("Back to the road");
        PressYesAt("Back to the road");
        EXPECT_TRUE(Sees("km/h"));

        gameflow::RideDriver& driver = gameflow::RideDriver::TakeWheel();
        Await("the bus stands in the box", 60, [] { return Bus().CanOpenDoor(); });
        Press(doors);
        driver.SetResting(true);
        PressYesAt("Start trip");
        Press(doors);
        driver.SetResting(false);
        Play(RideSteps::DriveUntil("the bus stands at the last stand", &RideSteps::HasArrived));
        Press(doors);
        AwaitWords("Collect", 200);
        Press(nothing); // he has only looked on, and his first press takes nothing
        PressYesAt("Collect");
        Play(RideSteps::AwaitMenu());
        if (hasGamepad) {
            break;
        }
    }
    Input::InjectGamepad(false);
    EXPECT_EQ(log.CountErrors(), 0);
}
