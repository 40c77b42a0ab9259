#pragma once
// EndScreenController: the first end screen: what the ride has brought counts up, what it has cost counts down from it,
// one after the other, and then he may take the rest. It opens where a ride has ended, over today's.

#include "game/gameflow/end/EndScreenInput.h"
#include "game/older/screens/OlderPage.h"
#include "game/services/ads/WatchAdButtons.h"

namespace older {

class EndScreenController : public OlderPage {
    COMPONENT(EndScreenController, OlderPage)

public:
    engine::Ref<services::WatchAdButtonArray> _doubleRewardAdButton;
    FIELDS(_doubleRewardAdButton)

protected:
    void OnInit() override;
    void AddControls(engine::SceneObject& column) override;
    void ShowBehind() override {} // the bus stands in the yard
    OlderView Describe() const override;
    void Begin() override;
    void Act() override { Take("Events/Ride/Continue"); }

private:
    engine::Routine PlayOpening();
    engine::Routine Count(float* value, float goal);
    void Take(const char* channel);

    gameflow::EndScreenInput _endScreenInput;
    float _income = 0.0f; // so far
    float _expenses = 0.0f;
    float _penalty = 0.0f;
    bool _isOpenAnimationRunning = false;
};

} // namespace older
