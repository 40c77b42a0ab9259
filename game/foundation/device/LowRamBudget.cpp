/*
 * Turns the flags of a device profile, and the memory that the machine reports, into limits for
 * texture streaming and worker threads. Apply reads the flags, takes the limits now in force, lets
 * Resolve merge both and writes the outcome into the shared TextureLimits. ApplyAtBoot does this
 * for the current profile and logs the result. A second Apply starts from what the first one left,
 * so it doesn't bring former limits back.
 */
#include "game/foundation/device/LowRamBudget.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "engine/core/Workers.h"
#include "engine/device/Device.h"
#include "engine/render/TextureLimits.h"

#include <algorithm>
#include <limits>

using engine::TextureLimits;

namespace foundation::profiles {

std::string MemoryBudget::ToString() const {
    return engine::Format("streaming={0}MB io={1} reduction={2} workers={3}", StreamingMemoryMB, StreamingMaxFileIO,
                          StreamingMaxLevelReduction, JobWorkers);
}

bool LowRamBudget::IsLowRam() {
    constexpr int little = 3584; // megabytes
    const int memory = engine::Device::Get().memoryMegabytes;
    // A 32-bit process counts as short of memory whatever the machine has. A reading of 0 or less
    // proves nothing; 3584 still counts as little, 3585 doesn't.
    return sizeof(void*) == 4 || (memory > 0 && memory <= little);
}

MemoryBudget LowRamBudget::Resolve(bool lowRam, MemoryBudget authored, float streamingBudgetMB) {
    // Workers are only ever lowered here: 6 become 2, while 1 stays 1. The other three values
    // replace the authored ones.
    MemoryBudget budget = lowRam ? MemoryBudget{.StreamingMemoryMB = 160.0f,
                                                .StreamingMaxFileIO = 64,
                                                .StreamingMaxLevelReduction = 3,
                                                .JobWorkers = std::min(authored.JobWorkers, 2)}
                                 : authored;
    // A budget from a flag wins in both cases, even upwards: with 256 a low-memory device gets
    // 256, not 160.
    budget.StreamingMemoryMB = streamingBudgetMB > 0.0f ? streamingBudgetMB : budget.StreamingMemoryMB;
    return budget;
}

MemoryBudget LowRamBudget::ReadCurrent() {
    return {.StreamingMemoryMB = TextureLimits::Get().memoryMB,
            .StreamingMaxFileIO = TextureLimits::Get().mostFileRequests,
            .StreamingMaxLevelReduction = TextureLimits::Get().mostReduction,
            .JobWorkers = engine::GetWorkerCount()};
}

bool LowRamBudget::TryFlagValue(std::string_view flag, std::string_view prefix, int min, int max, int& value) {
    // A flag shorter than the prefix fails here too, so cutting the prefix off below can't go out
    // of range.
    if (!engine::EqualsIgnoringCase(flag.substr(0, prefix.size()), prefix)) {
        return false;
    }
    const std::string_view digits = flag.substr(prefix.size());
    const std::optional<int> number = engine::ParseNumber<int>(digits);
    // The sign is tested by itself because "-0" is 0 as a number and would fit a range that starts
    // at 0. `value` stays untouched on every failure.
    if (digits.starts_with('-') || !number || *number < min || *number > max) {
        return false;
    }
    value = *number;
    return true;
}

int LowRamBudget::TextureMipLimit(const DeviceProfileResult& profile) {
    int limit = -1;
    for (const std::string& flag : profile.Profile.flags) {
        int value = 0;
        // Flags for 1 and 3 give 3. A limit of 0 is a real answer, distinct from -1.
        limit = TryFlagValue(flag, "tex_mip_limit_", 0, 3, value) ? std::max(limit, value) : limit;
    }
    return limit;
}

float LowRamBudget::StreamingBudgetMB(const DeviceProfileResult& profile) {
    int least = std::numeric_limits<int>::max();
    for (const std::string& flag : profile.Profile.flags) {
        int value = 0;
        // The least value so far is also the upper bound for the next flag: after 256, 128 is
        // taken and 512 refused. Values below 32 are ignored.
        least = TryFlagValue(flag, "stream_budget_", 32, least, value) ? value : least;
    }
    return least == std::numeric_limits<int>::max() ? -1.0f : static_cast<float>(least);
}

bool LowRamBudget::Apply(const DeviceProfileResult& profile) {
    const bool lowRam = profile.Has("low_ram_budget") || IsLowRam();
    const float streaming = StreamingBudgetMB(profile);
    const int mipLimit = TextureMipLimit(profile);
    if (!lowRam && streaming < 0.0f && mipLimit < 0) {
        return false;
    }
    // Must be read before the limits are written: Resolve keeps these values when memory isn't
    // short, and the worker count is compared with them.
    const MemoryBudget before = ReadCurrent();
    const MemoryBudget budget = Resolve(lowRam, before, streaming);
    TextureLimits& limits = TextureLimits::Get();
    // An earlier, stricter limit survives, and -1 can't loosen one.
    limits.mipLimit = std::max(limits.mipLimit, mipLimit);
    limits.memoryMB = budget.StreamingMemoryMB;
    limits.mostReduction = budget.StreamingMaxLevelReduction;
    limits.mostFileRequests = budget.StreamingMaxFileIO;
    if (budget.JobWorkers != before.JobWorkers) {
        engine::SetWorkerCount(budget.JobWorkers);
    }
    return true;
}

void LowRamBudget::ApplyAtBoot() {
    if (Apply(DeviceProfiles::GetCurrent())) {
        engine::Log::Info(engine::Format("[DeviceProfile] memory budget at boot: {0} texLimit={1}",
                                         ReadCurrent().ToString(), TextureLimits::Get().mipLimit));
    }
}

} // namespace foundation::profiles
