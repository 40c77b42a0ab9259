#pragma once
// NewJobMenu: the job board: where the player picks his work. It has a tab for contracts, one for quick jobs, one for
// his drivers and one for routes of his own; a ticket for each job, and beside them a paper with all about the chosen
// one.
//
//   UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(NewJobMenu::quickJobsTab));
//
// Each tab is a JobTab, which fills the list and says what taking its jobs means. This class has what they share.

#include "engine/ui/Controls.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/jobs/JobPaper.h"
#include "game/menus/jobs/JobSuggesionController.h"
#include "game/menus/jobs/JobTab.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

#include <map>

namespace menus {

class NewJobMenu : public ui::CanvasScreen {
    COMPONENT(NewJobMenu, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;
    using JobLevelData = jobs::JobLevelData;

    // What the screen can be opened with. With true it points at a quick job that pays more for an advertisement, with
    // a driver it opens on the contracts that he could take. With nothing, as on the way back, it is as he left it.
    static constexpr int contractsTab = 0;
    static constexpr int quickJobsTab = 1;
    static constexpr int driversTab = 2;
    static constexpr int customTab = 3;

    static inline bool s_JobPlayed = false; // a job from here has led to a ride, and nobody has come home from it yet

    static void Build(engine::SceneObject& root);

    // --- For the tabs ---

    int GetTab() const { return _tabSelector->GetChosen(); }
    void OpenTab(int tab) { _tabSelector->Choose(tab); }
    void FillAgain() { OnTabSelected(GetTab()); }
    engine::SceneObject& ClearList();

    void RenderJobCards(const std::vector<JobLevelData>& board); // and chooses the first
    void OnJobSelected(const JobLevelData& job);
    const std::optional<JobLevelData>& GetCurrentSelectedJob() const { return _currentJobData; }
    JobPaper& GetPaper() const { return *_details; }
    // In place of a list that has nothing to show, with the way to a tab that has.
    void ShowNotice(std::string heading, std::string content, int otherTab = quickJobsTab);

    // The driver who gets the next contract that is taken; null is the player himself. Only contracts can be given
    // away. The way back leads to the drivers.
    void OfferContracts(company::EmployeeID driver);
    const company::EmployeeSO* GetSelectedEmployee() const;

    // The last ride ended without its advertisement: the next one begins with one.
    bool NeedsAdWatchToPlayAnyJob() const { return _needAdWatchToPlayAnyJob; }

    // What Build makes.
    Ref<ui::NamedTabs> _tabSelector;
    std::vector<Ref<JobTab>> _tabs;
    Ref<engine::SceneObject> _jobs; // the tickets
    Ref<engine::SceneObject> _notice;
    Ref<engine::Label> _heading; // of the notice
    Ref<engine::Label> _content;
    Ref<engine::Button> _quickJobRedirectButton;
    Ref<JobPaper> _details;
    Ref<engine::Button> _refreshjobsBtn;
    Ref<JobSuggesionController> _suggestion;
    FIELDS(_tabSelector, _tabs, _jobs, _notice, _heading, _content, _quickJobRedirectButton, _details, _refreshjobsBtn,
           _suggestion)

    static constexpr float barHeight = 96.0f;
    static constexpr float top = barHeight + 64.0f; // where list and paper begin
    static constexpr float paperWidth = 550.0f;

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnOpenCompleted() override;
    void OnCloseStart() override;
    void OnSubMenuClosed() override;

private:
    JobTab& GetOpenTab() const { return *_tabs.at(static_cast<std::size_t>(GetTab())); }
    void OnTabSelected(int tab);
    void SuggestAdJob();
    void ChooseAgain(const std::string& jobID);
    void ScrollTo(const NewJobCard& card);
    void ChooseFor(company::EmployeeID driver);
    void OpenOtherTab() { OpenTab(_otherTab); }
    void TakeJobListener();
    void RefreshJobs();

    int _otherTab = quickJobsTab; // to which the notice leads
    std::optional<JobLevelData> _currentJobData;
    std::map<int, std::string> _lastJobs; // that were chosen, by tab
    company::EmployeeID _selectedEmployee = company::EmployeeID::None;
    bool _needAdWatchToPlayAnyJob = false;
};

} // namespace menus
