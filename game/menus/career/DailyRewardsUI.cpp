#include "game/menus/career/DailyRewardsUI.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/analytics/events/RewardEvents.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/liveops/reminders/LocalNotificationManager.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/screens/ScreenTable.h"

#include <array>
#include <cmath>

using namespace engine;
using namespace ui;
using career::DailyRewardSaveData;
using career::DayIndex;
using foundation::SettingsSaveData;
using liveops::LocalNotificationManager;
using liveops::LocalNotificationTexts;

namespace menus {

COMPONENT_CODE(DailyRewardsUI)

namespace {

constexpr std::array<ParcelLook, 7> parcels = {{{0xF04E58, 0xFFD34E, 0},
                                                {0x2F8CF0, 0xFFF3DC, 1},
                                                {0x2FA86A, 0xFFC93C, 2},
                                                {0x8B5FBF, 0xFFB422, 0},
                                                {0xFF8A3C, 0xF4F0FF, 1},
                                                {0x138F8A, 0xF04E58, 2},
                                                {0xFFB422, 0xD93A4C, 2}}};
constexpr Vector2 stageSize{1840, 850};
constexpr float tableHeight = 236.0f;
constexpr float step = 246.0f;
constexpr float waySize = step * 6 + 50; // with the line's ends

std::string GetAmounts(const career::DailyRewardItemSO& gift) {
    std::string text;
    for (const career::ItemBuyValueData& amount : gift.itemBuyValue) {
        text += (text.empty() ? "" : "  ") + GetPriceText(amount);
    }
    return text;
}

Ref<SceneObject> AddParcel(SceneObject& place, int index, bool isOpen, float size) {
    Image& parcel = AddPainted(place, Format("Parcel {0} {1}", index, isOpen),
                               [look = parcels[static_cast<std::size_t>(index) % parcels.size()], isOpen] {
                                   return PaintParcel(look, isOpen);
                               },
                               {256, 288});
    parcel.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 0}, Vector2{256, 288} * size);
    return &parcel.GetObject();
}

void AddLabel(SceneObject& stage, float x, const career::DailyRewardItemSO& gift, DailyRewardCard& card) {
    Image& label = AddPanel(stage, "Label", PanelKind::Card);
    label.takesPointers = false;
    label.box.radius = 22;
    label.GetComponent<RectTransform>()->Place({0.5f, 0}, {x, 92}, {222, 112});
    card.label = &label;
    card.claimedText = &AddLine(label.GetObject(), " ", 27, colors::softInk, false, HorizontalAlignment::Center);
    card.claimedText->GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -10}, {200, 36});
    AddLine(label.GetObject(), GetAmounts(gift), 40, colors::ink, true, HorizontalAlignment::Center)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0}, {0, 12}, {210, 52});
    Image& check = stage.AddChild("Check").AddComponent<Image>();
    check.takesPointers = false;
    check.box = {.top = Shade(colors::leaf, 1.15f),
                 .bottom = colors::leaf,
                 .radius = 32,
                 .border = 5,
                 .borderTop = colors::snow,
                 .borderBottom = colors::snow,
                 .shadowSize = 10,
                 .shadowOffset = {0, -4}};
    check.GetComponent<RectTransform>()->Place({0.5f, 0}, {x + 92, 172}, {64, 64});
    AddIcon(check.GetObject(), Icon::Check, 40).GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {40, 40});
    card.check = &check.GetObject();
}

DailyRewardCard AddDay(SceneObject& stage, int index, const career::DailyRewardItemSO& gift, bool isLast) {
    const float x = (static_cast<float>(index) - 3.0f) * step;
    DailyRewardCard card;
    card.dayIndex = gift.dayIndex;
    Image& rays = AddPainted(stage, "Rays", [] { return PaintRays(512); }, {680, 680});
    rays.GetComponent<RectTransform>()->Place({0.5f, 0}, {x, tableHeight + 120}, {680, 680}).SetPivot({0.5f, 0.5f});
    rays.GetComponent<RectTransform>()->SetAnchoredPosition({x, tableHeight + 120});
    rays.GetObject().SetAsFirstSibling(); // behind all gifts
    rays.GetObject().AddComponent<Turning>().degreesASecond = -12;
    card.glow = &rays.GetObject();

    SceneObject& place = stage.AddChild("Day");
    place.AddComponent<RectTransform>().Place({0.5f, 0}, {x, tableHeight - 10}, {236, 330}).SetPivot({0.5f, 0});
    card.container = &place;
    card.closed = AddParcel(place, index, false, isLast ? 1.22f : 1.0f);
    card.open = AddParcel(place, index, true, isLast ? 1.22f : 1.0f);
    AddLabel(stage, x, gift, card);
    return card;
}

