#pragma once
// StreetLamps: the lamps of a tile. From afar one sees the light that they throw on the road, which was worked out
// before the ride; near the camera a StreetLightActivator lends them real light.

#include "engine/scene/Component.h"
#include "game/world/tiles/TilePlan.h"

#include <vector>

namespace world {

struct StreetLamp {
    engine::Vector3 position; // of its head, in the tile's frame
    float intensity = 0.0f;
    float range = 0.0f; // metres
    RECORD(StreetLamp, position, intensity, range)
};

class StreetLightReference : public engine::Component {
    COMPONENT(StreetLightReference, Component)

public:
    std::vector<StreetLamp> lamps;
    engine::Ref<engine::SceneObject> streetLightParent; // above the light on the road, which is off by day
    FIELDS(lamps, streetLightParent)

    static const std::vector<engine::Ref<StreetLightReference>>& GetAll(); // of all tiles that are there

private:
    void WhenEnabled();
    void WhenDisabled();
};

void AddStreetLamps(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
