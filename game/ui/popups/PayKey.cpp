#include "game/ui/popups/PayKey.h"

#include "game/ui/ride/RideKeys.h"

using namespace engine;

namespace ui {

PayKey AddPayKey(Button& yes) {
    ButtonKey& key = AnswerKeys(yes, Key::R, GamepadButton::West);
    key.isAnswer = true;
    const Ref<KeyCap> enterCap = yes.GetComponentInChildren<KeyCap>(true);
    KeyCap& cap = AddEdgeKeyCap(yes.GetObject(), GetPrint(Key::R), GetPrint(GamepadButton::West), CapSide::Below);
    return {&key, &cap, enterCap};
}

void PayKey::SetOffered(bool isPrice) const {
    key->SetEnabled(isPrice);
    cap->GetObject().SetActive(isPrice);
    enterCap->GetObject().SetActive(!isPrice);
}

} // namespace ui
