#pragma once
// CollisionFaultResolver: says whether the player ran into something, or it into him.

#include "engine/physics/Body.h"

namespace vehicle {

struct CollisionFaultResolver {
    // At fault is whose bus closes in on the other faster than the other on it, and hits it with its front half. Nobody
    // can help it when another one changes into his lane, or drives along a bus that has almost halted.
    // `playerRigidbody` may be none; the bus then counts as standing.
    static bool IsPlayerAtFault(const engine::Contact& collision, const engine::SceneObject& player,
                                const engine::Ref<engine::Body>& playerRigidbody);
};

} // namespace vehicle
