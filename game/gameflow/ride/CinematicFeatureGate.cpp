#include "game/gameflow/ride/CinematicFeatureGate.h"

#include "game/services/remote/ABTestingManager.h"

namespace gameflow {

bool CinematicFeatureGate::IsEnabled() {
    bool isEnabled = true;
    services::ABTestingManager::Instance().TryGetValue("zel_ff_cinematic_camera_enabled", isEnabled, true);
    return isEnabled;
}

} // namespace gameflow
