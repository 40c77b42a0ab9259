#include "game/rendering/DeviceTierManager.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"

namespace rendering {

std::string DeviceTierManager::Describe() {
    const engine::DeviceFacts& device = engine::Device::Get();
    return engine::Format("RAM={0}MB VRAM={1}MB GPU={2} cores={3} | category={4}", device.memoryMegabytes,
                          device.graphicsMemoryMegabytes, device.graphicsName, device.processorCount,
                          GetRecommendedCategory());
}

void DeviceTierManager::AnnounceStandIn() {
    engine::Log::Info("DeviceTierManager is a stand-in: every machine counts as a middling one.");
}

} // namespace rendering
