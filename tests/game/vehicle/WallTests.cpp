// A bus that meets a wall: it slides along, or it crashes.

#include "game/foundation/Layers.h"
#include "game/vehicle/walls/BusWallSlide.h"
#include "game/vehicle/walls/BusWallSlideInstaller.h"
#include "game/world/tiles/dressing/Rails.h"
#include "tests/engine/vehicle/TestBus.h"

#include <gtest/gtest.h>

using namespace engine;

namespace vehicle {

// On its right, at an angle to its way. The bus comes with so many km/h.
static std::unique_ptr<TestBus> DriveIntoWall(float degrees, float kmh, SceneObject*& wall) {
    // Removes what an earlier run left, as tests call this more than once.
    World::Clear();
    auto bus = std::make_unique<TestBus>();
    BusWallSlideInstaller::ConfigurePlayerBus(*bus->vehicle);
    bus->StartEngine();
    bus->Press(1, 0);
    // The run-up comes before the wall, which is then placed from wherever the bus has got to.
    bus->MeasureTimeTo(kmh);
    wall = &SceneObject::Create("Wall");
    wall->SetLayer(static_cast<int>(foundation::Layer::BoundryColliders));
    const Quaternion turn = Quaternion::Euler(0, -degrees, 0);
    const Vector3 corner = bus->GetPosition() + Vector3{1.3f, 1, 14}; // where its front will touch
    // Half the thickness, 0.25, puts the near face on the corner. With 240 m of length shifted by
    // 100, the wall starts 20 m before that corner and ends 220 m after it.
    wall->SetPose(corner + turn * Vector3{0.25f, 0, 100}, turn);
    auto& box = wall->AddComponent<BoxCollider>();
    box.SetBox({}, {0.5f, 2, 240});
    box.material = world::GetBarrierSpring();
    return bus;
}

TEST(Walls, ScrubSpeedSettlesByTheAngleAndEndsWithTheWall) {
    SceneObject* wall = nullptr;
    // One run under full throttle and one rolling, since only the driven bus should keep a slide
    // speed.
    for (const float throttle : {1.0f, 0.0f}) {
        const auto bus = DriveIntoWall(4, 55, wall);
        const BusWallSlide& slide = *bus->vehicle->GetComponent<BusWallSlide>();
        bus->Press(throttle, 0, 0.25f); // he leans against it
        World::StepFor(7);
        const Vector3 along = wall->GetForward();
        // Only the part of the velocity along the wall counts, turned from m/s into km/h.
        const float speed = Dot(bus->vehicle->GetBody()->GetVelocity(), along) * 3.6f;
        if (throttle > 0) {
            EXPECT_NEAR(speed, 35, 4) << "it costs speed, but nobody gets stuck";
            EXPECT_GT(slide.GetSlideSpeed(), 8);
        } else {
            EXPECT_LT(speed, 50);
            EXPECT_EQ(slide.GetSlideSpeed(), 0);
        }
        // 0.97 is the cosine of about 14 degrees, so the bus must end up nearly parallel to the
        // wall.
        EXPECT_GT(Dot(bus->vehicle->GetObject().GetForward(), along), 0.97f) << "the bus stands across the road";
        // With the wall gone, the slide has 0.3 s to end; a speed held any longer would fail the
        // next check.
        wall->Destroy();
        World::StepFor(0.3);
        EXPECT_EQ(slide.GetSlideSpeed(), 0);
        bus->Press(1, 0);
        World::StepFor(6);
        EXPECT_GT(bus->GetKmh(), 40) << "free again";
    }
    World::Clear();
}

TEST(Walls, RailsBesideRoadsHoldABus) {
    for (const float degrees : {10.0f, 30.0f, 45.0f, 80.0f}) {
        SceneObject* rail = nullptr;
        const auto bus = DriveIntoWall(degrees, 75, rail);
        // The centre is lowered by the 1 m at which the wall was posed, so the rail's foot is
        // level with the bus position whatever barrierHeight is.
        rail->GetComponent<BoxCollider>()->SetBox({0, 0.5f * world::barrierHeight - 1, 0},
                                                  {0.14f, world::barrierHeight, 240});
        bus->vehicle->GetComponent<BoxCollider>()->SetBox({0, 1.75f, 0}, {2.55f, 2.7f, 12}); // as low as in the game
        bus->Press(1, 0);
        // Looks every 0.1 s for 5 s, so that a short hop over the rail or a brief tilt isn't
        // missed. A negative side means the bus is still on the road's side.
        for (int i = 0; i < 50; ++i) {
            World::StepFor(0.1);
            EXPECT_LT(Dot(bus->GetPosition() - rail->GetPosition(), rail->GetRight()), 0) << "over it, " << degrees;
            EXPECT_GT(bus->vehicle->GetObject().GetUp().y, 0.8f) << "it fell over, " << degrees;
        }
    }
    World::Clear();
}

TEST(Walls, WhoSteersAwayIsFreeAtOnceAndWhoHitsHeadOnStops) {
    SceneObject* wall = nullptr;
    auto bus = DriveIntoWall(5, 45, wall);
    World::StepFor(4);
    bus->Press(1, 0, -1);
    float farthest = 0;
    for (int i = 0; i < 40; ++i) {
        World::StepFor(0.1);
        const Vector3 side = bus->GetPosition() - wall->GetPosition();
        // The wall's right points away from the road, hence the minus. Keeping the maximum means
        // it doesn't matter where the bus goes afterwards.
        farthest = std::max(farthest, -Dot(side, wall->GetRight()));
    }
    EXPECT_GT(farthest, 4) << "metres from the wall";

    bus = DriveIntoWall(80, 45, wall);
    bus->Press(1, 0);
    World::StepFor(4);
    EXPECT_LT(bus->GetKmh(), 10);
    EXPECT_EQ(bus->vehicle->GetComponent<BusWallSlide>()->GetSlideSpeed(), 0);
    World::Clear();
}

// It went on along the rail, whichever way he wanted.
TEST(Walls, WhoBacksOffBesideARailGoesBackwards) {
    SceneObject* rail = nullptr;
    const auto bus = DriveIntoWall(3, 40, rail);
    World::StepFor(4);
    bus->Press(0, 1);
    // Brakes for at most 5 s, ending early once the bus has all but stopped, so the halt is
    // measured from rest.
    World::StepFor(5, [&] { return bus->GetKmh() < 0.1f; });
    // The pedal is let go for half a second before it is pressed again, this time to go backwards.
    bus->Press(0, 0);
    World::StepFor(0.5);
    const float halt = bus->GetPosition().z;
    bus->Press(0, 1, 0.3f); // his tail leans against it
    World::StepFor(6);
    EXPECT_LT(bus->GetPosition().z, halt - 8.0f);
    World::Clear();
}

TEST(Walls, ATreeStopsTheBusAndDoesNotThrowItBack) {
    SceneObject* tree = nullptr;
    // Used for the run-up only: no time passes before the wall is turned into a tree, so the bus
    // never touches it as a wall.
    const auto bus = DriveIntoWall(0, 52, tree);
    tree->SetLayer(static_cast<int>(foundation::Layer::Environment));
    // 0.4 m to the right with a 0.5 m trunk, it covers 0.15 to 0.65 m off the middle, well within
    // the front of the bus.
    tree->SetPose(bus->GetPosition() + Vector3{0.4f, 1, 25}, Quaternion::Identity());
    tree->GetComponent<BoxCollider>()->SetBox({}, {0.5f, 4, 0.5f});
    tree->GetComponent<BoxCollider>()->material = nullptr;
    bus->Press(0, 0);
    const Body& body = *bus->vehicle->GetBody();
    // Starting below the 52 km/h of the approach is harmless, as the bus has to drop under 3
    // anyway.
    float slowest = 50, fastestBack = 0;
    for (int i = 0; i < 60; ++i) {
        World::StepFor(0.1);
        slowest = std::min(slowest, bus->GetKmh());
        // Forward motion gives a negative value here and leaves the 0 alone; only rolling back
        // along z counts, in km/h.
        fastestBack = std::max(fastestBack, -3.6f * body.GetVelocity().z);
    }
    EXPECT_LT(slowest, 3) << "it missed the tree";
    EXPECT_LT(fastestBack, 4);
    World::Clear();
}

} // namespace vehicle
