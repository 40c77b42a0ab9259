#pragma once
// LoopBlink: lamps that blink for as long as they stand, as the amber ones where people cross.

#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/updates/IManagedUpdatable.h"

namespace traffic {

class LoopBlink : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(LoopBlink, Component)

public:
    std::vector<engine::Ref<engine::MeshRenderer>> _lamps; // none are all below its object
    float _onSeconds = 0.5f;
    float _offSeconds = 0.5f;
    bool _randomPhase = true; // so that a row of lamps doesn't blink as one
    float _phase = 0.0f;      // else seconds since they would have gone on
    FIELDS(_lamps, _onSeconds, _offSeconds, _randomPhase, _phase)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();
    void ManagedUpdate(float deltaTime) override;
    void Apply(bool on);

    float _time = 0.0f; // seconds since they went on
    bool _on = true;
};

} // namespace traffic
