#pragma once
// NewJobMenu: the job board: where the player picks his work. It has a tab for contracts, one for quick jobs, one for
// his drivers and one for routes of his own; a ticket for each job, and beside them a paper with all about the chosen
// one.
//
//   UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(NewJobMenu::quickJobsTab));
//
// Taking a quick job goes, through an advertisement where the job needs one, to SelfDrive, which describes the ride and
// loads its scene.

#include "engine/ui/Controls.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/jobs/JobMenuProgressBar.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/menus/jobs/QuickJobCategoryPopup.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

#include <set>

namespace facilities {
struct BusConditionStatus;
}

namespace menus {

class NewJobMenu : public ui::CanvasScreen {
    COMPONENT(NewJobMenu, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;
    using JobLevelData = jobs::JobLevelData;

    // What the screen can be opened with. With true it opens on the first job that pays more for an advertisement.
    static constexpr int contractsTab = 0;
    static constexpr int quickJobsTab = 1;
    static constexpr int driversTab = 2;
    static constexpr int customTab = 3;

    static inline bool s_JobPlayed = false; // a job from here has led to a ride, and nobody has come home from it yet

    static void Build(engine::SceneObject& root);

    const std::optional<JobLevelData>& GetCurrentSelectedJob() const { return _currentJobData; }

    // What Build makes.
    Ref<ui::NamedTabs> _tabSelector;
    Ref<ui::NamedTabs> _contractCategories;
    Ref<ui::NamedTabs> _quickJobCategories;
    Ref<ui::NamedTabs> _startTimes;   // of the player's own routes
    Ref<engine::Label> _quickJobHint; // in place of lengths, where there is nothing to choose between
    Ref<QuickJobCategoryPopup> _quickJobPopup;
    Ref<engine::SceneObject> _jobs; // the tickets
    Ref<engine::SceneObject> _notice;
    Ref<engine::Label> _heading; // of the notice
    Ref<engine::Label> _content;
    Ref<engine::Button> _quickJobRedirectButton;
    Ref<engine::SceneObject> _details; // the paper
    Ref<engine::SceneObject> _jobDetails;
    Ref<BuyFirstBusProgress> _buyFirstBusProgress;
    Ref<MasterLevelProgress> _masterLevelProgress;
    Ref<engine::Button> _takeJobBtn;
    Ref<engine::Button> _takeJobAdBtn;
    Ref<engine::Button> _refreshjobsBtn;
    Ref<engine::Button> _abortTripBtn; // calls a driver back
    FIELDS(_tabSelector, _contractCategories, _quickJobCategories, _startTimes, _quickJobHint, _quickJobPopup, _jobs,
           _notice, _heading, _content, _quickJobRedirectButton, _details, _jobDetails, _buyFirstBusProgress,
           _masterLevelProgress, _takeJobBtn, _takeJobAdBtn, _refreshjobsBtn, _abortTripBtn)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnSubMenuClosed() override; // the question how far he wants to drive

private:
    // --- The board ---

    void OnTabSelected(int tab);
    void RenderJobCards(const std::vector<JobLevelData>& board);
    void OnJobSelected(const JobLevelData& job);
    void ShowHeaderProgress(const JobLevelData& job);
    void ShowTakeButton(const std::string& words, bool needsAd);
    void ShowNotice(std::string heading, std::string content);
    void RefreshJobs();
    void OpenQuickJobsTab() { _tabSelector->Choose(quickJobsTab); }

    // --- Contracts: ContractJobBoard.cpp ---

    void OpenFreightMarket();
    void OnJobCategoryCardSelected(int tab); // 0 is all, then class by class
    void CreateContractJobCards(garage::BusType busType);

    // --- Quick jobs: QuickJobBoard.cpp ---

    void OpenQuickJobs();
    bool ApplyQuickJobCategoryStripVisibility();  // true where there is nothing to choose between
    void OnQuickJobCategoryCardSelected(int tab); // 0 is all, then length by length
    void ShowQuickJobCategoryPopupIfFirstTime();
    void OnQuickJobPopupCardSelected(jobs::DistanceType category);
    void CreateQuickJobCards(jobs::DistanceType category);
    void RenderQuickJobCards(const std::vector<JobLevelData>& board);
    void LogShownAdJobs(const std::vector<JobLevelData>& board);

    // --- Taking a job: JobStart.cpp ---

    void TakeJobListener();
    void TakeContract();
    void TakeQuickJob();
    void StartQuickJob();
    void SelfDrive(const JobLevelData& job);
    void DriveContract(const JobLevelData& job);
    void WarnOfCondition(const facilities::BusConditionStatus& bus, const std::function<void()>& driveOn);
    void BeginContract(const JobLevelData& job, const std::string& uniqueID);
    bool CanDrive(const JobLevelData& job); // tells the player when there is no way
    void BuyOffice(world::TerrainID city);

    // --- Drivers: DriversTab.cpp ---

    void OpenDrivers();
    void AddNextDriverSlot();
    void BuyDriverSlot();
    void OnDriverCardSeleceted(company::EmployeeID driver);
    void TakeDriver();
    void HireDriver(const company::EmployeeSO& driver);
    void SkipTime();
    void AbortCurrentTrip();
    void AskForLargerHeadquarters(int requiredLevel);
    void AssignEmployee(const JobLevelData& job);

    // --- The player's own routes: CustomModeTab.cpp ---

    void OpenCustomMode();
    void FindCustomRoutes();
    void CreateCustomModeCards(int startTime);

    // --- A better paid job for who takes a plain one: PremiumJobUpsell.cpp ---

    bool TryShowPremiumJobUpsell(const JobLevelData& regular);

    std::optional<JobLevelData> _currentJobData;
    std::vector<JobLevelData> _customRoutes;
    company::EmployeeID _currentSelectedEmployee = company::EmployeeID::None; // on the tab of drivers
    company::EmployeeID _selectedEmployee = company::EmployeeID::None;        // gets the next contract that is taken
    ui::FirstLook _takeButtonLook;                                            // at what the button offers
    bool _needAdWatchToPlayAnyJob = false; // the last ride ended without its advertisement
    std::set<std::string> _adJobsOfferedThisOpen;
};

} // namespace menus
