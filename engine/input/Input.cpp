#include "engine/input/Input.h"

#include "engine/input/ButtonStates.h"
#include "engine/input/TouchStates.h"

#include <array>
#include <stdexcept>

namespace engine {

namespace {

constexpr int leftMouseButton = 0;

// What adds up between two frames and is read in the second one.
template <class T>
struct Gathered {
    T now{};
    T next{};

    void BeginFrame() { now = std::exchange(next, T{}); }
};

// What keeps its value until it changes; a frame sees one value throughout.
template <class T>
struct Latest {
    T now{};
    T next{};

    void BeginFrame() { now = next; }
};

struct Devices {
    TouchStates touches;
    ButtonStates keys;
    Gathered<std::string> typedText;

    ButtonStates mouseButtons;
    int mouseTouch = -1; // the touch that the left button makes; -1 while it is up
    Latest<Vector2> mousePosition;
    Vector2 mouseDelta;
    Gathered<float> wheel;

    bool hasGamepad = false;
    ButtonStates gamepadButtons;
    Latest<std::array<float, 6>> gamepadAxes;

    Latest<Vector3> acceleration{{0, -1, 0}, {0, -1, 0}};
    bool hasAccelerometer = false;
};

Devices devices;

float GetKeyAxis(Key negative, Key otherNegative, Key positive, Key otherPositive) {
    if (Input::isTyping) {
        return 0.0f;
    }
    const bool isNegative = Input::IsKeyHeld(negative) || Input::IsKeyHeld(otherNegative);
    const bool isPositive = Input::IsKeyHeld(positive) || Input::IsKeyHeld(otherPositive);
    return static_cast<float>(isPositive) - static_cast<float>(isNegative);
}

template <class E>
std::size_t IndexOf(E value) {
    return static_cast<std::size_t>(value);
}

} // namespace

// --- What the player does ---

std::span<const Touch> Input::GetTouches() { return devices.touches.GetAll(); }

bool Input::IsPointerDown() {
    for (const Touch& touch : GetTouches()) {
        if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled) {
            return true;
        }
    }
    return false;
}

bool Input::IsKeyHeld(Key key) { return devices.keys.IsHeld(IndexOf(key)); }
bool Input::WasKeyPressed(Key key) { return devices.keys.WasPressed(IndexOf(key)); }
bool Input::WasKeyReleased(Key key) { return devices.keys.WasReleased(IndexOf(key)); }
void Input::TakeRelease(Key key) { devices.keys.TakeRelease(IndexOf(key)); }
void Input::TakePress(Key key) { devices.keys.TakePress(IndexOf(key)); }
void Input::TakePress(GamepadButton button) { devices.gamepadButtons.TakePress(IndexOf(button)); }
const std::string& Input::GetTypedText() { return devices.typedText.now; }

Vector2 Input::GetMousePosition() { return devices.mousePosition.now; }
Vector2 Input::GetMouseDelta() { return devices.mouseDelta; }
float Input::GetMouseWheel() { return devices.wheel.now; }
bool Input::IsMouseHeld(int button) { return devices.mouseButtons.IsHeld(IndexOf(button)); }

float Input::GetAxis(std::string_view name) {
    if (name == "Horizontal") {
        return Clamp(GetKeyAxis(Key::Left, Key::A, Key::Right, Key::D) + GetAxis(GamepadAxis::LeftX), -1.0f, 1.0f);
    }
    if (name == "Vertical") {
        return Clamp(GetKeyAxis(Key::Down, Key::S, Key::Up, Key::W) + GetAxis(GamepadAxis::LeftY), -1.0f, 1.0f);
    }
    if (name == "Mouse X") {
        return GetMouseDelta().x;
    }
    if (name == "Mouse Y") {
        return GetMouseDelta().y;
    }
    if (name == "Mouse ScrollWheel") {
        return GetMouseWheel();
    }
    throw std::invalid_argument("There is no input axis " + std::string(name));
}

