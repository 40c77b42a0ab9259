#include "game/menus/jobs/JobStart.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/EconomyEvents.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/facilities/care/BusRepairPopup.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/container/ContainerImpl.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/score/ReputationScoreSO.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/jobs/generation/RideForecast.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/records/TakenJobs.h"
#include "game/jobs/rules/JobRouteGuard.h"
#include "game/menus/drivers/DriverDesk.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/world/map/RouteInfo.h"

#include <algorithm>

using engine::Format;
using engine::StoredSettings;
using gameflow::DestinationType;
using gameflow::GameData;
using gameflow::GameType;
using gameflow::MainMenuController;
using gameflow::TimedDestinationData;
using jobs::JobLevelData;
using services::AdController;
using services::RewardGiven;
using ui::CanvasScreenControllerSO;
using ui::PopUpData;
using ui::ScreenParameter;

namespace menus {

void WatchAdFor(const JobLevelData& job, bool isOverdue, const std::function<void()>& begin) {
    const std::string length = engine::ToLower(engine::ToText(job.distanceType));
    const std::string mode = job.jobType == jobs::JobType::Freight ? "contract"
                             : job.curatedSOIndex < 0              ? "quick"
                                                                   : "curated";
    if (job.isAdJob) {
        const auto whenSeen = [begin](RewardGiven) {
            career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::PlayAdJob, 1);
            begin();
        };
        AdController::Instance()->ShowRewardAd(RewardGiven::AdJob, whenSeen, {}, length, job.id, mode);
    } else if (isOverdue) {
        AdController::Instance()->ShowInterstitial(
            RewardGiven::AdJob, [begin](RewardGiven) { begin(); }, begin, begin, length, job.id, mode);
    } else {
        begin();
    }
}

bool CanDrive(CanvasScreenControllerSO& screens, const JobLevelData& job) {
    const auto map = foundation::ContainerImpl::GetInstance()->Resolve<world::RouteInfo>();
    if (jobs::JobRouteGuard::CanDrive(map, job.sourceID, job.destinationID, job.noOfTerrains)) {
        return true;
    }
    ui::ShowPopUp(screens, PopUpData::Ok("Route Unavailable",
                                         "This route can't be driven right now. Please pick another job.", {}, "Ok"));
    return false;
}

void CheckLeftRide(CanvasScreenControllerSO& screens, const std::function<void()>& goOn) {
    const gameflow::CheckPointSaveDataItem* left = gameflow::JobHandOver::TryGetLeftRide();
    if (!left) {
        return goOn();
    }
    const std::string message =
        Format("Your ride to {0} still waits for you. It ends, unpaid, as soon as other passengers have got in.",
               jobs::GetPlainName(engine::ToText(left->job->destinationID)));
    ui::ShowPopUp(screens, PopUpData::YesAndNo("Drive Another One?", message, goOn, "Drive", "Cancel").SetWaring(true));
}

static void WarnOfCondition(CanvasScreenControllerSO& screens, const std::string& busID,
                            const facilities::BusConditionStatus& bus, const std::function<void()>& goOn) {
    const auto openGarage = [&screens, busID] {
        screens.UpdateScreen(ui::screens::garage, ScreenParameter::OpenExclusive().SetData(busID));
    };
    const PopUpData question =
        bus.canStartRide
            ? PopUpData::YesAndNo("Bus Condition Low",
                                  Format("This bus's health is at {0}%.\nRepair in the Garage to restore health, or "
                                         "continue.",
                                         bus.displayPercent),
                                  openGarage, goOn, "Garage", "Continue")
            : PopUpData::YesAndNo("BUS CONDITION CRITICAL",
                                  Format("BUS UNUSABLE — this bus's health is at {0}%.\nRepair it in the Garage before "
                                         "starting a new ride.",
                                         bus.displayPercent),
                                  openGarage, "Garage", "Okay");
    ui::ShowPopUp(screens, question);
}

void CheckBus(CanvasScreenControllerSO& screens, const std::string& busID, const std::function<void()>& goOn) {
    facilities::BusConditionStatus bus;
    if (!busID.empty() && facilities::BusRepairService::TryGetStatus(busID, bus) &&
        bus.state >= garage::BusConditionState::Poor) {
        return WarnOfCondition(screens, busID, bus, goOn);
    }
    goOn();
}

