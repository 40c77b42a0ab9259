/*
 * Lets the kind of build decide whether GameDebug shows its logs; without a window EnableLogs
 * stays as it was.
 */
#include "game/foundation/logging/LogPolicyBootstrap.h"

#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "game/foundation/logging/GameDebug.h"

namespace foundation {

void LogPolicyBootstrap::Apply() {
    if (!engine::Window::IsHeadless()) {
        GameDebug::EnableLogs = engine::Device::Get().isDebugBuild;
    }
}

} // namespace foundation
