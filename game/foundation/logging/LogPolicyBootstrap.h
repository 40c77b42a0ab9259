#pragma once
// LogPolicyBootstrap: players see nothing of what the game writes about itself; the log file does. Who plays without a
// window is a developer, and reads it.

namespace foundation {

class LogPolicyBootstrap {
public:
    static void Apply(); // at start-up
};

} // namespace foundation
