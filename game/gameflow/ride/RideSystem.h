#pragma once
// RideSystem: one of the systems of the ride controller, as a component beside it.

#include "engine/scene/Component.h"

namespace gameflow {

class GameManager;

class RideSystem : public engine::Component {
    COMPONENT(RideSystem, Component)
    friend class GameManager;

public:
    GameManager& GetRide() const { return *_ride; }

protected:
    // The controller was enabled: listen to others. Their objects stand, but may not have woken yet.
    virtual void Bind() {}
    virtual void Unbind() {}
    virtual void Tick() {} // each frame

private:
    engine::Ref<GameManager> _ride;
};

} // namespace gameflow
