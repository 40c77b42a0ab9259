#pragma once
// ButtonKey: a key, and a button of the gamepad, press a button on the screen whenever a finger could.
//
//   ui::AnswerKeys(doorButton, Key::F, GamepadButton::West);
//
// Buttons of menus get theirs with AddMenuKey in KeyCap.h.

#include "engine/input/Input.h"
#include "engine/ui/Button.h"

#include <optional>

namespace ui {

class ButtonKey : public engine::Component {
    COMPONENT(ButtonKey, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Button>;

    engine::Key key = engine::Key::None;
    std::optional<engine::GamepadButton> button;
    FIELDS(key, button)

private:
    void EachFrame();
    bool IsWithinReach() const;
};

ButtonKey& AnswerKeys(engine::Button& control, engine::Key key, std::optional<engine::GamepadButton> button = {});

} // namespace ui
