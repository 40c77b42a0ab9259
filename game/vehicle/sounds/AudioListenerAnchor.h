#pragma once
// AudioListenerAnchor: the game is heard from the bus, whatever the camera shows.

#include "game/foundation/updates/IManagedUpdatable.h"

#include "engine/scene/Component.h"

namespace vehicle {

class AudioListenerAnchor : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(AudioListenerAnchor, Component)

public:
    // Once for each ride. The camera loses its own ears.
    static void Install(engine::Ref<engine::SceneObject> camera, engine::Ref<engine::SceneObject> bus);

    foundation::UpdateMode GetUpdateMode() const override { return foundation::UpdateMode::LateUpdate; }
    int GetUpdateOrder() const override { return 100; }
    void ManagedUpdate(float deltaTime) override;

private:
    void WhenEnabled();
    void WhenDisabled();

    static constexpr float EarHeight = 1.5f; // metres above the bus's origin
    static inline engine::Ref<AudioListenerAnchor> _instance;
    engine::Ref<engine::SceneObject> _bus;
    engine::Ref<engine::SceneObject> _camera;
};

} // namespace vehicle
