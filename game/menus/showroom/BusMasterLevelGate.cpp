#include "game/menus/showroom/BusMasterLevelGate.h"

#include "game/services/remote/ABTestingManager.h"

namespace menus {

bool BusMasterLevelGate::IsLockActive() {
    bool isActive = false;
    services::ABTestingManager::Instance().TryGetValue("zel_ff_bus_master_level_lock", isActive, false);
    return isActive;
}

} // namespace menus
