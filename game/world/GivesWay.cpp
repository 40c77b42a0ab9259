#include "game/world/GivesWay.h"

#include "engine/physics/Body.h"

namespace world {

COMPONENT_CODE(GivesWay)

bool GivesWay::IsTrifle(const engine::SceneObject& touched) {
    constexpr float lightest = 20.0f; // kg; barriers weigh more
    const auto light = touched.GetComponentInParents<GivesWay>();
    return light && light->mass < lightest;
}

void GivesWay::WhenTouched(const engine::Contact& contact) {
    if (!contact.otherBody || contact.otherBody->IsKinematic() || GetComponent<engine::Body>()) {
        return;
    }
    GetObject().AddComponent<engine::Body>().mass = mass;
    // Until now it stood like a wall. The vehicle drives on as before, and the next step pushes them apart.
    engine::Vector3 place; // where it was hit, as each point counts by its force
    float force = 0.0f;
    for (const engine::ContactPoint& touch : contact.points) {
        place += touch.point * touch.impulse;
        force += touch.impulse;
    }
    if (force > 0.0f) {
        engine::Body& vehicle = *contact.otherBody;
        const engine::Vector3 arm = place / force - vehicle.GetWorldCenterOfMass();
        vehicle.SetVelocity(contact.relativeVelocity);
        vehicle.AddTorque(Cross(arm, contact.impulse), engine::ForceMode::Impulse);
    }
}

} // namespace world
