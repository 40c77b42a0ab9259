#pragma once
// MenuReturn: the player is back in the menu: what a ride has left behind can go.

#include "engine/core/Event.h"

namespace foundation {

class MenuReturn {
public:
    static inline engine::Event<> Entered;

    // At the start.
    static void Hook();
};

} // namespace foundation
