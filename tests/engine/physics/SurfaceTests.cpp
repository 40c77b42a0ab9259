/*
 * Checks how bodies behave on surfaces made of triangles or of many boxes: sliding, friction,
 * bouncing, resting, and coming out when stuck. AddRoad or a mesh made in the test gives the
 * ground, AddCrate the body on it, and StepPhysics runs the world between readings of pose and
 * velocity. The Counter records how often a contact begins. The last test moves crates and asks
 * queries from many threads without running a step. Expected values come from simple mechanics
 * with a step of 0.02 s.
 */
#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/StaticTile.h"
#include "tests/engine/physics/BoxMesh.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace surface_tests {

// Flat, of squares that are cut across.
std::shared_ptr<const TriangleMesh> MakeRoad(int side, float square) {
    std::vector<Vector3> vertices;
    std::vector<std::uint32_t> indices;
    // A line of squares has one more vertex than squares: 60 squares need 61.
    const auto row = static_cast<std::uint32_t>(side + 1);
    for (int z = 0; z <= side; ++z) {
        for (int x = 0; x <= side; ++x) {
            // The road is centred in x for an even number of squares but starts at z = 0, so 60
            // squares of 2 m cover x from -60 to 60 and z from 0 to 120.
            vertices.push_back({static_cast<float>(x - side / 2) * square, 0, static_cast<float>(z) * square});
        }
    }
    for (std::uint32_t z = 0; z + 1 < row; ++z) {
        for (std::uint32_t x = 0; x + 1 < row; ++x) {
            const std::uint32_t a = z * row + x;
            // Both triangles run clockwise seen from above, so they face up. With rows of 61 the
            // first square gives 0, 61, 1 and 1, 61, 62, which share the edge from 1 to 61.
            indices.insert(indices.end(), {a, a + row, a + 1, a + 1, a + row, a + row + 1});
        }
    }
    return CookTriangles(vertices, indices);
}

void AddRoad(Quaternion rotation = Quaternion::Identity()) {
    SceneObject& road = SceneObject::Create("Road");
    road.SetRotation(rotation);
    road.AddComponent<MeshCollider>().SetMesh(MakeRoad(60, 2));
}

Body& AddCrate(Vector3 position, Vector3 size) {
    SceneObject& object = SceneObject::Create("Crate");
    object.SetPosition(position);
    object.AddComponent<BoxCollider>().SetBox(Vector3::Zero(), size);
    Body& body = object.AddComponent<Body>();
    body.mass = 500.0f;
    return body;
}

void StepPhysics(int steps) {
    for (int i = 0; i < steps; ++i) {
        World::Step(Time::physicsStep);
    }
}

class Counter : public Component {
    COMPONENT(Counter, Component)

public:
    int touches = 0;

private:
    void WhenTouched(const Contact&) { ++touches; }
};
COMPONENT_CODE(Counter)

struct SurfaceTest : testing::Test {
    SurfaceTest() { World::Clear(); }
};

TEST_F(SurfaceTest, ThingsSlideOverARoadWithoutCatching) {
    AddRoad();
    Body& box = AddCrate({-5, 0.5f, 1}, {2, 1, 3});
    Body& hull = AddCrate({5, 0.5f, 1}, {2, 1, 3});
    // Without this the box would carry the body, and the mesh below it would not be tested.
    hull.GetComponent<BoxCollider>()->SetEnabled(false);
    hull.GetObject().AddComponent<MeshCollider>().SetMesh(CookTriangles(
        {{-1, -0.5f, -1}, {1, -0.5f, -1}, {0, -0.5f, 2}, {0, 0.5f, 0}}, {0, 1, 2, 0, 3, 1, 1, 3, 2, 2, 3, 0}));
    for (Body* body : {&box, &hull}) {
        body->SetVelocity({0, 0, 22});
        float highest = 0.0f;
        float widest = 0.0f;
        const Vector3 start = body->GetObject().GetPosition();
        // In 2 s the body crosses an edge between squares about every 2 m. Both height and side
        // are checked in each step, because a short hop would not show in the last position.
        for (int i = 0; i < 100; ++i) {
            StepPhysics(1);
            const Vector3 way = body->GetObject().GetPosition() - start;
            highest = std::max(highest, std::abs(way.y));
            widest = std::max(widest, std::abs(way.x));
        }
        EXPECT_LT(highest, 0.03f);
        EXPECT_LT(widest, 0.3f);
        // With a friction of 0.6 the way is 22 * 2 - 0.5 * 5.9 * 4 = 32 m, counted from z = 1.
        // Catching on an edge would leave the body short of that.
        EXPECT_GT(body->GetObject().GetPosition().z, 30.0f);
    }
}

