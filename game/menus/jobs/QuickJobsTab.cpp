#include "game/menus/jobs/QuickJobsTab.h"

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/JobEvents.h"
#include "game/analytics/events/OnboardingEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/foundation/helpers/CommonExtension.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/jobs/records/TakenJobs.h"
#include "game/menus/jobs/JobStart.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/jobs/PremiumJobUpsell.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using engine::StoredSettings;
using jobs::DistanceType;
using jobs::JobLevelData;
using jobs::JobSaveData;

namespace menus {

COMPONENT_CODE(QuickJobsTab)

static constexpr const char* lastCategory = "QuickJobLastCategory";

static void LogQuickCategory(const char* action, std::string category) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::PostOnboardingJourneyEventArgs{
        .eventName = "quick_category", .mode = std::move(category), .target = action});
}

static std::string GetLabel(DistanceType category) {
    return foundation::CommonExtension::ToSnakeCase(engine::ToText(category));
}

QuickJobsTab& QuickJobsTab::Add(engine::SceneObject& filters, engine::SceneObject& screen) {
    engine::SceneObject& row = ui::AddRow(filters, 0.0f).GetObject();
    QuickJobsTab& tab = row.AddComponent<QuickJobsTab>();
    tab._quickJobCategories = &ui::AddNamedTabs(row, {"All", "Short", "Medium", "Long", "Very long"});
    tab._quickJobCategories->OnChosen.AddAuthored(&tab, &QuickJobsTab::OnQuickJobCategoryCardSelected);
    tab._quickJobHint = &ui::AddLine(row, "The bus is lent to you", 30.0f, ui::colors::softSnow, false);
    tab._quickJobPopup = &QuickJobCategoryPopup::Add(screen);
    return tab;
}

void QuickJobsTab::WhenCreated() {
    _quickJobPopup->OnPicked.Add(this, &QuickJobsTab::OnQuickJobPopupCardSelected);
    _quickJobPopup->OnClosed.Add(this, [this] { GetBoard().SetCurrentSubMenuDepth(0); });
    GetBoard().GetScreenOpend().Add(this, [this] { _adJobsOfferedThisOpen.clear(); });
}

