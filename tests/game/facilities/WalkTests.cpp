// The driver on foot.

#include "engine/cameras/CameraBodies.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/WalkArea.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "game/facilities/foot/BedRest.h"
#include "game/facilities/foot/PlayerCharacterCameraInput.h"
#include "game/facilities/foot/ThirdPersonController.h"
#include "game/facilities/foot/WalkPanel.h"
#include "game/facilities/foot/WayGiver.h"
#include "game/facilities/rest/RestStopMapItem.h"
#include "game/foundation/Layers.h"
#include "game/people/boarding/TripWalker.h"
#include "game/people/figures/Figures.h"
#include "game/world/tiles/TileTemplates.h"
#include "tests/game/ui/Player.h"

using namespace player;

namespace facilities {
namespace {

// A pavement and a road side by side, with the driver on the pavement, 2 m from the kerb and
// facing along it. Tests add whatever else they need.
class Walk : public testing::Test {
protected:
    Walk() {
        AddGround(-5.0f, "");
        AddGround(5.0f, foundation::carriagewayTag); // the kerb is at x = 0
        body = &SceneObject::Create("Driver");
        legs = &body->AddComponent<ThirdPersonController>();
        legs->SetOut({-2, 0, 0}, Quaternion::Identity());
    }
    ~Walk() override { World::Clear(); }

    // Each ground is 10 m wide and 100 m long, and its top is at height 0, since the box is 1 m
    // thick and sits half a metre below. Both are on the same layer, so the tag alone tells the
    // road from the pavement.
    static void AddGround(float x, const char* tag) {
        SceneObject& ground = SceneObject::Create("Ground");
        ground.SetLayer(static_cast<int>(foundation::Layer::Road));
        ground.SetTag(tag);
        ground.SetPosition({x, 0, 0});
        ground.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {10, 1, 100});
    }

