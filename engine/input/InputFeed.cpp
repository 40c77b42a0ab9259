// Translates the events of SDL for Input.

#include "engine/device/Window.h"
#include "engine/input/Input.h"

#include <SDL.h>

#include <algorithm>
#include <map>

namespace engine {

namespace {

// Sticks don't rest exactly in their middle.
constexpr float stickDeadZone = 0.12f;

struct KeyCode {
    SDL_Keycode code;
    Key key;
};

constexpr KeyCode keyCodes[] = {
    {SDLK_ESCAPE, Key::Escape},
    {SDLK_AC_BACK, Key::Escape},
    {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::Enter},
    {SDLK_SPACE, Key::Space},
    {SDLK_TAB, Key::Tab},
    {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},
    {SDLK_LEFT, Key::Left},
    {SDLK_RIGHT, Key::Right},
    {SDLK_UP, Key::Up},
    {SDLK_DOWN, Key::Down},
    {SDLK_LSHIFT, Key::LeftShift},
    {SDLK_RSHIFT, Key::RightShift},
    {SDLK_LCTRL, Key::LeftControl},
    {SDLK_RCTRL, Key::RightControl},
    {SDLK_LALT, Key::LeftAlt},
    {SDLK_MINUS, Key::Minus},
    {SDLK_EQUALS, Key::Equals},
    {SDLK_LEFTBRACKET, Key::LeftBracket},
    {SDLK_RIGHTBRACKET, Key::RightBracket},
    {SDLK_COMMA, Key::Comma},
    {SDLK_PERIOD, Key::Period},
    {SDLK_SLASH, Key::Slash},
    {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},
    {SDLK_PAGEUP, Key::PageUp},
    {SDLK_PAGEDOWN, Key::PageDown},
};

// The `index`th key of a row, as F1 to F12.
Key Behind(Key first, SDL_Keycode index) { return static_cast<Key>(static_cast<int>(first) + index); }

Key ToKey(SDL_Keycode code) {
    if (code >= SDLK_a && code <= SDLK_z) {
        return Behind(Key::A, code - SDLK_a);
    }
    if (code >= SDLK_0 && code <= SDLK_9) {
        return Behind(Key::Digit0, code - SDLK_0);
    }
    if (code >= SDLK_F1 && code <= SDLK_F12) {
        return Behind(Key::F1, code - SDLK_F1);
    }
    const KeyCode* found = std::ranges::find(keyCodes, code, &KeyCode::code);
    return found == std::end(keyCodes) ? Key::None : found->key;
}

// SDL counts from the top left, and on some screens in units of several pixels.
Vector2 ToPixel(Uint32 windowId, int x, int y) {
    const Vector2 size = Window::GetSize();
    float pixelsPerUnit = 1.0f;
    SDL_Window* window = Window::IsHeadless() ? nullptr : SDL_GetWindowFromID(windowId);
    if (window) {
        int width = 0;
        int height = 0;
        SDL_GetWindowSize(window, &width, &height);
        pixelsPerUnit = size.x / static_cast<float>(std::max(width, 1));
    }
    return {static_cast<float>(x) * pixelsPerUnit, size.y - static_cast<float>(y + 1) * pixelsPerUnit};
}

int ToMouseButton(Uint8 button) {
    switch (button) {
    case SDL_BUTTON_LEFT:
        return 0;
    case SDL_BUTTON_RIGHT:
        return 1;
    case SDL_BUTTON_MIDDLE:
        return 2;
    default:
        return button;
    }
}

std::map<SDL_FingerID, int> touchIds; // of the fingers on the screen

void FeedFinger(const SDL_TouchFingerEvent& event) {
    const Vector2 size = Window::GetSize();
    const Vector2 position{event.x * size.x, (1.0f - event.y) * size.y};
    if (event.type == SDL_FINGERDOWN) {
        touchIds[event.fingerId] = Input::InjectNewTouch(position);
        return;
    }
    const auto known = touchIds.find(event.fingerId);
    if (known == touchIds.end()) {
        return;
    }
    const bool isUp = event.type == SDL_FINGERUP;
    Input::InjectTouch(known->second, isUp ? TouchPhase::Ended : TouchPhase::Moved, position);
    if (isUp) {
        touchIds.erase(known);
    }
}

void FeedGamepadAxis(const SDL_ControllerAxisEvent& event) {
    const float value = Clamp(static_cast<float>(event.value) / 32767.0f, -1.0f, 1.0f);
    const float used = std::max(std::abs(value) - stickDeadZone, 0.0f) / (1.0f - stickDeadZone) * Sign(value);
    switch (event.axis) {
    case SDL_CONTROLLER_AXIS_LEFTX:
        return Input::InjectAxis(GamepadAxis::LeftX, used);
    case SDL_CONTROLLER_AXIS_LEFTY:
        return Input::InjectAxis(GamepadAxis::LeftY, -used);
    case SDL_CONTROLLER_AXIS_RIGHTX:
        return Input::InjectAxis(GamepadAxis::RightX, used);
    case SDL_CONTROLLER_AXIS_RIGHTY:
        return Input::InjectAxis(GamepadAxis::RightY, -used);
    case SDL_CONTROLLER_AXIS_TRIGGERLEFT:
        return Input::InjectAxis(GamepadAxis::LeftTrigger, value);
    case SDL_CONTROLLER_AXIS_TRIGGERRIGHT:
        return Input::InjectAxis(GamepadAxis::RightTrigger, value);
    default:
        return;
    }
}

void FeedGamepadButton(const SDL_ControllerButtonEvent& event) {
    static const std::map<int, GamepadButton> buttons{
        {SDL_CONTROLLER_BUTTON_A, GamepadButton::South},
        {SDL_CONTROLLER_BUTTON_B, GamepadButton::East},
        {SDL_CONTROLLER_BUTTON_X, GamepadButton::West},
        {SDL_CONTROLLER_BUTTON_Y, GamepadButton::North},
        {SDL_CONTROLLER_BUTTON_BACK, GamepadButton::Back},
        {SDL_CONTROLLER_BUTTON_START, GamepadButton::Start},
        {SDL_CONTROLLER_BUTTON_LEFTSTICK, GamepadButton::LeftStick},
        {SDL_CONTROLLER_BUTTON_RIGHTSTICK, GamepadButton::RightStick},
        {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, GamepadButton::LeftShoulder},
        {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, GamepadButton::RightShoulder},
        {SDL_CONTROLLER_BUTTON_DPAD_UP, GamepadButton::Up},
        {SDL_CONTROLLER_BUTTON_DPAD_DOWN, GamepadButton::Down},
        {SDL_CONTROLLER_BUTTON_DPAD_LEFT, GamepadButton::Left},
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, GamepadButton::Right},
    };
    if (const auto button = buttons.find(event.button); button != buttons.end()) {
        Input::InjectButton(button->second, event.state == SDL_PRESSED);
    }
}

// Only open ones send events.
void FeedGamepadItself(const SDL_ControllerDeviceEvent& event) {
    static int openCount = 0;

    if (event.type == SDL_CONTROLLERDEVICEADDED) {
        openCount += SDL_GameControllerOpen(event.which) != nullptr;
    } else if (SDL_GameController* gone = SDL_GameControllerFromInstanceID(event.which)) {
        SDL_GameControllerClose(gone);
        --openCount;
    }
    Input::InjectGamepad(openCount > 0);
}

// SDL tells in m/s² what holds the device up, by the sides of a phone that is held upright. The game's is turned.
void FeedAcceleration(const SDL_SensorEvent& event) {
    const Vector3 pull = Vector3{event.data[0], event.data[1], event.data[2]} * (-1.0f / SDL_STANDARD_GRAVITY);
    switch (SDL_GetDisplayOrientation(0)) {
    case SDL_ORIENTATION_LANDSCAPE: // its right side is up
        return Input::InjectAcceleration({-pull.y, pull.x, pull.z});
    case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
        return Input::InjectAcceleration({pull.y, -pull.x, pull.z});
    default:
        return Input::InjectAcceleration(pull);
    }
}

} // namespace

