#pragma once
// PlayerData: what the player owns and has reached. Only stands in for the saved record: it begins anew at each start.

#include <cstdint>
#include <memory>

namespace career {

struct PlayerData {
    std::int32_t cash = 0;
    std::int32_t gems = 0;
    std::int32_t keys = 0;
    std::int32_t gameLevel = 1; // the master level

    // Made on first use. A reload replaces it, so hold it no longer than you need it.
    static std::shared_ptr<PlayerData> Instance();
    // Reads the record again.
    static void DeSerializedPlayerData() {}

    static void AnnounceStandIn();
};

} // namespace career