void QuickJobsTab::Fill() {
    analytics::AnalyticsHelper::LogScreenViewed("quick_jobs");
    _quickJobCategories->GetObject().SetActive(false);
    _quickJobHint->GetObject().SetActive(false);
    if (JobSaveData::Instance()->quickJobsData.size() <= 1) {
        engine::Resources::Load<foundation::GameEventSO>("Events/Menu/RefreshQuickJobs")->RaiseEvent();
    }
    const std::vector<JobLevelData>& board = JobSaveData::Instance()->quickJobsData;
    if (board.empty()) {
        return GetBoard().ShowNotice("No quick jobs", "No company needs a driver just now. Look again a little later.");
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

bool QuickJobsTab::ApplyQuickJobCategoryStripVisibility() {
    const std::vector<JobLevelData>& board = JobSaveData::Instance()->quickJobsData;
    const bool isOfUse = std::ranges::any_of(board, [&board](const JobLevelData& job) {
        return std::ranges::count(board, job.distanceType, &JobLevelData::distanceType) > 1;
    });
    _quickJobCategories->GetObject().SetActive(isOfUse);
    _quickJobHint->GetObject().SetActive(!isOfUse);
    return !isOfUse;
}

void QuickJobsTab::CreateQuickJobCards(DistanceType category) {
    StoredSettings::SetInt(lastCategory, static_cast<int>(category));
    StoredSettings::Save();
    std::vector<JobLevelData> board = JobSaveData::Instance()->quickJobsData;
    std::erase_if(board, [category](const JobLevelData& job) { return job.distanceType != category; });
    _quickJobCategories->ChooseSilently(board.empty() ? 0 : static_cast<int>(category) + 1);
    RenderQuickJobCards(board.empty() ? JobSaveData::Instance()->quickJobsData : board);
}

void QuickJobsTab::OnQuickJobCategoryCardSelected(int tab) {
    const auto category = static_cast<DistanceType>(tab - 1);
    LogQuickCategory("tab", tab == 0 ? "all" : GetLabel(category));
    if (tab == 0) {
        RenderQuickJobCards(JobSaveData::Instance()->quickJobsData);
    } else {
        CreateQuickJobCards(category);
    }
}

// --- The question of the first visit ---

void QuickJobsTab::ShowQuickJobCategoryPopupIfFirstTime() {
    constexpr const char* seen = "QuickJobCategoryPopupSeen";
    const bool isFirstRide = career::PlayerData::Instance()->isFirstTime; // which was chosen for him
    if (isFirstRide || StoredSettings::GetInt(seen) != 0) {
        return;
    }
    StoredSettings::SetInt(seen, 1);
    StoredSettings::Save();
    GetBoard().SetCurrentSubMenuDepth(1);
    _quickJobPopup->Show();
    LogQuickCategory("popup_shown", "");
}

void QuickJobsTab::OnQuickJobPopupCardSelected(DistanceType category) {
    GetBoard().SetCurrentSubMenuDepth(0);
    LogQuickCategory("popup_pick", GetLabel(category));
    CreateQuickJobCards(category);
}

void QuickJobsTab::OnSubMenuClosed() {
    if (_quickJobPopup->IsShown()) {
        _quickJobPopup->Hide();
        LogQuickCategory("popup_close", "");
    }
}

// --- Tickets ---

void QuickJobsTab::RenderQuickJobCards(const std::vector<JobLevelData>& board) {
    GetBoard().RenderJobCards(board);
    LogShownAdJobs(board);
}

// Each once for every time that the board is opened.
void QuickJobsTab::LogShownAdJobs(const std::vector<JobLevelData>& board) {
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

// --- Taking one ---

void QuickJobsTab::Take() {
    if (!GetBoard().GetCurrentSelectedJob()) {
        return;
    }
    const JobLevelData job = *GetBoard().GetCurrentSelectedJob();
    const auto start = [this](const JobLevelData& chosen) { StartQuickJob(chosen); };
    if (job.isAdJob || !TryShowPremiumJobUpsell(GetScreens(), job, start)) {
        TakeQuickJob(job);
    }
}

// The player is asked first when the job takes an advertisement.
void QuickJobsTab::TakeQuickJob(const JobLevelData& job) {
    if (!job.isAdJob && !GetBoard().NeedsAdWatchToPlayAnyJob()) {
        return StartQuickJob(job);
    }
    ui::ShowPopUp(GetScreens(), ui::PopUpData::YesAndNo(
                                    "Take Quick Job", "Are you sure you want to take this Job?",
                                    [this, job] { StartQuickJob(job); }, "Yes", "No"));
}

// The board may show another one by the time that an advertisement ends.
void QuickJobsTab::StartQuickJob(const JobLevelData& job) {
    if (!CanDrive(GetScreens(), job)) {
        return;
    }
    const auto drive = [tab = Ref<QuickJobsTab>(this), job] {
        if (tab) {
            tab->SelfDrive(job);
        }
    };
    CheckLeftRide(GetScreens(),
                  [job, needsAd = GetBoard().NeedsAdWatchToPlayAnyJob(), drive] { WatchAdFor(job, needsAd, drive); });
}

// Nothing is written before the job can be driven.
void QuickJobsTab::SelfDrive(const JobLevelData& job) {
    if (!gameflow::JobHandOver::DescribeQuickJob(job, *gameflow::GameData::Load())) {
        return;
    }
    // The next menu puts another job in its place.
    StoredSettings::SetText(jobs::TakenJobs::quickJob, job.id);
    StoredSettings::SetInt(jobs::TakenJobs::boardToRefresh, static_cast<int>(job.jobType));
    StoredSettings::Save();
    NewJobMenu::s_JobPlayed = true;
    gameflow::MainMenuController::GetInstance()->LoadGameScene();
}

} // namespace menus
