/*
 * Works out a body's box from its colliders, and the id it shares with whatever tows it.
 */
#include "game/ai_vehicles/physics/BodyMeasure.h"

#include "engine/physics/Body.h"
#include "engine/physics/Shape.h"
#include "engine/scene/SceneObject.h"

namespace ai_vehicles {

engine::Bounds MeasureBody(const engine::Body& body) {
    engine::Bounds bounds;
    bool isFirst = true;
    for (const auto& collider : body.GetObject().GetComponentsInChildren<engine::Collider>(true)) {
        // Colliders of another body further down, such as a trailer, are left to that body.
        if (collider->IsTrigger() || collider->GetComponentInParents<engine::Body>(true).Get() != &body) {
            continue;
        }
        const engine::Bounds box = collider->GetShapeSeenFrom(body.GetObject()).GetBounds();
        // Starting from the empty bounds would draw the origin into the box.
        if (isFirst) {
            bounds = box;
        }
        bounds.Encapsulate(box);
        isFirst = false;
    }
    return bounds;
}

VehicleId FindVehicleId(const engine::Body& body) {
    const engine::SceneObject* parent = body.GetObject().GetParent();
    // Only the direct parent is looked at, so a trailer must hang right below its vehicle.
    const engine::Ref<engine::Body> towing = parent ? parent->GetComponent<engine::Body>() : nullptr;
    return VehicleId{(towing ? *towing : body).GetInstanceId()};
}

} // namespace ai_vehicles
