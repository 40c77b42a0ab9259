#include "engine/World.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"

#include <SDL.h>
#include <gtest/gtest.h>

namespace engine {

namespace {

class InputTests : public testing::Test {
protected:
    InputTests() { Window::SetSize(1280, 720); }

    ~InputTests() override { World::Clear(); }

    // "0 Began, 1 Moved" after one more frame.
    static std::string StepAndDescribe() {
        World::Step();
        std::string text;
        for (const Touch& touch : Input::GetTouches()) {
            text += (text.empty() ? "" : ", ") + std::to_string(touch.id) + " " + std::string(ToText(touch.phase));
        }
        return text;
    }
};

SDL_Event MakeMouseButton(bool isDown, int x, int y) {
    SDL_Event event{};
    event.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.state = isDown ? SDL_PRESSED : SDL_RELEASED;
    event.button.x = x;
    event.button.y = y;
    return event;
}

SDL_Event MakeKey(SDL_Keycode code, bool isDown) {
    SDL_Event event{};
    event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
    event.key.state = isDown ? SDL_PRESSED : SDL_RELEASED;
    event.key.keysym.sym = code;
    return event;
}

} // namespace

TEST_F(InputTests, AFingerIsSeenForTwoFramesHoweverFastItWas) {
    Input::InjectTap({100, 200});
    Input::InjectTouch(7, TouchPhase::Began, {300, 300});
    Input::InjectTouch(7, TouchPhase::Moved, {310, 300});
    Input::InjectTouch(7, TouchPhase::Moved, {330, 300});
    EXPECT_EQ(StepAndDescribe(), "0 Began, 7 Began");
    EXPECT_TRUE(Input::IsPointerDown());
    EXPECT_EQ(StepAndDescribe(), "0 Ended, 7 Moved");
    EXPECT_EQ(Input::GetTouches()[1].delta, Vector2(30, 0));
    EXPECT_EQ(StepAndDescribe(), "7 Stationary");
    Input::InjectTouch(7, TouchPhase::Ended, {330, 300});
    Input::InjectTouch(7, TouchPhase::Began, {0, 0}); // comes down again within the same frame
    EXPECT_EQ(StepAndDescribe(), "7 Ended");
    EXPECT_FALSE(Input::IsPointerDown());
    EXPECT_EQ(StepAndDescribe(), "7 Began");
}

TEST_F(InputTests, TheMouseIsATouchFromTheBottomLeft) {
    Input::Feed(MakeMouseButton(true, 10, 19));
    EXPECT_EQ(StepAndDescribe(), "0 Began");
    EXPECT_EQ(Input::GetTouches()[0].position, Vector2(10, 700));
    EXPECT_EQ(Input::GetMousePosition(), Vector2(10, 700));
    EXPECT_TRUE(Input::IsMouseHeld(0));

    SDL_Event ghost = MakeMouseButton(true, 500, 500); // SDL makes one of every finger
    ghost.button.which = SDL_TOUCH_MOUSEID;
    Input::Feed(ghost);
    SDL_Event finger{};
    finger.type = SDL_FINGERDOWN;
    finger.tfinger.fingerId = 123456789;
    finger.tfinger.x = 0.5f;
    finger.tfinger.y = 0.25f;
    Input::Feed(finger);
    Input::Feed(MakeMouseButton(false, 20, 19));
    EXPECT_EQ(StepAndDescribe(), "0 Ended, 1 Began");
    EXPECT_EQ(Input::GetTouches()[1].position, Vector2(640, 540));

    SDL_Event lostFocus{};
    lostFocus.type = SDL_WINDOWEVENT;
    lostFocus.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    Input::Feed(lostFocus);
    EXPECT_EQ(StepAndDescribe(), "1 Cancelled");
    World::Step();
    Input::InjectNewTouch({0, 0});
    Input::InjectNewTouch({0, 0});
    EXPECT_EQ(StepAndDescribe(), "0 Began, 1 Began");
    finger.type = SDL_FINGERMOTION; // the old one, which still lies there, isn't one of these
    Input::Feed(finger);
    EXPECT_EQ(StepAndDescribe(), "0 Stationary, 1 Stationary");
}

TEST_F(InputTests, KeysFollowTheirEvents) {
    Input::Feed(MakeKey(SDLK_AC_BACK, true)); // the phone's back key
    Input::Feed(MakeKey(SDLK_w, true));
    Input::Feed(MakeKey(SDLK_BACKSPACE, true));
    Input::Feed(MakeKey(SDLK_F12, true));
    Input::Feed(MakeKey(SDLK_F12, false)); // within one frame
    World::Step();
    EXPECT_TRUE(Input::WasKeyPressed(Key::Escape));
    EXPECT_TRUE(Input::WasKeyPressed(Key::F12));
    EXPECT_TRUE(Input::WasKeyReleased(Key::F12));
    EXPECT_FALSE(Input::IsKeyHeld(Key::F12));
    EXPECT_EQ(Input::GetTypedText(), "\b");
    EXPECT_EQ(Input::GetAxis("Vertical"), 1.0f);

    Input::Feed(MakeKey(SDLK_AC_BACK, false));
    Input::Feed(MakeKey(SDLK_w, true)); // repeats
    World::Step();
    EXPECT_TRUE(Input::WasKeyReleased(Key::Escape));
    EXPECT_TRUE(Input::IsKeyHeld(Key::W));
    EXPECT_FALSE(Input::WasKeyPressed(Key::W));
    EXPECT_EQ(Input::GetTypedText(), "");
    EXPECT_THROW(Input::GetAxis("Fire"), std::invalid_argument);
}

TEST_F(InputTests, ADeviceThatIsTiltedToTheRightIsPulledThere) {
    EXPECT_FALSE(Input::HasAccelerometer());
    SDL_Event tilted{};
    tilted.type = SDL_SENSORUPDATE;
    tilted.sensor.data[0] = -0.6f * SDL_STANDARD_GRAVITY; // what holds it up
    tilted.sensor.data[1] = 0.8f * SDL_STANDARD_GRAVITY;
    Input::Feed(tilted);
    World::Step();
    EXPECT_TRUE(Input::HasAccelerometer());
    EXPECT_NEAR(Input::GetAcceleration().x, 0.6f, 1e-5f);
    EXPECT_NEAR(Input::GetAcceleration().y, -0.8f, 1e-5f);
}

} // namespace engine
