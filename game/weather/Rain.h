#pragma once
// Rain: drops that fall round the camera, and how they sound. It stays dry in the bus and below roofs.
//
//   Rain& rain = Rain::Add(scene);
//   rain.SetAmount(0.5f);
//   rain.KeepDry(bus, inside);

#include "engine/audio/AudioSource.h"
#include "engine/maths/Shapes.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"

#include <memory>

namespace weather {

class Rain : public engine::Component {
    COMPONENT(Rain, Component)

public:
    static void RegisterSound();
    static Rain& Add(engine::SceneObject& parent);

    void SetAmount(float amount);                                         // 0 is none, 1 a storm
    void KeepDry(engine::SceneObject& bus, const engine::Bounds& inside); // in the bus's own space

private:
    void EachLateFrame();
    static void ShowRoofs(engine::Vector3 eye);

    std::shared_ptr<engine::Material> _drops;
    engine::Ref<engine::AudioSource> _sound;
    engine::Ref<engine::SceneObject> _bus;
    engine::Bounds _inside;
};

} // namespace weather