// --- Contracts ---

bool HasOneBus(const JobLevelData& job) { return jobs::ContractLocks::ListBuses(job, true).size() == 1; }

void OpenTicket(CanvasScreenControllerSO& screens, const jobs::JobOrder& order) {
    if (order.driver != company::EmployeeID::None && HasOneBus(order.job)) {
        return TakeOrder(screens, order, [] {});
    }
    screens.UpdateScreen(ui::screens::ticket, ScreenParameter::OpenExclusive().SetData(order));
}

static void OpenDrivers(CanvasScreenControllerSO& screens) {
    if (screens.IsScreenOpened(ui::screens::jobs.GetId())) {
        return screens.TryGetScreen<NewJobMenu>(ui::screens::jobs)->OpenTab(NewJobMenu::driversTab);
    }
    screens.UpdateScreen(ui::screens::jobs,
                         ScreenParameter::OpenExclusive().SetData(NewJobMenu::driversTab).SetClearHistory(true));
}

// A way through hills takes longer than its length says. Others may hold a driver up, and not everybody stands in a bay
// at the first try.
static float GetDuration(const JobLevelData& job) {
    constexpr float margin = 1.2f;
    constexpr float toPark = 90.0f; // seconds
    return std::max(job.durationInSeconds, margin * jobs::ForecastDriving(job) + toPark -
                                               TimedDestinationData::GetTime(DestinationType::BusStop)); // the ride's
}

static void Drive(jobs::JobOrder order, GameType type) {
    order.job.durationInSeconds = GetDuration(order.job);
    if (!gameflow::JobHandOver::DescribeContract(order, *GameData::Load(), type)) {
        return;
    }
    NewJobMenu::s_JobPlayed = true;
    MainMenuController::GetInstance()->LoadGameScene();
}

static void RefuseDriver(CanvasScreenControllerSO& screens) {
    ui::ShowPopUp(screens, PopUpData::Ok("Employee Not Available", "Employee Is Assigned To Another Job", {}, "Okay"));
}

static void Send(CanvasScreenControllerSO& screens, const jobs::JobOrder& order) {
    jobs::JobSaveData::AskToReplace(order.job); // before anything happens: it does even when the game ends in between
    if (!jobs::DriverTrips::Begin(order)) {
        StoredSettings::DeleteKey(jobs::TakenJobs::boardToFill);
        StoredSettings::DeleteKey(jobs::TakenJobs::contract);
        StoredSettings::Save(); // the job stays on its board
        return RefuseDriver(screens);
    }
    StoredSettings::DeleteKey(jobs::TakenJobs::boardToFill);
    MainMenuController::GetInstance()->_removeFreightJob->RaiseEvent();
    OpenDrivers(screens);
}

bool NeedsAd(const JobLevelData& job) { return job.isAdJob || StoredSettings::GetInt("EndScreenAd") != 0; }

static void ReportRefusal(std::string lockType, std::string itemId, std::string redirectTarget) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::ProgressionLockedEventArgs{.lockType = lockType,
                                              .currentLevel = career::PlayerData::Instance()->gameLevel,
                                              .redirectOffered = !redirectTarget.empty(),
                                              .redirectTarget = std::move(redirectTarget),
                                              .context = "job_confirm",
                                              .attemptedAction = "start_ride",
                                              .itemId = std::move(itemId),
                                              .itemType = lockType == "route_refused" ? "route" : "bus"});
}

