#pragma once
// ThinnedGrass: tufts of a tile that stands already. Some of them go when the player chooses a lower quality, and come
// back with a higher one; what a tile never got because it was dressed in a low quality comes with the next tile.

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace foundation {
struct SettingsSaveData;
}

namespace world {

class ThinnedGrass : public engine::Component {
    COMPONENT(ThinnedGrass, Component)

public:
    float density = 1.0f; // with which they were planted
    std::vector<engine::Ref<engine::SceneObject>> tufts;
    FIELDS(density, tufts)

private:
    void WhenEnabled();
    void WhenDisabled();
    void HandleSettings(const foundation::SettingsSaveData& settings);

    float _shown = 1.0f; // share of the tufts
};

} // namespace world
