#include "game/menus/jobs/ContractsTab.h"

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/company/CompanyDeals.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractJobGenerationSystem.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/events/JobEvents.h"
#include "game/jobs/records/JobOrder.h"
#include "game/menus/garage/NewGarageScreen.h"
#include "game/menus/jobs/JobStart.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/showroom/TruckShowRoomMenu.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <array>

using engine::StoredSettings;
using gameflow::MainMenuController;
using garage::BusType;
using jobs::ContractLock;
using jobs::ContractLocks;
using jobs::JobLevelData;
using jobs::JobSaveData;
using ui::PopUpData;
using ui::ScreenParameter;

namespace menus {

COMPONENT_CODE(ContractsTab)

// As it is stored.
GAME_ENUM(JobCategoryType, int, All, Comfort, Economy, Luxury, Premium)

static constexpr const char* lastCategory = "ContractJobLastCategory";
// In the order of the tabs, which is that of the classes.
static constexpr std::array categories{JobCategoryType::All, JobCategoryType::Economy, JobCategoryType::Comfort,
                                       JobCategoryType::Premium, JobCategoryType::Luxury};

// Not that of a class which he has no bus for: all that he could drive would be missing.
static int GetRememberedTab() {
    const auto stored = static_cast<JobCategoryType>(StoredSettings::GetInt(lastCategory, -1));
    const auto tab = static_cast<int>(std::ranges::find(categories, stored) - categories.begin());
    return garage::GarageSaveData::IsTruckTypeBoughtOrRented(static_cast<BusType>(tab)) ? tab : 0;
}

ContractsTab& ContractsTab::Add(engine::SceneObject& filters) {
    ContractsTab& tab = ui::AddRow(filters, 0.0f).GetObject().AddComponent<ContractsTab>();
    tab._contractCategories = &ui::AddNamedTabs(tab.GetObject(), {"All", "Economy", "Comfort", "Premium", "Luxury"});
    tab._nextOnes = &ui::AddLine(tab.GetObject(), " ", 26.0f, ui::colors::softSnow, false);
    tab._contractCategories->OnChosen.AddAuthored(&tab, &ContractsTab::OnJobCategoryCardSelected);
    return tab;
}

void ContractsTab::Fill() {
    analytics::AnalyticsHelper::LogScreenViewed("company_jobs");
    engine::Resources::Load<ui::NotificationDataSO>("Badges/NewCargo")->SetHasNotification(false);
    _contractCategories->GetObject().SetActive(false);
    _nextOnes->SetText(" ");
    if (JobSaveData::Instance()->jobLevelDatas.size() <= 1) {
        company::CompanyDeals::RefreshContracts();
    }
    if (JobSaveData::Instance()->jobLevelDatas.empty()) {
        return GetBoard().ShowNotice("No Jobs Available",
                                     "There are no contract jobs available at the moment, please check back later");
    }
    _contractCategories->GetObject().SetActive(true);
    _nextOnes->SetText(jobs::ContractJobGenerationSystem::IsBoardRefreshPending() ? "   New ones after a ride"
                                                                                  : "   New after each contract");
    const int tab = GetRememberedTab();
    _contractCategories->ChooseSilently(tab);
    CreateContractJobCards(static_cast<BusType>(tab));
}

void ContractsTab::OnJobCategoryCardSelected(int tab) {
    StoredSettings::SetInt(lastCategory, static_cast<int>(categories.at(static_cast<std::size_t>(tab))));
    StoredSettings::Save();
    CreateContractJobCards(static_cast<BusType>(tab));
}

// Those that the player can drive now come first, in his own bus before a rented one, which brings him less; then those
// that he has a bus for.
void ContractsTab::CreateContractJobCards(BusType busType) {
    std::vector<JobLevelData> board = JobSaveData::Instance()->jobLevelDatas;
    const bool needsAd = GetBoard().NeedsAdWatchToPlayAnyJob();
    std::erase_if(board, [=](const JobLevelData& job) {
        return busType == BusType::None ? needsAd && job.isAdJob : std::ranges::count(job.vehicleType, busType) == 0;
    });
    if (board.empty() && busType != BusType::None) {
        _contractCategories->ChooseSilently(0);
        return CreateContractJobCards(BusType::None);
    }
    std::ranges::stable_partition(board, [](const JobLevelData& job) {
        return !job.vehicleType.empty() && garage::GarageSaveData::IsTruckTypeBoughtOrRented(job.vehicleType.front());
    });
    const auto locked =
        std::ranges::stable_partition(board, [](const JobLevelData& job) { return !ContractLocks::Find(job); });
    std::ranges::stable_partition(board.begin(), locked.begin(),
                                  [](const JobLevelData& job) { return !ContractLocks::ChooseBus(job).empty(); });
    GetBoard().RenderJobCards(board);
}

// --- Taking one ---

void ContractsTab::Take() {
    if (!GetBoard().GetCurrentSelectedJob()) {
        return;
    }
    const JobLevelData job = *GetBoard().GetCurrentSelectedJob();
    if (const std::optional<ContractLock> lock = ContractLocks::Find(job)) {
        ContractLocks::Report(*lock, job);
        jobs::ContractJobGenerationSystem::Want(job.id);
        return ShowLock(*lock);
    }
    engine::Resources::Load<jobs::TakeJobEvent>("Events/Jobs/Taken")->RaiseEvent(job);
    const company::EmployeeSO* driver = GetBoard().GetSelectedEmployee();
    if (driver && ContractLocks::ListBuses(job, true).empty()) {
        const std::string left = ContractLocks::askLeftBus();
        const bool isLeft = !left.empty() && std::ranges::count(ContractLocks::ListBuses(job), left) > 0;
        const char* const reason = isLeft ? "Your bus still belongs to the ride that you left. Finish that one first."
                                          : "No bus for this contract is free.";
        ui::ShowPopUp(GetScreens(), PopUpData::Ok("Bus Unavailable", reason, {}, "Okay"));
        return;
    }
    OpenTicket(GetScreens(), {.job = job,
                              .busID = ContractLocks::ChooseBus(job, driver),
                              .driver = driver ? driver->employeeID : company::EmployeeID::None});
}

std::string ContractsTab::GetUnlockWords(const JobLevelData& job) const {
    const std::optional<ContractLock> lock = ContractLocks::Find(job);
    return !lock ? "" : lock->city ? "Buy an office" : "What it needs";
}

// A player who can't drive a contract is told why, and led to where he can do something about it.
void ContractsTab::ShowLock(const ContractLock& lock) {
    if (lock.screen && !GetScreens().HasScreen(*lock.screen)) {
        ui::ShowPopUp(GetScreens(), PopUpData::Ok(lock.heading, lock.message, {}, "Ok"));
        return;
    }
    const auto redirect = [this, screen = lock.screen, city = lock.city, busType = lock.busType, model = lock.model,
                           amenity = lock.amenity, bus = lock.busID,
                           tab = lock.isBusAway ? NewJobMenu::driversTab : NewJobMenu::quickJobsTab] {
        if (city) {
            BuyOffice(*city);
        } else if (!screen) {
            GetBoard().OpenTab(tab);
        } else if (screen->GetId() == ui::screens::garage.GetId()) {
            GetScreens().UpdateScreen(*screen, ScreenParameter::OpenExclusive().SetData(MissingAmenity{bus, amenity}));
        } else {
            GetScreens().UpdateScreen(*screen, ScreenParameter::OpenExclusive().SetData(
                                                   ShowRoomScreenParameters{.truckID = model, .truckType = busType}));
        }
    };
    ui::ShowPopUp(GetScreens(), PopUpData::YesAndNo(lock.heading, lock.message, redirect, lock.redirect, "Close"));
}

void ContractsTab::BuyOffice(world::TerrainID city) {
    if (!company::CompanyDeals::TryBuyOffice(city, *MainMenuController::GetInstance(), "job_menu")) {
        return;
    }
    ui::ShowToast("You have an office in " + jobs::GetPlainName(engine::ToText(city)));
    GetBoard().FillAgain();
}

} // namespace menus
