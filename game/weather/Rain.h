#pragma once
// Rain: drops, or flakes, that fall round the camera. It stays dry in the bus and below roofs.
//
//   Rain& rain = Rain::Add(scene);
//   rain.KeepDry(bus, inside);

#include "engine/maths/Shapes.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

#include <memory>

namespace sky {
class PrecipitationDriver;
}

namespace weather {

class Rain : public engine::Component {
    COMPONENT(Rain, Component)

public:
    static Rain& Add(engine::SceneObject& parent);

    void KeepDry(engine::SceneObject& bus, const engine::Bounds& inside); // in the bus's own space

private:
    void WhenDisabled();
    void EachLateFrame();
    void ShowShelter(engine::Vector3 eye) const;
    static void ShowRoofs(engine::Vector3 eye);
    void ShowDrops(const sky::PrecipitationDriver& weather);

    std::shared_ptr<engine::Material> _drops;
    engine::Ref<engine::MeshRenderer> _renderer;
    int _shownBudget = -1;
    engine::Ref<engine::SceneObject> _bus;
    engine::Bounds _inside;
};

} // namespace weather
