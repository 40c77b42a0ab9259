#pragma once
// MilestoneScreen: what the player works on: a board with a note for each task and its pay, and the reward for all.
// MilestoneHomescreen: the card on the home screen that tells of the task that is nearest to its end.

#include "engine/ui/Controls.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/ui/ride/RouteLine.h"
#include "game/ui/screens/CanvasScreen.h"

#include <vector>

namespace menus {

// One task; copied for each.
class TaskSampleCard : public engine::Component {
    COMPONENT(TaskSampleCard, Component)

public:
    static TaskSampleCard& Add(engine::SceneObject& parent);

    void Initialize(const career::TaskSO& task, const career::TaskData& progress);
    const std::string& GetTaskID() const { return _taskID; }

    engine::Ref<engine::Image> _taskIcon;
    engine::Ref<engine::Label> _taskTitleText;
    engine::Ref<engine::Label> _taskDescriptionText;
    engine::Ref<engine::Label> _taskRewardText;
    engine::Ref<engine::Image> _taskProgress;
    engine::Ref<engine::Label> _taskProgressText;
    engine::Ref<engine::Button> _claimBtn;
    engine::Ref<engine::Button> _goToBtn;
    engine::Ref<engine::SceneObject> _collected; // in their place
    FIELDS(_taskIcon, _taskTitleText, _taskDescriptionText, _taskRewardText, _taskProgress, _taskProgressText,
           _claimBtn, _goToBtn, _collected)

private:
    std::string _taskID;
};

class MilestoneScreen : public ui::CanvasScreen {
    COMPONENT(MilestoneScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::Label> _milestoneName;
    engine::Ref<engine::Label> _milestoneProgressText;
    engine::Ref<ui::RouteLine> _mainMilestoneProgress;
    engine::Ref<engine::Label> _milestoneRewardText;
    engine::Ref<engine::Button> _claimMilestoneRewardBtn;
    std::vector<engine::Ref<TaskSampleCard>> cards;
    FIELDS(_milestoneName, _milestoneProgressText, _mainMilestoneProgress, _milestoneRewardText,
           _claimMilestoneRewardBtn, cards)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void HandleTaskCompleted(career::TaskType, int) { Refresh(); }
    void Refresh();
    std::vector<career::TaskData> GetTasks(const career::MilestoneSO& milestone);
    void PlaceCards(const std::vector<career::TaskData>& tasks);
    void ClaimTasks();
    void OnGoTo(const std::string& taskID);
    void ClaimMilestone();

    std::vector<std::string> _taskOrder; // of the cards
};

class MilestoneHomescreen : public engine::Component {
    COMPONENT(MilestoneHomescreen, Component)

public:
    static constexpr engine::Vector2 size{566.0f, 112.0f};

    static MilestoneHomescreen& Add(engine::SceneObject& root, engine::Vector2 place); // from the upper left corner

    engine::Ref<engine::Button> _milestoneBtn;
    engine::Ref<engine::Label> _taskDescription;
    engine::Ref<engine::Label> _taskProgressText;
    engine::Ref<engine::Image> _taskProgress;
    FIELDS(_milestoneBtn, _taskDescription, _taskProgressText, _taskProgress)

    void OnHomeScreenOpened();

private:
    void WhenCreated();
};

} // namespace menus
