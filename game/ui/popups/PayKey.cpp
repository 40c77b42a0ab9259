#include "game/ui/popups/PayKey.h"

#include "game/ui/ride/RideKeys.h"

using namespace engine;

namespace ui {

PayKey AddPayKey(Button& yes) {
    ButtonKey& key = AnswerKeys(yes, Key::R, GamepadButton::West);
    key.isAnswer = true;
    return {&key, &AddKeyCap(yes.GetObject(), GetPrint(Key::R), GetPrint(GamepadButton::West))};
}

void PayKey::SetOffered(bool isPrice) const {
    key->SetEnabled(isPrice);
    cap->GetObject().SetActive(isPrice);
}

} // namespace ui
