/*
 * Checks rays, sweeps and overlap questions, both through Physics against colliders in the world
 * and directly on shapes through Sweep. The world tests place boxes at known distances, so the
 * expected hits follow by subtraction. The shape test compares Sweep with a slow search built on
 * DoOverlap. No test here runs a step, so queries have to see colliders as soon as they are added,
 * moved or disabled.
 */
#include "engine/World.h"
#include "engine/core/Workers.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/ShapeQueries.h"
#include "engine/physics/StaticTile.h"
#include "tests/engine/physics/BoxMesh.h"

#include <gtest/gtest.h>

#include <random>

using namespace engine;

namespace query_tests {

// The size is the full edge length, whereas BoxCast, OverlapBox and IsBoxFree below take half of
// it.
BoxCollider& AddBox(Vector3 position, Vector3 size, int layer = 0) {
    SceneObject& object = SceneObject::Create("Box");
    object.SetPosition(position);
    object.SetLayer(layer);
    auto& box = object.AddComponent<BoxCollider>();
    box.SetBox(Vector3::Zero(), size);
    return box;
}

struct QueryTest : testing::Test {
    QueryTest() { World::Clear(); }
};

TEST_F(QueryTest, RaysFindTheNearestFrontThatTheFilterLetsThrough) {
    BoxCollider& inside = AddBox({0, 0, 0}, {2, 2, 2});
    BoxCollider& trigger = AddBox({0, 0, 4}, {1, 1, 1});
    trigger.SetTrigger(true);
    BoxCollider& wall = AddBox({0, 0, 8}, {4, 4, 1}, 17);
    BoxCollider& far = AddBox({0, 0, 20}, {4, 4, 1});
    const Ray ray{Vector3::Zero(), Vector3::Forward()};

    Hit hit;
    ASSERT_TRUE(Physics::Raycast(ray, 100, hit)); // not the box that it starts in
    EXPECT_EQ(hit.collider, &wall);
    EXPECT_FLOAT_EQ(hit.distance, 7.5f);
    EXPECT_EQ(hit.point, (Vector3{0, 0, 7.5f}));
    EXPECT_EQ(hit.normal, Vector3::Back());
    // The wall's front is at 8 - 0.5 = 7.5 m, just out of reach.
    EXPECT_FALSE(Physics::Raycast(ray, 7.4f, hit));

    ASSERT_TRUE(Physics::Raycast(ray, 100, hit, {.withTriggers = true}));
    EXPECT_EQ(hit.collider, &trigger);
    // The wall is on layer 17, so a mask of layer 0 alone lets the ray through to the far box. An
    // infinite length must work as well.
    ASSERT_TRUE(Physics::Raycast(ray, infinity, hit, {.layers = MaskOf({0})}));
    EXPECT_EQ(hit.collider, &far);
    std::array<Hit, 8> all;
    EXPECT_EQ(Physics::RaycastAll(ray, 100, all), 2u);
    // The result counts the hits that were written, so it cannot exceed the room given, although
    // two boxes lie on the ray.
    EXPECT_EQ(Physics::RaycastAll(ray, 100, std::span(all).first(1)), 1u);

    EXPECT_TRUE(Physics::IsLineBlocked({0, 0, 2}, {0, 0, 9}));
    wall.GetObject().SetPosition({50, 0, 0}); // seen at once
    EXPECT_FALSE(Physics::IsLineBlocked({0, 0, 2}, {0, 0, 9}));
    far.SetEnabled(false);
    EXPECT_FALSE(Physics::Raycast(ray, 100, hit));
    // This ray starts outside the box and would hit it at z = -1, so only the layer can hide it
    // from the default filter.
    inside.GetObject().SetLayer(ignoreRaycastLayer);
    EXPECT_FALSE(Physics::Raycast({{0, 0, -5}, Vector3::Forward()}, 100, hit));
}

// Every kind of shape against a sweep that is looked at in 2,000 small steps.
TEST_F(QueryTest, SweepsMeetShapesWhereSmallStepsFindThem) {
    // The fixed seed repeats the same cases, so a case number in a failure message can be looked
    // at again.
    std::mt19937 random(7);
    const auto between = [&random](float low, float high) {
        return std::uniform_real_distribution<float>(low, high)(random);
    };
    const auto anywhere = [&](float reach) {
        return Vector3{between(-reach, reach), between(-reach, reach), between(-reach, reach)};
    };
    const auto turned = [&](Vector3 position) {
        return Frame::At(position, Quaternion::Euler(between(0, 360), between(0, 360), between(0, 360)));
    };
    const auto mesh = MakeBoxMesh({1.0f, 0.5f, 1.5f});
    const std::vector<StaticBox> boxes = {{{0.5f, 0, 0}, {1, 1, 2}, Quaternion::Euler(0, 30, 0)},
                                          {{-1, 0.5f, 0.5f}, {1, 0.3f, 1}, Quaternion::Identity()}};
    const StaticShapes tile(boxes);

    constexpr int steps = 2000;
    int hits = 0;
    for (int i = 0; i < 600; ++i) {
        const Frame frame = turned(anywhere(1));
        const std::array<Shape, 6> targets = {Shape::Box(frame, {1, 0.3f, 2}),
                                              Shape::Sphere(frame.origin, 1),
                                              {ShapeKind::Capsule, frame, {0.5f, 0.7f, 0.5f}},
                                              {ShapeKind::Hull, frame, {}, mesh->GetHull().get()},
                                              {ShapeKind::Mesh, frame, {}, mesh.get()},
                                              {ShapeKind::Tile, frame, {}, nullptr, &tile}};
        const Shape& target = targets[static_cast<std::size_t>(i) % targets.size()];
        const Vector3 start = anywhere(6);
        // Targets repeat every 6 cases and moving spheres every 4, so spheres meet only the
        // sphere, hull and tile targets, while moving boxes meet all six kinds.
        Shape moving = i % 4 == 3 ? Shape::Sphere(start, 0.4f) : Shape::Box(turned(start), {0.5f, 0.2f, 0.8f});
        // Aims past the middle: a start at x = 6 ends at -3, give or take 2, so that many sweeps
        // cross the target and some miss it.
        const Vector3 way = anywhere(2) - start * 1.5f;
        const std::string which =
            "case " + std::to_string(i) + ", kind " + std::to_string(static_cast<int>(target.kind));

        SweepHit hit;
        const SweepResult result = Sweep(moving, way, target, hit);
        // A start inside the target has no first touch to compare. For a tile the result is left
        // open, so only the other kinds are checked.
        if (DoOverlap(moving, target)) {
            if (target.kind != ShapeKind::Tile) {
                EXPECT_EQ(result, SweepResult::OverlapsAtStart) << which;
            }
            continue;
        }
        float found = infinity;
        // Stops at the first overlapping step, which comes up to one step after the true touch.
        // Infinity means that no step overlapped.
        for (int step = 1; step <= steps && found == infinity; ++step) {
            Shape there = moving;
            there.frame.origin += way * (static_cast<float>(step) / steps);
            found = DoOverlap(there, target) ? static_cast<float>(step) / steps : infinity;
        }
        if (result != SweepResult::Hits) {
            EXPECT_EQ(found, infinity) << which;
            continue;
        }
        ++hits;
        if (found < infinity) { // else it only brushed past, between two steps
            // Shares alone would be too strict for a grazing sweep, where a large difference in
            // share is little depth. Multiplied by the part of the way that goes into the surface,
            // it becomes depth; for 8 m head-on, one step is 4 mm.
            EXPECT_LT(std::abs(hit.share - found) * -Dot(way, hit.normal), 0.008f) << which; // metres into it
        }
        EXPECT_LE(Dot(hit.normal, way), 0.0f) << which;
        // With the shape moved to the touch, the reported point has to lie on both surfaces,
        // within 15 mm.
        moving.frame.origin += way * hit.share;
        EXPECT_LT(Distance(moving.GetClosestPoint(hit.point), hit.point), 0.015f) << which;
        EXPECT_LT(Distance(target.GetClosestPoint(hit.point), hit.point), 0.015f) << which;
    }
    // Guards against a test that passes because hardly any sweep hits.
    EXPECT_GT(hits, 150);
}

TEST_F(QueryTest, CastsSkipWhatTheyStartInAndSeeTheRest) {
    Body& own = AddBox({0, 1, 0}, {2, 2, 6}).GetObject().AddComponent<Body>();
    BoxCollider& touched = AddBox({0, 1, 4}, {2, 2, 4});
    BoxCollider& ahead = AddBox({0.5f, 1, 20}, {2, 2, 4});
    Hit hit;
    ASSERT_TRUE(Physics::BoxCast({0, 1, 0}, {1, 1, 3}, Quaternion::Identity(), Vector3::Forward(), 50, hit));
    EXPECT_EQ(hit.collider, &ahead);
    // The cast box has its front at z = 3 and the box ahead begins at 18. The own box and the
    // touched one overlap the start and are passed over.
    EXPECT_NEAR(hit.distance, 15.0f, 1e-4f);
    EXPECT_NEAR(hit.point.z, 18.0f, 1e-3f);

    std::array<Ref<Collider>, 4> found;
    EXPECT_EQ(Physics::OverlapBox({0, 1, 0}, {1, 1, 3}, Quaternion::Identity(), found), 2u);
    EXPECT_EQ(Physics::OverlapBox({0, 1, 0}, {1, 1, 3}, Quaternion::Identity(), found, {.ignored = &own}), 1u);
    // With the own body ignored, the first entry is the touched box. Only entries below the
    // returned count belong to the last call.
    EXPECT_EQ(found[0], &touched);
    EXPECT_TRUE(Physics::IsBoxFree({0, 1, 12}, {1, 1, 2}, Quaternion::Identity()));
    // The sphere reaches back to z = 5.5, and the touched box ends at 6.
    EXPECT_EQ(Physics::OverlapSphere({0, 1, 7}, 1.5f, found), 1u);
    for (const float distance : {50.0f, infinity}) {
        ASSERT_TRUE(Physics::SphereCast({0, 1, 12}, 0.5f, Vector3::Forward(), distance, hit));
        // The sphere's front starts at 12.5, so 5.5 m remain to 18, with a finite length and with
        // an infinite one.
        EXPECT_NEAR(hit.distance, 5.5f, 1e-3f);
    }
}

} // namespace query_tests
