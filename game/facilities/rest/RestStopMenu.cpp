#include "game/facilities/rest/RestStopMenu.h"

#include "engine/animation/Tween.h"
#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/facilities/rest/RestPaper.h"
#include "game/foundation/helpers/MinutesText.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

#include <cmath>

using namespace engine;
namespace colors = ui::colors;
using ui::ButtonKind;
using ui::Icon;

namespace facilities {

COMPONENT_CODE(RestStopMenu)

void RestStopMenu::WhenCreated() {
    _foodMenu->OnClose.Add(this, &RestStopMenu::ComeBack);
    _sleepSlider->OnChanged.Add(this, &RestStopMenu::OnSleepSliderValueChanged);
}

void RestStopMenu::Initialize(PlayerParameter& playerParameter, career::ICurrencyResolver& currencyResolver) {
    _playerParameter = &playerParameter;
    _currencyResolver = &currencyResolver;
    vehicle::hud::PlaceFoldedPaper(*_foldedContainer, false);
    Unfold();
}

static void ShowPaper(const Ref<CanvasGroup>& paper) {
    paper->Show(true);
    vehicle::hud::SlidePanelsIn(paper->GetObject());
}

void RestStopMenu::Open() {
    const float needs = static_cast<float>(_playerParameter->playerParameterData.size());
    _overAllFillBar->SetFillAmount(_playerParameter->GetOverAllAmount() / needs);
    ShowPaper(_optionContainer);
}

// From what he chose there.
void RestStopMenu::ComeBack() {
    ui::FocusArea::Expect();
    Open();
}

void RestStopMenu::Fold() {
    Close();
    _isFolded = true;
    _foldedContainer->Show(true);
}

void RestStopMenu::Unfold() {
    Close();
    _isOpen = true;
    canvasGroup->Show(true);
    Open();
}

void RestStopMenu::MakeWay() {
    if (_isOpen) {
        Fold();
    }
    vehicle::hud::PlaceFoldedPaper(*_foldedContainer, true);
}

void RestStopMenu::Close() {
    _isFolded = false;
    _foldedContainer->Show(false);
    if (std::exchange(_isOpen, false)) {
        canvasGroup->Show(false);
        _foodMenu->Close();
        CloseSleepMenu();
    }
}

void RestStopMenu::SetHidden(bool isHidden) {
    canvasGroup->Show(_isOpen && !isHidden);
    _foldedContainer->Show(_isFolded && !isHidden);
}

void RestStopMenu::OpenFoodMenu() {
    _optionContainer->Show(false);
    _foodMenu->OpenFoodMenu(_playerParameter->GetAmount(PlayerParameterType::Hungry), *_currencyResolver);
}

// --- Sleep ---

void RestStopMenu::OpenSleepMenu() {
    _optionContainer->Show(false);
    ShowPaper(_sleepMenuContainer);
    _sleepAmount = _playerParameter->GetAmount(PlayerParameterType::Sleep);
    _isAwake = true;
    _sleepSlider->SetRange(0.0f, 1.0f - _sleepAmount); // nobody pays for more than he needs
    _sleepSlider->SetValueSilently(FindLongestSleep());
    OnSleepSliderValueChanged(_sleepSlider->GetValue());
}

// That he can pay for; without cash he can still watch an advertisement for it.
float RestStopMenu::FindLongestSleep() const {
    constexpr int steps = 20;
    const float full = _sleepSlider->GetHighest();
    for (int i = steps; i > 0; --i) {
        const float value = full * static_cast<float>(i) / steps;
        if (_currencyResolver->CanBuy({career::ItemBuyValueData::Cash(GetPriceOfSleep(value))})) {
            return value;
        }
    }
    return full;
}

void RestStopMenu::CloseSleepMenu() {
    Tweens::KillOf(*_sleepFilBar);
    _isAwake = false;
    _sleepMenuContainer->Show(false);
    ComeBack();
}

int RestStopMenu::GetPriceOfSleep(float share) {
    constexpr float least = 10.0f, most = 200.0f;
    return static_cast<int>(Lerp(least, most, share));
}

void RestStopMenu::OnSleepSliderValueChanged(float value) {
    constexpr float longestNight = 8.0f * 60.0f; // minutes
    const int minutes = static_cast<int>(value * (1.0f - _sleepAmount) * longestNight);
    const int price = GetPriceOfSleep(value);
    _hourText->SetText(foundation::ToMinutesText(minutes));
    _sleepPercentage->SetText(Format("{0:0} %", (_sleepAmount + value) * 100.0f));
    _sleepFilBar->SetShares(_sleepAmount, _sleepAmount + value);
    SetOffer(*_sleepWithoutAdButton, "", ui::Cost{Icon::Cash, price});
    const bool isChosen = _isAwake && minutes > 0; // who has just slept needs no more
    _sleepSlider->SetInteractable(_isAwake);
    _sleepWithoutAdButton->SetInteractable(isChosen &&
                                           _currencyResolver->CanBuy({career::ItemBuyValueData::Cash(price)}));
    _sleepWithAdButton->SetInteractable(isChosen);
}

void RestStopMenu::Sleep() {
    const float value = _sleepSlider->GetValue();
    if (!_isAwake || value <= 0.0f) {
        return;
    }
    _currencyResolver->TrySell(
        career::ItemBuyValueData::Cash(GetPriceOfSleep(value)), career::ResourceArg::ItemTypeAndID("InGame", "Sleep"),
        [=, this] { FallAsleep(OnSleepWithoutAd, Clamp01(_sleepAmount + value)); }, {.purpose = "sleep"});
}

// A full night.
void RestStopMenu::SleepWithAd() {
    if (_isAwake && _sleepSlider->GetValue() > 0.0f) { // it may have been closed meanwhile
        FallAsleep(OnSleepWithAd, 1.0f);
    }
}

// It counts at once, whatever happens while the bar rises.
void RestStopMenu::FallAsleep(Event<float>& event, float level) {
    _isAwake = false;
    OnSleepSliderValueChanged(_sleepSlider->GetValue());
    event.Raise(level);
    ui::FillUp(*_sleepFilBar, level).OnCompleted.Add(this, &RestStopMenu::CloseSleepMenu);
}

// --- Building ---

namespace {

void AddOptions(SceneObject& canvas, RestStopMenu& menu) {
    const RestPaper look = AddRestPaper(canvas, "Your break", 300.0f);
    menu._optionContainer = &look.group;
    look.close.OnClicked.Add(&menu, &RestStopMenu::Fold);
    menu._overAllFillBar = &ui::AddProgressBar(look.column);
    ui::AddSpace(look.column);
    SceneObject& ways = vehicle::hud::AddPaperButtons(look.column);
    ui::AddButton(ways, "Eat", ButtonKind::Info, Icon::Food).OnClicked.Add(&menu, &RestStopMenu::OpenFoodMenu);
    ui::AddButton(ways, "Sleep", ButtonKind::Info, Icon::Sleep).OnClicked.Add(&menu, &RestStopMenu::OpenSleepMenu);
    ui::AddButton(ways, "Get out", ButtonKind::Info, Icon::Door).OnClicked.Add(&menu, [&menu] {
        menu.OnGetOut.Raise();
    });
    vehicle::hud::FitButtons(ways);
}

void AddSleep(SceneObject& canvas, RestStopMenu& menu) {
    const RestPaper look = AddRestPaper(canvas, "Sleep", 520.0f);
    menu._sleepMenuContainer = &look.group;
    look.close.OnClicked.Add(&menu, &RestStopMenu::CloseSleepMenu);
    SceneObject& facts = ui::AddRow(look.column).GetObject();
    menu._hourText = &ui::FillRow(ui::AddLine(facts, "", 40.0f, colors::ink));
    menu._sleepPercentage = &ui::AddLine(facts, "", 34.0f, colors::softInk);
    menu._sleepFilBar = &ui::AddPreviewBar(look.column, 0.0f, 0.0f, colors::leaf, 26.0f);
    menu._sleepSlider = &ui::AddSlider(look.column, 0.0f, 1.0f, 0.0f);
    look.column.GetComponent<ui::FocusArea>()->first = menu._sleepSlider; // not "Start trip" on the other side
    ui::AddText(look.column, "Your remaining time is paused.", ui::TextKind::Body, colors::softInk);
    ui::AddSpace(look.column);
    SceneObject& ways = vehicle::hud::AddPaperButtons(look.column);
    menu._sleepWithoutAdButton = &ui::AddButton(ways, "0", ButtonKind::Primary, Icon::Cash);
    ui::AddMenuKey(*menu._sleepWithoutAdButton, ui::MenuKey::Yes);
    ui::SetPayment(*menu._sleepWithoutAdButton, ui::Payment::AtOnce);
    menu._sleepWithoutAdButton->OnClicked.Add(&menu, &RestStopMenu::Sleep);
    menu._sleepWithAdButton = &services::AddWatchAdButton(ways, "Free", services::RewardGiven::AdRestStopSleep);
    menu._sleepWithAdButton->OnAdWatchedEvent.Add(&menu, &RestStopMenu::SleepWithAd);
    vehicle::hud::FitButtons(ways);
    look.group.Show(false);
}

} // namespace

RestStopMenu& RestStopMenu::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Rest Menu");
    canvas.AddComponent<Canvas>().order = 9; // over the HUD, below the pause
    auto& menu = canvas.AddComponent<RestStopMenu>();
    menu.canvasGroup = &canvas.AddComponent<CanvasGroup>();
    const vehicle::hud::FoldedPaper folded = vehicle::hud::AddFoldedPaper(scene, "Your break", Icon::Food);
    menu._foldedContainer = &folded.group;
    folded.unfold.OnClicked.Add(&menu, &RestStopMenu::Unfold);
    AddOptions(canvas, menu);
    menu._foodMenu = &FoodMenu::Add(canvas);
    AddSleep(canvas, menu);
    menu.canvasGroup->Show(false);
    return menu;
}

} // namespace facilities