TEST_F(SurfaceTest, MaterialsDecideHowFarThingsSlideAndBounce) {
    AddRoad();
    struct Case {
        float friction;
        FrictionCombine combine;
        float expected; // against the road's 0.6
    };
    float x = -20.0f;
    // The expected values combine with the road's 0.6: the average of 0.2 and 0.6 is 0.4, the
    // minimum with 0.05 is 0.05, and 0.5 times 0.6 is 0.3.
    for (const Case& test :
         {Case{0.6f, FrictionCombine::Average, 0.6f}, Case{0.2f, FrictionCombine::Average, 0.4f},
          Case{0.05f, FrictionCombine::Minimum, 0.05f}, Case{0.5f, FrictionCombine::Multiply, 0.3f}}) {
        // Each crate gets a lane of its own, from x = -12 to 12, as the earlier ones may still be
        // sliding while the next is measured.
        Body& crate = AddCrate({x += 8.0f, 0.25f, 10}, {2, 0.5f, 2});
        auto material = std::make_shared<PhysicsMaterial>();
        material->staticFriction = material->dynamicFriction = test.friction;
        material->frictionCombine = test.combine;
        crate.GetComponent<BoxCollider>()->material = material;
        crate.SetVelocity({0, 0, 8});
        StepPhysics(50);
        // After one second the speed has dropped by friction * 9.81, for example from 8 to 4.1 m/s
        // at 0.4.
        EXPECT_NEAR(crate.GetVelocity().z, std::max(0.0f, 8.0f - test.expected * 9.81f), 0.25f) << test.friction;
    }

    Body& ball = AddCrate({0, 5.25f, 40}, Vector3::One() * 0.5f);
    ball.GetComponent<BoxCollider>()->material = std::make_shared<PhysicsMaterial>(
        PhysicsMaterial{.bounciness = 0.5f, .bounceCombine = FrictionCombine::Maximum});
    // A fall of 5 m ends after 1.01 s, near step 51. The rise takes about 25 steps more, so the
    // peak comes within the loop that follows and the first drop is not taken for it.
    StepPhysics(55); // it falls for a second
    float highest = 0.0f;
    for (int i = 0; i < 50; ++i) {
        StepPhysics(1);
        highest = std::max(highest, ball.GetObject().GetPosition().y - 0.25f);
    }
    // Half the speed gives a quarter of the height. The half edge of 0.25 m was taken off above,
    // so this is the height of the underside.
    EXPECT_NEAR(highest, 5.0f / 4.0f, 0.2f);
}

TEST_F(SurfaceTest, ACrateStaysOnASlope) {
    const Quaternion slope = Quaternion::Euler(-20, 0, 0);
    AddRoad(slope);
    Body& crate = AddCrate(slope * Vector3{0, 0.5f, 40}, {2, 1, 2});
    crate.GetObject().SetRotation(slope);
    // Lets the crate settle first, so that the next 10 s measure creeping alone. The slope's
    // tangent, 0.36, is below the friction of 0.6, so it has to hold.
    StepPhysics(50);
    const Vector3 start = crate.GetObject().GetPosition();
    StepPhysics(500);
    EXPECT_LT(Distance(crate.GetObject().GetPosition(), start), 0.01f);
}

TEST_F(SurfaceTest, OneMeshHoldsABoxInItsCorner) {
    // A floor with a kerb across and a wall behind it.
    SceneObject& street = SceneObject::Create("Street");
    const auto addQuad = [](std::vector<Vector3>& vertices, std::vector<std::uint32_t>& indices, Vector3 a, Vector3 b,
                            Vector3 c, Vector3 d) {
        // Taken before the new vertices go in, so the indices point to this quad's own corners.
        // The corners must come clockwise as seen from the side that is to be solid.
        const auto first = static_cast<std::uint32_t>(vertices.size());
        vertices.insert(vertices.end(), {a, b, c, d});
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    };
    std::vector<Vector3> vertices;
    std::vector<std::uint32_t> indices;
    addQuad(vertices, indices, {-20, 0, -20}, {-20, 0, 5}, {20, 0, 5}, {20, 0, -20});
    addQuad(vertices, indices, {20, 5, 5}, {20, 0, 5}, {-20, 0, 5}, {-20, 5, 5});
    addQuad(vertices, indices, {-20, 0.1f, -0.05f}, {-20, 0.1f, 0.05f}, {20, 0.1f, 0.05f}, {20, 0.1f, -0.05f});
    street.AddComponent<MeshCollider>().SetMesh(CookTriangles(vertices, indices));

    // The crate starts 2 cm above the floor and 5 cm before the wall, and the force then drives it
    // into the corner.
    Body& crate = AddCrate({0, 0.52f, 3.95f}, {2, 1, 2});
    auto& counter = crate.GetObject().AddComponent<Counter>();
    for (int i = 0; i < 100; ++i) {
        crate.AddForce({0, 0, 20000});
        StepPhysics(1);
    }
    EXPECT_LT(Distance(crate.GetObject().GetPosition(), {0, 0.5f, 4}), 0.03f);
    // Floor and wall are one collider, so reaching the second surface must not begin another
    // contact.
    EXPECT_EQ(counter.touches, 1);

    Body& plank = AddCrate({0, 0.3f, 0}, {1, 0.2f, 3}); // its corners hang in the air on both sides of the kerb
    // A second shape on the same body, on top of the plank and clear of the kerb.
    plank.GetObject().AddComponent<BoxCollider>().SetBox({0, 0.2f, 0}, {0.2f, 0.2f, 0.2f});
    StepPhysics(5);
    EXPECT_NEAR(plank.GetObject().GetPosition().y, 0.2f, 0.09f);
    StepPhysics(20);
    // On the kerb the plank's centre is at 0.1 + 0.1 = 0.2 m. Had it dropped through to the floor,
    // it would be at 0.1.
    EXPECT_GT(plank.GetObject().GetPosition().y, 0.15f);
}

