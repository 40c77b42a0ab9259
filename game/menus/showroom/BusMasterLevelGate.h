#pragma once
// BusMasterLevelGate: whether a class of buses is closed to players below its level. Off, unless it is switched on from
// afar: then only the price decides.

namespace menus {

struct BusMasterLevelGate {
    static bool IsLockActive();
    static bool IsLocked(int playerLevel, int requiredLevel) { return IsLockActive() && playerLevel < requiredLevel; }
};

} // namespace menus
