#pragma once
// VehicleCollisionHandler: hands on what the body of a bus touches. Sits on the object of the body.

#include "engine/core/Event.h"
#include "engine/physics/Body.h"

namespace vehicle {

// N s, without what a rail throws the bus back with.
float GetImpact(const engine::Contact& collision);

class VehicleCollisionHandler : public engine::Component {
    COMPONENT(VehicleCollisionHandler, Component)

public:
    engine::Event<engine::Collider&> OnTriggerEnterHandler; // the other collider
    engine::Event<engine::Collider&> OnTriggerExitHandler;
    engine::Event<const engine::Contact&> OnCollisionEnterHandler;
    engine::Event<const engine::Contact&> OnCollisionStayHandler;
    engine::Event<const engine::Contact&> OnCollisionExitHandler;

private:
    void WhenTriggerEntered(engine::Collider& other) { OnTriggerEnterHandler.Raise(other); }
    void WhenTriggerLeft(engine::Collider& other) { OnTriggerExitHandler.Raise(other); }
    void WhenTouched(const engine::Contact& contact) { OnCollisionEnterHandler.Raise(contact); }
    void WhileTouching(const engine::Contact& contact) { OnCollisionStayHandler.Raise(contact); }
    void WhenTouchEnded(const engine::Contact& contact) { OnCollisionExitHandler.Raise(contact); }
};

} // namespace vehicle
