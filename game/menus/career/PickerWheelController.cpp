#include "game/menus/career/PickerWheelController.h"

#include "engine/assets/Resources.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/career/wheel/PrizeWheel.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/yard/YardFrame.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using career::PlayerData;
using career::PrizeWheel;

namespace menus {

COMPONENT_CODE(PickerWheelController)

static Ref<NotificationDataSO> GetBadge() { return Resources::Load<NotificationDataSO>("Badges/LuckySpin"); }

static Ref<Image> AddSpinDot(SceneObject& row) {
    Image& dot = row.AddChild("Spin").AddComponent<Image>();
    dot.takesPointers = false;
    FixSize(dot, {58, 58});
    dot.box = {.top = Shade(colors::sun, 1.25f),
               .bottom = colors::sun,
               .radius = 29,
               .border = 4,
               .borderTop = Shade(colors::sun, 1.6f),
               .borderBottom = Shade(colors::sun, 0.8f),
               .shadowSize = 8,
               .shadowOffset = {0, -3}};
    return &dot;
}

void PickerWheelController::Build(SceneObject& root) {
    PickerWheelController& screen = root.AddComponent<PickerWheelController>();
    AddNightfall(root, 500, 0.55f);
    AddGarland(root);
    SceneObject& stage = AddStage(root, {20, 20, 640, 128}, {980, 960});
    stage.GetComponent<FitInside>()->largest = 1.1f;
    screen._pickerWheel = &PickerWheel::Build(stage);
    screen.wayOut = AddBar(screen).GetComponentInChildren<Button>(true);

    SceneObject& paper = AddYardPaper(root);
    AddHeading(paper, "Lucky wheel");
    AddText(paper, "The first spin of the day is free.", TextKind::Body, colors::softInk);
    LinearLayout& prize = AddColumn(paper, 8.0f);
    prize.expandsWidth = true;
    prize.GetObject().AddComponent<LayoutElement>().flexibleSize.y = 1;
    prize.alignment = ChildAlignment::MiddleCenter;
    screen.hint = &AddLine(prize.GetObject(), "Best today", 30, colors::softInk, false, HorizontalAlignment::Center);
    const PrizeWheel& wheel = PrizeWheel::Get();
    const auto best = static_cast<std::size_t>(wheel.GetBest());
    screen.prize = &AddLine(prize.GetObject(), GetPriceText(wheel.wheelPieces.at(best).itemBuyValueData), 76,
                            colors::ink, true, HorizontalAlignment::Center);

    AddLine(paper, "Spins left today", 28, colors::softInk, false, HorizontalAlignment::Center);
    LinearLayout& left = AddRow(paper, 14.0f);
    left.alignment = ChildAlignment::MiddleCenter;
    for (int i = 0; i < PrizeWheel::spinsADay; ++i) {
        screen.OnNotification.push_back(AddSpinDot(left.GetObject()));
    }
    screen._timerText = &AddLine(paper, " ", 30, colors::softInk, false, HorizontalAlignment::Center);
    screen._freeSpinButton = &AddButton(paper, "Free spin", ButtonKind::Primary, Icon::Refresh);
    screen._SpinButton = &services::AddWatchAdButton(paper, "Watch and spin", services::RewardGiven::Spinner);
    for (const Ref<Button>& button : {screen._freeSpinButton, screen._SpinButton->GetComponent<Button>()}) {
        FixHeight(*button, 104);
        AddMenuKey(*button, MenuKey::Yes);
    }
}

void PickerWheelController::OnInit() {
    CanvasScreen::OnInit();
    _freeSpinButton->OnClicked.Add(this, &PickerWheelController::SpinWheelMenu);
    _SpinButton->OnAdWatchedEvent.Add(this, &PickerWheelController::SpinWheelMenu);
    _pickerWheel->OnSpinEnd.Add(this, &PickerWheelController::EndSpin);
}

void PickerWheelController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    GetComponent<FocusArea>()->first = nullptr;
    UpdateUI();
}

// What he has won and not seen yet flies to him all the same.
void PickerWheelController::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    EndSpin();
}

void PickerWheelController::UpdateUI() {
    PrizeWheel::RefreshDailySpins(GetBadge());
    const int left = PlayerData::Instance()->remainingSpinCount;
    for (int i = 0; i < static_cast<int>(OnNotification.size()); ++i) {
        OnNotification[static_cast<std::size_t>(i)]->SetColor(i < left ? Color::White()
                                                                       : Color{0.78f, 0.78f, 0.84f, 0.35f});
    }
    const bool isFree = left >= PrizeWheel::spinsADay;
    _freeSpinButton->GetObject().SetActive(isFree);
    _SpinButton->GetObject().SetActive(!isFree && left > 0);
    _timerText->GetObject().SetActive(left <= 0);
}

void PickerWheelController::SpinWheelMenu() {
    if (_pickerWheel->IsSpinning() || PlayerData::Instance()->remainingSpinCount <= 0) {
        return;
    }
    _won = PrizeWheel::Get().Spin();
    _freeSpinButton->SetInteractable(false);
    _SpinButton->SetInteractable(false);
    hint->SetText("Good luck!");
    prize->SetText("...");
    _pickerWheel->TurnTo(_won->piece);
}

// The wheel may come to rest after its screen was closed.
void PickerWheelController::EndSpin() {
    if (!_won) {
        return;
    }
    PrizeWheel::Prize won = std::move(*std::exchange(_won, std::nullopt));
    _freeSpinButton->SetInteractable(true);
    _SpinButton->SetInteractable(true);
    GetBadge()->SetCount(PlayerData::Instance()->remainingSpinCount);
    hint->SetText("You have won");
    prize->SetText(
        GetPriceText(PrizeWheel::Get().wheelPieces.at(static_cast<std::size_t>(won.piece)).itemBuyValueData));
    PopIn(prize->GetObject(), 0.0f);
    if (_freeSpinButton->GetObject().IsActive()) { // whoever presses on leaves, and watches no advertisement
        GetComponent<FocusArea>()->first = wayOut;
    }
    career::FlyReward(std::move(won.cards), prize->GetObject());
    UpdateUI();
}

void PickerWheelController::EachFrame() {
    if (!_timerText->GetObject().IsActive()) {
        return;
    }
    const TimeSpan left = PrizeWheel::GetWait();
    _timerText->SetText("Next free spin in " + ToClockText(left));
    if (left.ticks <= 0) {
        UpdateUI();
    }
}

} // namespace menus
