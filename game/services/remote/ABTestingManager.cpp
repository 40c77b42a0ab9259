#include "game/services/remote/ABTestingManager.h"

#include "engine/core/Log.h"

namespace services {

ABTestingManager& ABTestingManager::Instance() {
    static ABTestingManager instance;
    return instance;
}

void ABTestingManager::AnnounceStandIn() {
    engine::Log::Info("ABTestingManager is a stand-in: no value comes from afar.");
}

} // namespace services
