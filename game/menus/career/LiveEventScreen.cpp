#include "game/menus/career/LiveEventScreen.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/RewardEvents.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/home/HomeTiles.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/screens/ScreenTable.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iterator>
#include <stdexcept>

using namespace engine;
using namespace ui;
using career::ItemBuyValue;
using career::LiveEventData;
using career::LiveEventLevelSO;
using career::LiveEventRewardSO;
using career::LiveEventSystemSO;
using career::ProgressState;

namespace menus {

COMPONENT_CODE(LiveEventScreen)

namespace {

constexpr Vector2 stageSize{1260, 860};
constexpr Vector2 cardSize{232, 300};
constexpr int columns = 5;

void AddReward(SceneObject& stage, const LiveEventRewardSO& reward) {
    constexpr Vector2 size{180, 160};
    const auto place = [&](Image& image, Vector2 extent) {
        image.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, extent);
    };
    if (!reward.truckID.empty()) {
        Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(*FromText<garage::VehicleID>(reward.truckID), model);
        Image& photo = stage.AddChild("Bus").AddComponent<Image>();
        photo.takesPointers = false;
        photo.box.radius = 16;
        place(photo, {196, 113});
        BusStudio::Get().Photograph(photo, {.design = model->design, .outfit = model->livery, .isKept = true});
    } else if (!reward.cabinProp.empty()) {
        place(AddIcon(stage, Icon::Radio, 120, Shade(colors::berry, 0.8f)), {120, 120});
    } else {
        const Goods goods = reward.valueData.itemBuyValue == ItemBuyValue::Key    ? Goods::Keys
                            : reward.valueData.itemBuyValue == ItemBuyValue::Gems ? Goods::OneGem
                                                                                  : Goods::Coins;
        place(AddPainted(stage, Format("Goods {0}", ToText(goods)), [goods] { return PaintGoods(goods); }, size), size);
    }
}

LiveEventScreen::LiveEventRewardCard AddCard(SceneObject& grid, const LiveEventLevelSO& level) {
    LiveEventScreen::LiveEventRewardCard card;
    card.levelId = level.levelId;
    Image& panel = AddPanel(grid, Format("Level {0}", level.levelId), PanelKind::Card);
    SceneObject& object = panel.GetObject();
    card._collectBtn = &object.AddComponent<Button>();
    SceneObject& picture = object.AddChild("Picture");
    picture.AddComponent<RectTransform>().Stretch(0, 74, 0, 40);
    card.picture = &picture.AddComponent<CanvasGroup>();
    AddReward(picture, level.reward);
    AddLine(object, Format("{0}", level.levelId), 30, colors::softInk)
        .GetComponent<RectTransform>()
        ->Place({0, 1}, {18, -12}, {60, 40});
    Label& name = AddLine(object, level.reward.dispalyName, 32, colors::ink, true, HorizontalAlignment::Center);
    ShrinkToFit(name, 20);
    name.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 18}, {cardSize.x - 24, 46});
    Image& ring = object.AddChild("Reached").AddComponent<Image>();
    ring.takesPointers = false;
    ring.box = {.radius = panel.box.radius + 6, .ring = 8};
    ring.SetColor(colors::sun);
    ring.GetComponent<RectTransform>()->Stretch(-6, -6, -6, -6);
    card._completed = &ring.GetObject();
    Image& check = object.AddChild("Check").AddComponent<Image>();
    check.takesPointers = false;
    check.box = {.top = colors::leaf, .bottom = Shade(colors::leaf, 0.85f), .radius = 30};
    check.GetComponent<RectTransform>()->Place({1, 1}, {-14, -14}, {60, 60});
    AddIcon(check.GetObject(), Icon::Check, 38).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {38, 38});
    card._collected = &check.GetObject();
    return card;
}

} // namespace

