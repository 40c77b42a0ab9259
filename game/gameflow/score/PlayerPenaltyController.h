#pragma once
// PlayerPenaltyController: shows the driver a fine, first for what and then how much, and books it with the ride, which
// takes it from the pay.

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace gameflow {

class PlayerPenaltyController : public engine::Component {
    COMPONENT(PlayerPenaltyController, Component)

public:
    // On the right of the ride's HUD, below the card of the bus.
    static PlayerPenaltyController& Add(engine::SceneObject& hud);

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::CanvasGroup> _crashContainer;
    engine::Ref<engine::CanvasGroup> _signalContainer;
    engine::Ref<engine::CanvasGroup> _cashContainer;
    engine::Ref<engine::Label> _cashDeductAmount;
    float _notificationDuration = 2.0f; // seconds that the amount stays
    FIELDS(_container, _crashContainer, _signalContainer, _cashContainer, _cashDeductAmount, _notificationDuration)

private:
    void WhenStarted();
    void WhenEnabled();
    void WhenDisabled();
    void CrashOccured() { ShowPenalty(_crashContainer, 200); }
    void SignalRuleBraked() { ShowPenalty(_signalContainer, 100); }
    void ShowPenalty(engine::Ref<engine::CanvasGroup> card, int amount);
    engine::Routine Show(engine::Ref<engine::CanvasGroup> card, int amount);
    void Hide();

    engine::RoutineRef _crashCoroutine;
};

} // namespace gameflow
