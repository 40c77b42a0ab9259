// The back key, fades, the safe area, and what else keeps fingers from what they shouldn't touch.

#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/device/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "game/gameflow/BackButtonInputHandler.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/loading/RideLoadGuard.h"
#include "game/ui/fades/UIFadeController.h"
#include "game/ui/guards/PointerGuards.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/guards/TouchRestriction.h"
#include "game/ui/guards/UIRaycasterGate.h"
#include "game/ui/popups/CommonPopup.h"
#include "tests/game/ui/Player.h"

using namespace player;
using namespace ui;
using gameflow::BackButtonInputHandler;

namespace {

// Checks what decides whether a touch or the back key gets through: the exit popup, the fade
// cover, the safe area, canvas groups, the touch band and the dropdown blocker. Each test builds
// just the objects it needs, in empty scenes or none, and works them with injected input or direct
// calls. Time passes through World::Step or the player helpers, and the effect is read after that.
// Window and world are shared between tests, so the fixture sets the size first and resets the
// safe area and the world at the end.
class Guards : public testing::Test {
protected:
    Guards() { Window::SetSize(1280, 720); }

    ~Guards() override {
        Window::SetSafeArea({});
        World::Clear();
    }

    static Canvas& AddCanvas() { return SceneObject::Create("Canvas").AddComponent<Canvas>(); }
};

} // namespace

TEST_F(Guards, TheBackKeyAsksBeforeARideIsLeft) {
    // The scenes are empty, so any text that is seen comes from the popup. All three are needed
    // because the back key answers differently in each: ride offers the menu, menu offers nothing,
    // boot offers to close the game.
    for (const auto& [index, name] : {std::pair(0, "boot"), {1, "menu"}, {2, "ride"}}) {
        Scenes::Register({.buildIndex = index, .name = name, .build = [](Scene&) {}});
    }
    Scenes::Load("ride");
    World::Step();
    // These three are created once and used again after menu and boot have been loaded, so they
    // have to outlive a change of scene.
    CommonPopup::Create();
    gameflow::BundleSceneLoader::Create();
    BackButtonInputHandler::Create();
    Wait();

    PressBack();
    EXPECT_TRUE(Sees("Do you want to exit to the main menu?"));
    PressBack(); // says no
    EXPECT_FALSE(Sees("Do you want to exit to the main menu?"));
    EXPECT_EQ(Scenes::GetActive().GetName(), "ride");
    PressBack();
    // Two presses of South close the popup and the ride stays, so a gamepad must not start out on
    // Yes.
    Input::InjectGamepad(true);
    Press(GamepadButton::South);
    Press(GamepadButton::South);
    EXPECT_FALSE(Sees("Do you want to exit to the main menu?"));
    EXPECT_EQ(Scenes::GetActive().GetName(), "ride") << "Yes was chosen first";
    PressBack();
    // Marks a ride as still loading, so that the 0 expected below can only come from leaving it.
    gameflow::RideLoadGuard::Begin();
    Tap("Yes");
    EXPECT_EQ(Scenes::GetActive().GetName(), "menu");
    EXPECT_EQ(StoredSettings::GetInt("ride_load_pending"), 0) << "a ride that was left counts as one that never loaded";
    PressBack();
    EXPECT_FALSE(Sees("Yes"));

    Scenes::Load("boot");
    Wait();
    PressBack();
    EXPECT_TRUE(Sees("Do you want to exit the game?"));
    // The same mark as above, but Yes now closes the game from boot. No ride is left by that, so
    // the mark has to stay at 1.
    gameflow::RideLoadGuard::Begin();
    Tap("Yes");
    EXPECT_EQ(StoredSettings::GetInt("ride_load_pending"), 1);
}

// Of one that never loaded, the game's next start has yet to learn.
TEST_F(Guards, WhoClosesTheGameBehindALoadingScreenLeavesOnlyARideThatLoads) {
    for (const auto& [index, name] : {std::pair(1, "menu"), {2, "ride"}}) {
        SCOPED_TRACE(name);
        Scenes::Register({.buildIndex = index, .name = name, .build = [](Scene&) {}});
        gameflow::BundleSceneLoader::Create();
        World::Step();
        gameflow::RideLoadGuard::Begin();
        gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(index, -1);
        World::Step();
        // Makes sure that the game really is closed behind the loading screen; without it the
        // check after Quit would prove nothing.
        ASSERT_TRUE(gameflow::BundleSceneLoader::GetInstance()->IsLoadingScreenOpen());
        World::Quit();
        // Closing while the menu loads (index 1) keeps the mark at 1, while closing as the ride
        // itself loads (index 2) clears it to 0.
        EXPECT_EQ(StoredSettings::GetInt("ride_load_pending"), index == 1 ? 1 : 0);
        // The second pass creates its own loader, so nothing of the first may be left.
        World::Clear();
    }
}

TEST_F(Guards, FadesCoverACut) {
    UIFadeController::Create();
    UIFadeController& fades = *UIFadeController::GetInstance();
    const CanvasGroup& cover = *fades._canvasGroup;
    std::string calls;
    // The callback keeps the text pointer by value, since the parameter is gone by the time it
    // runs, and the string by reference. The string thus records both the order and the number of
    // calls.
    const auto note = [&](const char* what) { return [&calls, what] { calls += what; }; };
    // FadeInOut replaces this sequence after 0.1 seconds. Had its callbacks survived, "never "
    // would turn up in one of the comparisons below.
    fades.InitializeSequence({0.5f, note("never "), note("never ")});
    Wait(0.1);
    EXPECT_FALSE(cover.blocksPointers);
    // The four times add up to 0.9 seconds. The look after 0.4 finds the screen covered, and the
    // one at 1.0 comes after the end.
    fades.FadeInOut(0.1f, 0.2f, 0.4f, 0.2f, note("covered "), note("open"));
    Wait(0.4);
    EXPECT_EQ(calls, "covered ");
    EXPECT_EQ(cover.alpha, 1.0f);
    EXPECT_TRUE(cover.blocksPointers);
    Wait(0.6);
    EXPECT_EQ(calls, "covered open");
    EXPECT_EQ(cover.alpha, 0.0f);
    EXPECT_FALSE(cover.blocksPointers);
}

