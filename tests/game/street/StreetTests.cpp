/*
 * Probes the loaded street with rays and boxes against the curve it was built along, to find
 * holes, steps and obstacles. Roads come from StreetRoads::Make and the colliders from the scene,
 * so the tests show that the two agree.
 */
#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/street/StreetRoads.h"
#include "game/street/StreetScene.h"
#include "game/world/builders/BusBuilder.h"

#include <gtest/gtest.h>

namespace street {
namespace {

using engine::Vector3;
using foundation::Layer;
using foundation::MaskOf;

// The scene is loaded once for all tests here, so what one of them changes in it stays changed for
// the next.
class Street : public testing::Test {
protected:
    static void SetUpTestSuite() {
        engine::World::Clear();
        RegisterScenes();
        engine::Scenes::Load("street");
        engine::World::Step();
    }

    static void TearDownTestSuite() { engine::World::Clear(); }

    const StreetRoads roads = StreetRoads::Make();
};

TEST_F(Street, BothLanesCanBeDrivenFromEndToEnd) {
    const Vector3 halfBus{world::BusMeasures::width * 0.5f, 1.2f, 3};
    // The bus stands on the street itself and must not be what the probes meet.
    engine::Scenes::FindObject("Bus")->SetActive(false);
    engine::World::Step();
    for (float distance = 10; distance < roads.main.curve.GetLength() - 10; distance += 5) {
        const world::RoadPoint point = roads.main.curve.At(distance);
        // The middles of the two lanes, 1.75 m to either side of the curve.
        for (float lane : {-1.75f, 1.75f}) {
            const Vector3 place = point.Beside(lane);
            engine::Hit hit;
            const engine::QueryFilter ground{.layers = foundation::groundLayers};
            // From 3 m above the road to 3 m below it.
            ASSERT_TRUE(engine::Physics::Raycast({place + Vector3{0, 3, 0}, Vector3::Down()}, 6, hit, ground))
                << "a hole after " << distance << " m";
            EXPECT_EQ(hit.collider->GetObject().GetLayer(), static_cast<int>(foundation::Layer::Road))
                << distance << " m";
            EXPECT_NEAR(hit.point.y, place.y, 0.05f) << distance << " m";
            // The box reaches from 0.4 m to 2.8 m above the road, so low kerbs don't count. It is
            // 6 m long and moves on by 5, which leaves no gap between two places.
            EXPECT_TRUE(engine::Physics::IsBoxFree(place + Vector3{0, 1.6f, 0}, halfBus,
                                                   engine::Quaternion::LookRotation(point.forward),
                                                   {.layers = foundation::MaskOf({foundation::Layer::Environment})}))
                << "something stands in the way after " << distance << " m, lane " << lane;
        }
    }
}

TEST_F(Street, GroundReachesTheRoadWithoutGaps) {
    for (float distance = 10; distance < roads.main.curve.GetLength(); distance += 13) {
        const world::RoadPoint point = roads.main.curve.At(distance);
        // 25 m to both sides, every half metre, so that a narrow gap beside the road is found too.
        for (float across = -25; across <= 25; across += 0.5f) {
            const Vector3 place = point.Beside(across);
            engine::Hit hit;
            ASSERT_TRUE(engine::Physics::Raycast({place + Vector3{0, 8, 0}, Vector3::Down()}, 20, hit,
                                                 {.layers = foundation::groundLayers}))
                << distance << " m along, " << across << " m across";
            // Banks and ditches are allowed, but not a deep drop.
            EXPECT_NEAR(hit.point.y, place.y, 2.5f);
        }
    }
}

} // namespace
} // namespace street
