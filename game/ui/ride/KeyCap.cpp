#include "game/ui/ride/KeyCap.h"

#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/HoldButton.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>

using namespace engine;

namespace ui {

COMPONENT_CODE(KeyCap)

namespace {

constexpr float capSize = 42.0f;

// A short press may begin and end between two frames.
bool UsesGamepad() {
    const auto isUsed = [](GamepadButton button) { return Input::IsHeld(button) || Input::WasPressed(button); };
    const auto isMoved = [](GamepadAxis axis) { return std::abs(Input::GetAxis(axis)) > 0.3f; };
    return Input::HasGamepad() && (std::ranges::any_of(EnumValues<GamepadButton>(), isUsed) ||
                                   std::ranges::any_of(EnumValues<GamepadAxis>(), isMoved));
}

// Whoever types a name into a field that he has tapped goes on with his fingers.
bool UsesKeys(Hands before) {
    const auto isUsed = [](Key key) {
        return key != Key::None && (Input::IsKeyHeld(key) || Input::WasKeyPressed(key));
    };
    const bool isAnyUsed = std::ranges::any_of(EnumValues<Key>(), isUsed);
    const bool hasWritten = !Input::GetTypedText().empty(); // also what has no key of its own, as "é" and all Hindi
    return Input::isTyping ? isAnyUsed && before == Hands::Gamepad : isAnyUsed || hasWritten;
}

// Touches on the road don't count soon after a key: players with keys drag the mouse there to look around.
bool UsesFingers(double timeWithoutKeys) {
    constexpr double patience = 5.0; // seconds
    return std::ranges::any_of(Input::GetTouches(), [&](const Touch& touch) {
        return timeWithoutKeys > patience || EventSystem::IsOverInterface(touch.position);
    });
}

std::optional<Hands> FindUsed(Hands before, double timeWithoutKeys) {
    return UsesGamepad()                  ? std::optional(Hands::Gamepad)
           : UsesKeys(before)             ? std::optional(Hands::Keys)
           : UsesFingers(timeWithoutKeys) ? std::optional(Hands::Fingers)
                                          : std::nullopt;
}

constexpr const char* lastHands = "LastHands";

// Whoever begins with a gamepad plugged in sees at once what it presses.
Hands GetLastHands() {
    const bool isNew = !StoredSettings::HasKey(lastHands);
    const auto last = isNew ? Hands::Gamepad : static_cast<Hands>(StoredSettings::GetInt(lastHands));
    return last == Hands::Gamepad && !Input::HasGamepad() ? Hands::Fingers : last;
}

} // namespace

Hands GetHands() {
    static Hands hands = Hands::Fingers;
    static bool isUntouched = true; // the game has just begun
    static std::int64_t askedFrame = -1;
    static double askedTime = -infinity;
    static double lastKeyTime = -infinity;
    if (std::exchange(askedFrame, Time::GetFrameCount()) == askedFrame) {
        return hands;
    }
    const double now = Time::GetUnscaledNow();
    if (now <= std::exchange(askedTime, now)) { // a world that began anew
        isUntouched = true;
        lastKeyTime = -infinity;
    }
    if (const std::optional<Hands> used = FindUsed(hands, now - lastKeyTime)) {
        isUntouched = false;
        hands = *used;
        lastKeyTime = hands != Hands::Fingers ? now : lastKeyTime;
        StoredSettings::SetInt(lastHands, static_cast<int>(hands));
    }
    hands = isUntouched ? GetLastHands() : hands;
    return hands;
}

std::string ForHands(std::string fingers, std::string keys, std::string gamepad) {
    const Hands hands = GetHands();
    std::string& text = hands == Hands::Gamepad ? gamepad : hands == Hands::Keys ? keys : fingers;
    return NameKeys(std::move(text), hands);
}

std::string ForHands(std::string fingers, std::string others) { return ForHands(std::move(fingers), others, others); }

void KeyCap::EachFrame() {
    const bool isFirstStep = IsFirstStep(); // arrows lead there before Enter does anything
    if (isEnter || isAnswer) {
        GetComponent<CanvasGroup>()->alpha = isFirstStep || !DoesNothingYet() ? 1.0f : 0.0f;
    }
    const Hands hands = !isFirstStep && IsTakenByFocus() ? Hands::Fingers : GetHands();
    if (hands != _hands || isFirstStep != _isFirstStep) {
        Show(hands, isFirstStep);
    }
}

bool KeyCap::DoesNothingYet() const {
    return isEnter ? FocusArea::TakesKeys() && !FocusArea::TakesEnter() : FocusArea::IsFirstLook();
}

bool KeyCap::IsFirstStep() const {
    const Ref<Selectable> step = isEnter ? FocusArea::GetFirstStep() : nullptr;
    return step && GetObject().IsChildOf(step->GetObject());
}

bool KeyCap::IsTakenByFocus() const {
    constexpr std::array<std::string_view, 4> arrows{"↑", "↓", "←", "→"}; // alone, or the first of several presses
    const bool isOnGamepad = GetHands() == Hands::Gamepad;
    if (isOnGamepad && GetComponentInParents<HoldButton>() && ButtonKey::IsAwaited(Key::Escape)) {
        return true; // it leads back
    }
    const Ref<Selectable> target = FocusArea::GetTarget();
    if (!target) {
        return false;
    }
    const bool pressesFocus = isEnter || (isOnGamepad && button == "A");
    const bool movesFocus = isOnGamepad && std::ranges::any_of(arrows, [this](std::string_view arrow) {
                                return button.starts_with(arrow);
                            });
    return movesFocus || (pressesFocus && !GetObject().IsChildOf(target->GetObject()));
}

void KeyCap::SetButton(const std::string& onGamepad) {
    if (button != onGamepad) {
        button = onGamepad;
        Show(_hands, _isFirstStep);
    }
}

// Its face is a child, so that this goes on while nothing is seen.
void KeyCap::Show(Hands hands, bool isFirstStep) {
    _hands = hands;
    _isFirstStep = isFirstStep;
    const bool isGamepad = hands == Hands::Gamepad;
    const std::string text = isFirstStep ? "↓" : isGamepad ? button : key;
    SceneObject& face = *label->GetObject().GetParent();
    face.SetActive(hands != Hands::Fingers && !text.empty());
    if (!face.IsActiveSelf()) {
        return;
    }
    label->SetText(text);
    Image& image = *face.GetComponent<Image>();
    image.box.radius = isGamepad ? capSize / 2 : 10.0f;
    image.box.depth = isGamepad ? 0.0f : 5.0f;
    image.NoticeChanged();
    const Vector2 size{std::max(capSize, label->GetPreferredSize().x + 22.0f), capSize};
    FixSize(image, size);
    GetComponent<RectTransform>()->SetSize(size); // on an edge it stays in the middle
    label->GetComponent<RectTransform>()->Stretch(0, image.box.depth, 0, 0);
}

KeyCap& AddKeyCap(SceneObject& parent, std::string key, std::string button) {
    SceneObject& object = AddRow(parent, 0.0f).GetObject();
    object.SetName("Key");
    Image& face = object.AddChild("Face").AddComponent<Image>();
    face.takesPointers = false;
    face.box = {
        .bottom = colors::shadedPaper, .depthColor = colors::softInk, .shadowSize = 8.0f, .shadowOffset = {0, -3}};
    face.GetObject().SetActive(false);
    KeyCap& cap = object.AddComponent<KeyCap>();
    cap.label = &AddLine(face.GetObject(), key, 25.0f, colors::ink, true, HorizontalAlignment::Center);
    cap.key = std::move(key);
    cap.button = std::move(button);
    return cap;
}

void KeyCap::HangOnEdge(CapSide side) {
    GetObject().GetOrAddComponent<LayoutElement>().isIgnored = true;
    GetComponent<LinearLayout>()->alignment = ChildAlignment::MiddleCenter;
    const bool isAbove = side == CapSide::Above;
    GetComponent<RectTransform>()->Place({0.5f, isAbove ? 1.0f : 0.0f}, {0, isAbove ? 26.0f : -30.0f},
                                         {capSize, capSize});
}

KeyCap& AddEdgeKeyCap(SceneObject& control, std::string key, std::string button, CapSide side) {
    KeyCap& cap = AddKeyCap(control, std::move(key), std::move(button));
    cap.HangOnEdge(side);
    return cap;
}

// --- Keys of menus ---

void AddMenuKey(Button& button, MenuKey key) {
    static const std::map<MenuKey, std::pair<Key, GamepadButton>> designs{
        {MenuKey::Yes, {Key::Enter, GamepadButton::South}},
        {MenuKey::Second, {Key::R, GamepadButton::West}},
        {MenuKey::No, {Key::Escape, GamepadButton::East}}};
    const auto [onKeyboard, onGamepad] = designs.at(key);
    // Whoever else listens to the way back first looks whether a button awaits it.
    AnswerKeys(button, onKeyboard, onGamepad).isAnswer = key != MenuKey::No;
    if (key == MenuKey::Yes) {
        AddEnterCap(button);
    } else {
        KeyCap& cap = AddKeyCap(button.GetObject(), GetPrint(onKeyboard), GetPrint(onGamepad));
        cap.isAnswer = key != MenuKey::No;
        cap.GetObject().AddComponent<CanvasGroup>().blocksPointers = false;
    }
}

void AddEnterCap(Button& button) {
    if (const Ref<KeyCap> cap = button.GetComponentInChildren<KeyCap>(true); cap && cap->isEnter) {
        return;
    }
    KeyCap& cap = AddKeyCap(button.GetObject(), GetPrint(Key::Enter), GetPrint(GamepadButton::South));
    cap.isEnter = true;
    cap.GetObject().AddComponent<CanvasGroup>().blocksPointers = false;
}

} // namespace ui
