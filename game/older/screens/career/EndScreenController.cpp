#include "game/older/screens/career/EndScreenController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/ui/Theme.h"

#include <algorithm>

using namespace engine;

namespace older {

COMPONENT_CODE(EndScreenController)

void EndScreenController::AddControls(SceneObject& column) {
    Button& twice = ui::AddButton(column, "Double it", ui::ButtonKind::Quiet, ui::Icon::Play);
    ui::ButtonArray& array = twice.GetObject().AddComponent<ui::ButtonArray>();
    array.SetBtns({&twice});
    _doubleRewardAdButton = &twice.GetObject().AddComponent<services::WatchAdButtonArray>();
    _doubleRewardAdButton->_button = &array;
    _doubleRewardAdButton->rewardGiven = services::RewardGiven::DoubleCashEndScreen;
}

void EndScreenController::OnInit() {
    OlderPage::OnInit();
    _doubleRewardAdButton->AddListener(this, [this] { Take("Events/Ride/DoubleCash"); });
}

void EndScreenController::Begin() {
    if (const Ref<gameflow::RideRewards> rewards = Scenes::FindFirst<gameflow::RideRewards>()) {
        _endScreenInput = rewards->GetEndScreenInput();
    }
    StartRoutine(PlayOpening());
}

// For a second.
Routine EndScreenController::Count(float* value, float goal) {
    for (float share = 0.0f; share < 1.0f; share = std::min(1.0f, share + Time::GetUnscaledDelta())) {
        *value = share * goal;
        Refresh();
        co_await NextFrame();
    }
    *value = goal;
    Refresh();
}

Routine EndScreenController::PlayOpening() {
    constexpr double pause = 0.6; // seconds
    const gameflow::EndScreenInput& ride = _endScreenInput;
    _income = _expenses = _penalty = 0.0f;
    _isOpenAnimationRunning = true;
    _doubleRewardAdButton->GetObject().SetActive(false);
    co_await RealSeconds(pause);
    co_await Count(&_income, ride.levelCashReward + ride.extraIncome);
    if (ride.GetTotalExpenses() > 0) {
        co_await RealSeconds(pause);
        co_await Count(&_expenses, static_cast<float>(ride.GetTotalExpenses()));
    }
    if (ride.TotalPenaltyPaid > 0.0f) {
        co_await RealSeconds(pause);
        co_await Count(&_penalty, ride.TotalPenaltyPaid);
    }
    _isOpenAnimationRunning = false;
    _doubleRewardAdButton->GetObject().SetActive(ride.showDoubleRewardCashAD && ride.GetRemainingCash() > 0);
    Refresh();
}

static std::string Write(float cash) { return foundation::CashFormatUtility::ToCashFormat(static_cast<int>(cash)); }

OlderView EndScreenController::Describe() const {
    const gameflow::EndScreenInput& ride = _endScreenInput;
    OlderView view{.heading = "Job complete",
                   .facts = {{"From", ride.startingPoint},
                             {"To", ride.destinationPoint},
                             {"Distance", Format("{0:F0} KM", ride.totalDistance / 1000.0f)},
                             {"Trip", Write(_income)}},
                   .sum = "<sprite name=Cash> " + Write(std::max(0.0f, _income - _expenses - _penalty)),
                   .action = _isOpenAnimationRunning ? "" : "Continue"};
    if (_expenses > 0.0f) {
        view.facts.push_back({"Expenses", "-" + Write(_expenses)});
    }
    if (_penalty > 0.0f) {
        view.facts.push_back({"Penalty", "-" + Write(_penalty)});
    }
    return view;
}

// RideRewards gives it to him, once.
void EndScreenController::Take(const char* channel) {
    Resources::Load<foundation::GameEvent_EndScreenAnimationRewardData>(channel)->RaiseEvent(
        std::make_shared<gameflow::EndScreenAnimationRewardData>(_endScreenInput.GetRewardData()));
}

} // namespace older
