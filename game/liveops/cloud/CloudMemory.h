#pragma once
// CloudMemory: what this installation knows of the copies in the cloud, record by record. Nothing else tells whose
// money it is that the player has: so that part is kept in the settings, too.

#include "game/foundation/saving/SaveRecord.h"
#include "game/liveops/cloud/CloudShares.h"

namespace liveops {

struct CloudSlotMemory {
    std::string name = {};
    CloudShares shares = {};
    std::vector<std::string> gone = {};       // buses that were sold anywhere; of the player's: see CloudReceipts.h
    std::vector<std::string> busDigests = {}; // of each bus, at the last copy
    std::string digest = {};                  // of the last copy
    std::vector<std::int64_t> taken = {};     // of the player's, by others: see Belongings.h
    std::vector<std::int64_t> refunded = {};  // of the player's, until he has read of it: see CloudReceipts.h
    RECORD(CloudSlotMemory, name, shares, gone, busDigests, digest, taken, refunded)

    void Learn(const CloudHeader& header); // what that copy knows
};

struct CloudMemory : foundation::SaveRecord<CloudMemory> {
    static constexpr RecordFile file{Slot::CloudMemory, 2026, "no knowledge of the cloud"};

    std::vector<CloudSlotMemory> slots;
    RECORD(CloudMemory, slots)

    // Of the record with this name. Holds until the next one is asked for.
    CloudSlotMemory& Get(const std::string& name);

    static bool IsKept(); // in one place or the other
    static void KeepTwice();
};

} // namespace liveops
