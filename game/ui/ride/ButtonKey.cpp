#include "game/ui/ride/ButtonKey.h"

#include "engine/core/Time.h"
#include "engine/ui/EventSystem.h"
#include "game/ui/focus/FocusArea.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(ButtonKey)

// One a frame: what a question lay over is within reach as soon as it is answered.
void ButtonKey::EachFrame() {
    if (isAnswer && _lastAnswer != Time::GetFrameCount() && TryPress()) {
        _lastAnswer = Time::GetFrameCount();
    }
}

void ButtonKey::EachLateFrame() {
    const bool isWayOut = key == Key::Escape;
    if (!isAnswer && _lastAnswer != Time::GetFrameCount() && TryPress() && isWayOut) {
        _lastAnswer = Time::GetFrameCount(); // it closes one thing at a time
    }
}

// What moves the focus of a menu, or presses what has it, does nothing else.
static bool IsTaken(Key key) { return key == Key::Enter && FocusArea::TakesKeys(); }
static bool IsTaken(GamepadButton button) {
    using enum GamepadButton;
    return (button == South || button == Up || button == Down || button == Left || button == Right) &&
           FocusArea::TakesKeys();
}

bool ButtonKey::TryPress() const {
    const bool isPressed = (key != Key::None && Input::WasKeyPressed(key) && !IsTaken(key)) ||
                           (button && Input::WasPressed(*button) && !IsTaken(*button));
    const bool isWayOut = key == Key::Escape;
    if (!isPressed || Input::isTyping || (isAnswer && !isWayOut && FocusArea::IsFirstLook())) {
        return false;
    }
    if (IsWithinReach()) {
        GetComponent<Button>()->Click();
        return true;
    }
    if (opener && IsWithinReach(opener)) {
        GetComponent<Button>()->OnClicked.Raise();
        return true;
    }
    return false;
}

// Not hidden, and nothing lies over it.
bool ButtonKey::IsWithinReach(const Ref<Button>& button) {
    const auto corners = button->GetComponent<RectTransform>()->GetWorldCorners();
    const Vector3 middle = (corners[0] + corners[2]) * 0.5f;
    const std::vector<PointerHit> hits = EventSystem::RaycastAll({middle.x, middle.y});
    return !hits.empty() && hits.front().object->GetComponentInParents<Button>() == button;
}

bool ButtonKey::IsReady() const { return GetComponent<Button>()->IsInteractable() && IsWithinReach(); }

bool ButtonKey::IsAwaited(Key key) {
    return std::ranges::any_of(_all, [key](const Ref<ButtonKey>& each) { return each->key == key && each->IsReady(); });
}

bool ButtonKey::IsAnyPressed() {
    return std::ranges::any_of(_all, [](const Ref<ButtonKey>& each) {
        return each->key != Key::None && Input::WasKeyPressed(each->key) && each->IsReady();
    });
}

ButtonKey& AnswerKeys(Button& control, Key key, std::optional<GamepadButton> button) {
    ButtonKey& keys = control.GetObject().AddComponent<ButtonKey>();
    keys.key = key;
    keys.button = button;
    return keys;
}

} // namespace ui
