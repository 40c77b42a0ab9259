#pragma once
// RideKeys: the one table of what each key, and each button of the gamepad, does on a ride. Whoever answers one, prints
// it on the screen or names it in a text takes it from here, and so does the list in the settings; README.md has the
// same one.
//
//   ui::AnswerKeys(door, RideKey::Doors);                  // F and the west button press it
//   ui::AddEdgeKeyCap(door.GetObject(), RideKey::Doors);   // and stand on its edge
//   "Open the door: <b>{Doors}</b>"                        // in texts that go through ForHands

#include "engine/input/Input.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"

#include <optional>
#include <string>
#include <vector>

namespace ui {

GAME_ENUM(RideKey, int, Throttle, Brake, Backward, SteerLeft, SteerRight, Engine, Doors, Handbrake, Horn, Lights,
          HighBeams, LeftIndicator, RightIndicator, Hazards, GearUp, GearDown, Drawer, Wipers, CabinLight, Comforts,
          Tow, View, LookAround, Mirrors, Seats, Cooling, Radio, PreviousStation, PlayRadio, NextStation, Mute, Cruise,
          Slower, Faster, WayToFuel, WayToRest, WayToWash, CancelWay, Needs, ReopenOffer, Journey, Photos, SelfDriving,
          SkipBoarding, SellToAll, UseOnFoot, RunOnFoot, Close, Pause)

struct RideKeyPlan {
    RideKey id;
    const char* name; // in the list, where those with the same one share a line
    engine::Key key = engine::Key::None;
    std::optional<engine::GamepadButton> button = {};
    const char* onGamepad = "";            // where it isn't one button: what to press, one after the other
    const char* onKeyboard = "";           // where it isn't one press of the key
    std::optional<engine::Key> arrow = {}; // does the same, unless a menu has the arrows
};

const RideKeyPlan& GetPlan(RideKey id);

// As they are printed: "F", "Esc"; "X", "LB", "←".
std::string GetPrint(engine::Key key);
std::string GetPrint(engine::GamepadButton button);
std::string GetPrint(RideKey id, Hands hands);

// Each "{Doors}" becomes what opens them.
std::string NameKeys(std::string text, Hands hands);

// In this frame, by key or button.
bool WasPressed(RideKey id);
bool IsHeld(RideKey id); // by its arrow, too
// The press has done its work: nobody else acts on it later in this frame.
void TakePress(RideKey id);

ButtonKey& AnswerKeys(engine::Button& control, RideKey id);
KeyCap& AddKeyCap(engine::SceneObject& parent, RideKey id);
KeyCap& AddEdgeKeyCap(engine::SceneObject& control, RideKey id, CapSide side = CapSide::Above);

// What the settings show: a name, its keys, and the same on a gamepad.
struct RideKeyLine {
    std::string name, keys, buttons;
};
std::vector<RideKeyLine> ListRideKeys();

} // namespace ui
