#pragma once
// A toast in one call, over any screen of any scene:
//
//   ShowToast("The bus is washed");
//
// It shows also while the world is held; on a ride, as soon as that goes on. One shows at a time, the others wait, and
// all do while something is asked or celebrated. Said again while it shows, it stays for longer.
//
// For what is said once. What the driver is told until it is done, or with the name of a key, has an id and goes
// through MessageSO.h; only advice whose words are worked out, as how far he has to back up, is a toast all the same.

#include <string>

namespace ui {

void ShowToast(const std::string& text);
void WithdrawToast(const std::string& text); // it is no longer true: also while it waits
// As long as something else has their place at the screen's top. On a ride they have another one, and go on.
void HoldToastsBack(bool areHeldBack);

} // namespace ui
