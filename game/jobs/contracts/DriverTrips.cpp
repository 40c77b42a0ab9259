/*
 * Runs the trips of hired drivers as saved records with a countdown, without simulating any
 * driving. Begin writes route, pay and bus into the driver's record, marks the bus as taken and
 * starts the clock. Collect or Abort closes the trip through End, which frees both again and wears
 * the bus. Driver record, garage record and timer have to agree, so the saves are written together
 * and the order of clock and save is chosen for a game that stops in between.
 */
#include "game/jobs/contracts/DriverTrips.h"

#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/CompanyEvents.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CommonExtension.h"
#include "game/foundation/time/TimerManager.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/events/JobReports.h"
#include "game/jobs/records/JobOrder.h"

using career::PlayerData;
using company::EmployeeInfo;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;
using company::EmployeeState;
using foundation::TimerManager;
using garage::GarageItemAvailableState;
using garage::GarageSaveData;

namespace jobs {

static analytics::IAnalyticsManager& GetReports() { return analytics::AnalyticsManagerWrapper::GetInstance(); }

// An unknown driver gives 0, which GetShare treats as a trip that is over.
static float GetTripSeconds(company::EmployeeID driver) {
    const company::EmployeeSO* who = EmployeeInfo::Get().TryGetEmployee(driver);
    return who ? who->drivingDurationInSeconds : 0.0f;
}

bool DriverTrips::Begin(const JobOrder& order) {
    const JobLevelData& job = order.job;
    const EmployeeID driver = order.driver;
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(order.busID);
    EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(driver);
    // All checks come before the first change, so a refusal leaves clock, driver and bus
    // untouched.
    if (!bus || !bus->CanDrive() || !item || item->employeeState == EmployeeState::Driving) {
        return false;
    }
    // Filled in as a copy, so the saved record doesn't change before the write below. The timer ID
    // is taken from this copy too.
    EmployeeSaveItem trip = *item;
    trip.employeeState = EmployeeState::Driving;
    trip.source = job.sourceID;
    trip.destination = job.destinationID;
    trip.factoryID = job.destinationFactoryID;
    trip.distance = job.distanceInMeters;
    // The pay is fixed at departure: Collect hands out this stored sum and doesn't work it out
    // again.
    trip.rewardCash = ContractLocks::GetPay(job, true);
    trip.truckUniqueID = bus->uniqueID;
    // First the clock: a trip without one would be over at once.
    TimerManager::GetInstance()->StartCountdown(trip.GetTimerID(), GetTripSeconds(driver));
    // Driver and bus change in one write. Saved apart, a stop in between could leave a driver on
    // the road in a bus that still counts as available.
    GarageSaveData::InOneWriteWith<EmployeeSaveData>([&] {
        *item = trip;
        bus->truckAvailableState = GarageItemAvailableState::NotAvailable;
    });
    GetReports().LogEvent(analytics::ActiveJobStartedEventArgs{
        .driverId = std::string(engine::ToText(driver)),
        .busId = bus->uniqueID,
        .routeSegment = foundation::CommonExtension::ToSnakeCase(engine::ToText(job.distanceType))});
    ReportJobStart("EmployeeMode", job, bus->truckID);
    return true;
}

// Moves the clock and nothing else: pay, distance and wear stay those of the full trip. With 40 of
// 60 minutes left, 10 remain, and GetShare jumps from about 0.33 to 0.83.
void DriverTrips::Shorten(EmployeeID driver) {
    if (const EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(driver)) {
        TimerManager::GetInstance()->ReduceTime(item->GetTimerID(), foundation::TimeClass(0, 30, 0.0f));
    }
}

// He spares the bus a little: a driver who owned it wouldn't.
static void End(EmployeeSaveItem& item, float metres) {
    // Changes both the driver's and the bus's record, so it has to be called inside a write that
    // covers both, as Collect and Abort do.
    constexpr float spared = 0.1f;
    item.employeeState = EmployeeState::Bought;
    // The driver is already free at this point, so he comes back even if his bus can't be found.
    if (const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(item.truckUniqueID)) {
        bus->truckAvailableState = GarageItemAvailableState::Available;
        bus->ApplyDamage(metres / 1000.0f, spared);
    }
}

void DriverTrips::Collect(EmployeeID driver, career::ICurrencyResolver& wallet) {
    EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(driver);
    if (!item || !item->HasFinished()) {
        return;
    }
    // Pay, driver and bus are saved as one. Otherwise a stop after the payment could leave the
    // trip open to be paid a second time.
    PlayerData::InOneWriteWith<GarageSaveData, EmployeeSaveData>([&] {
        wallet.Add(career::ItemBuyValueData::Cash(item->rewardCash),
                   career::ResourceArg::ItemTypeAndID("JobFinish", "Employee"));
        End(*item, item->distance);
    });
    TimerManager::GetInstance()->RemoveTimer(item->GetTimerID()); // still there when it ended in a closed game
    // End leaves the pay in the record, so it can still be read here. The minutes are the driver's
    // full trip time, whatever Shorten took off: 5400 seconds are reported as 90.
    GetReports().LogEvent(
        analytics::ActiveJobCollectedEventArgs{.driverId = std::string(engine::ToText(driver)),
                                               .earnings = item->rewardCash,
                                               .dispatchMinutes = engine::RoundToInt(GetTripSeconds(driver) / 60.0f)});
}

void DriverTrips::Abort(EmployeeID driver) {
    EmployeeSaveItem* item = EmployeeSaveData::TryGetEmployeeSaveData(driver);
    if (!item || !item->IsDriving()) {
        return;
    }
    // The distance driven is drawn at random and not taken from the clock: a trip of 200 km wears
    // the bus for 50 to 100 km, however early he is called back.
    GarageSaveData::InOneWriteWith<EmployeeSaveData>(
        [&] { End(*item, item->distance * engine::Random::Shared().Range(0.25f, 0.5f)); });
    // Last the clock: a game that ends between the two would else find a finished trip, and pay it.
    TimerManager::GetInstance()->RemoveTimer(item->GetTimerID());
}

float DriverTrips::GetShare(const EmployeeSaveItem& driver) {
    const float whole = GetTripSeconds(driver.employeeID);
    const float left = TimerManager::GetInstance()->GetSecondsLeft(driver.GetTimerID());
    // With 900 of 3600 seconds left the share is 0.75. A length of 0 would divide by zero, so it
    // counts as a finished trip.
    return whole > 0.0f ? engine::Clamp01(1.0f - left / whole) : 1.0f;
}

} // namespace jobs
