#include "game/facilities/rest/RestStopMenu.h"

#include "engine/animation/Tween.h"
#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <cmath>

using namespace engine;
namespace colors = ui::colors;
using foundation::CashFormatUtility;
using ui::ButtonKind;
using ui::Icon;

namespace facilities {

COMPONENT_CODE(RestStopMenu)

void RestStopMenu::WhenCreated() {
    _foodMenu->OnClose.Add(this, &RestStopMenu::Open);
    _sleepSlider->OnChanged.Add(this, &RestStopMenu::OnSleepSliderValueChanged);
}

void RestStopMenu::Initialize(PlayerParameter& playerParameter, career::ICurrencyResolver& currencyResolver) {
    _playerParameter = &playerParameter;
    _currencyResolver = &currencyResolver;
    _isOpen = true;
    canvasGroup->Show(true);
    Open();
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

void RestStopMenu::Close() {
    if (std::exchange(_isOpen, false)) {
        canvasGroup->Show(false);
        _foodMenu->Close();
        CloseSleepMenu();
    }
}

void RestStopMenu::SetHidden(bool isHidden) { canvasGroup->Show(_isOpen && !isHidden); }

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
    _sleepSlider->SetValueSilently(0.0f);
    OnSleepSliderValueChanged(0.0f);
}

void RestStopMenu::CloseSleepMenu() {
    Tweens::KillOf(*this);
    _isAwake = false;
    _sleepMenuContainer->Show(false);
    Open();
}

int RestStopMenu::GetPriceOfSleep(float share) {
    constexpr float least = 10.0f, most = 200.0f;
    return static_cast<int>(Lerp(least, most, share));
}

void RestStopMenu::OnSleepSliderValueChanged(float value) {
    constexpr float longestNight = 8.0f * 60.0f; // minutes
    const int minutes = static_cast<int>(value * (1.0f - _sleepAmount) * longestNight);
    const int price = GetPriceOfSleep(value);
    _hourText->SetText(Format("{0} h {1} min", minutes / 60, minutes % 60));
    _sleepPercentage->SetText(Format("{0:0} %", (_sleepAmount + value) * 100.0f));
    _sleepFilBar->SetShares(_sleepAmount, _sleepAmount + value);
    _cashForSleepText->SetText(CashFormatUtility::ToCashFormat(price));
    const bool isChosen = _isAwake && value > 0.0f;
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
    const int price = GetPriceOfSleep(value);
    if (!_currencyResolver->TryBuy(career::ItemBuyValueData::Cash(price),
                                   career::ResourceArg::ItemTypeAndID("InGame", "Sleep"))) {
        _currencyResolver->InsufficientCash(price, "sleep");
        return;
    }
    FallAsleep(OnSleepWithoutAd, Clamp01(_sleepAmount + value));
}

// A full night.
void RestStopMenu::SleepWithAd() {
    if (_isAwake && _sleepSlider->GetValue() > 0.0f) { // it may have been closed meanwhile
        FallAsleep(OnSleepWithAd, 1.0f);
    }
}

// It counts at once, whatever happens while the bar rises.
void RestStopMenu::FallAsleep(Event<float>& event, float level) {
    constexpr float longest = 3.0f; // seconds
    _isAwake = false;
    OnSleepSliderValueChanged(_sleepSlider->GetValue());
    event.Raise(level);
    TweenValue(
        this, [this] { return _sleepFilBar->GetShare(); },
        [this, level](float share) { _sleepFilBar->SetShares(share, level); }, level, longest * (1.0f - _sleepAmount))
        .OnCompleted.Add(this, &RestStopMenu::CloseSleepMenu);
}

// --- Building ---

namespace {

constexpr Vector2 window{680.0f, 480.0f};
constexpr float inner = window.x - 72.0f;

SceneObject& AddPaper(SceneObject& canvas, float height, const char* heading, Ref<CanvasGroup>& group, Button*& close) {
    SceneObject& screen = canvas.AddChild(heading);
    screen.AddComponent<RectTransform>().Stretch();
    group = &screen.AddComponent<CanvasGroup>();
    SceneObject& paper = vehicle::hud::AddSidePaper(screen, {.anchor = {0, 0},
                                                             .position = {vehicle::hud::margin, vehicle::hud::margin},
                                                             .size = {window.x, height},
                                                             .spacing = 18.0f,
                                                             .padding = {36, 28, 36, 34}});
    LinearLayout& title = ui::AddRow(paper);
    title.alignment = ChildAlignment::MiddleLeft;
    ui::FixSize(title, {inner, 72});
    ui::FillRow(ui::AddLine(title.GetObject(), heading, 50.0f, colors::ink));
    close = &ui::AddIconButton(title.GetObject(), Icon::Close, ButtonKind::Quiet, 72.0f);
    ui::AnswerKeys(*close, Key::Escape, GamepadButton::East);
    return paper;
}

LinearLayout& AddButtonRow(SceneObject& paper) {
    LinearLayout& row = ui::AddRow(paper, 16.0f);
    row.expandsWidth = true;
    ui::FixHeight(row, 96.0f);
    return row;
}

void AddOptions(SceneObject& canvas, RestStopMenu& menu) {
    Button* close = nullptr;
    SceneObject& paper = AddPaper(canvas, 300.0f, "Your break", menu._optionContainer, close);
    close->OnClicked.Add(&menu, &RestStopMenu::Close);
    menu._overAllFillBar = &ui::AddProgressBar(paper);
    ui::AddSpace(paper);
    SceneObject& ways = AddButtonRow(paper).GetObject();
    Button& eat = ui::AddButton(ways, "Eat", ButtonKind::Info, Icon::Food);
    ui::AddMenuKey(eat, ui::MenuKey::OnTheRoad);
    eat.OnClicked.Add(&menu, &RestStopMenu::OpenFoodMenu);
    Button& sleep = ui::AddButton(ways, "Sleep", ButtonKind::Info, Icon::Sleep);
    ui::AddMenuKey(sleep, ui::MenuKey::Yes);
    sleep.OnClicked.Add(&menu, &RestStopMenu::OpenSleepMenu);
}

void AddSleep(SceneObject& canvas, RestStopMenu& menu) {
    Button* close = nullptr;
    SceneObject& paper = AddPaper(canvas, window.y, "Sleep", menu._sleepMenuContainer, close);
    close->OnClicked.Add(&menu, &RestStopMenu::CloseSleepMenu);
    LinearLayout& facts = ui::AddRow(paper);
    ui::FixSize(facts, {inner, 48});
    menu._hourText = &ui::FillRow(ui::AddLine(facts.GetObject(), "", 40.0f, colors::ink));
    menu._sleepPercentage = &ui::AddLine(facts.GetObject(), "", 34.0f, colors::softInk);
    menu._sleepFilBar = &ui::AddPreviewBar(paper, 0.0f, 0.0f, colors::leaf, 26.0f);
    menu._sleepSlider = &ui::AddSlider(paper, 0.0f, 1.0f, 0.0f);
    ui::AddSpace(paper);
    SceneObject& ways = AddButtonRow(paper).GetObject();
    menu._sleepWithAdButton = &services::AddWatchAdButton(ways, "Free", services::RewardGiven::AdRestStopSleep);
    menu._sleepWithAdButton->OnAdWatchedEvent.Add(&menu, &RestStopMenu::SleepWithAd);
    menu._sleepWithoutAdButton = &ui::AddButton(ways, "0", ButtonKind::Primary, Icon::Cash);
    ui::AddMenuKey(*menu._sleepWithoutAdButton, ui::MenuKey::Second);
    menu._sleepWithoutAdButton->OnClicked.Add(&menu, &RestStopMenu::Sleep);
    menu._cashForSleepText = menu._sleepWithoutAdButton->GetComponentInChildren<Label>(true);
    menu._sleepMenuContainer->Show(false);
}

} // namespace

RestStopMenu& RestStopMenu::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Rest Menu");
    canvas.AddComponent<Canvas>().order = 9; // over the HUD, below the pause
    auto& menu = canvas.AddComponent<RestStopMenu>();
    menu.canvasGroup = &canvas.AddComponent<CanvasGroup>();
    AddOptions(canvas, menu);
    menu._foodMenu = &FoodMenu::Add(canvas);
    AddSleep(canvas, menu);
    menu.canvasGroup->Show(false);
    return menu;
}

} // namespace facilities
