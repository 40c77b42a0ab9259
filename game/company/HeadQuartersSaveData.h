#pragma once
// HeadQuartersSaveData: the company's headquarters. Only stands in for the saved record: it begins anew at each start.

#include <cstdint>
#include <memory>

namespace company {

struct HeadQuartersSaveData {
    std::int32_t currentLevel = 1;

    // Made on first use. A reload replaces it, so hold it no longer than you need it.
    static std::shared_ptr<HeadQuartersSaveData> Instance();

    static void AnnounceStandIn();
};

} // namespace company