void LiveEventScreen::Build(SceneObject& root) {
    LiveEventScreen& screen = root.AddComponent<LiveEventScreen>();
    AddNightfall(root, 1080, 0.94f);
    SceneObject& stage = AddStage(root, {36, 30, 640, 150}, stageSize);
    screen._mainSlider = &AddRouteLine(stage, 1180);
    screen._mainSlider->GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -30}, {1180, 60});
    SceneObject& place = stage.AddChild("Cards");
    place.AddComponent<RectTransform>().Place({0.5f, 0}, {0, 20}, {1240, 2 * cardSize.y + 28});
    GridLayout& grid = place.AddComponent<GridLayout>();
    grid.cellSize = cardSize;
    grid.spacing = {18, 28};
    grid.columns = columns;
    for (const LiveEventLevelSO& level : LiveEventSystemSO::Get().levels) {
        screen._rewardCards.push_back(AddCard(place, level));
    }
    screen.title = &AddYardTitle(AddBar(screen), " ");

    SceneObject& paper = AddYardPaper(root);
    screen._levelText = &AddHeading(paper, " ");
    screen._levelSlider = &AddProgressBar(paper, colors::sky);
    screen._levelXpText = &AddLine(paper, " ", 30, colors::softInk, false);
    screen._eventEndText = &AddLine(paper, " ", 30, colors::berry);
    AddLine(paper, "Today, for more points", 32, colors::ink);
    LinearLayout& tasks = AddColumn(paper, 10);
    tasks.expandsWidth = true;
    screen.tasks = &tasks.GetObject();
    AddSpace(paper);
    screen._levelUpBtn = &AddButton(paper, "Next level", ButtonKind::Quiet);
    screen._driveBtn = &AddButton(paper, "Drive", ButtonKind::Primary, Icon::Steering);
    FixHeight(*screen._driveBtn, 104);
    AddMenuKey(*screen._driveBtn, MenuKey::Yes);
    screen._rewards = &LevelUpAnimationController::Add(root);
}

void LiveEventScreen::OnInit() {
    CanvasScreen::OnInit();
    for (const LiveEventRewardCard& card : _rewardCards) {
        card._collectBtn->OnClicked.Add(this, &LiveEventScreen::CollectRewards);
    }
    _levelUpBtn->OnClicked.Add(this, &LiveEventScreen::LevelUp);
    _driveBtn->OnClicked.Add(this, &LiveEventScreen::Drive);
}

void LiveEventScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    LiveEventSystemSO::Get().Refresh();
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::LiveEventEnterEventArgs{.eventId = LiveEventData::Instance()->eventName});
    UpdateUI();
}

void LiveEventScreen::OnOpenCompleted() {
    CanvasScreen::OnOpenCompleted();
    CollectRewards();
}

void LiveEventScreen::UpdateUI() {
    const LiveEventSystemSO& event = LiveEventSystemSO::Get();
    const auto record = LiveEventData::Instance();
    const LiveEventLevelSO& level = event.GetCurrentLevel();
    const float share = event.IsCompleted()
                            ? 1.0f
                            : Clamp01(static_cast<float>(record->currentLevelXp) / static_cast<float>(level.xpCount));
    title->SetText(record->eventName);
    _levelText->SetText(Format("Level {0}", level.levelId));
    _levelSlider->SetFillAmount(share);
    _levelXpText->SetText(event.IsCompleted() ? "Completed"
                                              : Format("{0}/{1} points", record->currentLevelXp, level.xpCount));
    const auto count = static_cast<float>(event.levels.size());
    _mainSlider->SetShare((event.GetPosition() * (count - 1.0f) + share) / count);
    for (const LiveEventRewardCard& card : _rewardCards) {
        const ProgressState state = event.GetLevelState(card.levelId);
        card._completed->SetActive(state == ProgressState::Completed);
        card._collected->SetActive(state == ProgressState::Collected);
        card.picture->alpha = state == ProgressState::Collected ? 0.45f : 1.0f;
    }
    _levelUpBtn->GetComponentInChildren<Label>(true)->SetText(
        Format("Next level  <sprite name=Gem> {0}", event.GetLevelUpGemValue()));
    ShowTasks();
    ShowTimeLeft();
}

static std::string DescribeTimeLeft(const LiveEventSystemSO& event) {
    const TimeSpan left = event.GetTimeLeft();
    if (!event.IsRunning()) {
        return "This event is over";
    }
    return left.GetTotalDays() > 1.0 ? Format("{0} days left", static_cast<int>(std::ceil(left.GetTotalDays())))
                                     : "Ends soon: " + ToClockText(left);
}

