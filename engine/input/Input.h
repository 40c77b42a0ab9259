#pragma once
// Input: what the player's fingers, mouse, keys and gamepad do in this frame. Events can be injected and then count
// like real ones.

#include "engine/core/Enum.h"
#include "engine/maths/Vector.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

union SDL_Event;

namespace engine {

GAME_ENUM(TouchPhase, int, Began, Moved, Stationary, Ended, Cancelled)

struct Touch {
    int id = 0; // small, the same while the finger stays down
    TouchPhase phase = TouchPhase::Began;
    Vector2 position; // pixels from the bottom left of the screen
    Vector2 delta;
};

// Keys by what is printed on them; Escape is also the phone's back key.
GAME_ENUM(Key, int, None, Escape, Enter, Space, Tab, Backspace, Delete, Left, Right, Up, Down, LeftShift, RightShift,
          LeftControl, RightControl, LeftAlt, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, A, B, C, D, E, F, G, H,
          I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6,
          Digit7, Digit8, Digit9, Minus, Equals, LeftBracket, RightBracket, Comma, Period, Slash, Home, End, PageUp,
          PageDown)

GAME_ENUM(GamepadButton, int, South, East, West, North, Back, Start, LeftStick, RightStick, LeftShoulder, RightShoulder,
          Up, Down, Left, Right)
GAME_ENUM(GamepadAxis, int, LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger)

class Input {
public:
    // Fingers; the left mouse button counts as one.
    static std::span<const Touch> GetTouches();
    static bool IsPointerDown(); // while any finger is on the screen
    static bool IsKeyHeld(Key key);
    static bool WasKeyPressed(Key key); // in this frame
    static bool WasKeyReleased(Key key);
    // The press has done its work: nobody hears that the key comes up. Way back and way out wait for that.
    static void TakeRelease(Key key);
    // The same for whatever would act on the press later in this frame.
    static void TakePress(Key key);
    static void TakePress(GamepadButton button);
    // While the player writes into a field, which sets this, keys are letters: code that plays by keys leaves them
    // alone then, as the named axes and buttons below do.
    static inline bool isTyping = false;
    // What was typed in this frame, as text. "\b" takes back the character before it.
    static const std::string& GetTypedText();

    static Vector2 GetMousePosition(); // pixels from the bottom left
    static Vector2 GetMouseDelta();
    static float GetMouseWheel();        // notches, up is positive
    static bool IsMouseHeld(int button); // 0 left, 1 right, 2 middle

    // "Horizontal" and "Vertical", -1..1, from arrows, WASD and the gamepad's left stick; "Mouse X" and "Mouse Y" in
    // pixels and "Mouse ScrollWheel" in notches since the last frame. Throws std::invalid_argument for other names.
    static float GetAxis(std::string_view name);

    // "ChangeView" is V and the gamepad's right button. Throws std::invalid_argument for other names.
    static bool WasPressed(std::string_view name);

    static bool HasGamepad();
    static bool IsHeld(GamepadButton button);
    static bool WasPressed(GamepadButton button);
    static float GetAxis(GamepadAxis axis); // -1..1, up and right positive; triggers 0..1
    // Lets the gamepads shake, if they can. Strength 0..1.
    static void Rumble(float strength, std::int64_t milliseconds);

    // Of the device, in g; 0, -1, 0 when it is held upright or has no sensor.
    static Vector3 GetAcceleration();
    static bool HasAccelerometer(); // as phones; it tells of itself soon after the window opens

    // What the window's events mean to the player's devices; other events are left alone.
    static void Feed(const SDL_Event& event);

    // As if the player did it, from the next frame on.
    static void InjectTouch(int id, TouchPhase phase, Vector2 position);
    static int InjectNewTouch(Vector2 position); // of a finger that isn't down yet; returns the id that it gets
    static void InjectTap(Vector2 position);     // down in the next frame, up in the one after
    static void InjectKey(Key key, bool isDown);
    static void InjectText(std::string_view text);
    static void InjectMouseMove(Vector2 position);
    static void InjectMouseButton(int button, bool isDown); // the left one touches the screen, too
    static void InjectWheel(float notches);
    static void InjectGamepad(bool isThere);
    static void InjectButton(GamepadButton button, bool isDown);
    static void InjectAxis(GamepadAxis axis, float value);
    static void InjectAcceleration(Vector3 acceleration);

    // The window lost the player's attention: nothing is held any more, as nobody will tell when it is let go.
    static void ReleaseAll();

private:
    friend class World;
    static void BeginFrame();
    static void Clear();
};

} // namespace engine
