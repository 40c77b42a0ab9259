#pragma once
// BusConditionAnalytics: reports what the player was offered for a worn or stuck bus, and what he took.

#include <string>

namespace facilities {

struct BusConditionStatus;

class BusConditionAnalytics {
public:
    static void LogPromptShown(const std::string& trigger, const BusConditionStatus& status);
    // `method` is "cash" or "ad". `status` is how the bus was before, `percentAfter` how it is.
    static void LogRepaired(const std::string& trigger, const std::string& method, const BusConditionStatus& status,
                            int percentAfter);
    static void LogNotRepaired(const std::string& trigger, const std::string& outcome, const BusConditionStatus& status,
                               int percentAfter);
    static void LogRepairCashShort(const std::string& trigger, const BusConditionStatus& status);

    static void LogTowOffered(bool canRespawn, bool canRecover, int secondsIntoRide);
    static void LogTowTaken(const std::string& action, int cost, bool toRepairBay, int secondsIntoRide);
    static void LogTowCancelled(int secondsIntoRide);
};

} // namespace facilities
