#pragma once
// WindscreenDrops: rain on the windscreen of a bus. It gathers until a wiper passes, and drops turn what lies behind
// them upside down.
//
//   WindscreenDrops& drops = WindscreenDrops::Attach(bus);
//   drops.SetRain(0.5f);

#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"

#include <array>
#include <memory>

namespace weather {

class WindscreenDrops : public engine::Component {
    COMPONENT(WindscreenDrops, Component)

public:
    // The bus's glass is wet from the start: nobody sees the first drops of a rain that was there before him.
    static WindscreenDrops& Attach(engine::SceneObject& bus);

    void SetRain(float amount); // 0 dries the glass, 1 is a storm

    // Seconds of a storm that fell since a blade passed; `turn` is 0 where blades stand upright, 1 where they rest.
    float GetRainSinceWiped(float turn) const;

private:
    static constexpr int steps = 64; // of a blade's way

    void EachLateFrame();
    void Wipe();

    std::shared_ptr<engine::Material> _glass;
    engine::Ref<engine::SceneObject> _wiper; // both move alike
    std::array<float, steps> _sinceWiped{};
    float _turn = 1.0f;
    float _rain = 0.0f;
};

} // namespace weather
