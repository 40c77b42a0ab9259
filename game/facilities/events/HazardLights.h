#pragma once
// HazardLights: lamps that blink together, as those of a vehicle that has broken down.

#include "engine/render/MeshRenderer.h"

namespace facilities {

class HazardLights : public engine::Component {
    COMPONENT(HazardLights, Component)

public:
    std::vector<engine::Ref<engine::MeshRenderer>> _lamps;
    float _period = 0.8f; // seconds; they are on for the first half
    FIELDS(_lamps, _period)

private:
    void EachFrame();

    float _time = 0.0f; // seconds into the period
    bool _on = true;
};

} // namespace facilities
