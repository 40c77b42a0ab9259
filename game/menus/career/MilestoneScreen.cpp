#include "game/menus/career/MilestoneScreen.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/ui/UiTweens.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/showroom/ShowRoomTruckCard.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/screens/ScreenTable.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::MilestoneData;
using career::MilestoneManager;
using career::MilestoneSO;
using career::TaskData;
using career::TaskSO;
using career::TaskState;

namespace menus {

COMPONENT_CODE(TaskSampleCard)
COMPONENT_CODE(MilestoneScreen)
COMPONENT_CODE(MilestoneHomescreen)

static std::string GetProgress(const TaskSO& task, int progress) {
    using foundation::CashFormatUtility;
    return CashFormatUtility::ToCashFormat(std::min(progress, task.taskProgressCount)) + " / " +
           CashFormatUtility::ToCashFormat(task.taskProgressCount);
}

// --- A task ---

TaskSampleCard& TaskSampleCard::Add(SceneObject& parent) {
    constexpr float height = 126.0f;
    constexpr Vector2 buttonSize{190.0f, 84.0f};
    Image& panel = AddPanel(parent, "Task", PanelKind::Card);
    FixHeight(panel, height);
    TaskSampleCard& card = panel.GetObject().AddComponent<TaskSampleCard>();
    LinearLayout& row = panel.GetObject().AddComponent<LinearLayout>();
    row.isVertical = false;
    row.alignment = ChildAlignment::MiddleLeft;
    row.spacing = 24.0f;
    row.padding = {26, 14, 22, 14};
    SceneObject& object = panel.GetObject();
    card._taskIcon = &AddIcon(object, Icon::Job, 64.0f, colors::sky);
    LinearLayout& texts = AddColumn(object, 4.0f);
    FixSize(texts, {480.0f, 90.0f});
    card._taskTitleText = &FillRow(AddLine(texts.GetObject(), " ", 32.0f, colors::ink));
    card._taskDescriptionText = &FillRow(AddLine(texts.GetObject(), " ", 27.0f, colors::softInk, false));
    LinearLayout& progress = AddColumn(object, 8.0f);
    progress.GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    card._taskProgressText = &AddLine(progress.GetObject(), " ", 26.0f, colors::softInk);
    card._taskProgress = &AddProgressBar(progress.GetObject(), colors::sun);
    card._taskProgress->GetObject().GetParent()->GetComponent<RectTransform>()->SetSize({250.0f, 16.0f});
    card._taskRewardText = &AddLine(object, " ", 32.0f, colors::ink);
    card._claimBtn = &AddButton(object, "Claim", ButtonKind::Good);
    FixSize(*card._claimBtn, buttonSize);
    card._goToBtn = &AddButton(object, "Go", ButtonKind::Quiet);
    FixSize(*card._goToBtn, buttonSize);
    Label& done = AddLine(object, "<sprite name=Check> Done", 30.0f, colors::leaf, true, HorizontalAlignment::Center);
    FixSize(done, {buttonSize.x, 40.0f});
    card._collected = &done.GetObject();
    return card;
}

void TaskSampleCard::Initialize(const TaskSO& task, const TaskData& progress) {
    _taskID = task.taskID;
    const Icon icon = FromText<Icon>(task.taskIcon).value_or(Icon::Trophy);
    _taskIcon->SetSprite(GetIcon(icon));
    _taskIcon->SetColor(icon == Icon::Cash || icon == Icon::Trophy ? colors::snow
                                                                   : colors::sky); // these have their own
    _taskTitleText->SetText(task.taskName);
    _taskDescriptionText->SetText(task.taskDescription);
    _taskRewardText->SetText(GetPriceText(task.reward));
    _taskProgressText->SetText(GetProgress(task, progress.currentProgress));
    FillTo(*_taskProgress, task.GetTaskCompletionPercentage(progress.currentProgress), 0.25f).SetUnscaled();
    _claimBtn->GetObject().SetActive(progress.taskState == TaskState::Completed);
    _goToBtn->GetObject().SetActive(progress.taskState == TaskState::Active && !task.redirect.empty());
    _collected->SetActive(progress.taskState == TaskState::Collected);
}

// --- The screen ---

void MilestoneScreen::Build(SceneObject& root) {
    constexpr int tasks = 4;
    MilestoneScreen& screen = root.AddComponent<MilestoneScreen>();
    const ScreenFrame frame = AddScreenFrame(screen, "Milestones", 1480.0f);
    SceneObject& head = AddRow(frame.content, 24.0f).GetObject();
    AddIcon(head, Icon::Trophy, 84.0f);
    LinearLayout& texts = AddColumn(head, 8.0f);
    texts.GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    screen._milestoneName = &AddLine(texts.GetObject(), " ", 42.0f, colors::ink);
    screen._mainMilestoneProgress = &AddProgressBar(texts.GetObject(), colors::leaf);
    screen._mainMilestoneProgress->GetObject().GetParent()->GetComponent<RectTransform>()->SetSize({620.0f, 20.0f});
    screen._milestoneProgressText = &AddLine(head, " ", 34.0f, colors::softInk);
    screen._milestoneRewardText = &AddLine(head, " ", 38.0f, colors::ink);
    for (int i = 0; i < tasks; ++i) {
        screen.cards.emplace_back(&TaskSampleCard::Add(frame.content));
    }
    screen._claimMilestoneRewardBtn = &AddButton(frame.content, "Claim the reward", ButtonKind::Primary, Icon::Trophy);
    FixHeight(*screen._claimMilestoneRewardBtn, 104.0f);
    AddMenuKey(*screen._claimMilestoneRewardBtn, MenuKey::Yes);
    FitToContent(frame);
}

void MilestoneScreen::OnInit() {
    CanvasScreen::OnInit();
    for (const Ref<TaskSampleCard>& card : cards) {
        card->_claimBtn->OnClicked.Add(this, [this, card] { OnClaim(*card); });
        card->_goToBtn->OnClicked.Add(this, [this, card] { OnGoTo(card->GetTaskID()); });
    }
    _claimMilestoneRewardBtn->OnClicked.Add(this, &MilestoneScreen::ClaimMilestone);
}

void MilestoneScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    MilestoneManager::OnTaskCompleted.Add(this, &MilestoneScreen::HandleTaskCompleted);
    Refresh();
    if (const MilestoneSO* milestone = MilestoneManager::GetCurrentMilestone()) {
        analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log(
            {"Milestone", Format("MilestoneSet_{0}", milestone->logId),
             MilestoneData::IsAnyTaskCompleted() ? "ScreenOpen_Claim" : "ScreenOpen_Normal"}));
    }
}

void MilestoneScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    MilestoneManager::OnTaskCompleted.Remove(this, &MilestoneScreen::HandleTaskCompleted);
}

static std::string GetRewardText(const career::MilestoneReward& reward) {
    std::string text;
    if (reward.cashValue > 0) {
        text += GetPriceText(career::ItemBuyValueData::Cash(reward.cashValue)) + "  ";
    }
    return reward.gemValue > 0 ? text + GetPriceText(career::ItemBuyValueData::Gems(reward.gemValue)) : text;
}

// What can be claimed first, then what is nearest to its end.
static std::vector<TaskData> SortTasks(const MilestoneSO& milestone) {
    std::vector<TaskData> tasks = MilestoneData::Instance()->taskDataList;
    std::ranges::stable_sort(tasks, std::greater(), [&milestone](const TaskData& task) {
        const TaskSO* goal = milestone.TryGetTask(task.taskID);
        return task.taskState == TaskState::Completed   ? 2.0f
               : task.taskState == TaskState::Collected ? -1.0f
               : goal                                   ? goal->GetTaskCompletionPercentage(task.currentProgress)
                                                        : 0.0f;
    });
    return tasks;
}

void MilestoneScreen::Refresh() {
    const MilestoneSO* milestone = MilestoneManager::GetCurrentMilestone();
    const std::vector<TaskData> tasks = milestone ? SortTasks(*milestone) : std::vector<TaskData>();
    const auto all = static_cast<int>(tasks.size());
    const int finished = milestone ? MilestoneData::GetFinishedTaskCount() : 0;
    _milestoneName->SetText(milestone ? milestone->displayName : "You have done it all");
    _milestoneProgressText->SetText(milestone ? Format("{0}/{1}", finished, all) : "");
    _milestoneRewardText->SetText(milestone ? GetRewardText(milestone->milestoneReward) : "");
    FillTo(*_mainMilestoneProgress, all > 0 ? static_cast<float>(finished) / static_cast<float>(all) : 1.0f, 0.25f)
        .SetUnscaled();
    for (std::size_t i = 0; i < cards.size(); ++i) {
        const TaskSO* task = i < tasks.size() ? milestone->TryGetTask(tasks[i].taskID) : nullptr;
        cards[i]->GetObject().SetActive(task != nullptr);
        if (task) {
            cards[i]->Initialize(*task, tasks[i]);
        }
    }
    SceneObject& claim = _claimMilestoneRewardBtn->GetObject();
    Tweens::KillOf(claim);
    claim.SetLocalScale(Vector3::One());
    claim.SetActive(milestone && MilestoneData::Instance()->isMilestoneCompleted);
    if (claim.IsActive()) {
        ScaleTo(claim, Vector3::One() * 1.03f, 0.35f)
            .SetEase(Ease::InOutSine)
            .SetLoops(-1, LoopKind::PingPong)
            .SetUnscaled();
    }
}

