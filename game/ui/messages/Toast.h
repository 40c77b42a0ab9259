#pragma once
// A toast in one call, over any screen of any scene:
//
//   ShowToast("The bus is washed");
//
// It shows also while the world is held; on a ride, as soon as that goes on.
// One shows at a time, the others wait. The same text again is ignored while it shows or waits. What the driver is told
// during a ride has an id and goes through MessageSO.h.

#include <string>

namespace ui {

void ShowToast(const std::string& text);
void WithdrawToast(const std::string& text); // it is no longer true: also while it waits
// As long as something else has their place at the screen's top. On a ride they have another one, and go on.
void HoldToastsBack(bool areHeldBack);

} // namespace ui