void LogOpening() {
    analytics::IAnalyticsManager& reports = analytics::AnalyticsManagerWrapper::GetInstance();
    reports.LogEvent(analytics::CustomEventArgs::Log({"DailyReward", "Screen", "open"}));
    if (const DayIndex day = DailyRewardSaveData::Instance()->dayToBeClaimed; day != DayIndex::Collected) {
        reports.LogEvent(
            analytics::RewardNodeReachedEventArgs{.day = "day_" + std::to_string(static_cast<int>(day)),
                                                  .daysSinceInstall = career::PlayerData::GetDaysSinceInstall()});
    }
}

constexpr const char* wantsReminders = "DailyRewardFirstClaimNotified"; // stored setting: 1 once he has said so
bool isReminderOffered = false;                                         // he has claimed a gift, and wasn't asked yet

// On his desktop, should he hide the game now; not of one that he can have already. Each gift has an id of its own, as
// nothing is shown twice under the same one.
void RemindOfNextGift() {
    const auto& texts = LocalNotificationTexts::Get().dailyReward;
    const Ref<LocalNotificationManager> reminders = LocalNotificationManager::Instance();
    const auto gifts = DailyRewardSaveData::Instance();
    if (reminders && !texts.empty() && DailyRewardSaveData::IsLastDayYetToBeClaimed() &&
        !DailyRewardSaveData::CanClaim()) {
        reminders->SetNotification(Format("gift {0}", static_cast<int>(gifts->dayToBeClaimed)),
                                   LocalNotificationTexts::Draw(texts), gifts->nextClaimTime);
    }
}

void RemindFromNowOn() {
    StoredSettings::SetInt(wantsReminders, 1);
    StoredSettings::Save();
    LocalNotificationManager::AskNotificationPermission([](bool isGranted) {
        if (isGranted && LocalNotificationManager::Instance()) {
            for (const liveops::LocalNotificationSO& text : LocalNotificationTexts::Get().firstGift) {
                LocalNotificationManager::Instance()->SetNotification(text);
            }
            RemindOfNextGift();
        }
    });
}

void OfferReminders() {
    isReminderOffered = false;
    ShowPopUp(*ui::GetScreenController(menuScreens),
              PopUpData::YesAndNo("Never Miss a Reward!",
                                  "We'll remind you when your next <color=#F2A900>DAILY REWARD</color> is ready to "
                                  "collect.",
                                  &RemindFromNowOn, {}, "Notify Me", "Later"));
}

} // namespace

void DailyRewardsUI::Build(SceneObject& root) {
    DailyRewardsUI& screen = root.AddComponent<DailyRewardsUI>();
    AddNightfall(root, 640, 0.86f);
    AddGarland(root);
    SceneObject& stage = AddStage(root, {40, 176, 40, 150}, stageSize);
    AddPainted(stage, "Gift Table", [] { return PaintTable(1840, 260); }, {1840, 260})
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0}, {0, -14}, {1840, 260});
    const auto& days = career::DailyRewardsInfoSO::Get().dailyRewardItems;
    const auto count = static_cast<int>(days.size());
    std::vector<float> stops;
    for (int i = 0; i < count; ++i) {
        screen._dailyRewardCards.push_back(AddDay(stage, i, days[static_cast<std::size_t>(i)], i + 1 == count));
        stops.push_back(static_cast<float>(i) / static_cast<float>(std::max(1, count - 1)));
    }
    RouteLine& way = AddRouteLine(stage, waySize, true);
    way.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 24}, {waySize, 52});
    way.SetStops(stops);
    screen.way = &way;
    AddYardTitle(AddBar(screen), "Seven gifts, one every 12 hours");

    screen._claimButton = &AddButton(root, "Claim", ButtonKind::Primary, Icon::Gift);
    screen._claimButton->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 48}, {460, 104});
    AddMenuKey(*screen._claimButton, MenuKey::Yes);
    LinearLayout& wait = AddGlass(root, "Wait", false, 16, {34, 14, 40, 14});
    wait.alignment = ChildAlignment::MiddleCenter;
    wait.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 56}, {520, 88});
    AddIcon(wait.GetObject(), Icon::Clock, 44, colors::softSnow);
    AddLine(wait.GetObject(), "Next gift in", 34, colors::softSnow, false);
    screen._nextClaimTimeText = &AddLine(wait.GetObject(), "12:00:00", 40, colors::snow);
    screen.wait = &wait.GetObject();
}

void DailyRewardsUI::OnInit() {
    CanvasScreen::OnInit();
    _claimButton->OnClicked.Add(this, &DailyRewardsUI::OnClaimButtonClicked);
}

