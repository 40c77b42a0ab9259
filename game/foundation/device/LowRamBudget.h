#pragma once
// LowRamBudget: makes the game smaller on devices whose profile says that they run short of memory. By flags:
//   "low_ram_budget"                    little of everything
//   "tex_mip_limit_1" to "_3"           pictures are halved so often
//   "stream_budget_128" and such        megabytes that pictures may take

#include "game/foundation/device/DeviceProfiles.h"

#include <string>
#include <string_view>

namespace foundation::profiles {

struct MemoryBudget {
    float StreamingMemoryMB = 0.0f;
    int StreamingMaxFileIO = 0;
    int StreamingMaxLevelReduction = 0;
    int JobWorkers = 1; // threads beside the main one

    std::string ToString() const;
};

class LowRamBudget {
public:
    // By the memory that the machine has, whatever its profile says.
    static bool IsLowRam();

    static void ApplyAtBoot();
    // False when the profile asks for nothing.
    static bool Apply(const DeviceProfileResult& profile);

    // `streamingBudgetMB` up to 0 leaves that to the budget.
    static MemoryBudget Resolve(bool lowRam, MemoryBudget authored, float streamingBudgetMB = -1.0f);
    static MemoryBudget ReadCurrent();

    // Of several flags the strictest one counts; -1 is none.
    static int TextureMipLimit(const DeviceProfileResult& profile);
    static float StreamingBudgetMB(const DeviceProfileResult& profile);
    static bool TryFlagValue(std::string_view flag, std::string_view prefix, int min, int max, int& value);
};

} // namespace foundation::profiles
