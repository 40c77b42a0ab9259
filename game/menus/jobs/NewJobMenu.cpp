#include "game/menus/jobs/NewJobMenu.h"

#include "engine/assets/Resources.h"
#include "engine/core/StoredSettings.h"
#include "engine/render/Camera.h"
#include "game/foundation/events/GameEventSO.h"
#include "game/foundation/helpers/Placing.h"
#include "game/jobs/events/JobEvents.h"
#include "game/menus/jobs/JobStart.h"
#include "game/services/ads/AdController.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/widgets/ScrollViewExtension.h"

#include <algorithm>

using namespace engine;
using company::EmployeeID;
using services::AdController;
using services::RewardGiven;

namespace menus {

COMPONENT_CODE(NewJobMenu)

void NewJobMenu::OnInit() {
    CanvasScreen::OnInit();
    _details->_buyFirstBusProgress->OnBuyBusClicked.Add(this, [this] {
        GetScreenController()->UpdateScreen(ui::screens::showroom, ui::ScreenParameter::OpenExclusive());
    });
}

static bool WaitsForJob(EmployeeID driver) {
    const company::EmployeeSaveItem* item = company::EmployeeSaveData::TryGetEmployeeSaveData(driver);
    return item && item->employeeState == company::EmployeeState::Bought;
}

void NewJobMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _details->StartLook();
    _needAdWatchToPlayAnyJob = StoredSettings::GetInt("EndScreenAd") != 0;
    const auto tab = GetScreenController()->TryGetCustomScreenData<int>(screenId);
    const auto wantsAdJob = GetScreenController()->TryGetCustomScreenData<bool>(screenId);
    const auto driver = GetScreenController()->TryGetCustomScreenData<EmployeeID>(screenId);
    const bool isWayBack = !tab && !wantsAdJob && !driver;
    if (!isWayBack || !WaitsForJob(_selectedEmployee)) {
        _selectedEmployee = EmployeeID::None;
        SetCurrentSubMenuDepth(0);
    }
    if (!isWayBack) {
        _lastJobs.clear(); // the first ones are those that he can take now
    }
    if (driver) {
        ChooseFor(*driver);
    }
    _tabSelector->ChooseSilently(wantsAdJob.value_or(false) ? quickJobsTab
                                                            : tab.value_or(isWayBack ? GetTab() : contractsTab));
    FillAgain();
    if (wantsAdJob.value_or(false)) {
        SuggestAdJob();
    }
}

// One of those that the list shows: each length has its own.
void NewJobMenu::SuggestAdJob() {
    const auto cards = _jobs->GetComponentsInChildren<NewJobCard>();
    const auto found = std::ranges::find_if(cards, [](const auto& card) { return card->GetJob().isAdJob; });
    if (found == cards.end()) {
        return;
    }
    const JobLevelData job = (*found)->GetJob();
    OnJobSelected(job);
    _suggestion->Highlight(
        {.jobCard = (*found)->GetComponent<RectTransform>(),
         .scrollRect = _jobs->GetParent()->GetComponent<ScrollView>(),
         .jobLevelData = job,
         .jobHighlightData = {"Extra pay", "[company name] pays more for this one. Watch a short ad first."}});
}

// The yard lies in the dark behind the list: its shadows would cost a third more draws, and nobody could see them.
static void ShowShadowsOfYard(bool areShown) {
    if (const Ref<Camera> camera = Camera::GetMain()) {
        camera->hasShadows = areShown;
    }
}

void NewJobMenu::OnOpenCompleted() {
    CanvasScreen::OnOpenCompleted();
    ShowShadowsOfYard(false);
}

void NewJobMenu::OnCloseStart() {
    _suggestion->Hide();
    ShowShadowsOfYard(true);
    CanvasScreen::OnCloseStart();
}

void NewJobMenu::OnTabSelected(int tab) {
    const std::string lastJob = _lastJobs[tab];
    _currentJobData.reset();
    if (tab != contractsTab) {
        _selectedEmployee = EmployeeID::None;
        SetCurrentSubMenuDepth(0);
    }
    ClearList();
    _details->Hide();
    _notice->SetActive(false);
    for (const Ref<JobTab>& each : _tabs) {
        each->Close();
    }
    _refreshjobsBtn->GetObject().SetActive(GetOpenTab().GetRefreshEvent());
    GetOpenTab().Open();
    ChooseAgain(lastJob);
}

