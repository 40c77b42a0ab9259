#include "game/facilities/rest/CommissionScreenController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/scene/Scene.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/facilities/StopEvents.h"
#include "game/foundation/events/EventID.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace colors = ui::colors;
using foundation::CashFormatUtility;

namespace facilities {

DATA_ASSET_CODE(CommissionDataSO)
COMPONENT_CODE(CommissionScreenController)

static constexpr int percent = 15; // of full hundreds

int CommissionScreenController::GetCommission(int spent) { return spent / 100 * percent; }

void CommissionScreenController::Open(int passengerCount) {
    int spent = 0;
    for (std::size_t i = 0; i < _commissionCards.size(); ++i) {
        const int users = Random::Shared().Range(0, passengerCount + 1);
        const int amount = users * commissionDataSO->commissionDatas[i].ratePerUsage;
        _commissionCards[i].users->SetText(Format("{0} / {1}", users, passengerCount));
        _commissionCards[i].amount->SetText(CashFormatUtility::ToCashFormat(amount));
        spent += amount;
    }
    _revenueEarnedFromCommission = GetCommission(spent);
    _totalCommissionText->SetText("Your share  " + CashFormatUtility::ToCashFormat(_revenueEarnedFromCommission));
    _isOpen = true;
    ui::FocusArea::Expect(); // the bus has long been standing
    _canvasGroup->Show(true);
    vehicle::hud::SlidePanelsIn(GetObject());
}

void CommissionScreenController::OnCollectButtonClicked() {
    if (!std::exchange(_isOpen, false)) {
        return;
    }
    _canvasGroup->Show(false);
    const int commission = _revenueEarnedFromCommission;
    foundation::EventBus::Publish(foundation::EventID::ExtraIncome::OnExtraIncomeEarned,
                                  ExtraIncome{static_cast<float>(commission)});
    career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::RestStopCommision, commission);
    OnCollected.Raise();
}

// --- Building ---

namespace {

constexpr Vector2 window{640.0f, 720.0f};
constexpr float inner = window.x - 80.0f;

CommissionUICard AddCard(SceneObject& paper, const CommissionData& service) {
    LinearLayout& row = ui::AddRow(paper, 18.0f);
    row.alignment = ChildAlignment::MiddleLeft;
    ui::FixSize(row, {inner, 64});
    ui::AddIcon(row.GetObject(), ui::Icon::Food, 46.0f, colors::sky).SetSprite(service.serviceIcon);
    ui::FillRow(ui::AddLine(row.GetObject(), service.title, 34.0f, colors::ink));
    CommissionUICard card;
    card.users = &ui::AddLine(row.GetObject(), "", 30.0f, colors::softInk, false, HorizontalAlignment::Right);
    ui::FixSize(*card.users, {110, 64});
    card.amount = &ui::AddLine(row.GetObject(), "", 34.0f, colors::ink, true, HorizontalAlignment::Right);
    ui::FixSize(*card.amount, {120, 64});
    return card;
}

} // namespace

CommissionScreenController& CommissionScreenController::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Commission Screen");
    canvas.AddComponent<Canvas>().order = 10; // over the HUD, below the pause
    auto& screen = canvas.AddComponent<CommissionScreenController>();
    screen._canvasGroup = &canvas.AddComponent<CanvasGroup>();
    screen.commissionDataSO = Resources::Load<CommissionDataSO>("Facilities/RestStopServices");

    SceneObject& paper =
        vehicle::hud::AddSidePaper(canvas, {.size = window, .spacing = 12.0f, .padding = {40, 34, 40, 36}});
    // Nothing can be refused here: whoever only closes it has his share, too.
    vehicle::hud::AddPaperTitle(paper, "Commission")
        .close.OnClicked.Add(&screen, &CommissionScreenController::OnCollectButtonClicked);
    ui::AddText(paper, Format("You get {0} for every full 100 spent here, with the ride's pay.", percent),
                ui::TextKind::Body, colors::softInk);
    for (const CommissionData& service : screen.commissionDataSO->commissionDatas) {
        screen._commissionCards.push_back(AddCard(paper, service));
    }
    ui::AddSpace(paper);
    Button& collect = ui::AddButton(paper, "0", ui::ButtonKind::Primary, ui::Icon::Check);
    ui::FixHeight(collect, 104.0f);
    ui::AddMenuKey(collect, ui::MenuKey::Yes);
    collect.OnClicked.Add(&screen, &CommissionScreenController::OnCollectButtonClicked);
    screen._totalCommissionText = collect.GetComponentInChildren<Label>(true);
    screen._canvasGroup->Show(false);
    return screen;
}

} // namespace facilities
