#pragma once
// StreetLamps: the lamps of a tile. A StreetLightManager lets them shine.

#include "engine/scene/Component.h"
#include "game/world/tiles/TilePlan.h"

#include <vector>

namespace world {

struct StreetLamp {
    engine::Vector3 position; // of its head, in the tile's frame
    float intensity = 0.0f;
    float range = 0.0f;  // metres
    float height = 6.6f; // above its ground
    engine::Vector3 arm; // to one of two heads, when there are two
    bool glows = false;  // in the air, as those do that hang free
    RECORD(StreetLamp, position, intensity, range, height, arm, glows)
};

class StreetLightReference : public engine::Component {
    COMPONENT(StreetLightReference, Component)

public:
    std::vector<StreetLamp> lamps;
    FIELDS(lamps)

    static const std::vector<engine::Ref<StreetLightReference>>& GetAll(); // of all tiles that are there
    static int GetVersion();                                               // another one when a tile has come or gone

private:
    void WhenEnabled();
    void WhenDisabled();
};

void AddStreetLamps(engine::SceneObject& tile, const TilePlan& plan);

} // namespace world
