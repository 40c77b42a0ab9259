#include "game/menus/jobs/JobStart.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/container/ContainerImpl.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/rules/JobRouteGuard.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/world/map/RouteInfo.h"

using engine::Format;
using engine::StoredSettings;
using gameflow::GameData;
using gameflow::GameType;
using jobs::JobLevelData;
using services::AdController;
using services::RewardGiven;
using ui::CanvasScreenControllerSO;
using ui::PopUpData;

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

void WarnOfCondition(CanvasScreenControllerSO& screens, const facilities::BusConditionStatus& bus,
                     const std::function<void()>& driveOn) {
    const auto openGarage = [&screens] {
        screens.UpdateScreen(ui::screens::garage, ui::ScreenParameter::OpenExclusive());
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
    ui::ShowPopUp(screens, question);
}

static void BeginContract(const JobLevelData& job, const std::string& uniqueID, GameType type) {
    if (!gameflow::JobHandOver::DescribeContract(job, uniqueID, *GameData::Load(), type)) {
        return;
    }
    if (type != GameType::Custom) { // it leaves its board
        StoredSettings::SetText("FreightJobID", job.id);
        StoredSettings::SetInt("RemoveJob", static_cast<int>(job.jobType));
        StoredSettings::Save();
    }
    NewJobMenu::s_JobPlayed = true;
    gameflow::MainMenuController::GetInstance()->LoadGameScene();
}

void DriveContract(CanvasScreenControllerSO& screens, const JobLevelData& job, GameType type, bool isAdOverdue) {
    if (!CanDrive(screens, job)) {
        return;
    }
    const std::string uniqueID = jobs::ContractLocks::ChooseBus(job);
    const auto begin = [job, uniqueID, type, isAdOverdue] {
        WatchAdFor(job, isAdOverdue, [job, uniqueID, type] { BeginContract(job, uniqueID, type); });
    };
    facilities::BusConditionStatus bus;
    if (facilities::BusRepairService::TryGetStatus(uniqueID, bus) && bus.state >= garage::BusConditionState::Poor) {
        return WarnOfCondition(screens, bus, begin);
    }
    begin();
}

} // namespace menus
