#include "game/vehicle/collisions/CollisionFaultResolver.h"

using engine::Vector3;

namespace vehicle {

static Vector3 GetVelocity(const engine::Ref<engine::Body>& body) {
    return body ? body->GetVelocity() : Vector3::Zero();
}

bool CollisionFaultResolver::IsPlayerAtFault(const engine::Contact& collision, const engine::SceneObject& player,
                                             const engine::Ref<engine::Body>& playerRigidbody) {
    if (collision.points.empty()) {
        return false;
    }
    const engine::ContactPoint& first = collision.points.front();
    if (player.InverseTransformPoint(first.point).z <= 0.0f) {
        return false;
    }
    const float closing = -Dot(first.normal, GetVelocity(playerRigidbody)); // the normal points towards the bus
    return closing > Dot(first.normal, GetVelocity(collision.otherBody));
}

} // namespace vehicle
