#include "game/facilities/care/BusConditionAnalytics.h"

#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/analytics/events/UpkeepEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/garage/condition/BusConditionTracker.h"

#include <algorithm>

using career::PlayerData;
using engine::ToText;
using garage::BusConditionTracker;

namespace facilities {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

static int GetRideNumber() {
    return BusConditionTracker::GetCurrent() ? PlayerData::Instance()->noOfTripFinishCount + 1 : 0;
}

static bool IsCashShort(const BusConditionStatus& status) {
    return status.repair.cashAvailable && status.repair.cashCost > PlayerData::Instance()->cash;
}

static std::string GetPlacement(const std::string& trigger) {
    return trigger == "emergency" ? "BusConditionEmergency" : "BusConditionRepair";
}

void BusConditionAnalytics::LogPromptShown(const std::string& trigger, const BusConditionStatus& status) {
    const bool isEmergency = trigger == "emergency"; // an advertisement mends any bus then
    const bool takesCash = !isEmergency && status.repair.cashAvailable;
    GetReports().LogEvent(analytics::SinkPromptShownEventArgs{.sinkType = "repair",
                                                              .meterLevel = status.displayPercent,
                                                              .trigger = trigger,
                                                              .canRepair = isEmergency || status.isOwned || takesCash,
                                                              .cashCost = takesCash ? status.repair.cashCost : 0,
                                                              .cashBalance = PlayerData::Instance()->cash,
                                                              .rideNum = GetRideNumber(),
                                                              .cashShort = takesCash && IsCashShort(status),
                                                              .adPlacement = GetPlacement(trigger)});
}

// --- Repairs ---

static analytics::RepairActionEventArgs MakeRepairReport(const std::string& trigger, const BusConditionStatus& status,
                                                         int percentAfter) {
    return {.trigger = trigger,
            .partType = "all",
            .healthBefore = status.displayPercent,
            .healthAfter = percentAfter,
            .busId = std::string(ToText(status.vehicleID)),
            .rideOnly = !status.isOwned,
            .rideNum = GetRideNumber(),
            .cashShort = IsCashShort(status)};
}

void BusConditionAnalytics::LogRepaired(const std::string& trigger, const std::string& method,
                                        const BusConditionStatus& status, int percentAfter) {
    analytics::RepairActionEventArgs report = MakeRepairReport(trigger, status, percentAfter);
    report.outcome = "repaired";
    report.paymentMethod = method;
    report.adUsed = method == "ad";
    report.cost = report.adUsed ? 0 : status.repair.cashCost;
    report.cashShort &= report.adUsed;
    report.adPlacement = report.adUsed ? GetPlacement(trigger) : "";
    GetReports().LogEvent(report);
}

void BusConditionAnalytics::LogNotRepaired(const std::string& trigger, const std::string& outcome,
                                           const BusConditionStatus& status, int percentAfter) {
    const bool isAdMissing = outcome == "ad_unavailable";
    analytics::RepairActionEventArgs report = MakeRepairReport(trigger, status, percentAfter);
    report.outcome = outcome;
    report.paymentMethod = isAdMissing ? "ad" : "none";
    report.adPlacement = isAdMissing ? GetPlacement(trigger) : "";
    GetReports().LogEvent(report);
}

void BusConditionAnalytics::LogRepairCashShort(const std::string& trigger, const BusConditionStatus& status) {
    analytics::RepairActionEventArgs report = MakeRepairReport(trigger, status, status.displayPercent);
    report.outcome = "insufficient_cash";
    report.paymentMethod = "cash";
    report.cashShort = true;
    GetReports().LogEvent(report);
}

// --- Towing ---

static analytics::TowActionEventArgs MakeTowReport(const std::string& action, int secondsIntoRide) {
    const auto tracker = BusConditionTracker::GetCurrent();
    return {.action = action,
            .busCondition = tracker ? garage::BusConditionConfigSO::ToDisplayPercent(tracker->GetCondition()) : -1,
            .rideNum = GetRideNumber(),
            .timeIntoRideSec = secondsIntoRide};
}

void BusConditionAnalytics::LogTowOffered(bool canRespawn, bool canRecover, int secondsIntoRide) {
    analytics::TowActionEventArgs report = MakeTowReport("offered", secondsIntoRide);
    report.canRespawn = canRespawn;
    report.canRecover = canRecover;
    GetReports().LogEvent(report);
}

void BusConditionAnalytics::LogTowTaken(const std::string& action, int cost, bool toRepairBay, int secondsIntoRide) {
    analytics::TowActionEventArgs report = MakeTowReport(action, secondsIntoRide);
    report.cost = cost;
    report.canRespawn = action == "respawn";
    report.canRecover = !report.canRespawn;
    report.toRepairBay = toRepairBay;
    GetReports().LogEvent(report);
}

void BusConditionAnalytics::LogTowCancelled(int secondsIntoRide) {
    GetReports().LogEvent(MakeTowReport("cancelled", secondsIntoRide));
}

} // namespace facilities
