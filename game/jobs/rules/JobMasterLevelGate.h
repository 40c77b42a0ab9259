#pragma once
// JobMasterLevelGate: whether jobs may ask for a level of the player. Off, unless it is switched on from afar.

namespace jobs {

struct JobMasterLevelGate {
    static bool IsLockActive();
    static bool IsLocked(int masterLevel, int requiredLevel) { return IsLockActive() && masterLevel < requiredLevel; }
};

} // namespace jobs
