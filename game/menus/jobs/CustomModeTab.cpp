#include "game/menus/jobs/CustomModeTab.h"

#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/container/ContainerImpl.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/economy/JobRewardUtils.h"
#include "game/jobs/economy/TripEarningsCalculator.h"
#include "game/jobs/generation/RegionJobPoolBuilder.h"
#include "game/jobs/records/JobOrder.h"
#include "game/menus/jobs/JobStart.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <array>

using company::HeadQuartersSaveData;
using garage::GarageSaveData;
using jobs::JobLevelData;
using jobs::RegionJobPoolBuilder;

namespace menus {

COMPONENT_CODE(CustomModeTab)

static constexpr std::array startHours{6, 10, 12, 16, 20, 0}; // as the tabs name them

// A little less than contracts pay, as those also say when and where.
static float GetIncome(garage::BusType type, float metres) {
    constexpr float share = 0.8f;
    std::vector<engine::Ref<garage::VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(type, models);
    const auto trip = jobs::TripEarningsCalculator::TryCalculate(*models.front(), {}, metres / 1000.0f);
    return trip ? static_cast<float>(
                      jobs::JobRewardUtils::RoundToNearestHundreds(share * static_cast<float>(trip->netFinal)))
                : 0.0f;
}

CustomModeTab& CustomModeTab::Add(engine::SceneObject& filters) {
    CustomModeTab& tab = ui::AddRow(filters, 0.0f).GetObject().AddComponent<CustomModeTab>();
    tab._startTimes = &ui::AddNamedTabs(tab.GetObject(), {"6 AM", "10 AM", "Noon", "4 PM", "8 PM", "Midnight"});
    tab._startTimes->OnChosen.AddAuthored(&tab, &CustomModeTab::CreateCustomModeCards);
    return tab;
}

void CustomModeTab::Fill() {
    _startTimes->GetObject().SetActive(false);
    constexpr int requiredLevel = 5;
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"MM_Open", "CustomMode"}));
    if (career::PlayerData::Instance()->gameLevel < requiredLevel) {
        return GetBoard().ShowNotice("Insufficient Master Level", "Reach Master Level 5 to Play CustomMode");
    }
    if (!GarageSaveData::GetHomeScreenTruck()) {
        return GetBoard().ShowNotice("No Bus", "Here you choose where your own bus goes. There is none in your yard.");
    }
    if (HeadQuartersSaveData::GetBoughtBranchOfficeCount() < 2) {
        return GetBoard().ShowNotice("No routes yet",
                                     "Here you choose your way between cities where you have an office. Contracts "
                                     "lead to others, and sell you the next one.",
                                     NewJobMenu::contractsTab);
    }
    _startTimes->GetObject().SetActive(true);
    FindCustomRoutes();
    CreateCustomModeCards(_startTimes->GetChosen());
}

void CustomModeTab::FindCustomRoutes() {
    const auto map = foundation::ContainerImpl::GetInstance()->Resolve<world::RouteInfo>();
    engine::Ref<garage::VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(GarageSaveData::GetHomeScreenTruck()->truckID, model);
    _customRoutes.clear();
    for (const jobs::QuickJobPoolEntry& pair :
         RegionJobPoolBuilder::Build(*map, jobs::ContractJobConfigSO::Get().bandTable)) {
        if (!HeadQuartersSaveData::IsBranchOfficeBought(pair.source) ||
            !HeadQuartersSaveData::IsBranchOfficeBought(pair.destination)) {
            continue;
        }
        JobLevelData& route = _customRoutes.emplace_back();
        jobs::JobWays::SetRoute(route, pair, *map);
        route.distanceInMeters = world::RouteInfo::GetDistanceFromNoOfTerrains(pair.noOfTerrains);
        route.durationInSeconds = world::RouteInfo::GetTravelTimeForDistance(route.distanceInMeters);
        route.jobType = jobs::JobType::Freight;
        route.hasRestStop = true;
        route.vehicleType = {model->truckType};
        route.quickJobTruck = model->vehicleID;
        route.reward = GetIncome(model->truckType, route.distanceInMeters);
        route.xpCount = 1;
    }
}

void CustomModeTab::CreateCustomModeCards(int startTime) {
    for (JobLevelData& route : _customRoutes) {
        route.weatherAndTime = {.timeInHours = startHours.at(static_cast<std::size_t>(startTime))};
    }
    const auto& current = GetBoard().GetCurrentSelectedJob();
    const std::string chosen = current ? current->id : "";
    GetBoard().RenderJobCards(_customRoutes);
    const auto route = std::ranges::find(_customRoutes, chosen, &JobLevelData::id);
    if (route != _customRoutes.end()) {
        GetBoard().OnJobSelected(*route);
    }
}

void CustomModeTab::Take() {
    if (const auto& job = GetBoard().GetCurrentSelectedJob()) {
        const jobs::JobOrder order{.job = *job, .busID = jobs::ContractLocks::ChooseBus(*job)};
        CheckBus(GetScreens(), order.busID,
                 [&screens = GetScreens(), order] { TakeOrder(screens, order, {}, gameflow::GameType::Custom); });
    }
}

} // namespace menus