void LiveEventScreen::ShowTimeLeft() {
    const LiveEventSystemSO& event = LiveEventSystemSO::Get();
    _eventEndText->SetText(DescribeTimeLeft(event));
    _levelUpBtn->GetObject().SetActive(!event.IsCompleted() && event.IsRunning());
}

void LiveEventScreen::ShowTasks() {
    foundation::DestroyAllChild(*tasks);
    for (const career::LiveEventTaskData& active : LiveEventData::Instance()->tasks) {
        const career::LiveEventTaskSO* task = LiveEventSystemSO::Get().TryGetTask(active.id);
        if (!task) {
            continue;
        }
        const bool isDone = active.progressState == ProgressState::Collected;
        SceneObject& row = AddRow(*tasks, 12).GetObject();
        AddIcon(row, isDone ? Icon::Check : Icon::Star, 34, isDone ? colors::leaf : colors::sun);
        FillRow(AddLine(row, Format(task->taskDescription, active.totalTaskPointsNeeded), 28, colors::ink, false));
        AddLine(row,
                isDone ? Format("+{0}", task->rewardPoint)
                       : Format("{0}/{1}", active.totalTaskPointsCollected, active.totalTaskPointsNeeded),
                28, colors::softInk);
    }
}

void LiveEventScreen::CollectRewards() {
    std::vector<RewardData> cards;
    for (const LiveEventRewardCard& card : _rewardCards) {
        std::ranges::move(LiveEventSystemSO::Get().Collect(card.levelId), std::back_inserter(cards));
    }
    if (!cards.empty()) {
        _rewards->Animate(std::move(cards), "Rewards");
        UpdateUI();
    }
}

void LiveEventScreen::LevelUp() {
    LiveEventSystemSO& event = LiveEventSystemSO::Get();
    const int missing = event.GetPointsNeeded();
    const std::string name = Format("EventLevel_{0}", event.GetCurrentLevel().levelId);
    if (event.IsRunning() && missing > 0 &&
        gameflow::MainMenuController::GetInstance()->TrySell<LiveEventData>(
            career::ItemBuyValueData::Gems(event.GetLevelUpGemValue()),
            career::ResourceArg::ItemTypeAndID("LevelUp", name), [&] { event.AddEventPoints(missing); })) {
        UpdateUI();
        CollectRewards();
    }
}

void LiveEventScreen::Drive() { GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive()); }

// --- Where it is found ---

// Not before he has a bus of his own: there is enough that is new until then.
static bool IsOffered() {
    LiveEventSystemSO::Get().Refresh();
    return garage::GarageSaveData::HasTrucks() &&
           (LiveEventSystemSO::Get().IsRunning() || LiveEventSystemSO::Get().HasRewardToCollect());
}

static bool HasReward() { return IsOffered() && LiveEventSystemSO::Get().HasRewardToCollect(); }

static void OpenEvent() {
    ui::GetScreenController(menuScreens)->UpdateScreen(screens::liveEvent, ScreenParameter::OpenExclusive());
}

static int ReadNumber(const std::vector<std::string>& arguments) {
    const int number = arguments.size() == 1 ? std::atoi(arguments[0].c_str()) : 0;
    if (number < 1) {
        throw std::invalid_argument("it needs a number from 1 on");
    }
    return number;
}

void RegisterLiveEvent() {
    AddHomeTile({.name = "Event",
                 .icon = Icon::Trophy,
                 .screen = screens::liveEvent,
                 .badge = "Badges/LiveEvent",
                 .isOffered = &IsOffered,
                 .order = 5});
    gameflow::Greetings::Add(
        {.name = "event reward", .order = 27, .isReminder = true, .isDue = &HasReward, .open = &OpenEvent});
    [[maybe_unused]] static const Token listener = LiveEventSystemSO::OnChanged.Add([] {
        Resources::Load<NotificationDataSO>("Badges/LiveEvent")
            ->SetHasNotification(LiveEventSystemSO::Get().HasRewardToCollect());
    });
    Console::Add("event.begin", "DAYS: begins an event that lasts so long", [](const auto& arguments) {
        LiveEventSystemSO::Get().Begin(ReadNumber(arguments));
        return std::string();
    });
    Console::Add("event.points", "POINTS: gives the player points of the event", [](const auto& arguments) {
        LiveEventSystemSO::Get().AddEventPoints(ReadNumber(arguments));
        return std::string();
    });
}

} // namespace menus
