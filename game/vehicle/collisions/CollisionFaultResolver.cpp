#include "game/vehicle/collisions/CollisionFaultResolver.h"

#include <cmath>

using engine::Vector3;

namespace vehicle {

static Vector3 GetVelocity(const engine::Ref<engine::Body>& body) {
    return body ? body->GetVelocity() : Vector3::Zero();
}

// Somebody who drives the same way comes over from beside the bus.
static bool CutsIn(const engine::Body& other, const engine::SceneObject& player) {
    constexpr float sameWay = 0.8f; // cosine
    constexpr float slowest = 0.4f; // m/s to the side
    const float side = player.InverseTransformPoint(other.GetObject().GetPosition()).x;
    const float aside = Dot(other.GetVelocity(), player.GetRight());
    return Dot(other.GetObject().GetForward(), player.GetForward()) > sameWay && aside * side < 0.0f &&
           std::abs(aside) > slowest;
}

// Side against side with somebody who comes along, while the bus drives straight on: on narrow bridges lorries are as
// wide as their lane.
static bool BrushesBy(const engine::ContactPoint& touch, const engine::Body& other, const engine::SceneObject& player,
                      Vector3 playerVelocity) {
    constexpr float otherWay = -0.95f; // cosine
    constexpr float sideways = 0.9f;
    constexpr float straight = 0.5f; // m/s to the side, as he sees it
    return Dot(other.GetObject().GetForward(), player.GetForward()) < otherWay &&
           std::abs(Dot(touch.normal, player.GetRight())) > sideways &&
           std::abs(Dot(playerVelocity, other.GetObject().GetRight())) < straight;
}

// He hardly rolls any more when somebody who drives scrapes along his bus. A crash, which may halt him, too, changes
// how fast the two are.
static bool HasAlmostHalted(const engine::Contact& collision, Vector3 playerVelocity) {
    constexpr float crawling = 1.2f; // m/s
    constexpr float grazing = 1.0f;
    const Vector3 other = collision.otherBody->GetVelocity();
    return playerVelocity.Length() < crawling && other.Length() > crawling &&
           Distance(other - playerVelocity, collision.relativeVelocity) < grazing;
}

bool CollisionFaultResolver::IsPlayerAtFault(const engine::Contact& collision, const engine::SceneObject& player,
                                             const engine::Ref<engine::Body>& playerRigidbody) {
    if (collision.points.empty()) {
        return false;
    }
    const engine::ContactPoint& first = collision.points.front();
    if (player.InverseTransformPoint(first.point).z <= 0.0f ||
        (collision.otherBody &&
         (CutsIn(*collision.otherBody, player) || HasAlmostHalted(collision, GetVelocity(playerRigidbody)) ||
          BrushesBy(first, *collision.otherBody, player, GetVelocity(playerRigidbody))))) {
        return false;
    }
    const float closing = -Dot(first.normal, GetVelocity(playerRigidbody)); // the normal points towards the bus
    return closing > Dot(first.normal, GetVelocity(collision.otherBody));
}

} // namespace vehicle
