#pragma once
// AdBreakUI: a card that says that an advertisement is coming, and counts down to it.
//
//   co_await AdBreakUI::Get()->ShowAndWait();
//   AdController::Instance()->ShowInterstitial(...);       // when that is over: AdBreakUI::Get()->Hide()

#include "engine/scene/Component.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace services {

class AdBreakUI : public engine::Component {
    COMPONENT(AdBreakUI, Component)

public:
    static engine::Ref<AdBreakUI> Get(); // made on first use, outlives all scenes

    engine::Routine ShowAndWait(); // the card stays
    void Hide();

    engine::Ref<engine::CanvasGroup> _canvasGroup;
    engine::Ref<engine::Label> _countdownText;
    std::string _countdownFormat = "Starting in {0}...";
    float _displaySeconds = 2.0f;
    FIELDS(_canvasGroup, _countdownText, _countdownFormat, _displaySeconds)

private:
    void WhenCreated();
    void UpdateCountdownText(float seconds) const;
};

} // namespace services
