#include "game/facilities/rest/FoodMenu.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/maths/Maths.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/facilities/rest/RestPaper.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace colors = ui::colors;
using foundation::CashFormatUtility;
using ui::ButtonKind;
using ui::Icon;

namespace facilities {

DATA_ASSET_CODE(FoodInfo)
COMPONENT_CODE(FoodMenu)

void FoodMenu::OpenFoodMenu(float hunger, career::ICurrencyResolver& currencyResolver) {
    _hunger = hunger;
    _currencyResolver = &currencyResolver;
    _isOpen = true;
    for (FoodCard& card : _foodCards) {
        card.Amount = 0;
    }
    ShowChoice();
    _foodMenuContainer->Show(true);
    vehicle::hud::SlidePanelsIn(GetObject());
}

void FoodMenu::Close() {
    Tweens::KillOf(*_hungerFillBar);
    _isOpen = false;
    _foodMenuContainer->Show(false);
    OnClose.Raise();
}

// --- The meal ---

float FoodMenu::GetEnergyAddedAmount() const {
    float sum = 0.0f;
    for (std::size_t i = 0; i < _foodCards.size(); ++i) {
        sum += static_cast<float>(_foodCards[i].Amount) * _foodInfo->foodSO[i].regenationLevel;
    }
    return sum;
}

int FoodMenu::GetTotalAmount() const {
    int sum = 0;
    for (std::size_t i = 0; i < _foodCards.size(); ++i) {
        sum += _foodCards[i].Amount * _foodInfo->foodSO[i].cost;
    }
    return sum;
}

// Nobody pays for what he can't eat.
void FoodMenu::Change(std::size_t dish, int by) {
    FoodCard& card = _foodCards[dish];
    const bool isFull = _hunger + GetEnergyAddedAmount() >= 1.0f;
    if (_isOpen && card.Amount + by >= 0 && (by < 0 || !isFull)) {
        card.Amount += by;
        ShowChoice();
    }
}

void FoodMenu::ShowChoice() {
    const int total = GetTotalAmount();
    const float level = _hunger + GetEnergyAddedAmount();
    for (const FoodCard& card : _foodCards) {
        card.count->SetText(std::to_string(card.Amount));
        card.addButton->SetInteractable(_isOpen);
        card.reduceButton->SetInteractable(_isOpen && card.Amount > 0);
    }
    _hungerFillBar->SetShares(_hunger, level);
    _title->SetText(level < 1.0f ? "Eat" : total > 0 ? "That fills you up" : "You are not hungry");
    SetOffer(*_buyButton, "", ui::Cost{Icon::Cash, total});
    _buyButton->SetInteractable(_isOpen && total > 0 &&
                                _currencyResolver->CanBuy({career::ItemBuyValueData::Cash(total)}));
    _buyWithAddButton->SetInteractable(_isOpen && total > 0);
}

// --- Buying ---

void FoodMenu::Buy() {
    const int total = GetTotalAmount();
    if (!_isOpen || total == 0) {
        return;
    }
    _currencyResolver->TrySell(career::ItemBuyValueData::Cash(total),
                               career::ResourceArg::ItemTypeAndID("InGame", "FoodMenu"),
                               [this] { Eat(OnEatButtonClicked); }, {.purpose = "eat"});
}

void FoodMenu::BuyWithAd() {
    if (_isOpen && GetTotalAmount() > 0) { // it may have been closed meanwhile
        Eat(OnEatWithAd);
    }
}

// It counts at once, whatever happens while the bar rises.
void FoodMenu::Eat(Event<float>& event) {
    const float level = Clamp01(_hunger + GetEnergyAddedAmount());
    _isOpen = false;
    ShowChoice();
    event.Raise(level);
    ui::FillUp(*_hungerFillBar, level).OnCompleted.Add(this, &FoodMenu::Close);
}

// --- Building ---

namespace {

Color GetColor(FoodType type) {
    return type == FoodType::MainDish ? colors::leaf : type == FoodType::Drinks ? colors::sky : colors::sun;
}

FoodCard AddDish(SceneObject& paper, const FoodSO& dish) {
    constexpr float height = 72.0f;
    LinearLayout& row = ui::AddRow(paper, 14.0f);
    row.alignment = ChildAlignment::MiddleLeft;
    ui::FixHeight(row, height);
    ui::AddIcon(row.GetObject(), Icon::Food, 40.0f, GetColor(dish.foodType));
    ui::FillRow(ui::AddLine(row.GetObject(), dish.foodName, 32.0f, colors::ink));
    ui::AddFact(row.GetObject(), Icon::Cash, CashFormatUtility::ToCashFormat(dish.cost), colors::snow, colors::softInk,
                30.0f);
    FoodCard card;
    card.reduceButton = &ui::AddIconButton(row.GetObject(), Icon::Minus, ButtonKind::Quiet, height);
    card.count = &ui::AddLine(row.GetObject(), "0", 34.0f, colors::ink, true, HorizontalAlignment::Center);
    ui::FixSize(*card.count, {36, height});
    card.addButton = &ui::AddIconButton(row.GetObject(), Icon::Plus, ButtonKind::Quiet, height);
    return card;
}

} // namespace

FoodMenu& FoodMenu::Add(SceneObject& canvas) {
    const RestPaper look = AddRestPaper(canvas, "Eat", 800.0f);
    SceneObject& paper = look.column;
    auto& menu = look.screen.AddComponent<FoodMenu>();
    menu._foodMenuContainer = &look.group;
    menu._title = &look.title;
    menu._foodInfo = Resources::Load<FoodInfo>("Facilities/Food");
    look.close.OnClicked.Add(&menu, &FoodMenu::Close);
    menu._hungerFillBar = &ui::AddPreviewBar(paper, 0.0f, 0.0f, colors::leaf, 26.0f);
    for (std::size_t i = 0; i < menu._foodInfo->foodSO.size(); ++i) {
        const FoodCard& card = menu._foodCards.emplace_back(AddDish(paper, menu._foodInfo->foodSO[i]));
        card.addButton->OnClicked.Add(&menu, [&menu, i] { menu.Change(i, 1); });
        card.reduceButton->OnClicked.Add(&menu, [&menu, i] { menu.Change(i, -1); });
    }
    paper.GetComponent<ui::FocusArea>()->first = menu._foodCards.front().addButton; // also once he can take it back
    ui::AddSpace(paper);

    SceneObject& ways = vehicle::hud::AddPaperButtons(paper);
    menu._buyButton = &ui::AddButton(ways, "0", ButtonKind::Primary, Icon::Cash);
    ui::SetPayment(*menu._buyButton, ui::Payment::AtOnce);
    menu._buyButton->OnClicked.Add(&menu, &FoodMenu::Buy);
    menu._buyWithAddButton = &services::AddWatchAdButton(ways, "Free", services::RewardGiven::AdRestStopEat);
    menu._buyWithAddButton->OnAdWatchedEvent.Add(&menu, &FoodMenu::BuyWithAd);
    vehicle::hud::FitButtons(ways);
    menu._foodMenuContainer->Show(false);
    return menu;
}

} // namespace facilities
