#include "game/menus/jobs/NewJobMenu.h"

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsHelper.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/JobEvents.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/foundation/helpers/CommonFunctions.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/events/JobEvents.h"
#include "game/menus/jobs/JobDetails.h"
#include "game/services/ads/AdController.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;
using jobs::JobSaveData;
using services::AdController;
using services::RewardGiven;

namespace menus {

COMPONENT_CODE(NewJobMenu)

void NewJobMenu::OnInit() {
    CanvasScreen::OnInit();
    _buyFirstBusProgress->OnBuyBusClicked.Add(this, [this] {
        GetScreenController()->UpdateScreen(ui::screens::showroom, ui::ScreenParameter::OpenExclusive());
    });
    _quickJobPopup->OnPicked.Add(this, &NewJobMenu::OnQuickJobPopupCardSelected);
    _quickJobPopup->OnClosed.Add(this, [this] { SetCurrentSubMenuDepth(0); });
}

void NewJobMenu::OnOpenStart() {
    SetCurrentSubMenuDepth(0);
    CanvasScreen::OnOpenStart();
    _takeButtonLook.Begin();
    _adJobsOfferedThisOpen.clear();
    _selectedEmployee = company::EmployeeID::None;
    _needAdWatchToPlayAnyJob = StoredSettings::GetInt("EndScreenAd") != 0;
    const auto tab = GetScreenController()->TryGetCustomScreenData<int>(screenId);
    const auto wantsAdJob = GetScreenController()->TryGetCustomScreenData<bool>(screenId);
    _tabSelector->ChooseSilently(wantsAdJob.value_or(false) ? quickJobsTab : tab.value_or(contractsTab));
    OnTabSelected(_tabSelector->GetChosen());
    if (wantsAdJob.value_or(false)) {
        const auto& board = JobSaveData::Instance()->quickJobsData;
        const auto adJob = std::ranges::find(board, true, &JobLevelData::isAdJob);
        if (adJob != board.end()) {
            OnJobSelected(JobLevelData(*adJob));
        }
    }
}

// --- The board ---

void NewJobMenu::OnTabSelected(int tab) {
    const bool isBoard = tab == contractsTab || tab == quickJobsTab;
    if (isBoard) {
        analytics::AnalyticsHelper::LogScreenViewed(tab == quickJobsTab ? "quick_jobs" : "company_jobs");
    }
    _currentJobData.reset();
    _selectedEmployee = tab == contractsTab ? _selectedEmployee : company::EmployeeID::None;
    foundation::CommonFunctions::DestroyAllChild(*_jobs);
    _details->SetActive(false);
    _refreshjobsBtn->GetObject().SetActive(isBoard);
    _notice->SetActive(false);
    _abortTripBtn->GetObject().SetActive(false);
    _contractCategories->GetObject().SetActive(false);
    _quickJobCategories->GetObject().SetActive(false);
    _startTimes->GetObject().SetActive(false);
    _quickJobHint->GetObject().SetActive(false);
    switch (tab) {
    case quickJobsTab:
        return OpenQuickJobs();
    case contractsTab:
        return OpenFreightMarket();
    case customTab:
        return OpenCustomMode();
    default:
        return OpenDrivers();
    }
}

void NewJobMenu::RenderJobCards(const std::vector<JobLevelData>& board) {
    foundation::CommonFunctions::DestroyAllChild(*_jobs);
    if (board.empty()) {
        return;
    }
    for (const JobLevelData& job : board) {
        NewJobCard& card = NewJobCard::Add(*_jobs, job, _selectedEmployee != company::EmployeeID::None);
        card.GetComponent<Button>()->OnClicked.Add(this, [this, job] { OnJobSelected(job); });
    }
    OnJobSelected(JobLevelData(board.front()));
}

void NewJobMenu::OnJobSelected(const JobLevelData& job) {
    _currentJobData = job;
    for (const Ref<NewJobCard>& card : _jobs->GetComponentsInChildren<NewJobCard>()) {
        card->SetChosen(card->GetJob().id == job.id);
    }
    _details->SetActive(true);
    const company::EmployeeSO* driver = company::EmployeeInfo::Get().TryGetEmployee(_selectedEmployee);
    ShowJobDetails(*_jobDetails, job, driver);
    ShowHeaderProgress(job);
    Resources::Load<jobs::JobSelectionEvent>("Events/Jobs/Selected")
        ->RaiseEvent({job.sourceID, job.destinationID, job.distanceInMeters});
    const bool needsAd = job.isAdJob || _needAdWatchToPlayAnyJob;
    ShowTakeButton(driver ? "Send " + driver->employeeName : "Take Job", needsAd);
}

void NewJobMenu::ShowTakeButton(const std::string& words, bool needsAd) {
    for (const Ref<Button>& button : {_takeJobBtn, _takeJobAdBtn}) {
        const Ref<Label> label = button->GetComponentInChildren<Label>(true);
        if (label->GetText() != words) {
            label->SetText(words);
            _takeButtonLook.Begin();
        }
        button->GetObject().SetActive(needsAd == (button == _takeJobAdBtn));
    }
}

// Quick jobs lead to the first bus, contracts to the next level.
void NewJobMenu::ShowHeaderProgress(const JobLevelData& job) {
    _buyFirstBusProgress->Hide();
    _masterLevelProgress->Hide();
    JobMenuProgressBar* bar = nullptr;
    if (job.jobType == jobs::JobType::Freight) {
        bar = _selectedEmployee == company::EmployeeID::None ? &*_masterLevelProgress : nullptr; // he learns nothing
    } else if (!garage::GarageSaveData::HasTrucks()) {
        bar = &*_buyFirstBusProgress;
    }
    if (bar) {
        bar->Show();
        bar->SetPreviewJob(job);
    }
}

void NewJobMenu::ShowNotice(std::string heading, std::string content) {
    _heading->SetText(std::move(heading));
    _content->SetText(std::move(content));
    _quickJobRedirectButton->GetObject().SetActive(_tabSelector->GetChosen() != quickJobsTab);
    _notice->SetActive(true);
}

void NewJobMenu::RefreshJobs() {
    const char* board =
        _tabSelector->GetChosen() == quickJobsTab ? "Events/Menu/RefreshQuickJobs" : "Events/Menu/RefreshContracts";
    AdController::Instance()->ShowRewardAd(
        RewardGiven::JobRefresh, [screen = Ref<NewJobMenu>(this), board](RewardGiven) {
            if (screen) {
                Resources::Load<foundation::GameEventSO>(board)->RaiseEvent();
                screen->OnTabSelected(screen->_tabSelector->GetChosen()); // he may have changed it meanwhile
            }
        });
}

} // namespace menus
