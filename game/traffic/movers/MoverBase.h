#pragma once
// MoverBase: a mover that needs no other base. A class based on it says what happens at the end of a path.

#include "game/traffic/movers/IMover.h"

namespace traffic {

class MoverBase : public engine::Component, public IMover {
    COMPONENT(MoverBase, Component)

public:
    float _maxSpeed = 1.3f; // m/s
    float _radius = 0.3f;   // metres
    FIELDS(_maxSpeed, _radius)

    int GetMoverId() const override { return GetInstanceId(); }
    engine::SceneObject& GetTransform() const override { return GetObject(); }
    float GetMaxSpeed() const override { return _maxSpeed; }
    float GetRadius() const override { return _radius; }

protected:
    virtual void WhenEnabled();
    virtual void WhenDisabled();
};

} // namespace traffic
