#pragma once
// PayKey: what a question about a price is answered with. Keys begin on its No: whoever means it says Yes by R or the
// west button, which its Yes then shows.

#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"

namespace ui {

struct PayKey {
    engine::Ref<ButtonKey> key;
    engine::Ref<KeyCap> cap;
    engine::Ref<KeyCap> enterCap; // in whose place the other one hangs

    void SetOffered(bool isPrice) const;

    RECORD(PayKey, key, cap, enterCap)
};

PayKey AddPayKey(engine::Button& yes);

} // namespace ui
