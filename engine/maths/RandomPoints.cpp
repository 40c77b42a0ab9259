/*
 * Turns uniform random numbers into points spread evenly over a disc, a sphere's surface and a
 * ball.
 */
#include "engine/maths/RandomPoints.h"

#include <cmath>

namespace engine {

Vector2 InsideUnitCircle(Random& random) {
    const float angle = random.Range(0.0f, 2.0f * pi);
    // Area grows with the square of the radius; without the root, points would crowd the middle.
    return Vector2{std::cos(angle), std::sin(angle)} * std::sqrt(random.Value());
}

Vector3 OnUnitSphere(Random& random) {
    // Slices of a sphere with equal height have equal surface, so a uniform z spreads evenly.
    const float z = random.Range(-1.0f, 1.0f);
    const float angle = random.Range(0.0f, 2.0f * pi);
    const float radius = std::sqrt(std::fmax(0.0f, 1.0f - z * z));
    return {radius * std::cos(angle), radius * std::sin(angle), z};
}

// Volume grows with the cube of the radius, hence the cube root.
Vector3 InsideUnitSphere(Random& random) { return OnUnitSphere(random) * std::cbrt(random.Value()); }

} // namespace engine
