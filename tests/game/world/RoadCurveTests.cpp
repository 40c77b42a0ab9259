/*
 * Checks a road curve laid through a few knots. At turns a distance along the road into a point,
 * and Find turns a position back into distance and offset, so the tests play one against the
 * other.
 */
#include "game/world/builders/RoadCurve.h"

#include <gtest/gtest.h>

namespace world {
namespace {

using engine::Vector3;

// A position and a width for each knot; the road bends, climbs, dips and widens from 8 to 12.
const RoadKnot knots[] = {{{0, 0, 0}, 8}, {{10, 2, 100}, 8}, {{90, 4, 160}, 12}, {{200, 3, 150}, 12}};

TEST(RoadCurve, RunsThroughItsKnotsAtAnEvenPace) {
    const RoadCurve curve(knots);
    for (const RoadKnot& knot : knots) {
        const RoadCurve::Place place = curve.Find(knot.position);
        EXPECT_LT(engine::Distance(curve.At(place.distance).position, knot.position), 0.1f);
        EXPECT_NEAR(curve.At(place.distance).width, knot.width, 0.05f);
    }
    Vector3 before = curve.At(0).position;
    Vector3 forward = curve.At(0).forward;
    for (float distance = 1; distance <= curve.GetLength(); distance += 1) {
        const RoadPoint point = curve.At(distance);
        // Equal steps in distance must be equal steps in space, even where knots lie unevenly.
        EXPECT_NEAR(engine::Distance(before, point.position), 1.0f, 0.01f);
        EXPECT_LT(engine::Angle(forward, point.forward), 2.0f) << "a kink after " << distance << " m";
        before = point.position;
        forward = point.forward;
    }
}

TEST(RoadCurve, FindsWhereAPlaceLiesBesideTheRoad) {
    const RoadCurve curve(knots);
    const float ends[] = {-20.0f, curve.GetLength() + 20.0f}; // where it runs straight on
    for (float distance : {ends[0], 0.0f, 57.3f, 140.0f, 233.8f, ends[1]}) {
        for (float across : {-12.0f, -1.5f, 0.0f, 9.0f}) {
            // Offsets stay moderate: far out on the inside of a bend, another stretch could be
            // nearer.
            const RoadCurve::Place place = curve.Find(curve.At(distance).Beside(across));
            EXPECT_NEAR(place.distance, distance, 0.15f);
            EXPECT_NEAR(place.across, across, 0.05f);
        }
    }
}

} // namespace
} // namespace world
