#pragma once
// How the mass of a body lies in its solid colliders, all being of one density.

#include "engine/physics/Body.h"

namespace engine {

struct MassProperties {
    Vector3 center;                   // in the object's space, metres
    Vector3 inertia = Vector3::One(); // about the object's axes through the centre, for 1 kg
};

// `center` is taken as given when it isn't null.
MassProperties MeasureMass(const Body& body, const Vector3* center);

} // namespace engine