// Whoever comes back, as from a ticket or another tab, finds the job that he had chosen.
void NewJobMenu::ChooseAgain(const std::string& jobID) {
    const auto cards = _jobs->GetComponentsInChildren<NewJobCard>();
    const auto found = std::ranges::find_if(cards, [&](const auto& card) { return card->GetJob().id == jobID; });
    if (found != cards.end() && *found != cards.front()) {
        OnJobSelected(JobLevelData((*found)->GetJob()));
        ScrollTo(**found);
    }
}

void NewJobMenu::ScrollTo(const NewJobCard& card) {
    ui::ScrollViewExtension::FocusOnItem(_jobs->GetParent()->GetComponent<ScrollView>(),
                                         card.GetComponent<RectTransform>());
}

SceneObject& NewJobMenu::ClearList() {
    _suggestion->TakeBack();
    foundation::DestroyAllChild(*_jobs);
    return *_jobs;
}

void NewJobMenu::RenderJobCards(const std::vector<JobLevelData>& board) {
    ClearList();
    if (board.empty()) {
        return;
    }
    for (const JobLevelData& job : board) {
        NewJobCard& card = NewJobCard::Add(*_jobs, job, GetSelectedEmployee());
        card.GetComponent<Button>()->OnClicked.Add(this, [this, job] { OnJobSelected(job); });
    }
    OnJobSelected(JobLevelData(board.front()));
    ScrollTo(*_jobs->GetComponentInChildren<NewJobCard>());
}

void NewJobMenu::OnJobSelected(const JobLevelData& job) {
    _currentJobData = job;
    _lastJobs[GetTab()] = job.id;
    _suggestion->Hide(); // he has made up his own mind
    for (const Ref<NewJobCard>& card : _jobs->GetComponentsInChildren<NewJobCard>()) {
        card->SetChosen(card->GetJob().id == job.id);
    }
    const company::EmployeeSO* driver = GetSelectedEmployee();
    _details->ShowJob(job, driver);
    Resources::Load<jobs::JobSelectionEvent>("Events/Jobs/Selected")
        ->RaiseEvent({job.sourceID, job.destinationID, job.distanceInMeters});
    if (const std::string unlock = GetOpenTab().GetUnlockWords(job); !unlock.empty()) {
        _details->ShowUnlockButton(unlock);
    } else {
        const bool isLast = driver ? HasOneBus(job) : job.jobType == jobs::JobType::Quick; // else a ticket follows
        _details->ShowTakeButton(driver ? "Send " + driver->employeeName : "Take Job",
                                 isLast && (job.isAdJob || _needAdWatchToPlayAnyJob));
    }
}

void NewJobMenu::ShowNotice(std::string heading, std::string content, int otherTab) {
    _otherTab = otherTab;
    _heading->SetText(std::move(heading));
    _content->SetText(std::move(content));
    _quickJobRedirectButton->GetComponentInChildren<Label>(true)->SetText(otherTab == contractsTab ? "Contracts"
                                                                                                   : "Quick jobs");
    _quickJobRedirectButton->GetObject().SetActive(GetTab() != otherTab);
    _notice->SetActive(true);
}

void NewJobMenu::OfferContracts(EmployeeID driver) {
    ChooseFor(driver);
    OpenTab(contractsTab);
    SetCurrentSubMenuDepth(1);
}

// Beginning with the first contract that can be driven now.
void NewJobMenu::ChooseFor(EmployeeID driver) {
    _selectedEmployee = driver;
    _lastJobs.erase(contractsTab);
}

void NewJobMenu::OnSubMenuClosed() {
    if (GetSelectedEmployee()) {
        OpenTab(driversTab);
    } else {
        GetOpenTab().OnSubMenuClosed();
    }
}

const company::EmployeeSO* NewJobMenu::GetSelectedEmployee() const {
    return company::EmployeeInfo::Get().TryGetEmployee(_selectedEmployee);
}

void NewJobMenu::TakeJobListener() {
    if (_details->IsLookOver()) {
        GetOpenTab().Take();
    }
}

void NewJobMenu::RefreshJobs() {
    AdController::Instance()->ShowRewardAd(
        RewardGiven::JobRefresh, [screen = Ref<NewJobMenu>(this), board = GetOpenTab().GetRefreshEvent()](RewardGiven) {
            if (screen) {
                Resources::Load<foundation::GameEventSO>(board)->RaiseEvent();
                screen->FillAgain(); // he may have changed the tab meanwhile
            }
        });
}

} // namespace menus
