#pragma once
// EndScreenController: the first end screen: what the ride has brought counts up, what it has cost counts down from it,
// one after the other, and then he may take the rest. Below stands what his passengers found comfortable, with their
// words on the paper; the tabs are ways to choose that and to rate it. It opens where a ride has ended, over today's.

#include "game/gameflow/end/EndScreenInput.h"
#include "game/gameflow/score/EndOfTripReport.h"
#include "game/older/screens/OlderPage.h"
#include "game/services/ads/WatchAdButtons.h"

namespace older {

class EndScreenController : public OlderPage {
    COMPONENT(EndScreenController, OlderPage)

public:
    static inline bool canShowAD = false; // from the second ride on he sees an advertisement first

    engine::Ref<services::WatchAdButtonArray> _doubleRewardAdButton;
    engine::Ref<services::WatchAdButtonArray> _continueButtonWithAd;
    FIELDS(_doubleRewardAdButton, _continueButtonWithAd)

protected:
    void OnInit() override;
    void AddControls(engine::SceneObject& column) override;
    void ShowBehind() override {} // the bus stands in the yard
    OlderView Describe() const override;
    void Begin() override;
    void OnTab() override { Ask(); }
    void Act() override { Take("Events/Ride/Continue"); }

private:
    engine::Routine PlayOpening();
    engine::Routine Count(float* value, float goal);
    void Ask(); // the passengers
    void Take(const char* channel);

    gameflow::EndScreenInput _endScreenInput;
    gameflow::EndOfTripReport _report;
    float _income = 0.0f; // so far
    float _expenses = 0.0f;
    float _penalty = 0.0f;
    bool _isOpenAnimationRunning = false;
};

} // namespace older
