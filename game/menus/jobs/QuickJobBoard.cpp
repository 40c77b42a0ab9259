// The tab of quick jobs. A board with several jobs of a length shows one length at a time: the one that the player
// chose last.

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/JobEvents.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/foundation/helpers/CommonExtension.h"
#include "game/menus/jobs/NewJobMenu.h"

#include <algorithm>

using engine::StoredSettings;
using jobs::DistanceType;
using jobs::JobLevelData;
using jobs::JobSaveData;

namespace menus {

static constexpr const char* lastCategory = "QuickJobLastCategory";

static void LogQuickCategory(const char* action, std::string category) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::PostOnboardingJourneyEventArgs{
        .eventName = "quick_category", .mode = std::move(category), .target = action});
}

static std::string GetLabel(DistanceType category) {
    return foundation::CommonExtension::ToSnakeCase(engine::ToText(category));
}

void NewJobMenu::OpenQuickJobs() {
    if (JobSaveData::Instance()->quickJobsData.size() <= 1) {
        engine::Resources::Load<foundation::GameEventSO>("Events/Menu/RefreshQuickJobs")->RaiseEvent();
    }
    const std::vector<JobLevelData>& board = JobSaveData::Instance()->quickJobsData;
    if (board.empty()) {
        return ShowNotice("No quick jobs", "No company needs a driver just now. Have a look again a little later.");
    }
    if (ApplyQuickJobCategoryStripVisibility()) {
        return RenderQuickJobCards(board);
    }
    const int last = StoredSettings::GetInt(lastCategory, -1);
    const auto category = static_cast<DistanceType>(last);
    CreateQuickJobCards(engine::ToText(category).empty() ? DistanceType::Short : category);
    ShowQuickJobCategoryPopupIfFirstTime();
}

// --- Lengths ---

bool NewJobMenu::ApplyQuickJobCategoryStripVisibility() {
    const std::vector<JobLevelData>& board = JobSaveData::Instance()->quickJobsData;
    const bool isOfUse = std::ranges::any_of(board, [&board](const JobLevelData& job) {
        return std::ranges::count(board, job.distanceType, &JobLevelData::distanceType) > 1;
    });
    _quickJobCategories->GetObject().SetActive(isOfUse);
    _quickJobHint->GetObject().SetActive(!isOfUse);
    return !isOfUse;
}

void NewJobMenu::CreateQuickJobCards(DistanceType category) {
    StoredSettings::SetInt(lastCategory, static_cast<int>(category));
    StoredSettings::Save();
    std::vector<JobLevelData> board = JobSaveData::Instance()->quickJobsData;
    std::erase_if(board, [category](const JobLevelData& job) { return job.distanceType != category; });
    _quickJobCategories->ChooseSilently(board.empty() ? 0 : static_cast<int>(category) + 1);
    RenderQuickJobCards(board.empty() ? JobSaveData::Instance()->quickJobsData : board);
}

void NewJobMenu::OnQuickJobCategoryCardSelected(int tab) {
    const auto category = static_cast<DistanceType>(tab - 1);
    LogQuickCategory("tab", tab == 0 ? "all" : GetLabel(category));
    if (tab == 0) {
        RenderQuickJobCards(JobSaveData::Instance()->quickJobsData);
    } else {
        CreateQuickJobCards(category);
    }
}

// --- The question of the first visit ---

void NewJobMenu::ShowQuickJobCategoryPopupIfFirstTime() {
    constexpr const char* seen = "QuickJobCategoryPopupSeen";
    if (StoredSettings::GetInt(seen) != 0) {
        return;
    }
    StoredSettings::SetInt(seen, 1);
    StoredSettings::Save();
    SetCurrentSubMenuDepth(1);
    _quickJobPopup->Show();
    LogQuickCategory("popup_shown", "");
}

void NewJobMenu::OnQuickJobPopupCardSelected(DistanceType category) {
    SetCurrentSubMenuDepth(0);
    LogQuickCategory("popup_pick", GetLabel(category));
    CreateQuickJobCards(category);
}

void NewJobMenu::OnSubMenuClosed() {
    if (_quickJobPopup->IsShown()) {
        _quickJobPopup->Hide();
        LogQuickCategory("popup_close", "");
    }
}

// --- Tickets ---

void NewJobMenu::RenderQuickJobCards(const std::vector<JobLevelData>& board) {
    _notice->SetActive(false);
    RenderJobCards(board);
    LogShownAdJobs(board);
}

// Each once for every time that the board is opened.
void NewJobMenu::LogShownAdJobs(const std::vector<JobLevelData>& board) {
    constexpr std::size_t shownAtOnce = 4;
    std::string shown;
    for (std::size_t i = 0; i < std::min(shownAtOnce, board.size()); ++i) {
        shown += (i > 0 ? "," : "") + std::to_string(board[i].curatedSOIndex);
    }
    for (std::size_t i = 0; i < board.size(); ++i) {
        if (board[i].isAdJob && _adJobsOfferedThisOpen.insert(board[i].id).second) {
            analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
                analytics::AdJobOfferedEventArgs{.curatedJobId = board[i].curatedSOIndex,
                                                 .visibleWindowIds = shown,
                                                 .positionInWindow = static_cast<int>(i),
                                                 .jobBoard = "quick",
                                                 .surface = "board"});
        }
    }
}

} // namespace menus
