/*
 * Asks the remote switch again on every call; the answer starts out as false.
 */
#include "game/jobs/rules/JobMasterLevelGate.h"

#include "game/services/remote/ABTestingManager.h"

namespace jobs {

bool JobMasterLevelGate::IsLockActive() {
    bool isActive = false;
    services::ABTestingManager::Instance().TryGetValue("zel_ff_job_master_level_lock", isActive, false);
    return isActive;
}

} // namespace jobs
