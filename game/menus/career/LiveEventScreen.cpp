#include "game/menus/career/LiveEventScreen.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/events/RewardEvents.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/home/HomeGreetings.h"
#include "game/menus/home/HomeTiles.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/yard/YardFrame.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/screens/ScreenTable.h"

#include <algorithm>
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
constexpr Vector2 tableSize{1260, 184};
constexpr int columns = 5;
constexpr float step = 240.0f;
constexpr float rowHeight = 390.0f;
constexpr float tableEdge = tableSize.y - 20.0f; // where things stand

// It stands on the table.
void AddReward(SceneObject& stage, const LiveEventRewardSO& reward) {
    const auto place = [](Image& image, Vector2 extent) {
        image.GetComponent<RectTransform>()->Place({0.5f, 0}, {}, extent);
    };
    if (!reward.truckID.empty()) {
        Ref<garage::VehicleSO> model;
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(*FromText<garage::VehicleID>(reward.truckID), model);
        Image& photo = stage.AddChild("Bus").AddComponent<Image>();
        photo.takesPointers = false;
        photo.box.radius = 16;
        place(photo, {222, 128});
        BusStudio::Get().Photograph(photo, {.design = model->design, .outfit = model->livery, .isKept = true});
    } else if (!reward.cabinProp.empty()) {
        place(AddPainted(stage, "Event Parcel",
                         [] { return PaintParcel({.paper = 0x2F8CF0, .ribbon = 0xFFD34E, .pattern = 2}, false); },
                         {256, 288}),
              {171, 192});
    } else {
        constexpr Vector2 size{216, 192};
        const Goods goods = reward.valueData.itemBuyValue == ItemBuyValue::Key    ? Goods::Keys
                            : reward.valueData.itemBuyValue == ItemBuyValue::Gems ? Goods::OneGem
                                                                                  : Goods::Coins;
        place(AddPainted(stage, Format("Goods {0}", ToText(goods)), [goods] { return PaintGoods(goods); }, size), size);
    }
}

// What it is, and for which level, on the table's front. Returns its frame.
SceneObject& AddLabel(SceneObject& card, const LiveEventLevelSO& level) {
    Image& label = AddPanel(card, "Label", PanelKind::Card);
    label.takesPointers = false;
    label.box.radius = 20;
    label.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 28}, {218, 96});
    AddLine(label.GetObject(), Format("Level {0}", level.levelId), 24, colors::softInk, false,
            HorizontalAlignment::Center)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 1}, {0, -8}, {196, 32});
    Label& name =
        AddLine(label.GetObject(), level.reward.dispalyName, 34, colors::ink, true, HorizontalAlignment::Center);
    ShrinkToFit(name, 20);
    name.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 10}, {196, 46});
    Image& ring = label.GetObject().AddChild("Reached").AddComponent<Image>();
    ring.takesPointers = false;
    ring.box = {.radius = label.box.radius + 6, .ring = 8};
    ring.SetColor(colors::sun);
    ring.GetComponent<RectTransform>()->Stretch(-6, -6, -6, -6);
    return ring.GetObject();
}

LiveEventScreen::LiveEventRewardCard AddCard(SceneObject& stage, const LiveEventLevelSO& level, Vector2 place) {
    LiveEventScreen::LiveEventRewardCard card;
    card.levelId = level.levelId;
    Image& touched = stage.AddChild(Format("Level {0}", level.levelId)).AddComponent<Image>();
    touched.SetColor(Color::White().WithAlpha(0));
    touched.GetComponent<RectTransform>()->Place({0.5f, 0}, place, {step, rowHeight - 20});
    SceneObject& object = touched.GetObject();
    card._collectBtn = &object.AddComponent<Button>();
    card._collectBtn->pressedColor = Color::White();
    SceneObject& picture = object.AddChild("Picture");
    picture.AddComponent<RectTransform>().Place({0.5f, 0}, {0, tableEdge}, {step, rowHeight - tableEdge - 20});
    card.picture = &picture.AddComponent<CanvasGroup>();
    AddReward(picture, level.reward);
    card._completed = &AddLabel(object, level);
    Image& check = object.AddChild("Check").AddComponent<Image>();
    check.takesPointers = false;
    check.box = {.top = colors::leaf, .bottom = Shade(colors::leaf, 0.85f), .radius = 28};
    check.GetComponent<RectTransform>()->Place({0.5f, 0}, {94, 96}, {56, 56});
    AddIcon(check.GetObject(), Icon::Check, 36).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {36, 36});
    card._collected = &check.GetObject();
    return card;
}

