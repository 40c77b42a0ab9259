/*
 * Takes most of the rebound out of the first touch with something on the Environment layer.
 */
#include "game/vehicle/walls/CrashStop.h"

#include "game/foundation/Layers.h"

#include <algorithm>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(CrashStop)

void CrashStop::WhenTouched(const Contact& contact) {
    constexpr float rebound = 0.4f; // m/s that is left
    Body& body = *GetComponent<Body>();
    if (body.IsKinematic() || contact.points.empty() ||
        contact.otherObject->GetLayer() != static_cast<int>(foundation::Layer::Environment)) {
        return;
    }
    const Vector3 normal = contact.points.front().normal;
    const float away = Dot(body.GetVelocity(), normal);
    // Leaving at 3 m/s it loses 2.6 and keeps 0.4. Slower or inward movement stays, as does
    // movement along the surface.
    body.SetVelocity(body.GetVelocity() - normal * std::max(away - rebound, 0.0f));
}

} // namespace vehicle