// The sides of a thin wall must not fling away what comes down on its top.
TEST_F(SurfaceTest, ACrateLandsOnAWallOfTriangles) {
    SceneObject& wall = SceneObject::Create("Wall");
    wall.AddComponent<MeshCollider>().SetMesh(MakeBoxMesh({0.1f, 1, 20}));
    // The wall is 0.2 m thick and its top is at y = 1, so the crate falls 1 m and comes to rest
    // with its centre at 1.5. Being wider than the wall, it hangs over on both sides.
    Body& crate = AddCrate({0, 2.5f, 10}, {2, 1, 2});
    for (int i = 0; i < 100; ++i) {
        StepPhysics(1);
        // Checked in each step, since a sideways kick could have died away by the end.
        EXPECT_LT(std::abs(crate.GetVelocity().x), 0.5f);
    }
    EXPECT_NEAR(crate.GetObject().GetPosition().y, 1.5f, 0.05f);
}

TEST_F(SurfaceTest, WhatIsStuckComesOutAtItsSpeed) {
    AddRoad();
    Body& crate = AddCrate({0, -0.1f, 20}, {2, 1, 2}); // more than half of it is below the road
    crate.maxDepenetrationSpeed = 1.0f;
    StepPhysics(15);
    // At 1 m/s, 0.3 s lift the crate from -0.1 to 0.2 at most; a faster exit would go past the
    // bound.
    EXPECT_LT(crate.GetObject().GetPosition().y, 0.3f);
    StepPhysics(100);
    EXPECT_NEAR(crate.GetObject().GetPosition().y, 0.5f, 0.02f);
    EXPECT_LT(crate.GetVelocity().Length(), 0.05f); // without a jump
}

TEST_F(SurfaceTest, NothingIsPressedThroughTheRoad) {
    AddRoad();
    Body& bus = AddCrate({0, 1.5f, 20}, {2.5f, 3, 11});
    bus.mass = 12000.0f;
    Body& press = AddCrate({0, 4.0f, 20}, {3, 1, 3});
    press.SetKinematic(true);
    for (int i = 0; i < 200; ++i) {
        // The press is kinematic and does not give way. It reaches the bus's top, at 3 m, after 50
        // steps and goes on for about 1.5 m, so it must sink into the bus while the road holds.
        press.GetObject().SetPosition({0, 4.0f - 0.01f * static_cast<float>(i), 20}); // 0.5 m/s, down to 2 m
        StepPhysics(1);
        ASSERT_GT(bus.GetObject().GetPosition().y, 1.46f) << "in step " << i;
    }
    press.GetObject().SetPosition({0, 10, 20});
    // With the press gone, the bus has 2 s to come to rest, and must not be left with speed from
    // the squeeze.
    StepPhysics(100);
    EXPECT_NEAR(bus.GetObject().GetPosition().y, 1.5f, 0.03f);
    EXPECT_LT(bus.GetVelocity().Length(), 0.05f);
}

