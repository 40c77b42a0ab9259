#pragma once
// AskBeside: a row of a list with a price on its button. The button takes it at once; the rest of the row can be
// pressed, too, and asks first. So keys and gamepads have a place in each row that costs nothing.
//
//   Button& price = AddButton(row.end, GetPriceText(slot.price), ButtonKind::Good);
//   AskBeside(row.object, price, *GetScreenController(), "Another slot?", "Room for one more bus, for 15,000.");

#include "engine/ui/Button.h"

#include <string>

namespace ui {
class CanvasScreenControllerSO;
}

namespace menus {

// Once the price is gone the row does nothing.
engine::Button& AskBeside(engine::SceneObject& row, engine::Button& price, ui::CanvasScreenControllerSO& screens,
                          std::string question, std::string message);

} // namespace menus
