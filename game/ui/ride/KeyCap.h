#pragma once
// KeyCap: what to press, as it is printed there. It shows only while the player holds keys or a gamepad, and then what
// is right for that.
//
//   ui::AddKeyCap(spaceButton, "Space", "Y");      // the last thing in a wide button's row
//   ui::AddEdgeKeyCap(deleteButton, "Bksp", "X");  // on the upper edge of a square one
//   ui::AddMenuKey(takeButton, MenuKey::Yes);      // with its cap, and it presses the button
//
// What is pressed on a ride stands in RideKeys.h, and has its caps from there.

#include "engine/core/Enum.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

#include <string>

namespace ui {

// How the player holds the game. The device that was used last decides, also when the game starts again; the first time
// it is a gamepad, if one is there.
GAME_ENUM(Hands, int, Fingers, Keys, Gamepad)

// Exact as long as somebody asks in each frame, as key caps do.
Hands GetHands();

// What is right for that, with what to press in place of "{Doors}" and the like (RideKeys.h), so that one text often
// does for keys and gamepad. Whoever uses his fingers may have a keyboard, too, and reads its keys.
std::string ForHands(std::string fingers, std::string keys, std::string gamepad);
std::string ForHands(std::string fingers, std::string others);

enum class CapSide {
    Above,
    Below // for controls at the screen's top, and answers in a window
};

class KeyCap : public engine::Component {
    COMPONENT(KeyCap, Component)

public:
    std::string key;    // on the keyboard
    std::string button; // on the gamepad; empty where it has none
    engine::Ref<engine::Label> label;
    bool isEnter = false;  // it stands for what presses the focus
    bool isAnswer = false; // for what else answers a menu
    FIELDS(key, button, label, isEnter, isAnswer)

    // For a control that other presses of the gamepad lead to now.
    void SetButton(const std::string& onGamepad);
    // Out of its control's row, whose words then keep their room.
    void HangOnEdge(CapSide side);

private:
    void EachFrame();
    bool IsTakenByFocus() const; // what is printed on it moves that now, presses it elsewhere, or leads back
    bool IsFirstStep() const;    // of the focus, by ↓
    bool DoesNothingYet() const; // in a menu that he hasn't looked at
    void Show(Hands hands, bool isFirstStep);

    Hands _hands = Hands::Fingers;
    bool _isFirstStep = false;
};

KeyCap& AddKeyCap(engine::SceneObject& parent, std::string key, std::string button);

KeyCap& AddEdgeKeyCap(engine::SceneObject& control, std::string key, std::string button, CapSide side = CapSide::Above);

// What presses the buttons of menus: Enter and the south button, R and the west one. The way back, Esc and the east
// button, belongs to the screens as a whole, and says No to what he is asked on the road. What takes cash, gems or keys
// gets Enter at most: that one is pressed by the focus alone.
GAME_ENUM(MenuKey, int, Yes, Second, No)

// The key does what a finger would do on the button: nothing while something lies over it.
void AddMenuKey(engine::Button& button, MenuKey key);
// Where Enter presses it only while the ring lies there.
void AddEnterCap(engine::Button& button);

} // namespace ui