// A rented bus is always fit.
static bool CanUseBus(CanvasScreenControllerSO& screens, const jobs::JobOrder& order,
                      const std::function<void()>& onRepaired) {
    const garage::GarageSaveData::Bus bus = garage::GarageSaveData::TryGetTruckSaveData(order.busID);
    const bool isForDriver = order.driver != company::EmployeeID::None;
    if (!bus && !order.busID.empty()) { // sold while the ticket lay open
        ui::ShowPopUp(screens,
                      PopUpData::Ok("Bus Unavailable", "This bus was sold. Please choose another one.", {}, "Okay"));
        return false;
    }
    if (isForDriver && (!bus || order.busID == jobs::ContractLocks::askLeftBus())) {
        ui::ShowPopUp(screens, PopUpData::Ok("Bus Unavailable", "Only you can drive this bus now.", {}, "Okay"));
        return false;
    }
    if (!bus) {
        return true;
    }
    const std::string model(engine::ToText(bus->truckID));
    if (bus->truckAvailableState == garage::GarageItemAvailableState::NotAvailable) {
        ReportRefusal("bus_unavailable", model, "driver_menu");
        ui::ShowPopUp(screens, PopUpData::YesAndNo(
                                   "Bus Unavailable",
                                   "This bus is currently assigned to another driver. Please choose a "
                                   "different bus or manage the active job from the Driver Menu.",
                                   [&screens] { OpenDrivers(screens); }, "Driver Menu", "Okay"));
        return false;
    }
    facilities::BusConditionStatus status;
    if (facilities::BusRepairService::TryGetStatus(order.busID, status) && !status.canStartRide) {
        ReportRefusal("bus_condition", model, "repair");
        facilities::BusRepairPopup::Open(order.busID, screens, *MainMenuController::GetInstance(), onRepaired,
                                         "job_confirm");
        return false;
    }
    return true;
}

static std::string GetClass(const garage::GarageSaveItem& bus) {
    engine::Ref<garage::VehicleSO> model;
    return garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus.truckID, model)
               ? std::string(engine::ToText(model->truckType))
               : std::string();
}

// Without one of its class at home, or a rented one, the player has fewer contracts until a driver is back; without any
// he has only quick jobs.
static void CheckLastBus(CanvasScreenControllerSO& screens, const jobs::JobOrder& order,
                         const std::function<void()>& goOn) {
    const garage::GarageSaveData::Bus sent = garage::GarageSaveData::TryGetTruckSaveData(order.busID);
    const auto isFree = [&](const garage::GarageSaveData::Bus& bus) {
        return bus->uniqueID != order.busID && bus->CanDrive();
    };
    const auto isAlike = [&](const garage::GarageSaveData::Bus& bus) {
        return isFree(bus) && GetClass(*bus) == GetClass(*sent);
    };
    const auto& buses = garage::GarageSaveData::Instance()->truckSaveDatas;
    garage::VehicleID rented{};
    if (garage::GarageSaveData::TryGetRentedTruck(rented) || std::ranges::any_of(buses, isAlike)) {
        return goOn();
    }
    const std::string kind = std::ranges::any_of(buses, isFree) ? GetClass(*sent) + " " : "";
    const std::string message = Format("It is away for {0}. Until one is back, you can't drive {1}contracts.",
                                       GetTripTime(*company::EmployeeInfo::Get().TryGetEmployee(order.driver)), kind);
    ui::ShowPopUp(
        screens,
        PopUpData::YesAndNo("Send Your Last " + kind + "Bus?", message, goOn, "Send", "Cancel").SetWaring(true));
}

void TakeOrder(CanvasScreenControllerSO& screens, const jobs::JobOrder& order, const std::function<void()>& onRepaired,
               GameType type) {
    if (!CanDrive(screens, order.job)) {
        return ReportRefusal(
            "route_refused",
            Format("{0}_{1}", engine::ToText(order.job.sourceID), engine::ToText(order.job.destinationID)), "");
    }
    if (!CanUseBus(screens, order, onRepaired)) {
        return;
    }
    const company::EmployeeSaveItem* driver = company::EmployeeSaveData::TryGetEmployeeSaveData(order.driver);
    if (driver && driver->employeeState == company::EmployeeState::Driving) {
        return RefuseDriver(screens);
    }
    const bool needsAd = NeedsAd(order.job);
    if (order.driver != company::EmployeeID::None) {
        return CheckLastBus(screens, order, [&screens, order, needsAd] {
            WatchAdFor(order.job, needsAd, [&screens, order] { Send(screens, order); });
        });
    }
    CheckLeftRide(screens,
                  [order, type, needsAd] { WatchAdFor(order.job, needsAd, [order, type] { Drive(order, type); }); });
}

} // namespace menus
