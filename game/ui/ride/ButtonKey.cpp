#include "game/ui/ride/ButtonKey.h"

#include "engine/core/Time.h"
#include "engine/ui/EventSystem.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(ButtonKey)

void ButtonKey::EachFrame() {
    if (isAnswer && TryPress()) {
        _lastAnswer = Time::GetFrameCount();
    }
}

void ButtonKey::EachLateFrame() {
    if (!isAnswer && _lastAnswer != Time::GetFrameCount()) {
        TryPress();
    }
}

bool ButtonKey::TryPress() const {
    const bool isPressed = (key != Key::None && Input::WasKeyPressed(key)) || (button && Input::WasPressed(*button));
    if (!isPressed || Input::isTyping || !IsWithinReach()) {
        return false;
    }
    GetComponent<Button>()->Click();
    return true;
}

// Not hidden, and nothing lies over it.
bool ButtonKey::IsWithinReach() const {
    const auto corners = GetComponent<RectTransform>()->GetWorldCorners();
    const Vector3 middle = (corners[0] + corners[2]) * 0.5f;
    const std::vector<PointerHit> hits = EventSystem::RaycastAll({middle.x, middle.y});
    return !hits.empty() && hits.front().object->GetComponentInParents<Button>() == GetComponent<Button>();
}

ButtonKey& AnswerKeys(Button& control, Key key, std::optional<GamepadButton> button) {
    ButtonKey& keys = control.GetObject().AddComponent<ButtonKey>();
    keys.key = key;
    keys.button = button;
    return keys;
}

} // namespace ui