TEST_F(Guards, PanelsStayClearOfTheNotch) {
    const Ref<RectTransform> panel = AddSafeArea(AddCanvas().GetObject()).GetComponent<RectTransform>();
    World::Step();
    // The panel starts at the very edge, so the 80 further down can only come from the safe area.
    EXPECT_EQ(panel->GetWorldCorners()[0].x, 0.0f);
    // On a screen 720 high this takes 80 from the left and 20 from the top. The existing panel has
    // to follow within one step.
    Window::SetSafeArea({80, 0, 1280, 700});
    World::Step();
    EXPECT_NEAR(panel->GetWorldCorners()[0].x, 80.0f, 0.01f);
    EXPECT_NEAR(panel->GetWorldCorners()[2].y, 700.0f, 0.01f);
}

TEST_F(Guards, HiddenCanvasesAreNotSearchedForFingers) {
    CanvasGroup& above = SceneObject::Create("Above").AddComponent<CanvasGroup>();
    SceneObject& object = above.GetObject().AddChild("Canvas");
    Canvas& canvas = object.AddComponent<Canvas>();
    CanvasGroup& own = object.AddComponent<CanvasGroup>();
    Canvas& other = AddCanvas();
    // Switched off before the gate first runs, so the gate has to leave it alone although no group
    // hides it.
    other.takesPointers = false;

    UIRaycasterGate gate;
    // Sets all three flags, runs the gate once by hand and returns what it made of the canvas.
    // Each call starts from the state the last one left.
    const auto isTaken = [&](bool aboveBlocks, bool ownBlocks, bool ignoresAbove) {
        above.blocksPointers = aboveBlocks;
        own.blocksPointers = ownBlocks;
        own.ignoresParentGroups = ignoresAbove;
        gate.ManagedUpdate(0.0f);
        return canvas.takesPointers;
    };
    EXPECT_TRUE(isTaken(true, true, false));
    // The canvas takes pointers when its own group blocks them and the group above does too or is
    // ignored. Here the one above doesn't; in the next line it is ignored, and after that the
    // canvas's own group says no.
    EXPECT_FALSE(isTaken(false, true, false));
    EXPECT_TRUE(isTaken(false, true, true));
    EXPECT_FALSE(isTaken(true, false, true));
    // Back to the first combination: what the gate switched off itself, it has to switch on again.
    EXPECT_TRUE(isTaken(true, true, false));
    EXPECT_FALSE(other.takesPointers) << "someone else switched it off";
    // The gate has handled this canvas before, and its next update has to get by without it.
    canvas.GetObject().DestroyNow();
    gate.ManagedUpdate(0.0f);
}

TEST_F(Guards, TouchesOutsideTheBandCountOnceTheyMove) {
    TouchRestriction& restriction = SceneObject::Create("Camera").AddComponent<TouchRestriction>();
    // The limits are shares of the width: on 1280 they lie at 256 and 1024, and the band between
    // them is free.
    restriction.SetScreenRestrictedWidthLeft(0.8f); // either may be the larger one
    restriction.SetScreenRestrictedWidthRight(0.2f);
    const auto touch = [&](TouchPhase phase, float x) {
        Input::InjectTouch(0, phase, {x, 300});
        World::Step();
        return restriction.IsTouchRestricted();
    };
    EXPECT_FALSE(restriction.IsTouchRestricted());
    // 100 is left of 256, but a finger that has only just come down doesn't count yet. Moving to
    // 120 makes it count, 500 is back inside the band, and 1100 is past 1024.
    EXPECT_FALSE(touch(TouchPhase::Began, 100));
    EXPECT_TRUE(touch(TouchPhase::Moved, 120));
    EXPECT_FALSE(touch(TouchPhase::Moved, 500));
    EXPECT_TRUE(touch(TouchPhase::Moved, 1100));
    // Lifts the finger, so that the touch doesn't stay open after the test.
    touch(TouchPhase::Ended, 1100);
}

TEST_F(Guards, DropdownsCanBeKeptClosed) {
    SceneObject& object = AddCanvas().GetObject().AddChild("Dropdown");
    object.AddComponent<Image>();
    DropdownBlocker& blocker = object.AddComponent<DropdownBlocker>();
    PointerDownButton& button = object.AddComponent<PointerDownButton>();
    Dropdown& dropdown = object.AddComponent<Dropdown>();
    dropdown.SetOptions({"a", "b"});
    World::Step();
    // Down and up are injected apart, with a step after each, because the button only reports
    // being held in between. Together they make a full tap, which the blocker has to keep from
    // opening the list.
    Input::InjectTouch(0, TouchPhase::Began, GetMiddle(dropdown));
    World::Step();
    EXPECT_TRUE(button.IsPointerDown());
    Input::InjectTouch(0, TouchPhase::Ended, GetMiddle(dropdown));
    World::Step();
    EXPECT_FALSE(button.IsPointerDown());
    EXPECT_FALSE(dropdown.IsOpen());
    // The only thing changed before the next tap, so the flag alone accounts for the list opening
    // now.
    blocker.shouldAllowOpen = true;
    Input::InjectTap(GetMiddle(dropdown));
    Wait(0.1);
    EXPECT_TRUE(dropdown.IsOpen());
}
