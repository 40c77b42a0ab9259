#include "game/facilities/driver/PlayerParameterUI.h"

#include "engine/input/Input.h"
#include "game/career/player/AvatarInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/motions/Motions.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/FoldsAway.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"

using namespace engine;
namespace colors = ui::colors;
using services::RewardGiven;
using ui::ButtonKind;
using ui::Icon;

namespace facilities {

COMPONENT_CODE(PlayerParameterUI)

// --- On the HUD ---

void PlayerParameterUI::UpdatePlayerIcon() { _playerIcon->SetSprite(career::GetPlayersFace()); }

void PlayerParameterUI::OpenPlayerParameter() {
    _isOpen = !_isOpen;
    _playerParameterCanvas->Show(_isOpen);
}

void PlayerParameterUI::UpdateFillBar(PlayerParameterType type, float fill) {
    for (const PlayerParameterUIData& bar : playerParameterUIDatas) {
        if (bar.playerParameterType == type) {
            bar.fillBar->UpdateFill(fill);
            bar._percentage->SetText(std::to_string(RoundToInt(100.0f * fill)));
        }
    }
}

void PlayerParameterUI::ToggleNotification(bool isShown) { _alertIcon->GetObject().SetActive(isShown); }

// --- With nothing left ---

void PlayerParameterUI::OpenPlayerPopUp(PlayerParameterType type) {
    if (_isHeldBack || _isPlayerParameterPopUpOpen) {
        return;
    }
    const bool isSleep = type == PlayerParameterType::Sleep;
    _playerParameterType = type;
    _needImage->SetSprite(ui::GetIcon(isSleep                                  ? Icon::Sleep
                                      : type == PlayerParameterType::Tiredness ? Icon::Seat
                                                                               : Icon::Food));
    _descriptionText->SetText(isSleep ? "Sleep" : type == PlayerParameterType::Hungry ? "Eat" : "Rest");
    _watchAdButtonArray->rewardGiven = isSleep ? RewardGiven::AdRestStopSleep : RewardGiven::AdRestStopEat;
    _fillWithCashButton->SetInteractable(career::PlayerData::Instance()->cash >= PlayerParameter::refillCost);
    constexpr double toNotice = 1.0; // seconds
    _popUpLook.Begin(toNotice);
    ShowPopUp(true);
}

void PlayerParameterUI::ClosePlayerPopUp() { ShowPopUp(false); }

// Arrows, Enter and all buttons of a gamepad drive the bus. Its key lends them to the card, which begins on its words:
// a press too many neither pays nor closes it. Who presses as it comes means what that key does without it, as the
// drawer in which the bus is told to drive itself.
void PlayerParameterUI::EachFrame() {
    const bool isAskedFor = ui::WasPressed(ui::RideKey::Needs) && !Input::isTyping;
    if (_isPlayerParameterPopUpOpen && _popUpLook.IsOver() && !ui::FocusArea::TakesKeys() && isAskedFor) {
        ui::TakePress(ui::RideKey::Needs);
        ui::FocusArea& area = *_playerPopUpCanvas->GetComponent<ui::FocusArea>();
        area.kind = ui::GetHands() == ui::Hands::Gamepad ? ui::AreaKind::Drawer : ui::AreaKind::OverRoad;
        area.SetEnabled(true);
        ui::FocusArea::Expect();
        _playerPopUpCanvas->GetComponent<ui::FoldsAway>()->Stay();
    }
}

// It takes the place of his bars: wide screens have no room for both above the wheel.
void PlayerParameterUI::ShowPopUp(bool isShown) {
    _isPlayerParameterPopUpOpen = isShown;
    _playerPopUpCanvas->Show(isShown);
    _playerPopUpCanvas->GetComponent<ui::FocusArea>()->SetEnabled(false);
    _playerParameterButton->GetObject().SetActive(!isShown);
    _playerParameterCanvas->Show(_isOpen && !isShown);
}

// It opens again by itself as long as he has nothing left.
void PlayerParameterUI::SetHeldBack(bool isHeldBack) {
    _isHeldBack = isHeldBack;
    if (isHeldBack && _isPlayerParameterPopUpOpen) {
        ClosePlayerPopUp();
    }
}

// An advertisement may end when the ride has done so.
void PlayerParameterUI::Answer(float amount, bool shouldReduceCash) {
    if (_isPlayerParameterPopUpOpen) {
        ClosePlayerPopUp();
        OnFillPlayerParameter.Raise(_playerParameterType, amount, shouldReduceCash);
    }
}

// --- Building ---

namespace {

constexpr float belowMap = 324.0f; // and its key cap

void AddDriver(SceneObject& screen, PlayerParameterUI& driver) {
    Button& picture = ui::AddIconButton(screen, Icon::Driver, ButtonKind::Dark);
    picture.GetComponent<RectTransform>()->Place({0, 1}, {vehicle::hud::margin, -belowMap},
                                                 {ui::controlHeight, ui::controlHeight});
    picture.OnClicked.Add(&driver, &PlayerParameterUI::OpenPlayerParameter);
    driver._playerParameterButton = &picture;
    driver._playerIcon = picture.GetObject().GetChild(picture.GetObject().GetChildCount() - 1).GetComponent<Image>();
    ui::FixSize(*driver._playerIcon, {70, 70});
    Image& alert = ui::AddIcon(picture.GetObject(), Icon::Warning, 40.0f, colors::berry);
    alert.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    alert.GetComponent<RectTransform>()->Place({1, 1}, {8, 8}, {40, 40});
    auto& pulse = alert.GetObject().AddComponent<ui::SineScale>();
    pulse.minScale = 0.8f;
    pulse.maxScale = 1.2f;
    pulse.frequency = 2.0f;
    alert.GetObject().SetActive(false);
    driver._alertIcon = &alert;
}

void AddBars(SceneObject& screen, PlayerParameterUI& driver) {
    constexpr Vector2 size{224, 144};
    LinearLayout& card = ui::AddGlass(screen, "Driver", true, 8.0f, {16, 10, 16, 10});
    card.GetComponent<RectTransform>()->Place(
        {0, 1}, {vehicle::hud::margin + ui::controlHeight + 12.0f, -belowMap + 6.0f}, size);
    driver._playerParameterCanvas = &card.GetObject().AddComponent<CanvasGroup>();
    const auto addBar = [&](PlayerParameterType type, Icon icon) {
        LinearLayout& row = ui::AddRow(card.GetObject(), 8.0f);
        ui::ConditionBar& bar = ui::AddCondition(row.GetObject(), icon, 1.0f, 84.0f);
        Label& percentage = ui::AddLine(row.GetObject(), "100", 24.0f, colors::snow);
        ui::FixSize(percentage, {46, 36});
        driver.playerParameterUIDatas.push_back(
            {type, &bar.GetObject().AddComponent<vehicle::BusStatsFillBar>(), &percentage});
    };
    addBar(PlayerParameterType::Hungry, Icon::Food);
    addBar(PlayerParameterType::Tiredness, Icon::Seat);
    addBar(PlayerParameterType::Sleep, Icon::Sleep);
    Button& button = card.GetObject().AddComponent<Button>();
    button.OnClicked.Add(&driver, [&driver] { driver.OnGetToNearestRestStop.Raise(); });
    ui::AnswerKeys(button, ui::RideKey::WayToRest);
    constexpr Vector2 cap{42, 42}; // a wider one grows away from the figures
    RectTransform& place = *ui::AddEdgeKeyCap(card.GetObject(), ui::RideKey::WayToRest).GetComponent<RectTransform>();
    place.Place({1, 0.5f}, {}, cap).SetPivot({0, 0.5f});
    place.SetAnchoredPosition({-0.5f * cap.x, 0});
}

void AddPopUp(SceneObject& screen, PlayerParameterUI& driver) {
    constexpr Vector2 size{500, 226};
    constexpr float inner = size.x - 48.0f;
    LinearLayout& card = ui::AddGlass(screen, "Need", true, 14.0f, {24, 18, 24, 20});
    card.GetComponent<RectTransform>()->Place({0, 1}, {vehicle::hud::margin, -belowMap}, size);
    driver._playerPopUpCanvas = &card.GetObject().AddComponent<CanvasGroup>();
    card.GetObject().AddComponent<ui::FocusArea>().SetEnabled(false);
    LinearLayout& title = ui::AddRow(card.GetObject(), 18.0f);
    title.alignment = ChildAlignment::MiddleLeft;
    ui::FixSize(title, {inner, ui::controlHeight});
    driver._needImage = &ui::AddIcon(title.GetObject(), Icon::Food, 56.0f, colors::berry);
    driver._descriptionText = &ui::FillRow(ui::AddLine(title.GetObject(), "", 44.0f, colors::snow));
    driver._descriptionText->takesPointers = true;
    driver._descriptionText->GetObject().AddComponent<Button>().OnClicked.Add(
        &driver, [] { ui::ShowToast("Choose below: for cash, or for an ad."); });
    ui::AddKeyCap(title.GetObject(), ui::RideKey::Needs);
    Button& close = ui::AddIconButton(title.GetObject(), Icon::Close, ButtonKind::Dark);
    close.OnClicked.Add(&driver, &PlayerParameterUI::CloseButtonClicked);
    ui::AnswerKeys(close, ui::RideKey::Close);
    ui::AddEdgeKeyCap(close.GetObject(), ui::RideKey::Close);

    LinearLayout& ways = ui::AddRow(card.GetObject(), 16.0f);
    ways.expandsWidth = true;
    ui::FixSize(ways, {inner, ui::controlHeight});
    Button& cash = ui::AddButton(ways.GetObject(), "", ButtonKind::Primary, Icon::Cash);
    SetOffer(cash, "", ui::Cost{Icon::Cash, PlayerParameter::refillCost});
    cash.OnClicked.Add(&driver, &PlayerParameterUI::FillPlayerParameter);
    driver._fillWithCashButton = &cash;
    driver._watchAdButtonArray = &services::AddWatchAdButton(ways.GetObject(), "Free", RewardGiven::AdRestStopEat);
    driver._watchAdButtonArray->OnAdWatchedEvent.Add(&driver, &PlayerParameterUI::FillPlayerParameterWithAd);
    ui::FoldAway(*driver._playerPopUpCanvas, close);
    driver._playerPopUpCanvas->Show(false);
}

} // namespace

PlayerParameter& PlayerParameterUI::Add(SceneObject& screen) {
    SceneObject& object = screen.AddChild("Driver");
    object.AddComponent<RectTransform>().Stretch();
    auto& driver = object.AddComponent<PlayerParameterUI>();
    AddDriver(object, driver);
    AddBars(object, driver);
    AddPopUp(object, driver);
    auto& needs = object.AddComponent<PlayerParameter>();
    needs.playerParameterUI = &driver;
    needs.playerParameterData = {{.playerParameterType = PlayerParameterType::Hungry, .decreaseAmount = 0.3f},
                                 {.playerParameterType = PlayerParameterType::Tiredness, .decreaseAmount = 0.22f},
                                 {.playerParameterType = PlayerParameterType::Sleep, .decreaseAmount = 0.2f}};
    return needs;
}

} // namespace facilities
