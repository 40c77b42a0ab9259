#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "game/cameras/SimCinematicAnchor.h"
#include "game/foundation/Layers.h"

#include <gtest/gtest.h>

using namespace engine;

namespace cameras {

// The anchor looks along z; the bus drives towards it.
TEST(SimCinematicAnchor, SuitsABusThatComesIntoItsPicture) {
    SimCinematicAnchor& anchor = SceneObject::Create("Lighthouse Shot").AddComponent<SimCinematicAnchor>();
    SceneObject& bus = SceneObject::Create("Bus");
    const LayerMask walls = foundation::MaskOf({foundation::Layer::Environment});
    const auto suits = [&](Vector3 place, float speed, float heading = 180.0f) {
        bus.SetPose(place, Quaternion::Euler(0, heading, 0));
        return anchor.IsUsable(bus, speed, walls, 1.5f);
    };
    EXPECT_TRUE(suits({0, 0, 40}, 15));
    EXPECT_FALSE(suits({0, 0, 10}, 15)) << "too near";
    EXPECT_FALSE(suits({0, 0, 80}, 15)) << "too far";
    EXPECT_FALSE(suits({0, 0, 40}, 2)) << "it stands";
    EXPECT_FALSE(suits({0, 0, 40}, 15, 0)) << "it drives away";
    EXPECT_FALSE(suits({0, 0, -40}, 15, 0)) << "it comes from behind";
    anchor.Arc = 0.0f;
    EXPECT_TRUE(suits({0, 0, -40}, 15, 0));

    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(static_cast<int>(foundation::Layer::Environment));
    wall.SetPosition({0, 0, 20});
    wall.AddComponent<BoxCollider>().SetBox({}, {10, 10, 1});
    World::Step(0.02f);
    EXPECT_FALSE(suits({0, 0, 40}, 15)) << "a wall stands between them";
    wall.DestroyNow();

    anchor.MarkUsed();
    EXPECT_FALSE(suits({0, 0, 40}, 15));
    World::StepFor(46);
    EXPECT_TRUE(suits({0, 0, 40}, 15));
    World::Clear();
    EXPECT_TRUE(SimCinematicAnchor::GetActive().empty());
}

} // namespace cameras