TEST_F(SurfaceTest, ATileOfManyBoxesComesAndGoesAsOne) {
    // A wall of 200 flush boxes along z, beside a road.
    std::shared_ptr<const StaticShapes> wall;
    // Builds the shapes from within a parallel job. Only the call for item 1 writes to wall, so no
    // lock is needed, and wall is read only after ParallelFor has returned.
    ParallelFor(2, 1, [&](std::size_t first, std::size_t) {
        if (first == 1) {
            std::vector<StaticBox> boxes;
            for (int i = 0; i < 200; ++i) {
                boxes.push_back({{1.5f, 1, static_cast<float>(i)}, {1, 2, 1}, Quaternion::Identity()});
            }
            wall = std::make_shared<StaticShapes>(boxes, MakeRoad(20, 20));
        }
    });
    SceneObject& tile = SceneObject::Create("Tile");
    // The turn takes local z to world x and local x to world -z. So the wall's near face, at local
    // x = 1, stands at world z = -1 and runs from x = 99.5 to 299.5.
    tile.SetPose({100, 0, 0}, Quaternion::Euler(0, 90, 0)); // its forward is the world's right
    tile.AddComponent<StaticTile>().SetShapes(wall);

    Hit hit;
    ASSERT_TRUE(Physics::Raycast({{150, 1, 0}, Vector3::Back()}, 10, hit));
    EXPECT_EQ(hit.collider->GetObject().GetName(), "Tile");
    EXPECT_NEAR(hit.distance, 1.0f, 1e-4f);
    EXPECT_EQ(hit.normal, Vector3::Forward());
    ASSERT_TRUE(Physics::BoxCast({150, 1, 10}, {1, 0.5f, 1}, Quaternion::Identity(), Vector3::Back(), 50, hit));
    // The half size of 1 puts the cast box's rear at z = 9, which leaves 10 m to the face at -1.
    EXPECT_NEAR(hit.distance, 10.0f, 1e-4f);
    EXPECT_NEAR(hit.point.z, -1.0f, 1e-3f);
    EXPECT_NEAR(hit.point.x, 150.0f, 1.0f);

    // The bus's side is 2 cm from the wall and its underside 1 cm above the road. Without gravity
    // it is pressed sideways only, and slides along the seams between the boxes.
    Body& bus = AddCrate({110, 1.01f, 0.02f}, {6, 2, 2});
    auto& counter = bus.GetObject().AddComponent<Counter>();
    bus.usesGravity = false;
    bus.SetVelocity({20, 0, -1});
    StepPhysics(100);
    EXPECT_GT(bus.GetObject().GetPosition().x, 125.0f);
    EXPECT_NEAR(bus.GetObject().GetPosition().z, 0.0f, 0.1f); // along the wall
    EXPECT_LT(Angle(bus.GetObject().GetRotation(), Quaternion::Identity()), 5.0f);
    EXPECT_GT(counter.touches, 10); // each box is a thing of its own

    bus.usesGravity = true;
    tile.DestroyNow();
    StepPhysics(50);
    // Wall and road went with the one tile, so the bus falls freely for a second, nearly 5 m.
    EXPECT_LT(bus.GetObject().GetPosition().y, -3.0f);
    EXPECT_FALSE(Physics::Raycast({{150, 1, 0}, Vector3::Back()}, 10, hit));
}

TEST_F(SurfaceTest, QueriesRunInParallel) {
    AddRoad();
    std::vector<Ref<SceneObject>> crates;
    for (int i = 0; i < 100; ++i) {
        // All the crates wait in one place far below the road until the first round moves them.
        crates.emplace_back(&AddCrate({0, -50, 0}, Vector3::One()).GetObject());
    }
    const auto ask = [](std::size_t i) {
        const auto place = static_cast<float>(i % 1000);
        const Vector3 start{std::sin(place) * 50, 1.5f, 60 + std::cos(place * 1.3f) * 50};
        Hit hit;
        // The two distances add up to one number, with 0 for a miss, so that a single comparison
        // covers the ray and the box cast.
        const float ray = Physics::Raycast({start, Vector3::Down()}, 5, hit) ? hit.distance : 0.0f;
        const bool isHit =
            Physics::BoxCast(start, {1, 1, 1}, Quaternion::Euler(0, place, 0), Vector3::Forward(), 20, hit);
        return ray + (isHit ? hit.distance : 0.0f);
    };
    for (int round = 0; round < 20; ++round) {
        for (std::size_t i = 0; i < crates.size(); ++i) { // seen by whichever thread asks first
            // The places shift by one crate per round: in round 1, crate 0 stands where crate 1
            // stood in round 0. So answers kept from the round before would be wrong for most
            // crates.
            const auto place = static_cast<float>(i + static_cast<std::size_t>(round));
            crates[i]->SetPosition({std::sin(place * 3) * 50, 0.5f, 60 + std::cos(place) * 50});
        }
        std::vector<float> together(1000);
        ParallelFor(together.size(), 16, [&](std::size_t first, std::size_t end) {
            for (std::size_t i = first; i < end; ++i) {
                // Each index belongs to one call alone, so the threads share the vector without a
                // lock. Its size is fixed beforehand.
                together[i] = ask(i);
            }
        });
        for (std::size_t i = 0; i < together.size(); ++i) {
            // Asked again on one thread, with no step and no move in between, so the answers must
            // agree exactly, without a tolerance.
            ASSERT_EQ(together[i], ask(i));
        }
    }
}

} // namespace surface_tests
