#pragma once
// Buttons whose action has a price: an advertisement that is watched first.

#include "game/services/ads/RewardGiven.h"
#include "game/ui/buttons/ButtonArray.h"

#include <functional>

namespace engine {
class CanvasGroup;
}

namespace services {

// Rewarded pays only whoever has seen it. Interstitial goes on without one, where the button allows that.
GAME_ENUM(AdButtonType, int, Rewarded, Interstitial, None)

class WatchAdButtonArray : public engine::Component, public ui::IButtonArray {
    COMPONENT(WatchAdButtonArray, Component)

public:
    RewardGiven rewardGiven = RewardGiven::None; // where in the game the button is
    AdButtonType adButtonType = AdButtonType::Rewarded;
    bool shouldInvokeActionIfAdUnavailable = false; // for interstitials
    engine::Event<> OnAdWatchedEvent;               // the action; AddListener adds to it

    bool IsInteractable() { return GetAdButton()->IsInteractable(); }
    void SetInteractable(bool interactable) override { GetAdButton()->SetInteractable(interactable); }
    void RemoveAllListeners() { OnAdWatchedEvent.Clear(); }

    engine::Ref<ui::ButtonArray> GetAdButton(); // that of its own object, unless it has another one

    engine::Ref<ui::ButtonArray> _button;
    FIELDS(rewardGiven, adButtonType, shouldInvokeActionIfAdUnavailable, OnAdWatchedEvent, _button)

protected:
    engine::Event<>& GetPressedEvent() override { return OnAdWatchedEvent; }

private:
    void WhenEnabled();
    void WhenDisabled();
    void InvokeAdListener();
    void Act() { OnAdWatchedEvent.Raise(); }
};

// Has two looks, with and without an advertisement. A stored setting chooses between them.
class HybridWatchAdButton : public engine::Component {
    COMPONENT(HybridWatchAdButton, Component)

public:
    using Buttons = std::vector<engine::Ref<engine::Button>>;

    RewardGiven rewardGiven = RewardGiven::None;
    AdButtonType adButtonType = AdButtonType::Rewarded;
    std::string _id;          // of the setting: 0 or missing is without
    engine::Event<> btnEvent; // the action

    engine::Ref<engine::CanvasGroup> _normalBtnGroup;
    engine::Ref<engine::CanvasGroup> _adBtnGroup;
    Buttons _normalButtons;
    Buttons _adButtons;

    FIELDS(rewardGiven, adButtonType, _id, btnEvent, _normalBtnGroup, _adBtnGroup, _normalButtons, _adButtons)

    template <class... Listener>
    void AddListerner(Listener... action) {
        btnEvent.Add(action...);
    }

    template <class... Listener>
    void RemoveListener(Listener... action) {
        btnEvent.Remove(action...);
    }

    void RemoveAllListener() { btnEvent.Clear(); }

private:
    void WhenCreated();
    void WhenStarted();
    void OnClick() { btnEvent.Raise(); }
    void InvokeAdListener();
};

} // namespace services
