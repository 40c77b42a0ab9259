#pragma once
// HudSpriteLoader: draws the wheel and the pedals that fingers drive with as those of the bus: a town's bus has thick
// rubber, a coach leather with a ring of brass, a sleeper polished wood. In the transparent set only their edges show.

#include "engine/ui/Image.h"

#include <vector>

namespace world {
struct BusDesign;
}

namespace vehicle {

// One kind of cab.
struct HUDSpriteReferences {
    engine::Color rim;
    engine::Color trim;        // along the inner edge of the rim, and around the pedals
    float rimWidth;            // units of the canvas
    std::vector<float> spokes; // degrees, clockwise from the top
    float spokeWidth;
    int ridges; // side by side on a pedal
};

class HudSpriteLoader : public engine::Component {
    COMPONENT(HudSpriteLoader, Component)

public:
    engine::Ref<engine::Image> _steeringWheelImage;
    engine::Ref<engine::Image> _acceleratorImage;
    engine::Ref<engine::Image> _brakeImage;
    FIELDS(_steeringWheelImage, _acceleratorImage, _brakeImage)

    void Init(const world::BusDesign& bus); // until then it is a town's
    void UpdateSprites(bool isTransparent);

private:
    void Draw();
    void DrawWheel() const;
    void DrawPedal(engine::Image& plate, engine::Color color) const;

    const HUDSpriteReferences* _spriteReferences = nullptr;
    bool _isTransparent = false;
};

} // namespace vehicle