bool Input::WasPressed(std::string_view name) {
    if (name == "ChangeView") {
        return (!isTyping && WasKeyPressed(Key::V)) || WasPressed(GamepadButton::East);
    }
    throw std::invalid_argument("There is no input button " + std::string(name));
}

bool Input::HasGamepad() { return devices.hasGamepad; }
bool Input::IsHeld(GamepadButton button) { return devices.gamepadButtons.IsHeld(IndexOf(button)); }
bool Input::WasPressed(GamepadButton button) { return devices.gamepadButtons.WasPressed(IndexOf(button)); }
float Input::GetAxis(GamepadAxis axis) { return devices.gamepadAxes.now.at(IndexOf(axis)); }

Vector3 Input::GetAcceleration() { return devices.acceleration.now; }
bool Input::HasAccelerometer() { return devices.hasAccelerometer; }

// --- What comes from outside ---

void Input::InjectTouch(int id, TouchPhase phase, Vector2 position) { devices.touches.Change(id, phase, position); }

int Input::InjectNewTouch(Vector2 position) {
    const int id = devices.touches.GetFreeId();
    InjectTouch(id, TouchPhase::Began, position);
    return id;
}

void Input::InjectTap(Vector2 position) {
    const int id = InjectNewTouch(position);
    InjectTouch(id, TouchPhase::Ended, position);
}

void Input::InjectKey(Key key, bool isDown) {
    devices.keys.Change(IndexOf(key), isDown);
    if (key == Key::Backspace && isDown) {
        InjectText("\b");
    }
}

void Input::InjectText(std::string_view text) { devices.typedText.next += text; }

void Input::InjectMouseMove(Vector2 position) {
    devices.mousePosition.next = position;
    if (devices.mouseTouch >= 0) {
        InjectTouch(devices.mouseTouch, TouchPhase::Moved, position);
    }
}

void Input::InjectMouseButton(int button, bool isDown) {
    devices.mouseButtons.Change(IndexOf(button), isDown);
    if (button != leftMouseButton || isDown == (devices.mouseTouch >= 0)) {
        return;
    }
    if (isDown) {
        devices.mouseTouch = InjectNewTouch(devices.mousePosition.next);
    } else {
        InjectTouch(std::exchange(devices.mouseTouch, -1), TouchPhase::Ended, devices.mousePosition.next);
    }
}

void Input::InjectWheel(float notches) { devices.wheel.next += notches; }

void Input::InjectGamepad(bool isThere) { devices.hasGamepad = isThere; }

void Input::InjectButton(GamepadButton button, bool isDown) { devices.gamepadButtons.Change(IndexOf(button), isDown); }

void Input::InjectAxis(GamepadAxis axis, float value) {
    devices.gamepadAxes.next.at(IndexOf(axis)) = Clamp(value, -1.0f, 1.0f);
}

void Input::InjectAcceleration(Vector3 acceleration) {
    devices.acceleration.next = acceleration;
    devices.hasAccelerometer = true;
}

void Input::ReleaseAll() {
    devices.touches.CancelAll();
    devices.mouseTouch = -1;
    devices.keys.ReleaseAll();
    devices.mouseButtons.ReleaseAll();
    devices.gamepadButtons.ReleaseAll();
    devices.gamepadAxes.next = {};
}

// --- Frames ---

void Input::BeginFrame() {
    devices.touches.BeginFrame();
    devices.keys.BeginFrame();
    devices.typedText.BeginFrame();
    devices.mouseButtons.BeginFrame();
    devices.mouseDelta = devices.mousePosition.next - devices.mousePosition.now;
    devices.mousePosition.BeginFrame();
    devices.wheel.BeginFrame();
    devices.gamepadButtons.BeginFrame();
    devices.gamepadAxes.BeginFrame();
    devices.acceleration.BeginFrame();
}

void Input::Clear() {
    const bool hasGamepad = devices.hasGamepad;
    devices = Devices();
    isTyping = false;
    devices.hasGamepad = hasGamepad;
}

} // namespace engine
