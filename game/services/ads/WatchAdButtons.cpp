/*
 * Puts an advertisement between a press and the action it pays for. A press on the array, or on
 * one of the hybrid's ad buttons, reaches InvokeAdListener, which wraps the component's own raise
 * in CallIfThere and hands it to ShowAd; AdController calls back with the placement that was seen.
 * The hybrid's normal buttons skip all that and go straight to OnClick.
 */
#include "game/services/ads/WatchAdButtons.h"

#include "engine/core/StoredSettings.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/helpers/Utils.h"
#include "game/services/ads/AdController.h"

using namespace engine;
using foundation::Utils;
using ui::ButtonArray;

namespace services {

COMPONENT_CODE(WatchAdButtonArray)
COMPONENT_CODE(HybridWatchAdButton)

namespace {

using Action = std::function<void()>;

// Runs the action once an advertisement for this very placement was seen.
void ShowAd(AdButtonType type, RewardGiven placement, Action action, Action noAd) {
    // A report for another placement, say Spinner while BusWash was asked for, must not run this
    // action.
    const auto whenSeen = [placement, action](RewardGiven seen) {
        if (seen == placement) {
            action();
        }
    };
    switch (type) {
    case AdButtonType::Rewarded:
        AdController::Instance()->ShowRewardAd(placement, whenSeen);
        break;
    case AdButtonType::Interstitial:
        AdController::Instance()->ShowInterstitial(placement, whenSeen, noAd);
        break;
    // Neither an advertisement nor the action follows a press on such a button.
    case AdButtonType::None:
        break;
    }
}

// The button may be gone by the time the advertisement is over.
template <class T>
Action CallIfThere(T* button, void (T::*action)()) {
    return [target = Ref<T>(button), action] {
        if (target) {
            (target.Get()->*action)();
        }
    };
}

} // namespace

Ref<ButtonArray> WatchAdButtonArray::GetAdButton() {
    // Looked up once and then kept; a _button that was set beforehand wins over the one on this
    // object.
    if (!_button) {
        _button = GetComponent<ButtonArray>();
    }
    return _button;
}

void WatchAdButtonArray::WhenEnabled() { GetAdButton()->AddListener(this, &WatchAdButtonArray::InvokeAdListener); }

void WatchAdButtonArray::WhenDisabled() { GetAdButton()->RemoveListener(this, &WatchAdButtonArray::InvokeAdListener); }

void WatchAdButtonArray::InvokeAdListener() {
    const Action act = CallIfThere(this, &WatchAdButtonArray::Act);
    // Without the flag an empty Action is passed on, so there is nothing to run in place of a
    // missing interstitial.
    ShowAd(adButtonType, rewardGiven, act, shouldInvokeActionIfAdUnavailable ? act : Action());
}

// --- HybridWatchAdButton ---

void HybridWatchAdButton::WhenCreated() {
    for (const Ref<Button>& button : _normalButtons) {
        button->OnClicked.Add(this, &HybridWatchAdButton::OnClick);
    }
    for (const Ref<Button>& button : _adButtons) {
        button->OnClicked.Add(this, &HybridWatchAdButton::InvokeAdListener);
    }
}

void HybridWatchAdButton::WhenStarted() {
    // A setting of 1 gives the normal group 0.0 and the ad group 1.0; 0 swaps them.
    const bool showsAd = StoredSettings::GetInt(_id) != 0;
    Utils::CanvasUpdate_(_normalBtnGroup, showsAd ? 0.0f : 1.0f);
    Utils::CanvasUpdate_(_adBtnGroup, showsAd ? 1.0f : 0.0f);
}

void HybridWatchAdButton::InvokeAdListener() {
    const Action act = CallIfThere(this, &HybridWatchAdButton::OnClick);
    // A missing interstitial costs the player nothing here: the same action is given for both
    // outcomes.
    ShowAd(adButtonType, rewardGiven, act, act);
}

} // namespace services
