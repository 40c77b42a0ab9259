/*
 * Writes one line to the log when the device lacks what GPU-resident drawing needs, and stays
 * silent when it has everything; nothing is switched either way.
 */
#include "game/foundation/device/GpuResidentDrawerBootstrap.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Pattern.h"
#include "engine/device/Device.h"

namespace foundation {

bool GpuResidentDrawerBootstrap::DeviceSupportsGpuResidentDrawer() {
    // Tied to the start of the name, so "Direct3D11" and "Direct3D12" pass and "Direct3D9"
    // doesn't.
    static const engine::Pattern able("^(Direct3D1[12]|Metal|Vulkan)");
    const engine::DeviceFacts& device = engine::Device::Get();
    // All four must hold; a shader level of 44 fails, 45 passes.
    return able.IsIn(device.graphicsApi) && device.hasComputeShaders && device.hasInstancing && device.shaderLevel > 44;
}

void GpuResidentDrawerBootstrap::Init() {
    const engine::DeviceFacts& device = engine::Device::Get();
    if (!DeviceSupportsGpuResidentDrawer()) {
        engine::Log::Info(
            engine::Format("[resident drawer] GPU-resident drawer left OFF - unsupported device (api={0}, "
                           "compute={1}, shaderLevel={2}).",
                           device.graphicsApi, device.hasComputeShaders, device.shaderLevel));
    }
}

} // namespace foundation
