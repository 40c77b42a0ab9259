#include "game/ui/ride/ButtonKey.h"

#include "engine/ui/EventSystem.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(ButtonKey)

void ButtonKey::EachFrame() {
    const bool isPressed =
        (key != Key::None && !Input::isTyping && Input::WasKeyPressed(key)) || (button && Input::WasPressed(*button));
    if (isPressed && IsWithinReach()) {
        GetComponent<Button>()->Click();
    }
}

// Not hidden, and nothing lies over it.
bool ButtonKey::IsWithinReach() const {
    const Vector2 middle = GetComponent<RectTransform>()->GetRect().GetCenter();
    const Vector3 pixel = GetObject().TransformPoint({middle.x, middle.y, 0.0f});
    const std::vector<PointerHit> hits = EventSystem::RaycastAll({pixel.x, pixel.y});
    return !hits.empty() && hits.front().object->GetComponentInParents<Button>() == GetComponent<Button>();
}

ButtonKey& AnswerKeys(Button& control, Key key, std::optional<GamepadButton> button) {
    ButtonKey& keys = control.GetObject().AddComponent<ButtonKey>();
    keys.key = key;
    keys.button = button;
    return keys;
}

} // namespace ui
