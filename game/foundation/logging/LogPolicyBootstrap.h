#pragma once
// LogPolicyBootstrap: players see nothing of what the game writes about itself; the log file does. A game without a
// window is run by a developer, who reads it.

namespace foundation {

class LogPolicyBootstrap {
public:
    static void Apply(); // at start-up
};

} // namespace foundation
