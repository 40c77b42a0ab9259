#pragma once
// CloudBuses: the player's buses on several machines. One that was sold anywhere is gone, and one that only the other
// machine has changed is as it was left there.

#include <string>
#include <vector>

namespace liveops {

class CloudBuses {
public:
    // What is missing here wasn't sold: its record may have been lost.
    static void NoteSold(std::vector<std::string>& gone);
    static void RemoveSold(const std::vector<std::string>& gone);

    // Of each bus, as it is here.
    static std::vector<std::string> GetDigests();
    // Those to which nothing has happened since these digests were taken, with all that was bought for them anywhere.
    static void TakeOverUntouched(const std::vector<std::string>& digests, const std::string& record);
};

} // namespace liveops
