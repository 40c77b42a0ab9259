#pragma once
// GpuResidentDrawerBootstrap: says in the log whether the graphics card could choose by itself what to draw. The
// renderer does that on the processor, on every machine.

namespace foundation {

class GpuResidentDrawerBootstrap {
public:
    static void Init();
    static bool DeviceSupportsGpuResidentDrawer();
};

} // namespace foundation