void Input::Rumble(float strength, std::int64_t milliseconds) {
    const auto force = static_cast<Uint16>(Clamp01(strength) * 65535.0f);
    const auto length = static_cast<Uint32>(std::clamp<std::int64_t>(milliseconds, 0, 5000));
    for (int i = 0; HasGamepad() && i < SDL_NumJoysticks(); ++i) {
        if (SDL_GameController* gamepad = SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(i))) {
            SDL_GameControllerRumble(gamepad, force, force, length);
        }
    }
}

void Input::Feed(const SDL_Event& event) {
    switch (event.type) {
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return FeedFinger(event.tfinger);
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID) { // fingers have spoken for themselves
            InjectMouseMove(ToPixel(event.motion.windowID, event.motion.x, event.motion.y));
        }
        return;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.which != SDL_TOUCH_MOUSEID) {
            InjectMouseMove(ToPixel(event.button.windowID, event.button.x, event.button.y));
            InjectMouseButton(ToMouseButton(event.button.button), event.button.state == SDL_PRESSED);
        }
        return;
    case SDL_MOUSEWHEEL:
        return InjectWheel(event.wheel.preciseY);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return InjectKey(ToKey(event.key.keysym.sym), event.key.state == SDL_PRESSED);
    case SDL_TEXTINPUT:
        return InjectText(event.text.text);
    case SDL_CONTROLLERDEVICEADDED:
    case SDL_CONTROLLERDEVICEREMOVED:
        return FeedGamepadItself(event.cdevice);
    case SDL_CONTROLLERAXISMOTION:
        return FeedGamepadAxis(event.caxis);
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        return FeedGamepadButton(event.cbutton);
    case SDL_SENSORUPDATE:
        return FeedAcceleration(event.sensor);
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
            touchIds.clear(); // others will get these touches
            ReleaseAll();
        }
        return;
    default:
        return;
    }
}

} // namespace engine
