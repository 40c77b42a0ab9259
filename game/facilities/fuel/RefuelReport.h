#pragma once
// RefuelReport: how players get their fuel, and what keeps them from it.

#include "game/facilities/fuel/PetrolBunkUI.h"

namespace facilities {

class FuelChecker;

struct RefuelReport {
    // The player was asked.
    static void TellShown(PetrolBunkUIMode mode, bool isQuickJob, const FuelChecker& fuel);
    // What he did: "paid_cash", "watched_ad", "insufficient_cash", "dismissed", or "grace_fuel_added" for him.
    static void TellAction(const std::string& action, float litres, PetrolBunkUIMode mode, int cost, bool isQuickJob);
};

} // namespace facilities
