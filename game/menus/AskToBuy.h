#pragma once
// AskToBuy: what is dear, or can't be given back, is paid for after one question, whichever way the player came to it:
// from its card, its row or its price, by keys, a gamepad or a finger. It begins on its No.
//
//   AskToBuy(*GetScreenController(), {"Another slot?", "Room for one more bus", price}, [this] { AddSlot(); });
//
// Its button has Payment::Asked (Price.h), else keys and gamepads ask once more.
//
// Small things that a screen is there for, as paints, are paid for at once. So is what costs nothing, and who can't pay
// is told so at once.

#include "engine/ui/Button.h"
#include "game/career/currencies/ItemBuyValue.h"

#include <functional>
#include <string>

namespace ui {
class CanvasScreenControllerSO;
struct PopUpData;
} // namespace ui

namespace menus {

struct Purchase {
    std::string question;
    std::string gain; // what he gets; the price follows
    career::ItemBuyValueData price;
    std::string yes = "Buy";
    std::string terms = {}; // what else he should know first, as what he needs besides
};

void AskToBuy(ui::CanvasScreenControllerSO& screens, const Purchase& purchase, const std::function<void()>& buy);
// The same in other words: its Yes buys.
void AskToBuy(ui::CanvasScreenControllerSO& screens, const career::ItemBuyValueData& price, ui::PopUpData question);

// The rest of a row does what the price in it does, which asks first.
engine::Button& PressInRow(engine::SceneObject& row, engine::Button& price);

} // namespace menus
