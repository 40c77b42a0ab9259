#pragma once
// StreetLightActivator: lends real light to the street lamps around the camera while it is dark. One for each scene in
// which tiles lie.

#include "engine/render/Light.h"
#include "engine/scene/Component.h"

#include <vector>

namespace world {

class StreetLightActivator : public engine::Component {
    COMPONENT(StreetLightActivator, Component)

private:
    void EachLateFrame();
    void SetLit(bool isLit);
    void LendLight(float night);

    std::vector<engine::Ref<engine::Light>> _lights;
};

} // namespace world
