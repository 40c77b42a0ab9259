#pragma once
// EndSignals: a user who logs out, or ends the game from elsewhere, asks it to end as if its window had been closed.

namespace engine {

class EndSignals {
public:
    static void Listen();
    static bool HaveCome();
};

} // namespace engine
