#pragma once
// TrafficView: shows over each AI vehicle nearby what its driver thinks: speed, why he brakes, what he is about to do,
// and a line along his route. For developers: traffic.view on the console.

#include "engine/scene/Component.h"
#include "engine/ui/WorldLabel.h"

#include <vector>

namespace ai_vehicles {

class VehicleContext;

class TrafficView : public engine::Component {
    COMPONENT(TrafficView, Component)

public:
    float reach = 150.0f; // metres from the camera

    FIELDS(reach)

private:
    void EachLateFrame();
    engine::WorldLabel& GetLabel(std::size_t index);

    std::vector<engine::Ref<engine::WorldLabel>> _labels;
};

} // namespace ai_vehicles