void MilestoneScreen::OnClaim(TaskSampleCard& card) {
    std::vector<RewardData> rewards = MilestoneManager::ClaimTask(card.GetTaskID());
    if (!rewards.empty()) {
        career::FlyReward(std::move(rewards), card._claimBtn->GetObject());
        Refresh();
    }
}

void MilestoneScreen::OnGoTo(const std::string& taskID) {
    const MilestoneSO* milestone = MilestoneManager::GetCurrentMilestone();
    const TaskSO* task = milestone ? milestone->TryGetTask(taskID) : nullptr;
    if (!task || task->redirect.empty()) {
        return;
    }
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log(
        {"Milestone", Format("MilestoneSet_{0}", milestone->logId), "Task", task->taskName, "Clicked_Go"}));
    ScreenParameter how = ScreenParameter::OpenExclusive();
    GetScreenController()->UpdateScreen(ScreenName{task->redirect},
                                        task->redirectTab >= 0 ? how.SetData(task->redirectTab) : how);
}

void MilestoneScreen::ClaimMilestone() {
    std::vector<RewardData> rewards = MilestoneManager::ClaimMilestone();
    if (!rewards.empty()) {
        rewards.front().rewardHeader = "Your Reward";
        career::ShowReward(*GetScreenController(), std::move(rewards));
        Refresh();
    }
}

// --- On the home screen ---

MilestoneHomescreen& MilestoneHomescreen::Add(SceneObject& root, Vector2 place) {
    Image& glass = AddPanel(root, "Milestone", PanelKind::Glass);
    glass.GetComponent<RectTransform>()->Place({0, 1}, place, size);
    SceneObject& object = glass.GetObject();
    MilestoneHomescreen& card = object.AddComponent<MilestoneHomescreen>();
    LinearLayout& column = object.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 8.0f;
    column.padding = {22, 14, 22, 16};
    SceneObject& row = AddRow(object, 12.0f).GetObject();
    AddIcon(row, Icon::Trophy, 40.0f);
    card._taskDescription = &FillRow(AddLine(row, " ", 28.0f, colors::snow));
    card._taskProgressText = &AddLine(row, " ", 26.0f, colors::sun);
    card._taskProgress = &AddProgressBar(object, colors::sun);
    FixSize(*card._taskProgress->GetObject().GetParent()->GetComponent<RectTransform>(), {size.x - 44.0f, 14.0f});
    card._milestoneBtn = &object.AddComponent<Button>();
    AddNotificationCard(object, Resources::Load<NotificationDataSO>("Badges/Milestones"));
    return card;
}

void MilestoneHomescreen::WhenCreated() {
    _milestoneBtn->OnClicked.Add(this, [] {
        GetScreenController(menuScreens)->UpdateScreen(screens::milestones, ScreenParameter::OpenExclusive());
    });
}

void MilestoneHomescreen::OnHomeScreenOpened() {
    const MilestoneSO* milestone = MilestoneManager::GetCurrentMilestone();
    const TaskData* task = milestone ? MilestoneData::GetHomeScreenTaskId(*milestone) : nullptr;
    const TaskSO* goal = task ? milestone->TryGetTask(task->taskID) : nullptr;
    GetObject().SetActive(goal != nullptr);
    if (!goal) {
        return;
    }
    const bool isAllDone = MilestoneData::Instance()->isMilestoneCompleted;
    const bool isDone = isAllDone || task->taskState == TaskState::Completed;
    _taskDescription->SetText(isAllDone ? "Claim your reward" : goal->taskDescription);
    _taskProgressText->SetText(isDone ? "<sprite name=Check>" : GetProgress(*goal, task->currentProgress));
    FillTo(*_taskProgress, isDone ? 1.0f : goal->GetTaskCompletionPercentage(task->currentProgress), 0.25f)
        .SetUnscaled();
    const int claims = MilestoneData::GetCompletedTaskCount() + (isAllDone ? 1 : 0);
    Resources::Load<NotificationDataSO>("Badges/Milestones")->SetCount(claims);
}

} // namespace menus
