#pragma once
// ButtonKey: a key, and a button of the gamepad, press a button on the screen whenever a finger could.
//
//   ui::AnswerKeys(skipButton, Key::Enter, GamepadButton::South);
//
// What is pressed on a ride stands in RideKeys.h, and buttons of menus get theirs with AddMenuKey in KeyCap.h. What is
// asked for a while comes first: its answers take their keys from the controls that are always there.

#include "engine/input/Input.h"
#include "engine/ui/Button.h"

#include <optional>
#include <vector>

namespace ui {

class ButtonKey : public engine::Component {
    COMPONENT(ButtonKey, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Button>;

    engine::Key key = engine::Key::None;
    std::optional<engine::GamepadButton> button;
    bool isAnswer = false;
    engine::Ref<engine::Button> opener; // of the drawer that the button lies in: its key also works while that is shut
    FIELDS(key, button, isAnswer, opener)

    // Whether a button that can be reached now answers this key. Before others do something else with it.
    static bool IsAwaited(engine::Key key);
    static bool IsAnyPressed(); // now, with a key that such a button answers

private:
    void WhenEnabled() { _all.emplace_back(this); }
    void WhenDisabled() { std::erase(_all, engine::Ref<ButtonKey>(this)); }
    void EachFrame();
    void EachLateFrame();
    bool TryPress() const;
    bool IsWithinReach() const { return IsWithinReach(GetComponent<engine::Button>()); }
    static bool IsWithinReach(const engine::Ref<engine::Button>& button);
    bool IsReady() const;

    static inline std::vector<engine::Ref<ButtonKey>> _all; // enabled ones
    static inline std::int64_t _lastAnswer = -1;            // the frame in which one was given
};

ButtonKey& AnswerKeys(engine::Button& control, engine::Key key, std::optional<engine::GamepadButton> button = {});

} // namespace ui
