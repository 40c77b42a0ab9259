/*
 * Plays the end of a ride: takes the result from RideRewards, counts income, expenses and penalty
 * one after the other, and then offers the ways to take the money. Begin must fetch the result
 * before PlayOpening runs, as the routine reads it from _endScreenInput. Count changes one sum a
 * frame and refreshes, and Describe writes the page anew from the sums so far. The static
 * canShowAD decides whether the page's own "Continue" or the one with an advertisement leads on.
 */
#include "game/older/screens/career/EndScreenController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/gameflow/score/PassengerComfortSystem.h"
#include "game/ui/Theme.h"

#include <algorithm>

using namespace engine;

namespace older {

COMPONENT_CODE(EndScreenController)

static services::WatchAdButtonArray& AddAdButton(SceneObject& column, const char* words, services::RewardGiven reward) {
    // The advertisement works on a ButtonArray and not on a button, so the single button is
    // wrapped in an array of one.
    Button& button = ui::AddButton(column, words, ui::ButtonKind::Quiet, ui::Icon::Play);
    ui::ButtonArray& array = button.GetObject().AddComponent<ui::ButtonArray>();
    array.SetBtns({&button});
    auto& ad = button.GetObject().AddComponent<services::WatchAdButtonArray>();
    ad._button = &array;
    ad.rewardGiven = reward;
    return ad;
}

void EndScreenController::AddControls(SceneObject& column) {
    _doubleRewardAdButton = &AddAdButton(column, "Double it", services::RewardGiven::DoubleCashEndScreen);
    _continueButtonWithAd = &AddAdButton(column, "Continue", services::RewardGiven::ContinueBtnInterstitial);
    _continueButtonWithAd->adButtonType = services::AdButtonType::Interstitial;
    // Once canShowAD is set, the page's own "Continue" is gone. This one therefore has to act even
    // when no advertisement can be had, or he might be stuck here.
    _continueButtonWithAd->shouldInvokeActionIfAdUnavailable = true;
}

void EndScreenController::OnInit() {
    OlderPage::OnInit();
    // Both listeners send the same reward data. Nothing is doubled here: the channel alone tells
    // the receiver which of the two it was.
    _doubleRewardAdButton->AddListener(this, [this] { Take("Events/Ride/DoubleCash"); });
    _continueButtonWithAd->AddListener(this, [this] { Take("Events/Ride/Continue"); });
}

void EndScreenController::Begin() {
    // Without RideRewards in the scene the input keeps its default values, and the opening plays
    // with those.
    if (const Ref<gameflow::RideRewards> rewards = Scenes::FindFirst<gameflow::RideRewards>()) {
        _endScreenInput = rewards->GetEndScreenInput();
    }
    // Asked before the opening, so that the passengers' words are there from its first refresh on.
    Ask();
    StartRoutine(PlayOpening());
}

void EndScreenController::Ask() {
    if (const Ref<gameflow::PassengerComfortSystem> comfort = Scenes::FindFirst<gameflow::PassengerComfortSystem>()) {
        // The numbers of tab and list are cast straight to the enums, so the order of the tabs and
        // lists in Describe must follow the order of their values.
        comfort->_compositionMode = static_cast<gameflow::FeedbackCompositionMode>(GetTab());
        comfort->_ratingMode = static_cast<gameflow::FeedbackRatingMode>(GetList());
        _report = comfort->GenerateFinalReport();
    }
}

// For a second.
Routine EndScreenController::Count(float* value, float goal) {
    // Uses unscaled time, so it also counts while the game's time stands still. With a goal of 300
    // and frames of a quarter second it shows 0, 75, 150 and 225, and the line after the loop sets
    // the exact 300.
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
    // The sums start from zero each time, and Describe leaves out expenses and penalty as long as
    // they are zero.
    _income = _expenses = _penalty = 0.0f;
    // While this is set, Describe gives the page no "Continue"; the two advertisement buttons are
    // hidden for the same time.
    _isOpenAnimationRunning = true;
    _doubleRewardAdButton->GetObject().SetActive(false);
    _continueButtonWithAd->GetObject().SetActive(false);
    co_await RealSeconds(pause);
    co_await Count(&_income, ride.levelCashReward + ride.extraIncome);
    // A ride without expenses skips the pause as well as the counting; the penalty below is
    // treated alike.
    if (ride.GetTotalExpenses() > 0) {
        co_await RealSeconds(pause);
        co_await Count(&_expenses, static_cast<float>(ride.GetTotalExpenses()));
    }
    if (ride.TotalPenaltyPaid > 0.0f) {
        co_await RealSeconds(pause);
        co_await Count(&_penalty, ride.TotalPenaltyPaid);
    }
    // Cleared before the last refresh, which is the one that brings the page's own "Continue"
    // back.
    _isOpenAnimationRunning = false;
    // Doubling is offered only if the ride allows it and something is left to double.
    _doubleRewardAdButton->GetObject().SetActive(ride.showDoubleRewardCashAD && ride.GetRemainingCash() > 0);
    _continueButtonWithAd->GetObject().SetActive(canShowAD);
    Refresh();
}

// The cast cuts off the fraction: 99.9 is written as 99, which matters while a sum is still
// counting.
static std::string Write(float cash) { return foundation::CashFormatUtility::ToCashFormat(static_cast<int>(cash)); }

// The cards keep the order of the report's feedbacks, because Describe finds the quote by the
// card's number.
static std::vector<OlderCard> ListFeedback(const gameflow::EndOfTripReport& report) {
    std::vector<OlderCard> cards;
    for (const gameflow::ComfortCard& card : report.feedbacks) {
        cards.push_back({.picture = card.tally.eventData->IsPositive() ? ui::colors::leaf : ui::colors::berry,
                         .title = card.tally.eventData->eventName,
                         .note = Format("{0:F1} stars", card.displayRating)});
    }
    return cards;
}

OlderView EndScreenController::Describe() const {
    const gameflow::EndScreenInput& ride = _endScreenInput;
    // The sum follows the counting: an income of 500 first climbs to 500, then falls to 380 with
    // expenses of 120 and to 330 with a penalty of 50. It stops at zero if the costs are higher
    // than the income.
    OlderView view{.tabs = {"All", "By rating", "By stars"},
                   .lists = {"Average", "Each", "Alike"},
                   .cards = ListFeedback(_report),
                   .heading = "Job complete",
                   .facts = {{"From", ride.startingPoint},
                             {"To", ride.destinationPoint},
                             {"Distance", Format("{0:F0} KM", ride.totalDistance / 1000.0f)},
                             {"Time", ride.totalTime},
                             {"Fuel", Write(static_cast<float>(ride.moneySpentedInFuel))},
                             {"Experience", std::to_string(ride.rewardSkillPoints)},
                             {"Comfort", Format("{0}, {1} stars", _report.label, _report.stars)},
                             {"Trip", Write(_income)}},
                   .sum = "<sprite name=Cash> " + Write(std::max(0.0f, _income - _expenses - _penalty)),
                   .action = _isOpenAnimationRunning || canShowAD ? "" : "Continue"};
    // Without a chosen card the number is below zero; as std::size_t it becomes huge, so this one
    // comparison turns it away too.
    if (const auto card = static_cast<std::size_t>(GetCard()); card < _report.feedbacks.size()) {
        view.text = "“" + _report.feedbacks[card].quote + "”";
    }
    if (ride.eventPoint > 0) {
        view.facts.push_back({"Event points", std::to_string(ride.eventPoint)});
    }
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
    // Static, so it outlives this page: the next end screen in the same run of the game already
    // finds it set.
    canShowAD = true;
    // The channel is loaded by its path, so the text must match the asset. Listeners get a shared
    // object of their own and not a reference into this page.
    Resources::Load<foundation::GameEvent_EndScreenAnimationRewardData>(channel)->RaiseEvent(
        std::make_shared<gameflow::EndScreenAnimationRewardData>(_endScreenInput.GetRewardData()));
}

} // namespace older
