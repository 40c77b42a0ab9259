#include "game/menus/career/MilestoneScreen.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/ui/UiTweens.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/garage/CustomizationScreenControllerV2.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/painting/Festive.h"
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

static constexpr Vector2 noteSize{694, 238};

// A note, pinned to the board.
TaskSampleCard& TaskSampleCard::Add(SceneObject& parent) {
    constexpr float left = 160.0f; // of what is written
    constexpr Vector2 buttonSize{190.0f, 84.0f};
    Image& panel = AddPanel(parent, "Task", PanelKind::Card);
    SceneObject& object = panel.GetObject();
    TaskSampleCard& card = object.AddComponent<TaskSampleCard>();
    Image& pin = object.AddChild("Pin").AddComponent<Image>();
    pin.takesPointers = false;
    pin.box = {.top = Shade(colors::berry, 1.2f),
               .bottom = Shade(colors::berry, 0.85f),
               .radius = 17,
               .shadowSize = 12,
               .shadowOffset = {3, -7}};
    pin.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, 12}, {34, 34});

    Image& disc = object.AddChild("Disc").AddComponent<Image>();
    disc.takesPointers = false;
    disc.box = {.top = Shade(colors::sky, 1.72f), .bottom = Shade(colors::sky, 1.5f), .radius = 54};
    disc.GetComponent<RectTransform>()->Place({0, 0.5f}, {28, 0}, {108, 108});
    card._taskIcon = &AddIcon(disc.GetObject(), Icon::Job, 66.0f, colors::sky);
    card._taskIcon->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {66, 66});
    const auto write = [&object](float size, Color color, bool isBold, Vector2 place, Vector2 extent) -> Label& {
        Label& line = AddLine(object, " ", size, color, isBold);
        ShrinkToFit(line, 18);
        line.GetComponent<RectTransform>()->Place({0, 1}, place, extent);
        return line;
    };
    card._taskTitleText = &write(36, colors::ink, true, {left, -26}, {330, 48});
    card._taskDescriptionText = &write(28, colors::softInk, false, {left, -74}, {510, 40});
    card._taskProgressText = &write(26, colors::softInk, true, {left, -140}, {290, 36});
    card._taskProgress = &AddProgressBar(object, colors::sun);
    card._taskProgress->GetObject().GetParent()->GetComponent<RectTransform>()->Place({0, 0}, {left, 36}, {290, 18});
    card._taskRewardText = &AddLine(object, " ", 34.0f, colors::ink, true, HorizontalAlignment::Right);
    card._taskRewardText->GetComponent<RectTransform>()->Place({1, 1}, {-30, -26}, {180, 48});

    const auto place = [buttonSize](Component& part) {
        part.GetComponent<RectTransform>()->Place({1, 0}, {-24, 24}, buttonSize);
    };
    card._claimBtn = &AddButton(object, "Claim", ButtonKind::Good);
    place(*card._claimBtn);
    card._goToBtn = &AddButton(object, "Go", ButtonKind::Quiet);
    place(*card._goToBtn);
    Label& done = AddLine(object, "<sprite name=Check> Done", 32.0f, colors::leaf, true, HorizontalAlignment::Center);
    place(done);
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

// Of wood, with brass around it, as in the drivers' room.
static SceneObject& AddBoard(SceneObject& root) {
    SceneObject& stage = AddStage(root, {60, 160, 60, 140}, {1480, 740});
    Image& board = stage.AddChild("Board").AddComponent<Image>();
    board.takesPointers = false;
    board.box = {.top = Color::FromHex(0x9A5A2C),
                 .bottom = Color::FromHex(0x7A431E),
                 .radius = 34,
                 .border = 12,
                 .borderTop = Color::FromHex(0xFFD772),
                 .borderBottom = Color::FromHex(0xD08A10),
                 .shadowSize = 44,
                 .shadowOffset = {0, -14},
                 .shadowColor = colors::night.WithAlpha(0.5f)};
    board.GetComponent<RectTransform>()->Stretch();
    return board.GetObject();
}

void MilestoneScreen::Build(SceneObject& root) {
    constexpr int tasks = 4;
    MilestoneScreen& screen = root.AddComponent<MilestoneScreen>();
    AddNightfall(root, 900, 0.8f);
    SceneObject& board = AddBoard(root);
    Image& medal = AddPainted(board, "Medal", [] { return PaintMedal(); }, {150, 150});
    medal.GetComponent<RectTransform>()->Place({0, 1}, {34, -22}, {150, 150});
    AddIcon(medal.GetObject(), Icon::Trophy, 66.0f).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {66, 66});
    screen._milestoneName = &AddLine(board, " ", 46.0f, colors::snow);
    screen._milestoneName->GetComponent<RectTransform>()->Place({0, 1}, {214, -34}, {700, 60});
    screen._mainMilestoneProgress = &AddRouteLine(board, 860.0f, true);
    screen._mainMilestoneProgress->GetComponent<RectTransform>()->Place({0, 1}, {200, -104}, {860, 52});
    screen._mainMilestoneProgress->SetStops({0.0f, 0.25f, 0.5f, 0.75f, 1.0f});
    screen._milestoneProgressText = &AddLine(board, " ", 36.0f, colors::snow);
    screen._milestoneProgressText->GetComponent<RectTransform>()->Place({0, 1}, {1080, -104}, {110, 52});
    screen._milestoneRewardText = &AddLine(board, " ", 48.0f, colors::snow, true, HorizontalAlignment::Right);
    screen._milestoneRewardText->GetComponent<RectTransform>()->Place({1, 1}, {-46, -68}, {260, 64});

    SceneObject& notes = board.AddChild("Notes");
    notes.AddComponent<RectTransform>().Place({0.5f, 0}, {0, 34}, {2 * noteSize.x + 24, 2 * noteSize.y + 28});
    GridLayout& grid = notes.AddComponent<GridLayout>();
    grid.cellSize = noteSize;
    grid.spacing = {24, 28};
    grid.columns = 2;
    for (int i = 0; i < tasks; ++i) {
        screen.cards.emplace_back(&TaskSampleCard::Add(notes));
    }
    AddYardTitle(AddBar(screen), "Milestones");
    screen._claimMilestoneRewardBtn = &AddButton(root, "Claim the reward", ButtonKind::Primary, Icon::Trophy);
    screen._claimMilestoneRewardBtn->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 40}, {560, 104});
    AddMenuKey(*screen._claimMilestoneRewardBtn, MenuKey::Yes);
}

