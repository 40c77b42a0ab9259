#include "game/rendering/FrameRateManager.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/maths/Maths.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/logging/GameDebug.h"

namespace rendering {

using namespace engine;
using foundation::DeviceTierManager;
using foundation::GameDebug;

COMPONENT_CODE(ZelFrameRateManager)
COMPONENT_CODE(FrameRateManager)

void ZelFrameRateManager::WhenCreated() {
    const int target = DeviceTierManager::TargetFpsFor(DeviceTierManager::GetRecommendedCategory());
    Window::SetVerticalSync(false);
    Window::SetTargetFrameRate(target);
    FrameRateGoal::current = target;
    GameDebug::Log(Format("[ZelFrameRateManager/Awake]: {0} -> target {1} FPS", DeviceTierManager::Describe(), target));
}

void FrameRateManager::WhenCreated() {
    const int target = Clamp(Device::Get().refreshRate, 60, 120);
    const int goalWithoutCard = DeviceTierManager::TargetFpsFor(DeviceTierManager::GetRecommendedCategory());
    Window::SetVerticalSync(false);
    Window::SetTargetFrameRate(target);
    FrameRateGoal::current = Device::HasGraphicsCard() ? target : goalWithoutCard;
    Log::Info(Format("[FrameRateManager/Awake]:Frame rate set is {0}", target));
}

} // namespace rendering