    Ref<SceneObject> body;
    Ref<ThirdPersonController> legs;
};

TEST_F(Walk, WhoWalksTowardsTheRoadGoesOnAlongTheKerb) {
    // The stick's x is to the right, towards the road, and y is ahead. The kerb has to take away
    // the first part and leave the second.
    legs->move = {1.0f, 0.4f};
    World::StepFor(8);
    EXPECT_LT(body->GetPosition().x, 0.01f) << "he walks on the road";
    EXPECT_GT(body->GetPosition().z, 2.0f) << "he sticks at the kerb";
}

TEST_F(Walk, HeTurnsLikeAllOthersAndWalksOnlyWhereHeFaces) {
    for (const Vector2 push : {Vector2{0, -1}, Vector2{-1, 0}, Vector2{0.7f, 0.7f}}) {
        for (const bool isRunning : {false, true}) {
            SCOPED_TRACE(testing::Message() << "stick " << push.x << ", " << push.y << (isRunning ? ", runs" : ""));
            // Each round starts afresh, walking straight ahead for half a second, so that the turn
            // begins from full motion.
            legs->SetOut({-4, 0, 0}, Quaternion::Identity());
            legs->sprint = isRunning;
            legs->move = {0, 1};
            World::StepFor(0.5);
            legs->move = push;
            float fastest = 0.0f, mostAside = 0.0f; // degrees a frame; metres a frame
            // One second in frames of a thirtieth. The worst frame counts, because a single jerk
            // would be lost in an average.
            for (int i = 0; i < 30; ++i) {
                const Vector3 place = body->GetPosition();
                const Quaternion before = body->GetRotation();
                World::Step(1.0 / 30);
                fastest = std::max(fastest, Angle(before, body->GetRotation()));
                // The step is measured against his right side after he has turned. Any share of it
                // means that he moved where he doesn't face.
                mostAside = std::max(mostAside, std::fabs(Dot(body->GetPosition() - place, body->GetRight())));
            }
            // 250 degrees a second are about 8.3 in a frame. Turning right round takes at least
            // 0.72 s at that rate, which still leaves time to be under way after one second.
            EXPECT_LT(fastest * 30, 250.0f) << "degrees a second";
            EXPECT_LT(mostAside, 0.001f) << "he glides sideways";
            EXPECT_GT(Dot(legs->GetVelocity(), Vector3{push.x, 0, push.y}), 1.4f) << "he isn't on his way after 1 s";
        }
    }
}

TEST_F(Walk, PassengersDontWalkThroughHim) {
    // The agent needs an area to plan on. It covers the pavement up to the kerb.
    SceneObject::Create("Pavement").AddComponent<WalkArea>().AddRectangle({-5, 0, 0}, {10, 40});
    SceneObject& passenger = SceneObject::Create("Passenger");
    passenger.SetPosition({-2.05f, 0, -4});
    // The straight line to this goal leads through the driver, who stands at x = -2.
    passenger.AddComponent<NavAgent>().SetDestination({-2, 0, 4});
    float nearest = infinity;
    for (int i = 0; i < 10 * 30; ++i) {
        World::Step(1.0 / 30);
        // The smallest distance over the whole walk counts, since they could overlap for a few
        // frames and be apart again at the end.
        nearest = std::min(nearest, Distance(passenger.GetPosition(), body->GetPosition()));
    }
    EXPECT_GT(nearest, 0.35f) << "metres";
    EXPECT_GT(passenger.GetPosition().z, 3.5f) << "he gets past";
}

// Somebody gets out of a bus on a way that was planned before the driver came there.
TEST_F(Walk, HeStepsAsideForWhoeverCantGoRoundHim) {
    SceneObject& world = SceneObject::Create("World");
    // The driver hangs under the same object that the trips are begun in.
    body->SetParent(&world);
    people::Figures::Add(*body, people::Figure::Clerk);
    body->AddComponent<WayGiver>();
    SceneObject& passenger = SceneObject::Create("Passenger");
    people::Figures::Add(passenger, people::Figure::Lady);
    auto& walker = passenger.AddComponent<people::TripWalker>();
    for (const float aside : {-0.3f, 0.0f, 0.2f}) {
        for (const float push : {0.0f, -1.0f}) { // the player holds the stick towards the passenger
            SCOPED_TRACE(testing::Message() << aside << " m aside, stick " << push);
            legs->SetOut({-2 + aside, 0, 0}, Quaternion::Identity());
            legs->move = {0, push};
            std::vector<people::Mark> marks;
            // Ten marks, 0.6 m apart, from z = -2.4 to 3. The fifth is at z = 0, where the driver
            // stands, or up to 0.3 m beside him. The way is fixed, so it is he who has to make
            // room.
            for (int i = 1; i <= 10; ++i) {
                marks.push_back({{-2, 0, -3 + 0.6f * static_cast<float>(i)}, 0, 0.5f});
            }
            people::Trip trip(walker.GetBody(), {-2, 0, -3}, 0, 0);
            trip.Walk(std::move(marks), 0, 0);
            walker.Begin(std::move(trip), world);
            float nearest = infinity;
            // Ends when the trip does, whatever time that takes.
            while (!walker.IsAtEnd()) {
                World::Step(1.0 / 30);
                nearest = std::min(nearest, Distance(passenger.GetPosition(), body->GetPosition()));
            }
            // The same walker is used for the next round, so this trip has to be ended first.
            walker.End();
            EXPECT_GT(nearest, 0.4f) << "metres";
            // Making way must not keep hold of him: once the passenger is past, the stick moves
            // him again, by more than 0.3 m within a second.
            legs->move = {0, 1};
            const float before = body->GetPosition().z;
            World::StepFor(1);
            EXPECT_GT(body->GetPosition().z, before + 0.3f) << "he doesn't walk on";
        }
    }
}

TEST_F(Walk, HeGetsPastADoorThroughWhichManyComeOut) {
    SceneObject& world = SceneObject::Create("World");
    body->SetParent(&world);
    people::Figures::Add(*body, people::Figure::Clerk);
    body->AddComponent<WayGiver>();
    std::vector<people::TripWalker*> passengers;
    // Four people are enough for twelve exits: each gets his next turn four seconds later.
    for (int i = 0; i < 4; ++i) {
        SceneObject& passenger = SceneObject::Create("Passenger");
        people::Figures::Add(passenger, people::Figure::Lady);
        passengers.push_back(&passenger.AddComponent<people::TripWalker>());
    }
    const auto getOut = [&world](people::TripWalker& walker) { // across his way, 2 m ahead of where he sets out
        constexpr float yaw = -90.0f;
        people::Trip trip(walker.GetBody(), {-0.5f, 0, 2}, yaw, 0);
        std::vector<people::Mark> marks;
        // Seven marks lead from the kerb to x = -4.7 at z = 2, crossing the line x = -2 on which
        // the driver walks.
        for (int i = 1; i <= 7; ++i) {
            marks.push_back({{-0.5f - 0.6f * static_cast<float>(i), 0, 2}, yaw, 0.5f});
        }
        trip.Walk(std::move(marks), 0, 0);
        walker.Begin(std::move(trip), world);
    };
    legs->move = {0, 1};
    for (std::size_t i = 0; i < 12; ++i) { // one each second
        people::TripWalker& next = *passengers[i % passengers.size()];
        // Whoever has arrived has to end his old trip before he can begin another.
        if (next.IsAtEnd()) {
            next.End();
        }
        getOut(next);
        World::StepFor(1);
    }
    // Past the line on which they come out, with 2 m to spare: he may be held up, but not for
    // good.
    EXPECT_GT(body->GetPosition().z, 4.0f);
}

// They wait close together, all across the platform.
TEST_F(Walk, HeGetsThroughACrowd) {
    SceneObject::Create("Pavement").AddComponent<WalkArea>().AddRectangle({-5, 0, 0}, {10, 40});
    // Four rows from z = 2 to 4.4, each from edge to edge. The neighbours stand just as far apart
    // as agents keep from each other, so there is no gap to slip through, and with no destination
    // they have no reason to leave.
    for (int row = 0; row < 4; ++row) {
        for (float across = -4.9f; across < 0; across += NavAgent::keptAway) {
            SceneObject& passenger = SceneObject::Create("Passenger");
            passenger.SetPosition({across, 0, 2 + 0.8f * static_cast<float>(row)});
            passenger.AddComponent<NavAgent>();
        }
    }
    // The people aren't put back between the rounds, so he also meets a crowd that he has already
    // pushed through.
    for (const float x : {-2.0f, -2.3f, -3.1f}) {
        SCOPED_TRACE(x);
        legs->SetOut({x, 0, 0}, Quaternion::Identity());
        legs->move = {0, 1};
        EXPECT_TRUE(World::StepFor(9, [&] { return body->GetPosition().z > 6; })) << body->GetPosition().z;
    }
}

// From the tea to the restrooms and back, as wide as the platform is.
TEST(WalkAtARestStop, HeGetsPastAllThatStandsThere) {
    // The way is 18 m long and has to be done in 16 s, so nobody may stick anywhere for long.
    constexpr float tea = 2.4f, restrooms = 20.4f, edge = 1.5f; // metres along the platform, and from its middle
    Instantiate(world::TileTemplates::Prepare("rest"));
    const SceneObject& platform = *Scenes::FindFirst<RestStop>()->GetObject().FindChild("Platform");
    struct Walker {
        Ref<SceneObject> body;
        float from, to, across;
    };
    std::vector<Walker> walkers;
    for (const bool isOnWayBack : {false, true}) {
        const float from = isOnWayBack ? restrooms : tea, to = isOnWayBack ? tea : restrooms;
        const Quaternion ahead = platform.GetRotation() * Quaternion::Euler(0, isOnWayBack ? 180 : 0, 0);
        // The stick's directions are taken from the view. One that stands still and looks along
        // the platform keeps "ahead" the same for the whole walk.
        SceneObject& view = SceneObject::Create("View");
        view.SetRotation(ahead);
        // All start at once, 0.1 m apart over the 3 m of width, so that one run of the world
        // covers each line in both directions.
        for (float across = -edge; across <= edge; across += 0.1f) {
            SceneObject& body = SceneObject::Create("Driver");
            auto& legs = body.AddComponent<ThirdPersonController>();
            legs.view = &view;
            legs.SetOut(platform.TransformPoint({across, 0, from}), ahead);
            legs.move = {0, 1};
            walkers.push_back({&body, from, to, across});
        }
    }
    World::StepFor(16);
    for (const Walker& walker : walkers) {
        const Vector3 place = platform.InverseTransformPoint(walker.body->GetPosition());
        // The share of the way that he has done, alike for both directions because the signs
        // cancel. On the way back z = 2.0 gives -18.4 / -18, about 1.02, which is past the goal.
        EXPECT_GT((place.z - walker.from) / (walker.to - walker.from), 1.0f)
            << "from " << walker.across << ", " << walker.from << " he has come to " << place.x << ", " << place.z;
    }
    // This test has no fixture that would clear the world for it.
    World::Clear();
}

TEST_F(Walk, TheCameraCirclesWhoStandsUntilHeMovesOrTurnsIt) {
    SceneObject& head = body->AddChild("Head");
    auto& input = body->AddComponent<PlayerCharacterCameraInput>();
    input.cameraTarget = &head;
    input.LookAhead();
    const auto getYaw = [&] { return head.GetEulerAngles().y; };
    // The circling begins after about three seconds of standing and goes at some 10 degrees a
    // second: 5.9 s after the start it has come to 29.
    World::StepFor(2.9);
    EXPECT_NEAR(getYaw(), 0.0f, 0.1f);
    World::StepFor(3);
    EXPECT_NEAR(getYaw(), 29.0f, 2.0f);
    // Stops early if the camera ever goes beyond 75 degrees, so the next check sees the offence
    // and not a later, harmless angle. DeltaAngle makes turns to the left count as well, where the
    // yaw wraps round.
    World::StepFor(60, [&] { return std::abs(DeltaAngle(0.0f, getYaw())) > 75.0f; });
    EXPECT_LT(std::abs(DeltaAngle(0.0f, getYaw())), 75.0f) << "he no longer knows where he is";
    const float turned = getYaw();
    Input::InjectKey(Key::W, true);
    World::StepFor(5);
    EXPECT_NEAR(getYaw(), turned, 1.0f);
    // The key is pressed through a static call and not on an object of this test, so the test lets
    // go of it itself.
    Input::InjectKey(Key::W, false);
    World::Step();
}

TEST_F(Walk, HeGoesStraightWhereTheCameraLooks) {
    SceneObject& head = body->AddChild("Head");
    SceneObject::Create("Eye").AddComponent<CameraBrain>();
    SceneObject& camera = SceneObject::Create("Camera");
    camera.AddComponent<VirtualCamera>().trackingTarget = &head;
    camera.AddComponent<ShoulderBody>();
    // This closes a circle: the head hangs on the body, the camera follows the head, and the body
    // walks where the camera looks. If turning the body moved the camera, both would go on
    // turning.
    legs->view = &camera;
    auto& input = body->AddComponent<PlayerCharacterCameraInput>();
    input.cameraTarget = &head;
    input.LookAhead();
    // Turned after LookAhead, so the body starts 60 degrees away from where the camera looks and
    // has to come round to it.
    body->SetRotation(Quaternion::Euler(0, 60, 0));
    Input::InjectKey(Key::W, true);
    World::StepFor(1);
    float mostAside = 0.0f;
    // The condition is called as the world steps and always says no, so the full second passes and
    // the largest deviation is kept. The x of a forward direction is the sine of its yaw: 0.01 is
    // about half a degree.
    World::StepFor(1, [&] {
        mostAside = std::max({mostAside, std::fabs(body->GetForward().x), std::fabs(camera.GetForward().x)});
        return false;
    });
    Input::InjectKey(Key::W, false);
    World::Step();
    EXPECT_LT(mostAside, 0.01f) << "his body turns the camera, and that his body";
}

TEST_F(Walk, TheCameraTurnsBackBeforeTheBusBesideHim) {
    SceneObject& head = body->AddChild("Head");
    head.SetLocalPosition({0, 1.55f, 0});
    SceneObject& bus = SceneObject::Create("Bus");
    bus.AddComponent<BoxCollider>().SetBox({-3.8f, 1.5f, 0}, {2.4f, 3, 12}); // 0.6 m to the left of him
    auto& input = body->AddComponent<PlayerCharacterCameraInput>();
    input.cameraTarget = &head;
    input.camera = &SceneObject::Create("Camera").AddComponent<ShoulderBody>();
    // More room than the 0.6 m between him and the bus, so the camera can't be on that side.
    input.camera->leastDistance = 1.4f;
    input.LookAhead();
    float towardsBus = 0.0f, awayFromBus = 0.0f;
    World::StepFor(20, [&] {
        // The camera is opposite to where the head looks. Looking right, away from the bus, would
        // put it inside the bus, so it may go a little that way, up to 0.25 or about 14 degrees,
        // and has to turn back.
        const float right = head.GetForward().x;
        towardsBus = std::max(towardsBus, -right);
        awayFromBus = std::max(awayFromBus, right);
        return false;
    });
    EXPECT_GT(towardsBus, 0.9f);
    EXPECT_LT(awayFromBus, 0.25f) << "the bus is where the camera would be";

    // The wall's near side is 0.3 m to the right of him, so now neither side has room for the
    // camera.
    SceneObject::Create("Wall").AddComponent<BoxCollider>().SetBox({-0.5f, 1.5f, 0}, {2.4f, 3, 12});
    input.LookAhead();
    World::StepFor(4);
    const float yaw = head.GetEulerAngles().y;
    // Ends at the first change. The comparison is exact, because even a tiny movement to and fro
    // would be seen as trembling.
    World::StepFor(1, [&] { return head.GetEulerAngles().y != yaw; });
    EXPECT_EQ(head.GetEulerAngles().y, yaw) << "it trembles where it has no room on either side";
}

// It puts up with a post while he walks, comes out from behind that once he stands, and moves no more.
TEST_F(Walk, NoPostHidesWhoStands) {
    SceneObject& head = body->AddChild("Head");
    head.SetLocalPosition({0, 1.55f, 0});
    auto& input = body->AddComponent<PlayerCharacterCameraInput>();
    input.cameraTarget = &head;
    ShoulderBody& camera = SceneObject::Create("Camera").AddComponent<ShoulderBody>();
    camera.shoulderOffset = {0.45f, 0.1f, 0};
    camera.cameraSide = 1.0f;
    camera.leastDistance = 1.4f;
    input.camera = &camera;
    // Each post stands 0.7 to 0.9 m behind him, a little to either side of his middle or right in
    // it, so the way out differs.
    for (const Vector3 place : {Vector3{-1.9f, 2, -0.8f}, Vector3{-2.0f, 2, -0.7f}, Vector3{-2.1f, 2, -0.9f}}) {
        SCOPED_TRACE(place.x);
        SceneObject& post = SceneObject::Create("Post");
        post.AddComponent<BoxCollider>().SetBox(place, {0.3f, 4, 0.3f});
        const auto isHidden = [&] { return camera.IsBehindPost(head.GetPosition(), head.GetRotation()); };
        input.LookAhead();
        World::StepFor(0.5);
        EXPECT_TRUE(isHidden());
        // Exactly 0: half a second is too short to count as standing, so the camera may not even
        // have begun to turn.
        EXPECT_EQ(head.GetForward().x, 0.0f) << "it doesn't wait until he stands";
        float least = 0.0f, most = 0.0f, last = 0.0f; // degrees
        World::StepFor(3, [&] {
            last = DeltaAngle(0.0f, head.GetEulerAngles().y);
            least = std::min(least, last);
            most = std::max(most, last);
            return false;
        });
        EXPECT_FALSE(isHidden());
        // Going straight to 20 degrees covers a range of 20 and ends at 20, which passes. Going to
        // -5 first and then to 20 covers 25 and fails.
        EXPECT_LT(most - least, std::abs(last) + 0.1f) << "it swings";
        // Much longer than the three seconds after which the camera would begin to circle: beside
        // a post it has to stay where it found a clear view.
        World::StepFor(20, [&] { return std::abs(DeltaAngle(last, head.GetEulerAngles().y)) > 1.0f; });
        EXPECT_NEAR(DeltaAngle(last, head.GetEulerAngles().y), 0.0f, 1.0f) << "it doesn't stay there";
        // Gone at once, or it would still hide him in the next round.
        post.DestroyNow();
    }
}

// Who walks towards the camera has it between himself and the counter that he wants to get to.
TEST_F(Walk, WhoComesToACounterBackwardsSeesIt) {
    SceneObject& head = body->AddChild("Head");
    head.SetLocalPosition({0, 1.55f, 0});
    SceneObject::Create("Counter").AddComponent<BoxCollider>().SetBox({-2, 1.5f, -2},
                                                                      {4, 3, 2}); // 1 m behind the camera
    auto& input = body->AddComponent<PlayerCharacterCameraInput>();
    input.cameraTarget = &head;
    input.camera = &SceneObject::Create("Camera").AddComponent<ShoulderBody>();
    input.camera->leastDistance = 1.4f;
    input.LookAhead();
    // Turned after LookAhead, as if he had walked towards the camera: his back is to where it
    // looks.
    body->SetRotation(Quaternion::Euler(0, 180, 0));
    input.isHeld = true; // he buys something already
    World::StepFor(1.5);
    // Within about 26 degrees of straight back. It has only 1.5 s for this, less than the wait
    // before the idle circling, so that can't be what turned it.
    EXPECT_LT(head.GetForward().z, -0.9f);
}

// From wherever he stands around it, and also when he changes his mind on the way there.
TEST_F(Walk, WhoLiesDownGetsUpBesideTheBedAndWalksOn) {
    body->SetParent(&SceneObject::Create("World"));
    people::Figures::Add(*body, people::Figure::Clerk);
    body->AddComponent<WayGiver>();
    SceneObject& head = body->AddChild("Head");
    body->AddComponent<PlayerCharacterCameraInput>().cameraTarget = &head;
    BedRest& rest = body->AddComponent<BedRest>();
    SceneObject& bedside = SceneObject::Create("Bedside");
    bedside.SetPose({-3, 0, 0}, Quaternion::Euler(0, 30, 0));
    // Not added here by name: it has come along with the components above.
    const people::TripWalker& walker = *body->GetComponent<people::TripWalker>();
    // From two sides of the bed, and from the bedside itself, where there is no way left to walk.
    for (const Vector3 start : {Vector3{-2, 0, 1}, Vector3{-4, 0, -1.5f}, Vector3{-3, 0, 0}}) {
        // After 0.3 s he isn't lying yet, so the share is still 0 and getting up breaks off the
        // way there. After 8 s he lies fully, and the share is exactly 1.
        for (const double awake : {0.3, 8.0}) { // seconds until he gets up again
            SCOPED_TRACE(testing::Message() << "from " << start.x << ", " << start.z << " for " << awake << " s");
            legs->SetOut(start, Quaternion::Identity());
            rest.LieDown(bedside);
            // Held down all the while. It must not move him off the bed, yet it has to work as
            // soon as he is up, without being pressed again.
            Input::InjectKey(Key::W, true); // impatient
            World::StepFor(awake);
            EXPECT_EQ(walker.GetSitShare(), awake > 1.0 ? 1.0f : 0.0f);
            rest.GetUp();
            World::StepFor(4.0);
            // The trip, the animation and the legs each have a state of their own, and all three
            // have to be back to normal, or he would slide along lying down or stay stuck.
            EXPECT_FALSE(walker.IsWalking());
            EXPECT_FALSE(body->GetComponent<people::GPUAnimator>()->GetBool(people::animations::lie));
            EXPECT_GT(legs->GetVelocity().Length(), 1.0f);
            Input::InjectKey(Key::W, false);
            World::StepFor(0.5);
            EXPECT_NEAR(head.GetEulerAngles().x, 8.0f, 1.0f) << "the camera still looks down at his bed";
        }
    }
}

// The stick lies in the lower half.
TEST_F(Walk, SignsOfPlacesInOneDirectionStandApartInTheUpperHalf) {
    SceneObject::Create("Camera").AddComponent<Camera>().GetObject().SetTag("MainCamera");
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    WalkPanel& panel = WalkPanel::Add(canvas, canvas.AddChild("Safe"));
    for (const float height : {-1.0f, 0.3f, 0.8f, 3.0f}) {
        SCOPED_TRACE(height);
        SceneObject& place = SceneObject::Create("Place");
        place.SetPosition({0, height, 10});
        // Three names for one object, so all three signs would fall on the same spot if they
        // weren't moved apart.
        panel.SetPlaces({{"Food", &place}, {"Beds", &place}, {"Bus", &place}});
        std::vector<float> taken;
        for (int i = 0; i < 3; ++i) {
            // Anchors run from 0 at the bottom to 1 at the top of the parent, so 0.5 is the
            // middle, and 0.06 is the least distance at which two signs count as apart.
            const float sign = panel._signs->GetChild(i).GetComponent<RectTransform>()->GetAnchorMin().y;
            EXPECT_GE(sign, 0.5f);
            EXPECT_TRUE(std::ranges::none_of(taken, [&](float other) { return std::abs(sign - other) < 0.06f; }));
            taken.push_back(sign);
        }
    }
}

// Also while the camera sways a little.
TEST_F(Walk, TheSignOfWhatLiesBehindHimHangsWhereHeHasToTurn) {
    SceneObject& camera = SceneObject::Create("Camera").AddComponent<Camera>().GetObject();
    camera.SetTag("MainCamera");
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    WalkPanel& panel = WalkPanel::Add(canvas, canvas.AddChild("Safe"));
    SceneObject& bus = SceneObject::Create("Bus");
    bus.SetPosition({0, 3, -10});
    panel.SetPlaces({{"Your bus", &bus}});
    panel.Show({.position = {0, 0, 0}});
    const SceneObject& sign = panel._signs->GetChild(0);
    // The bus lies at yaw 180. From 60 the shorter turn is to the right, from -60 to the left.
    // Near 0 both are almost alike, so there the sign stays on its former side: 10 gives right
    // when coming from 60, but left when coming from -60.
    for (const auto& [yaw, isRight] : std::vector<std::pair<float, bool>>{
             {60, true}, {10, true}, {-10, true}, {-60, false}, {-10, false}, {10, false}, {60, true}}) {
        SCOPED_TRACE(yaw);
        const Quaternion view = Quaternion::Euler(10, yaw, 0);
        // The camera circles the driver behind his shoulder, so its place changes with its
        // direction as it does in play.
        camera.SetPose(view * Vector3{0.45f, 0.5f, -3.2f}, view);
        World::Step();
        EXPECT_EQ(sign.GetComponent<RectTransform>()->GetAnchorMin().x > 0.5f, isRight);
        EXPECT_EQ(sign.GetComponentInChildren<Label>(true)->GetText(),
                  isRight ? "Your bus · 10 m →" : "← Your bus · 10 m");
    }
    // The camera still has its last pose, at yaw 60. The bus is now behind the driver but in front
    // of the camera, and the sign keeps its arrow.
    bus.SetPosition({0, 1, -2}); // before the camera
    World::Step();
    EXPECT_EQ(sign.GetComponentInChildren<Label>(true)->GetText(), "Your bus · 2 m →");
}

} // namespace
} // namespace facilities
