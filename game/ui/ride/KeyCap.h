#pragma once
// KeyCap: what to press, as it is printed there. It shows only while the player holds keys or a gamepad, and then what
// is right for that.
//
//   ui::AddKeyCap(takeButton, "Enter", "A");       // the last thing in a wide button's row
//   ui::AddEdgeKeyCap(doorButton, "F", "X");       // on the upper edge of a square one

#include "engine/core/Enum.h"
#include "engine/ui/Label.h"

#include <string>

namespace ui {

// How the player holds the game. The device that was used last decides.
GAME_ENUM(Hands, int, Fingers, Keys, Gamepad)

// Exact as long as somebody asks in each frame, as key caps do.
Hands GetHands();

class KeyCap : public engine::Component {
    COMPONENT(KeyCap, Component)

public:
    std::string key;    // on the keyboard
    std::string button; // on the gamepad; empty where it has none
    engine::Ref<engine::Label> label;
    FIELDS(key, button, label)

private:
    void EachFrame();
    void Show(Hands hands);

    Hands _hands = Hands::Fingers;
};

KeyCap& AddKeyCap(engine::SceneObject& parent, std::string key, std::string button);

enum class CapSide {
    Above,
    Below // for controls at the screen's top
};

KeyCap& AddEdgeKeyCap(engine::SceneObject& control, std::string key, std::string button, CapSide side = CapSide::Above);

} // namespace ui