// A cloth behind all rewards, and posts between the two tables, at their ends.
void AddPosts(SceneObject& stage) {
    Image& cloth = stage.AddChild("Cloth").AddComponent<Image>();
    cloth.takesPointers = false;
    cloth.box = {.top = Shade(colors::night, 1.2f), .bottom = colors::night, .radius = 20};
    cloth.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 120}, {tableSize.x - 72, 2 * rowHeight - 130});
    const Color wood = Color::FromHex(0x9A5A2C);
    for (const float side : {-1.0f, 1.0f}) {
        Image& post = stage.AddChild("Post").AddComponent<Image>();
        post.takesPointers = false;
        post.box = {.top = Shade(wood, 0.7f), .bottom = wood, .radius = 6};
        post.GetComponent<RectTransform>()->Place({0.5f, 0}, {side * (tableSize.x / 2 - 36), 120}, {30, rowHeight});
    }
}

// A table with the next few levels on it.
void AddTable(SceneObject& stage, float height) {
    AddPainted(
        stage, "Event Table", [] { return PaintTable(static_cast<int>(tableSize.x), static_cast<int>(tableSize.y)); },
        tableSize)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0}, {0, height}, tableSize);
}

} // namespace

void LiveEventScreen::Build(SceneObject& root) {
    LiveEventScreen& screen = root.AddComponent<LiveEventScreen>();
    AddNightfall(root, 1080, 0.94f);
    SceneObject& stage = AddStage(root, {36, 30, 640, 150}, stageSize);
    LinearLayout& way = AddGlass(stage, "Way", false, 0, {30, 10, 30, 10});
    way.alignment = ChildAlignment::MiddleCenter;
    way.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, 0}, {stageSize.x, 72});
    screen._mainSlider = &AddRouteLine(way.GetObject(), stageSize.x - 60, true);
    AddPosts(stage);
    const auto& levels = LiveEventSystemSO::Get().levels;
    for (std::size_t i = 0; i < levels.size(); ++i) {
        const auto column = static_cast<float>(i % columns) - (columns - 1) / 2.0f;
        const float height = i < columns ? rowHeight : 0.0f;
        if (i % columns == 0) {
            AddTable(stage, height);
        }
        screen._rewardCards.push_back(AddCard(stage, levels[i], {column * step, height}));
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
    SetPayment(*screen._levelUpBtn, Payment::Asked);
    screen._driveBtn = &AddButton(paper, "Drive", ButtonKind::Primary, Icon::Steering);
    FixHeight(*screen._driveBtn, 104);
    AddMenuKey(*screen._driveBtn, MenuKey::Yes);
    screen._rewards = &LevelUpAnimationController::Add(root);
}

static void Report(std::vector<std::string> parts) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log(std::move(parts)));
}

void LiveEventScreen::OnInit() {
    CanvasScreen::OnInit();
    for (const LiveEventRewardCard& card : _rewardCards) {
        card._collectBtn->OnClicked.Add(this, &LiveEventScreen::CollectRewards);
    }
    _rewards->OnRewardClaimed.Add(this, [this] { SetCurrentSubMenuDepth(0); });
    _levelUpBtn->OnClicked.Add(this, [this] {
        const LiveEventSystemSO& event = LiveEventSystemSO::Get();
        AskToBuy(*GetScreenController(),
                 {"Next level?", Format("The rest of level {0}", event.GetCurrentLevel().levelId),
                  career::ItemBuyValueData::Gems(event.GetLevelUpGemValue())},
                 [this] { LevelUp(); });
    });
    _driveBtn->OnClicked.Add(this, &LiveEventScreen::Drive);
}

void LiveEventScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    LiveEventSystemSO::Get().Refresh();
    Report({"MM_Open", "LiveEvent"});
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
    const float share = event.GetLevelShare();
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
    SetOffer(*_levelUpBtn, "Next level", Cost{Icon::Gem, event.GetLevelUpGemValue()});
    ShowTasks();
    ShowTimeLeft();
}

// "6d 7h", on the tile as here.
static std::string ToDaysAndHours(const TimeSpan& left) {
    const int hours = static_cast<int>(left.GetTotalHours());
    return Format("{0}d {1}h", hours / 24, hours % 24);
}

static std::string DescribeTimeLeft(const LiveEventSystemSO& event) {
    const TimeSpan left = event.GetTimeLeft();
    if (!event.IsRunning()) {
        return "This event is over";
    }
    return left.GetTotalDays() > 1.0 ? ToDaysAndHours(left) + " left" : "Ends soon: " + ToClockText(left);
}

