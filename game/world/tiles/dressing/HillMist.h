#pragma once
// HillMist: clouds hang in the mountains: the higher the camera is on the tile, the thicker is the air.

#include "engine/scene/SceneObject.h"

namespace world {

class HillMist : public engine::Component {
    COMPONENT(HillMist, Component)

public:
    float height = 50.0f; // metres above the tile's edges where it is thickest
    FIELDS(height)

private:
    void EachFrame();
    void WhenDisabled();

    bool _isAround = false;
};

} // namespace world
