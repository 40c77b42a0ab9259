#include "game/facilities/weighing/WeightCheckMenu.h"

#include "engine/animation/Tween.h"
#include "engine/core/Format.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace colors = ui::colors;
using foundation::CashFormatUtility;

namespace facilities {

COMPONENT_CODE(WeightCheckMenu)

WeightCheckCost WeightCheckCost::Of(float weight) {
    constexpr float heaviest = 10'000.0f, highestPenalty = 500.0f;
    WeightCheckCost cost;
    cost.isOverWeight = weight > MAX_TRUCK_WEIGHT;
    cost.penalty =
        cost.isOverWeight ? (weight - MAX_TRUCK_WEIGHT) / (heaviest - MAX_TRUCK_WEIGHT) * highestPenalty : 0.0f;
    cost.total = static_cast<int>(cost.penalty) + WEIGHT_CHECK_COST;
    return cost;
}

void WeightCheckMenu::WhenStarted() {
    closeButton->OnClicked.Add(this, &WeightCheckMenu::Close);
    payCashButton->OnClicked.Add(this, &WeightCheckMenu::Pay);
    passTollForFree->OnAdWatchedEvent.Add(this, &WeightCheckMenu::Skip);
}

void WeightCheckMenu::SetPayable(bool isPayable) {
    _isPayable = isPayable;
    payCashButton->SetInteractable(isPayable);
    passTollForFree->SetInteractable(isPayable);
}

void WeightCheckMenu::Initialize(float truckWeight) {
    if (std::exchange(_isOpen, true)) {
        return;
    }
    _truckWeight = truckWeight;
    _maxTruckWeight->SetText(Format("{0} kg", WeightCheckCost::MAX_TRUCK_WEIGHT));
    for (const Ref<Label>& amount : {_fareText, _penaltyText, _totalCostText}) {
        amount->SetText("0");
    }
    _stamp->SetText(" ");
    SetPayable(false);
    fillBgGroup->Show(true);
    vehicle::hud::SlidePanelsIn(GetObject());
    _running = StartRoutine(Weigh());
}

void WeightCheckMenu::Close() {
    if (std::exchange(_isOpen, false)) {
        SetPayable(false);
        StopRoutine(_running);
        fillBgGroup->Show(false);
    }
}

Routine WeightCheckMenu::Weigh() {
    constexpr float lightest = 1000.0f, heaviest = 8000.0f, seconds = 1.5f;
    const float share = Clamp01((_truckWeight - lightest) / (heaviest - lightest));
    weightTollFillImage->SetShares(share, share);
    Count(
        this, 0, static_cast<int>(_truckWeight),
        [this](std::int64_t shown) { totalTruckWeightText->SetText(Format("{0} kg", shown)); }, seconds);
    co_await Seconds(3);
    const WeightCheckCost cost = WeightCheckCost::Of(_truckWeight);
    _totalCost = cost.total;
    const auto show = [](Label& label, int amount) { label.SetText(CashFormatUtility::ToCashFormat(amount)); };
    show(*_fareText, WeightCheckCost::WEIGHT_CHECK_COST);
    show(*_penaltyText, static_cast<int>(cost.penalty));
    show(*_totalCostText, cost.total);
    SetOffer(*payCashButton, "", ui::Cost{ui::Icon::Cash, cost.total});
    _stamp->SetText(cost.isOverWeight ? "Overweight" : "Normal weight");
    _stamp->SetColor(cost.isOverWeight ? colors::berry : colors::leaf);
    SetPayable(true);
}

void WeightCheckMenu::Pay() {
    if (_isPayable) {
        SetPayable(false);
        OnPayCashButtonClicked.Raise(static_cast<float>(_totalCost));
        _running = StartRoutine(Sign());
    }
}

void WeightCheckMenu::Skip() {
    if (_isPayable) {
        OnWatchAdSkip.Raise();
        Close();
    }
}

Routine WeightCheckMenu::Sign() {
    _stamp->SetText("Certificate signed");
    _stamp->SetColor(colors::leaf);
    co_await Seconds(3);
    Close();
}

// --- Building ---

static Label& AddAmount(SceneObject& paper, std::string name) {
    LinearLayout& row = ui::AddRow(paper, 16.0f);
    ui::FixHeight(row, 50.0f);
    ui::FillRow(ui::AddLine(row.GetObject(), std::move(name), 34.0f, colors::softInk, false));
    return ui::AddLine(row.GetObject(), "0", 38.0f, colors::ink, true, HorizontalAlignment::Right);
}

WeightCheckMenu& WeightCheckMenu::Add(Scene& scene) {
    constexpr Vector2 window{600.0f, 684.0f}, besideBusCard{-248.0f, 18.0f};
    SceneObject& canvas = scene.AddObject("Weight Check Screen");
    canvas.AddComponent<Canvas>().order = 10; // over the HUD, below the pause
    auto& menu = canvas.AddComponent<WeightCheckMenu>();
    menu.fillBgGroup = &canvas.AddComponent<CanvasGroup>();
    SceneObject& paper = vehicle::hud::AddSidePaper(
        canvas, {.position = besideBusCard, .size = window, .spacing = 14.0f, .padding = {40, 30, 40, 36}});

    menu.closeButton = &vehicle::hud::AddPaperTitle(paper, "Weighbridge").close;
    menu.totalTruckWeightText = &AddAmount(paper, "Your bus");
    menu.weightTollFillImage = &ui::AddPreviewBar(paper, 0.0f, 0.0f, colors::sky, 24.0f);
    menu._maxTruckWeight = &AddAmount(paper, "Permitted");
    menu._fareText = &AddAmount(paper, "Fee");
    menu._penaltyText = &AddAmount(paper, "Penalty");
    menu._totalCostText = &AddAmount(paper, "Taken from your pay");
    menu._stamp = &ui::AddLine(paper, " ", 44.0f, colors::leaf, true, HorizontalAlignment::Center);
    ui::AddSpace(paper);
    SceneObject& ways = vehicle::hud::AddPaperButtons(paper);
    menu.payCashButton = &ui::AddButton(ways, "Pay", ui::ButtonKind::Primary, ui::Icon::Cash);
    ui::AddMenuKey(*menu.payCashButton, ui::MenuKey::Yes);
    menu.passTollForFree = &services::AddWatchAdButton(ways, "Free", services::RewardGiven::AdWeightCheckPay);
    vehicle::hud::FitButtons(ways);
    menu.fillBgGroup->Show(false);
    return menu;
}

} // namespace facilities
