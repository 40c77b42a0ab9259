#pragma once
// BusRepairService: how a bus of the player is, what it costs to mend it, and the repair itself: in his garage, and at
// a repair bay on the road. A repair makes the bus as good as it can be.
//
//   BusConditionStatus status;
//   if (BusRepairService::TryGetStatus(uniqueID, status) && !status.canStartRide) { ... }

#include "game/garage/condition/BusConditionConfigSO.h"

#include <functional>
#include <string>

namespace career {
class ICurrencyResolver;
}

namespace facilities {

struct BusConditionStatus {
    std::string uniqueID;
    garage::VehicleID vehicleID = garage::VehicleID::None;
    bool isOwned = false; // else it is lent for the present ride
    float condition = 0.0f;
    float capacity = 0.0f;
    int displayPercent = 0; // what the player reads
    int capacityPercent = 0;
    garage::BusConditionState state = garage::BusConditionState::Good;
    bool canStartRide = false;
    garage::BusRepairOptions repair;
};

GAME_ENUM(BusRepairResult, int, Repaired, InsufficientCash, AdUnavailable, NotAllowed, NotOwned)

class BusRepairService {
public:
    // An empty id is the bus that is lent for the present ride. False when there is no such bus.
    static bool TryGetStatus(const std::string& uniqueID, BusConditionStatus& status);

    // `trigger` is for reports: where the player was asked. Nothing is paid unless the bus is mended.
    static BusRepairResult RepairWithCash(const std::string& uniqueID, career::ICurrencyResolver& wallet,
                                          const std::string& trigger);
    static void RepairWithAd(const std::string& uniqueID, const std::function<void(BusRepairResult)>& onDone,
                             const std::string& trigger);

private:
    static void Restore(const BusConditionStatus& before, const char* method, const std::string& trigger);
};

} // namespace facilities