void MilestoneScreen::OnInit() {
    CanvasScreen::OnInit();
    for (const Ref<TaskSampleCard>& card : cards) {
        card->_claimBtn->OnClicked.Add(this, &MilestoneScreen::ClaimTasks);
        card->_goToBtn->OnClicked.Add(this, [this, card] { OnGoTo(card->GetTaskID()); });
    }
    _claimMilestoneRewardBtn->OnClicked.Add(this, &MilestoneScreen::ClaimMilestone);
}

void MilestoneScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _taskOrder.clear();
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
static float GetRank(const MilestoneSO& milestone, const TaskData& task) {
    const TaskSO* goal = milestone.TryGetTask(task.taskID);
    return task.taskState == TaskState::Completed   ? 2.0f
           : task.taskState == TaskState::Collected ? -1.0f
           : goal                                   ? goal->GetTaskCompletionPercentage(task.currentProgress)
                                                    : 0.0f;
}

// As long as the screen is open cards keep their places, or the next tap would hit another one.
std::vector<TaskData> MilestoneScreen::GetTasks(const MilestoneSO& milestone) {
    std::vector<TaskData> tasks = MilestoneData::Instance()->taskDataList;
    const auto findPlace = [this](const TaskData& task) { return std::ranges::find(_taskOrder, task.taskID); };
    if (std::ranges::any_of(tasks, [&](const TaskData& task) { return findPlace(task) == _taskOrder.end(); })) {
        std::ranges::stable_sort(tasks, std::greater(),
                                 [&milestone](const TaskData& task) { return GetRank(milestone, task); });
        _taskOrder.clear();
        std::ranges::transform(tasks, std::back_inserter(_taskOrder), &TaskData::taskID);
    }
    std::ranges::sort(tasks, {}, findPlace);
    return tasks;
}

// A card goes where its task does, so that whoever comes back by keys isn't on another one's button.
void MilestoneScreen::PlaceCards(const std::vector<TaskData>& tasks) {
    for (std::size_t i = 0; i < std::min(tasks.size(), cards.size()); ++i) {
        const auto isOfTask = [&](const Ref<TaskSampleCard>& card) { return card->GetTaskID() == tasks[i].taskID; };
        const auto place = cards.begin() + static_cast<std::ptrdiff_t>(i);
        if (const auto card = std::find_if(place, cards.end(), isOfTask); card != cards.end()) {
            std::iter_swap(place, card);
        }
        (*place)->GetObject().SetSiblingIndex(static_cast<int>(i));
    }
}

void MilestoneScreen::Refresh() {
    const MilestoneSO* milestone = MilestoneManager::GetCurrentMilestone();
    const std::vector<TaskData> tasks = milestone ? GetTasks(*milestone) : std::vector<TaskData>();
    const auto all = static_cast<int>(tasks.size());
    const int finished = milestone ? MilestoneData::GetFinishedTaskCount() : 0;
    _milestoneName->SetText(milestone ? milestone->displayName : "You have done it all");
    _milestoneProgressText->SetText(milestone ? Format("{0}/{1}", finished, all) : "");
    _milestoneRewardText->SetText(milestone ? GetRewardText(milestone->milestoneReward) : "");
    _mainMilestoneProgress->SetShare(all > 0 ? static_cast<float>(finished) / static_cast<float>(all) : 1.0f);
    PlaceCards(tasks);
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

// One press takes the pay of all that are done, and the reward for all once he has seen them ticked off.
void MilestoneScreen::ClaimTasks() {
    constexpr float look = 1.0f; // seconds
    for (const Ref<TaskSampleCard>& card : cards) {
        career::FlyReward(MilestoneManager::ClaimTask(card->GetTaskID()), card->_claimBtn->GetObject());
    }
    Refresh();
    if (MilestoneData::Instance()->isMilestoneCompleted) {
        CallLater(this, look, [this] {
            if (GetScreenController()->IsScreenOpened(screenId)) {
                ClaimMilestone();
            }
        }).SetUnscaled();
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
    const auto bus = garage::GarageSaveData::GetHomeScreenBus();
    if (task->taskType == career::TaskType::BuyAmenities && bus) {
        const AmenitiesScreenParameters which{bus->truckID, bus->uniqueID};
        GetScreenController()->UpdateScreen(amenitiesScreen, ScreenParameter::OpenExclusive().SetData(which));
        return;
    }
    if (task->taskType == career::TaskType::CustomizeHorn_ReverseAndTier && bus) {
        GetScreenController()->UpdateScreen(
            customizationScreen, ScreenParameter::OpenExclusive().SetData(garage::CustomizationZoneType::Horn));
        return;
    }
    ScreenParameter how = ScreenParameter::OpenExclusive();
    if (task->taskType == career::TaskType::PlayAdJob) {
        how = how.SetData(true); // the board points at such a job
    } else if (task->redirectTab >= 0) {
        how = how.SetData(task->redirectTab);
    }
    GetScreenController()->UpdateScreen(ScreenName{task->redirect}, how);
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
