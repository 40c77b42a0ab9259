/*
 * Works out the centre of mass and the inertia for 1 kg of a body from its convex colliders, as if
 * all had the same density. CollectParts picks the colliders and MeasurePart gives each a centre,
 * volume and inertia about the object's axes; MeasureMass then weights them by volume. A centre
 * given by the caller replaces the computed one, and the inertia is taken about it.
 */
#include "engine/physics/MassProperties.h"

#include <algorithm>
#include <vector>

namespace engine {

namespace {

struct Part {
    Vector3 center;
    float volume;
    Vector3 inertia; // for 1 kg, about the object's axes
};

// Hulls count as the boxes around them.
Part MeasurePart(const Shape& shape) {
    Vector3 half = shape.half;
    Vector3 center = shape.frame.origin;
    float volume = 8.0f * half.x * half.y * half.z;
    Vector3 own; // about its own axes
    if (shape.kind == ShapeKind::Sphere) {
        volume = 4.0f / 3.0f * pi * half.x * half.x * half.x;
        own = Vector3::One() * (0.4f * half.x * half.x);
    } else {
        if (shape.kind == ShapeKind::Capsule) {
            // From here half.y includes the round cap. With radius 1 and a straight half of 2 it
            // is 3, and the length below is 6 - 2/3, the same as 4 for the cylinder plus 4/3 for
            // the caps. The inertia is that of the surrounding box.
            half = {half.x, half.y + half.x, half.x};
            volume = pi * half.x * half.x * (2.0f * half.y - 2.0f / 3.0f * half.x);
        } else if (shape.kind == ShapeKind::Hull) {
            const Bounds bounds = shape.GetBounds();
            half = bounds.extents;
            center = bounds.center;
            volume = 8.0f * half.x * half.y * half.z;
        }
        const Vector3 square = half * half;
        own = Vector3{square.y + square.z, square.x + square.z, square.x + square.y} * (1.0f / 3.0f);
    }
    if (shape.kind == ShapeKind::Hull) { // its bounds are along the object's axes already
        return {center, volume, own};
    }
    // What a turned part resists about the object's axes.
    const auto about = [&](Vector3 axis) { return Dot(own, axis * axis); };
    // Takes one component of all three axes at a time. A quarter turn about z swaps the first two
    // values: (1, 2, 3) becomes (2, 1, 3).
    const Frame& frame = shape.frame;
    return {center,
            volume,
            {about({frame.right.x, frame.up.x, frame.forward.x}), about({frame.right.y, frame.up.y, frame.forward.y}),
             about({frame.right.z, frame.up.z, frame.forward.z})}};
}

std::vector<Part> CollectParts(const Body& body) {
    std::vector<Part> parts;
    const SceneObject& object = body.GetObject();
    const bool isOff = !body.IsActiveAndEnabled();
    for (const Ref<Collider>& collider : object.GetComponentsInChildren<Collider>(isOff)) {
        // Colliders below a nested body belong to that one and must not count here too.
        const Ref<Body> owner = isOff ? collider->GetComponentInParents<Body>(true) : collider->GetBody();
        if (collider->IsTrigger() || !collider->IsEnabled() || owner.Get() != &body) {
            continue;
        }
        const Shape shape = collider->GetShapeSeenFrom(object);
        if (shape.IsConvex()) {
            parts.push_back(MeasurePart(shape));
        }
    }
    return parts;
}

} // namespace

MassProperties MeasureMass(const Body& body, const Vector3* center) {
    const std::vector<Part> parts = CollectParts(body);
    float volume = 0.0f;
    Vector3 weighted;
    for (const Part& part : parts) {
        volume += part.volume;
        weighted += part.center * part.volume;
    }
    MassProperties measured;
    // Without volume there is nothing to divide by, so the inertia keeps its default.
    if (!(volume > 0.0f)) {
        measured.center = center ? *center : Vector3::Zero();
        return measured;
    }
    measured.center = center ? *center : weighted / volume;
    measured.inertia = Vector3::Zero();
    for (const Part& part : parts) {
        const Vector3 way = part.center - measured.center;
        const Vector3 square = way * way;
        const Vector3 offset{square.y + square.z, square.x + square.z, square.x + square.y};
        // Moves each part's inertia from its own centre to the common one. Two equal parts at x =
        // 2 and x = -2 add (0, 4, 4) together.
        measured.inertia += (part.inertia + offset) * (part.volume / volume);
    }
    return measured;
}

} // namespace engine
