#include "game/world/GivesWay.h"

#include "engine/physics/Body.h"

namespace world {

COMPONENT_CODE(GivesWay)

void GivesWay::WhenTouched(const engine::Contact& contact) {
    if (!contact.otherBody || contact.otherBody->IsKinematic() || GetComponent<engine::Body>()) {
        return;
    }
    GetObject().AddComponent<engine::Body>().mass = mass;
    // Until now it stood like a wall. The vehicle gets back what that took, and the next step pushes them apart.
    if (!contact.points.empty()) {
        contact.otherBody->AddForceAt(contact.impulse, contact.points.front().point, engine::ForceMode::Impulse);
    }
}

} // namespace world
