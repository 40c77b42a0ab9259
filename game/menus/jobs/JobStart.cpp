// From the board to the ride.

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/places/CityInfo.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/container/ContainerImpl.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/events/JobEvents.h"
#include "game/jobs/rules/JobRouteGuard.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/showroom/TruckShowRoomMenu.h"
#include "game/services/ads/AdController.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/world/map/RouteInfo.h"

using engine::Format;
using engine::StoredSettings;
using gameflow::GameData;
using gameflow::MainMenuController;
using jobs::ContractLock;
using jobs::ContractLocks;
using services::AdController;
using services::RewardGiven;
using ui::PopUpData;

namespace menus {

void NewJobMenu::TakeJobListener() {
    if (!_takeButtonLook.IsOver()) {
        return;
    }
    if (_tabSelector->GetChosen() == driversTab) {
        return TakeDriver();
    }
    if (!_currentJobData) {
        return;
    }
    if (_currentJobData->jobType == jobs::JobType::Freight) {
        return TakeContract();
    }
    if (_currentJobData->isAdJob || !TryShowPremiumJobUpsell(*_currentJobData)) {
        TakeQuickJob();
    }
}

// Who can't drive it is told why, and led to where he can do something about it.
void NewJobMenu::TakeContract() {
    const std::optional<ContractLock> lock = ContractLocks::Find(*_currentJobData);
    if (!lock) {
        engine::Resources::Load<jobs::TakeJobEvent>("Events/Jobs/Taken")->RaiseEvent(*_currentJobData);
        return _selectedEmployee != company::EmployeeID::None ? AssignEmployee(*_currentJobData)
                                                              : DriveContract(*_currentJobData);
    }
    ContractLocks::Report(*lock, *_currentJobData);
    ui::CanvasScreenControllerSO& controller = *GetScreenController();
    if (lock->screen && !controller.HasScreen(*lock->screen)) {
        ui::ShowPopUp(controller, PopUpData::Ok(lock->heading, lock->message, {}, "Ok"));
        return;
    }
    const auto redirect = [this, screen = lock->screen, city = lock->city, busType = lock->busType] {
        if (city) {
            BuyOffice(*city);
        } else if (busType != garage::BusType::None) {
            GetScreenController()->UpdateScreen(
                *screen, ui::ScreenParameter::OpenExclusive().SetData(ShowRoomScreenParameters{.truckType = busType}));
        } else if (screen) {
            GetScreenController()->UpdateScreen(*screen, ui::ScreenParameter::OpenExclusive());
        } else {
            OpenQuickJobsTab();
        }
    };
    ui::ShowPopUp(controller, PopUpData::YesAndNo(lock->heading, lock->message, redirect, lock->redirect, "Close"));
}

void NewJobMenu::BuyOffice(world::TerrainID city) {
    career::CityInfoData info;
    if (!career::CityInfo::Get().TryGetCityInfo(city, info)) {
        return;
    }
    const bool isPaid = MainMenuController::GetInstance()->TrySell<company::HeadQuartersSaveData>(
        career::ItemBuyValueData::Cash(static_cast<int>(info.buyingPrice)),
        career::ResourceArg::ItemTypeAndID("CityBuy", std::string(engine::ToText(city))), [city] {
            company::HeadQuartersSaveData::RegisterCities({city});
            company::HeadQuartersSaveData::SetBranchOfficeAsBought(city);
        });
    if (!isPaid) {
        return;
    }
    ui::ShowToast("You have an office in " + jobs::GetPlainName(engine::ToText(city)));
    const JobLevelData job = *_currentJobData;
    OnTabSelected(_tabSelector->GetChosen());
    OnJobSelected(job);
}

void NewJobMenu::DriveContract(const JobLevelData& job) {
    if (!CanDrive(job)) {
        return;
    }
    const std::string uniqueID = ContractLocks::ChooseBus(job);
    facilities::BusConditionStatus bus;
    if (facilities::BusRepairService::TryGetStatus(uniqueID, bus) && bus.state >= garage::BusConditionState::Poor) {
        return WarnOfCondition(bus, [this, job, uniqueID] { BeginContract(job, uniqueID); });
    }
    BeginContract(job, uniqueID);
}

void NewJobMenu::WarnOfCondition(const facilities::BusConditionStatus& bus, const std::function<void()>& driveOn) {
    const auto openGarage = [this] {
        GetScreenController()->UpdateScreen(ui::screens::garage, ui::ScreenParameter::OpenExclusive());
    };
    const PopUpData question =
        bus.canStartRide
            ? PopUpData::YesAndNo("Bus Condition Low",
                                  Format("This bus's health is at {0}%.\nRepair in the Garage to restore health, or "
                                         "continue.",
                                         bus.displayPercent),
                                  openGarage, driveOn, "Garage", "Continue")
            : PopUpData::YesAndNo("BUS CONDITION CRITICAL",
                                  Format("BUS UNUSABLE — this bus's health is at {0}%.\nRepair it in the Garage before "
                                         "starting a new ride.",
                                         bus.displayPercent),
                                  openGarage, "Garage", "Okay");
    ui::ShowPopUp(*GetScreenController(), question);
}

void NewJobMenu::BeginContract(const JobLevelData& job, const std::string& uniqueID) {
    const bool isCustom = _tabSelector->GetChosen() == customTab;
    if (!gameflow::JobHandOver::DescribeContract(job, uniqueID, *GameData::Load(),
                                                 isCustom ? gameflow::GameType::Custom : gameflow::GameType::Job)) {
        return;
    }
    if (!isCustom) { // it leaves its board
        StoredSettings::SetText("FreightJobID", job.id);
        StoredSettings::SetInt("RemoveJob", static_cast<int>(job.jobType));
        StoredSettings::Save();
    }
    s_JobPlayed = true;
    MainMenuController::GetInstance()->LoadGameScene();
}

bool NewJobMenu::CanDrive(const JobLevelData& job) {
    const auto map = foundation::ContainerImpl::GetInstance()->Resolve<world::RouteInfo>();
    if (jobs::JobRouteGuard::CanDrive(map, job.sourceID, job.destinationID, job.noOfTerrains)) {
        return true;
    }
    ui::ShowPopUp(
        *GetScreenController(),
        PopUpData::Ok("Route Unavailable", "This route can't be driven right now. Please pick another job.", {}, "Ok"));
    return false;
}

// Who will have to see an advertisement is asked first.
void NewJobMenu::TakeQuickJob() {
    if (!_currentJobData->isAdJob && !_needAdWatchToPlayAnyJob) {
        return StartQuickJob();
    }
    ui::ShowPopUp(*GetScreenController(), PopUpData::YesAndNo(
                                              "Take Quick Job", "Are you sure you want to take this Job?",
                                              [this] { StartQuickJob(); }, "Yes", "No"));
}

// Only a job that pays for its advertisement needs it to be seen; every other one begins in any case. The board may
// show another one by then.
void NewJobMenu::StartQuickJob() {
    const JobLevelData job = *_currentJobData;
    if (!job.isAdJob && !_needAdWatchToPlayAnyJob) {
        return SelfDrive(job);
    }
    const std::string length = engine::ToLower(engine::ToText(job.distanceType));
    const std::string mode = job.curatedSOIndex < 0 ? "quick" : "curated";
    const auto drive = [screen = Ref<NewJobMenu>(this), job] {
        if (screen) {
            screen->SelfDrive(job);
        }
    };
    if (job.isAdJob) {
        const auto whenSeen = [drive](RewardGiven) {
            career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::PlayAdJob, 1);
            drive();
        };
        AdController::Instance()->ShowRewardAd(RewardGiven::AdJob, whenSeen, {}, length, job.id, mode);
    } else {
        AdController::Instance()->ShowInterstitial(
            RewardGiven::AdJob, [drive](RewardGiven) { drive(); }, drive, drive, length, job.id, mode);
    }
}

// Nothing is written before the job can be driven.
void NewJobMenu::SelfDrive(const JobLevelData& job) {
    if (!CanDrive(job) || !gameflow::JobHandOver::DescribeQuickJob(job, *GameData::Load())) {
        return;
    }
    // The next menu puts another job in its place.
    StoredSettings::SetText("QuickJobID", job.id);
    StoredSettings::SetInt("RefreshJob", static_cast<int>(job.jobType));
    StoredSettings::Save();
    s_JobPlayed = true;
    MainMenuController::GetInstance()->LoadGameScene();
}

} // namespace menus
