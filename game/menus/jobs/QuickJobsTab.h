#pragma once
// QuickJobsTab: the quick jobs of the job board. Where there are several of a length it shows one length at a time: the
// one that the player chose last.

#include "game/jobs/records/JobLevelData.h"
#include "game/menus/jobs/JobTab.h"
#include "game/menus/jobs/QuickJobCategoryPopup.h"
#include "game/ui/ride/NamedTabs.h"

#include <set>

namespace menus {

class QuickJobsTab : public JobTab {
    COMPONENT(QuickJobsTab, JobTab)

public:
    static QuickJobsTab& Add(engine::SceneObject& filters, engine::SceneObject& screen);

    void Take() override;
    void OnSubMenuClosed() override; // the question how far he wants to drive
    const char* GetRefreshEvent() const override { return "Events/Menu/RefreshQuickJobs"; }

    Ref<ui::NamedTabs> _quickJobCategories;
    Ref<engine::Label> _quickJobHint; // in place of lengths, where there is nothing to choose between
    Ref<QuickJobCategoryPopup> _quickJobPopup;
    FIELDS(_quickJobCategories, _quickJobHint, _quickJobPopup)

private:
    using JobLevelData = jobs::JobLevelData;

    void WhenCreated();
    void Fill() override;

    bool ApplyQuickJobCategoryStripVisibility();  // true where there is nothing to choose between
    void OnQuickJobCategoryCardSelected(int tab); // 0 is all, then length by length
    void ShowQuickJobCategoryPopupIfFirstTime();
    void OnQuickJobPopupCardSelected(jobs::DistanceType category);
    void CreateQuickJobCards(jobs::DistanceType category);
    void RenderQuickJobCards(const std::vector<JobLevelData>& board);
    void LogShownAdJobs(const std::vector<JobLevelData>& board);

    void TakeQuickJob(const JobLevelData& job);
    void StartQuickJob(const JobLevelData& job);
    void SelfDrive(const JobLevelData& job);

    std::set<std::string> _adJobsOfferedThisOpen;
};

} // namespace menus