void LiveEventScreen::ShowTimeLeft() {
    const LiveEventSystemSO& event = LiveEventSystemSO::Get();
    std::string text; // of a server that has more to say
    services::ABTestingManager::Instance().TryGetValue("EventEndText", text, DescribeTimeLeft(event));
    _eventEndText->SetText(text);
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
        std::vector<RewardData> collected = LiveEventSystemSO::Get().Collect(card.levelId);
        if (!collected.empty()) {
            Report({"LevelUp", Format("EventLevel_{0}", card.levelId)});
        }
        std::ranges::move(collected, std::back_inserter(cards));
    }
    if (!cards.empty()) {
        _rewards->Animate(std::move(cards), "Rewards");
        SetCurrentSubMenuDepth(1);
        UpdateUI();
    }
}

void LiveEventScreen::LevelUp() {
    LiveEventSystemSO& event = LiveEventSystemSO::Get();
    const int missing = event.GetPointsNeeded();
    const std::string name = Format("EventLevel_{0}", event.GetCurrentLevel().levelId);
    const int gems = event.GetLevelUpGemValue();
    if (event.IsRunning() && missing > 0 &&
        gameflow::MainMenuController::GetInstance()->TrySell<LiveEventData>(
            career::ItemBuyValueData::Gems(gems), career::ResourceArg::ItemTypeAndID("LevelUp", name),
            [&] { event.AddEventPoints(missing); },
            {.once = {{Format("{0} {1}", name, LiveEventData::Instance()->month), gems}}})) {
        UpdateUI();
        CollectRewards();
    }
}

void LiveEventScreen::Drive() {
    Report({"BtnClick", "LiveEventMenu", "DriveButtonClicked"});
    GetScreenController()->UpdateScreen(screens::jobs,
                                        ScreenParameter::OpenExclusive().SetData(NewJobMenu::contractsTab));
}

// --- Where it is found ---

// Not before he has a bus of his own: there is enough that is new until then.
static bool IsOffered() {
    LiveEventSystemSO::Get().Refresh();
    return garage::GarageSaveData::HasTrucks() &&
           (LiveEventSystemSO::Get().IsRunning() || LiveEventSystemSO::Get().HasRewardToCollect());
}

static bool HasReward() { return IsOffered() && LiveEventSystemSO::Get().HasRewardToCollect(); }

static void OpenEvent() { OpenInPlaceOfJobs(screens::liveEvent); }

static int ReadCount(const std::vector<std::string>& arguments) {
    const int number = ReadNumber<int>(arguments, 0, 0);
    if (number < 1) {
        throw std::invalid_argument("it needs a number from 1 on");
    }
    return number;
}

// Short, as a tile has room for two words.
static std::string DescribeTile() {
    const TimeSpan left = LiveEventSystemSO::Get().GetTimeLeft();
    const int hours = static_cast<int>(left.GetTotalHours());
    if (!LiveEventSystemSO::Get().IsRunning()) {
        return "Event"; // a reward is still there
    }
    return hours >= 24 ? ToDaysAndHours(left) : hours >= 1 ? Format("{0}h left", hours) : "Ends soon";
}

static float GetLevelShare() { return LiveEventSystemSO::Get().GetLevelShare(); }

void RegisterLiveEvent() {
    AddHomeTile({.name = "Event",
                 .icon = Icon::Trophy,
                 .screen = screens::liveEvent,
                 .badge = "Badges/LiveEvent",
                 .isBehindMore = false,
                 .isOffered = &IsOffered,
                 .order = 5,
                 .describe = &DescribeTile,
                 .measure = &GetLevelShare});
    gameflow::Greetings::Add(
        {.name = "event reward", .order = 27, .isReminder = true, .isDue = &HasReward, .open = &OpenEvent});
    [[maybe_unused]] static const Token listener = LiveEventSystemSO::OnChanged.Add([] {
        Resources::Load<NotificationDataSO>("Badges/LiveEvent")
            ->SetHasNotification(LiveEventSystemSO::Get().HasRewardToCollect());
    });
    Console::Add("event.begin", "DAYS: begins an event that lasts so long", [](const auto& arguments) {
        LiveEventSystemSO::Get().Begin(ReadCount(arguments));
        return std::string();
    });
    Console::Add("event.points", "POINTS: gives the player points of the event", [](const auto& arguments) {
        LiveEventSystemSO::Get().AddEventPoints(ReadCount(arguments));
        return std::string();
    });
}

} // namespace menus
