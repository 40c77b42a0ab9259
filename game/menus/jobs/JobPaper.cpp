#include "game/menus/jobs/JobPaper.h"

#include "game/garage/record/GarageSaveData.h"
#include "game/menus/jobs/DriverSampleCard.h"
#include "game/menus/jobs/JobDetails.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(JobPaper)

JobPaper& JobPaper::Add(SceneObject& root) {
    SceneObject& object = AddYardPaper(root);
    object.GetComponent<LinearLayout>()->spacing = 15.0f;
    JobPaper& paper = object.AddComponent<JobPaper>();
    LinearLayout& job = AddColumn(object, 15.0f);
    job.expandsWidth = true;
    paper._jobDetails = &job.GetObject();
    AddSpace(object);
    paper._buyFirstBusProgress = &BuyFirstBusProgress::Add(object);
    paper._masterLevelProgress = &MasterLevelProgress::Add(object);
    paper._takeJobBtn = &AddButton(object, "Take Job", ButtonKind::Primary, Icon::Ticket);
    paper._takeJobAdBtn = &AddButton(object, "Take Job", ButtonKind::Primary, Icon::Ad);
    paper._unlockBtn = &AddButton(object, "Unlock", ButtonKind::Quiet, Icon::Lock);
    for (const Ref<Button>& take : {paper._takeJobBtn, paper._takeJobAdBtn, paper._unlockBtn}) {
        FixHeight(*take, 104.0f);
        FitIntoRow(*take); // with the name of a key beside a price
        AddMenuKey(*take, MenuKey::Yes);
    }
    SetPayment(*paper._takeJobBtn, Payment::Asked); // as DriverDesk does
    paper._abortTripBtn = &AddButton(object, "Call back", ButtonKind::Quiet);
    FixHeight(*paper._abortTripBtn, controlHeight);
    return paper;
}

void JobPaper::Hide() {
    GetObject().SetActive(false);
    _abortTripBtn->GetObject().SetActive(false);
}

void JobPaper::ShowJob(const jobs::JobLevelData& job, const company::EmployeeSO* driver) {
    GetObject().SetActive(true);
    ShowJobDetails(*_jobDetails, job, driver);
    ShowHeaderProgress(job, driver);
}

void JobPaper::ShowDriver(const company::EmployeeSO& driver) {
    GetObject().SetActive(true);
    _buyFirstBusProgress->Hide();
    _masterLevelProgress->Hide();
    ShowDriverDetails(*_jobDetails, driver);
}

void JobPaper::ShowTakeButton(const std::string& words, bool needsAd, std::optional<Cost> cost) {
    Offer(*_takeJobBtn, words, cost);
    Offer(*_takeJobAdBtn, words, Cost::Film());
    _takeJobBtn->GetObject().SetActive(!needsAd);
    _takeJobAdBtn->GetObject().SetActive(needsAd);
    _unlockBtn->GetObject().SetActive(false);
}

void JobPaper::ShowUnlockButton(const std::string& words) {
    Offer(*_unlockBtn, words);
    _takeJobBtn->GetObject().SetActive(false);
    _takeJobAdBtn->GetObject().SetActive(false);
    _unlockBtn->GetObject().SetActive(true);
}

void JobPaper::Offer(const Button& button, const std::string& words, std::optional<Cost> cost) {
    const Ref<Label> label = button.GetComponentInChildren<Label>(true);
    const std::string before = label->GetText();
    SetOffer(button, words, cost);
    if (label->GetText() != before) {
        StartLook();
    }
}

// Quick jobs lead to the first bus, contracts to the next level.
void JobPaper::ShowHeaderProgress(const jobs::JobLevelData& job, bool isForDriver) {
    _buyFirstBusProgress->Hide();
    _masterLevelProgress->Hide();
    JobMenuProgressBar* bar = nullptr;
    if (job.jobType == jobs::JobType::Freight) {
        bar = isForDriver ? nullptr : &*_masterLevelProgress; // from a driver's trip the player learns nothing
    } else if (!garage::GarageSaveData::HasTrucks()) {
        bar = &*_buyFirstBusProgress;
    }
    if (bar) {
        bar->Show();
        bar->SetPreviewJob(job);
    }
}

} // namespace menus
