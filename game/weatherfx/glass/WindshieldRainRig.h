#pragma once
// WindshieldRainRig: rain on the glass of the player's bus, while somebody looks at it: drops on the windscreen, which
// wipers take away, and on the windows along its sides.
//
//   WindshieldRainRig::Install(bus);

#include "game/weatherfx/glass/MobileWindshieldRain.h"

namespace weatherfx {

class WindshieldRainRig : public engine::Component {
    COMPONENT(WindshieldRainRig, Component)

public:
    // None for a bus without a windscreen, and on machines that are too weak for it.
    static engine::Ref<WindshieldRainRig> Install(engine::SceneObject& bus);

    const engine::Ref<MobileWindshieldRain>& GetRain() const { return _rain; } // none while it is dry

private:
    void EachFrame();
    void WhenDisabled() { TearDown(); }

    static bool IsAllowed();
    bool IsSeen() const;
    void Build();
    void TearDown();
    void RainOn(MobileWindshieldRain& pane, float falling) const;

    engine::Ref<engine::SceneObject> _windscreen;
    engine::Ref<MobileWindshieldRain> _rain;
    engine::Ref<MobileWindshieldRain> _sideRain;
    float _timer = 0.0f;
    float _shown = 0.0f; // 0..1, how much of the water one sees; goes when it dries
};

} // namespace weatherfx