void DailyRewardsUI::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    const int day = static_cast<int>(DailyRewardSaveData::Instance()->dayToBeClaimed);
    _share = std::max(0.0f, static_cast<float>(day - 2) / 6.0f); // it drives on to today
    UpdateCards();
    YardCamera::ShowBusInYard({{0.2f, 0.62f}, {0.8f, 0.86f}}); // behind the table
    for (std::size_t i = 0; i < _dailyRewardCards.size(); ++i) {
        PopIn(*_dailyRewardCards[i].container, 0.05f * static_cast<float>(i));
    }
    LogOpening();
}

void DailyRewardsUI::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    YardCamera::ShowYard();
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"DailyReward", "Screen", "quit"}));
}

void DailyRewardsUI::UpdateCards() {
    const DayIndex next = DailyRewardSaveData::Instance()->dayToBeClaimed;
    _isReady = DailyRewardSaveData::CanClaim();
    for (const DailyRewardCard& card : _dailyRewardCards) {
        const bool isClaimed = card.dayIndex < next;
        const bool isToday = card.dayIndex == next && _isReady;
        card.closed->SetActive(!isClaimed);
        card.open->SetActive(isClaimed);
        card.check->SetActive(isClaimed);
        card.glow->SetActive(isToday);
        card.label->SetColor(isClaimed ? Color{0.80f, 0.82f, 0.92f, 0.8f} : Color::White());
        card.label->box.border = isToday ? 7.0f : 2.0f;
        card.label->box.borderTop = card.label->box.borderBottom = isToday ? colors::sun : colors::shadedPaper;
        card.label->NoticeChanged();
        card.claimedText->SetText(isClaimed ? "Claimed"
                                  : isToday ? "Today"
                                            : Format("Gift {0}", static_cast<int>(card.dayIndex)));
    }
    _claimButton->GetObject().SetActive(_isReady);
    wait->SetActive(!_isReady && DailyRewardSaveData::IsLastDayYetToBeClaimed());
}

void DailyRewardsUI::OnClaimButtonClicked() {
    const DayIndex day = DailyRewardSaveData::Instance()->dayToBeClaimed;
    std::vector<RewardData> gifts = DailyRewardSaveData::Claim();
    const auto card = std::ranges::find(_dailyRewardCards, day, &DailyRewardCard::dayIndex);
    if (gifts.empty() || card == _dailyRewardCards.end()) {
        return;
    }
    career::FlyReward(std::move(gifts), *card->container);
    UpdateCards();
    PopIn(*card->open, 0.0f, 0.45f);
    PopIn(*card->check, 0.3f);
    RemindOfGiftsAgain();
    if (StoredSettings::GetInt(wantsReminders) != 1) {
        isReminderOffered =
            SettingsSaveData::Instance()->notifications && DailyRewardSaveData::IsLastDayYetToBeClaimed();
    }
}

void RemindOfGiftsAgain() {
    if (StoredSettings::GetInt(wantsReminders) == 1) {
        RemindOfNextGift();
    }
}

void AddReminderGreeting() {
    gameflow::Greetings::Add({.name = "reminders",
                              .order = 40,
                              .isReminder = true,
                              .isDue = [] { return isReminderOffered; },
                              .open = &OfferReminders});
}

void DailyRewardsUI::EachFrame() {
    if (DailyRewardSaveData::CanClaim() != _isReady) {
        UpdateCards();
    }
    const int next = static_cast<int>(DailyRewardSaveData::Instance()->dayToBeClaimed);
    const float goal = static_cast<float>(std::min(next, 7) - (_isReady || next > 7 ? 1 : 2)) / 6.0f;
    _share += Clamp(goal - _share, -0.12f * Time::GetDelta(), 0.12f * Time::GetDelta());
    way->SetShare(std::max(0.0f, _share));
    if (_isReady) {
        Hop(*std::ranges::find(_dailyRewardCards, static_cast<DayIndex>(next), &DailyRewardCard::dayIndex)->closed);
    } else if (wait->IsActive()) {
        _nextClaimTimeText->SetText(ToClockText(DailyRewardSaveData::GetWait()));
    }
}

// Once in a while, as if something in it wanted out.
void DailyRewardsUI::Hop(SceneObject& parcel) const {
    const float time = static_cast<float>(std::fmod(Time::GetNow(), 1.9));
    const float hop = time < 0.5f ? std::sin(time / 0.5f * pi) : 0.0f;
    parcel.GetComponent<RectTransform>()->SetAnchoredPosition({0, 42.0f * hop});
    parcel.SetLocalRotation(
        Quaternion::Euler(0, 0, time < 0.9f ? 5.0f * std::sin(time * 24.0f) * (0.9f - time) : 0.0f));
}

} // namespace menus
