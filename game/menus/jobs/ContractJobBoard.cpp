// The tab of contracts. It shows all of them, or those for one class of buses: what the player chose last.

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/jobs/NewJobMenu.h"

#include <algorithm>
#include <array>

using engine::StoredSettings;
using garage::BusType;
using jobs::JobLevelData;
using jobs::JobSaveData;

namespace menus {

// As it is stored.
GAME_ENUM(JobCategoryType, int, All, Comfort, Economy, Luxury, Premium)

static constexpr const char* lastCategory = "ContractJobLastCategory";
// In the order of the tabs, which is that of the classes.
static constexpr std::array categories{JobCategoryType::All, JobCategoryType::Economy, JobCategoryType::Comfort,
                                       JobCategoryType::Premium, JobCategoryType::Luxury};

static int GetRememberedTab() {
    const auto stored = static_cast<JobCategoryType>(StoredSettings::GetInt(lastCategory, -1));
    const auto tab = std::ranges::find(categories, stored);
    return tab == categories.end() ? 0 : static_cast<int>(tab - categories.begin());
}

void NewJobMenu::OpenFreightMarket() {
    if (JobSaveData::Instance()->jobLevelDatas.size() <= 1) {
        engine::Resources::Load<foundation::GameEventSO>("Events/Menu/RefreshContracts")->RaiseEvent();
    }
    if (JobSaveData::Instance()->jobLevelDatas.empty()) {
        return ShowNotice("No Jobs Available",
                          "There are no contract jobs available at the moment, please check back later");
    }
    _contractCategories->GetObject().SetActive(true);
    const int tab = GetRememberedTab();
    _contractCategories->ChooseSilently(tab);
    CreateContractJobCards(static_cast<BusType>(tab));
}

void NewJobMenu::OnJobCategoryCardSelected(int tab) {
    StoredSettings::SetInt(lastCategory, static_cast<int>(categories.at(static_cast<std::size_t>(tab))));
    StoredSettings::Save();
    CreateContractJobCards(static_cast<BusType>(tab));
}

// Among all of them, those that the player has a bus for come first.
void NewJobMenu::CreateContractJobCards(BusType busType) {
    std::vector<JobLevelData> board = JobSaveData::Instance()->jobLevelDatas;
    if (busType == BusType::None) {
        std::erase_if(board, [this](const JobLevelData& job) { return _needAdWatchToPlayAnyJob && job.isAdJob; });
        std::ranges::stable_partition(board, [](const JobLevelData& job) {
            return !job.vehicleType.empty() &&
                   garage::GarageSaveData::IsTruckTypeBoughtOrRented(job.vehicleType.front());
        });
    } else {
        std::erase_if(board,
                      [busType](const JobLevelData& job) { return std::ranges::count(job.vehicleType, busType) == 0; });
    }
    if (board.empty() && busType != BusType::None) {
        _contractCategories->ChooseSilently(0);
        return CreateContractJobCards(BusType::None);
    }
    RenderJobCards(board);
}

} // namespace menus
