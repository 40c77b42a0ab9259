#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/cameras/BusViews.h"
#include "game/cameras/CutsceneCameraTakeover.h"
#include "game/cameras/InGameWarehouseCutscene.h"
#include "game/cameras/Peephole.h"
#include "game/cameras/RideCamera.h"
#include "game/cameras/RideViews.h"
#include "game/cameras/SimCameraLegacySweep.h"
#include "game/cameras/SimCinematicView.h"
#include "game/cameras/VehicleGlassController.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/CameraAngles.h"
#include "game/vehicle/GlassReference.h"
#include "game/world/GivesWay.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/dressing/Roof.h"

#include <gtest/gtest.h>

#include <set>

using namespace engine;

namespace cameras {

using vehicle::CameraAngleReferences;
using vehicle::CameraAngles;

// A bus as the camera sees it: anchors, a length and signals set by hand.
class RideCameraTest : public testing::Test {
protected:
    void SetUp() override {
        SceneObject& root = SceneObject::Create("Ride Camera");
        root.SetActive(false);
        bridge = &BuildRideCamera(root);
        root.SetActive(true);
        director = root.GetComponent<SimCameraDirector>();
        bus = MakeBus(12);
    }
    void TearDown() override { World::Clear(); }

    static Ref<SceneObject> MakeBus(float length) {
        SceneObject& object = SceneObject::Create("Bus");
        object.SetActive(false);
        object.AddComponent<SimCameraTarget>().SetLengthOverride(length);
        object.AddComponent<SimManualVehicleSignals>();
        for (const SimViewId id : {SimViewId::Orbit, SimViewId::Interior, SimViewId::TopDown, SimViewId::PassengerDoor,
                                   SimViewId::IntermediateStop}) {
            AddAnchor(object, id);
        }
        object.SetActive(true);
        return &object;
    }

    static SceneObject& AddAnchor(SceneObject& object, SimViewId id) {
        SceneObject& anchor = object.AddChild(std::string(ToText(id)) + " Anchor");
        anchor.AddComponent<SimCameraAnchor>().SetViewId(id);
        return anchor;
    }

    SimManualVehicleSignals& GetSignals() const { return *bus->GetComponent<SimManualVehicleSignals>(); }
    Vector3 GetEye() const { return bridge->GetCamera()->GetObject().GetPosition(); }

    Ref<SimCameraLegacyBridge> bridge;
    Ref<SimCameraDirector> director;
    Ref<SceneObject> bus;
};

TEST_F(RideCameraTest, TheViewButtonWalksTheViewsThatTheBusOffers) {
    bridge->Init(bus);
    std::string walked;
    for (int i = 0; i < 5; ++i) {
        walked += std::string(ToText(director->GetCurrentView())) + " ";
        bridge->SetNextCameraAngle();
    }
    EXPECT_EQ(walked, "Chase Orbit Interior TopDown Chase ");
    director->PreviousView();
    EXPECT_EQ(director->GetCurrentView(), SimViewId::Chase);
    director->SetCycleSet(SimCycleSet::Special);
    director->NextView();
    EXPECT_EQ(director->GetCurrentView(), SimViewId::PassengerDoor);
    director->NextView(); // there is no other stop view
    EXPECT_EQ(director->GetCurrentView(), SimViewId::PassengerDoor);
    director->SetCycleSet(SimCycleSet::Normal);
    director->SetView(SimViewId::Passenger); // this bus has no seat for it: the next one in the cycle
    EXPECT_EQ(director->GetCurrentView(), SimViewId::Chase);
}

TEST_F(RideCameraTest, StopViewsCutAndOthersBlendHoweverDirectorsComeAndGo) {
    SceneObject& other = SceneObject::Create("Other Camera");
    other.SetActive(false);
    BuildRideCamera(other);
    other.SetActive(true);
    director->SetEnabled(false);
    director->SetEnabled(true);
    other.SetActive(false);
    bridge->Init(bus);
    World::StepFor(2);
    director->SetView(SimViewId::Orbit);
    World::Step();
    EXPECT_TRUE(bridge->GetBrain()->IsBlending());
    director->SetView(SimViewId::PassengerDoor);
    World::Step();
    EXPECT_FALSE(bridge->GetBrain()->IsBlending());
}

TEST_F(RideCameraTest, ACutsceneHasTheScreenUntilItIsEnded) {
    bridge->Init(bus);
    SceneObject& yard = SceneObject::Create("Cutscene");
    yard.SetActive(false);
    auto& timeline = yard.AddComponent<CutsceneTimeline>();
    for (const float place : {100.0f, 200.0f}) {
        SceneObject& shot = yard.AddChild("Shot");
        shot.SetPosition({place, 0, 0});
        timeline.shots.push_back({&shot.AddComponent<VirtualCamera>(), 2.0f, {10, 0, 0}});
    }
    auto& cutscene = yard.AddComponent<InGameWarehouseCutscene>();
    cutscene.timeline = &timeline;
    yard.SetActive(true);
    World::StepFor(0.5);
    EXPECT_LT(GetEye().x, 50) << "nobody has begun it";

    const auto expectEye = [&](double seconds, float place) {
        World::StepFor(seconds);
        EXPECT_NEAR(GetEye().x, place, 2);
    };
    cutscene.PlayCutScene();
    expectEye(1.95, 110);
    expectEye(0.2, 200);
    EXPECT_TRUE(cutscene.WaitForCutSceneToEnd());
    expectEye(3, 210);
    EXPECT_FALSE(cutscene.WaitForCutSceneToEnd());

    cutscene.PlayCutScene();
    cutscene.StopCutScene(); // skipped
    EXPECT_FALSE(cutscene.WaitForCutSceneToEnd());
    expectEye(0.1, 100);
    cutscene.EndCutScene();
    World::StepFor(3);
    EXPECT_LT(GetEye().x, 50);
}

TEST_F(RideCameraTest, ABusWithAllPlacesOffersAllViews) {
    SceneObject& whole = SceneObject::Create("Whole Bus");
    AddBusViews(whole, {.driverEyes = {0.6f, 2, 4.5f}, .passengerEyes = {-0.6f, 2, -5}, .door = {-1.25f, 0.3f, 5}});
    bridge->Init(&whole);
    for (const SimCycleSet set : EnumValues<SimCycleSet>()) {
        director->SetCycleSet(set);
        std::set<SimViewId> seen;
        for (int i = 0; i < 20; ++i) {
            bridge->SetNextCameraAngle();
            seen.insert(director->GetCurrentView());
            World::StepFor(0.1);
        }
        EXPECT_EQ(seen.size(), set == SimCycleSet::Normal ? 7u : 3u);
    }
    director->SetCycleSet(SimCycleSet::Normal);
    director->SetView(SimViewId::Chase);
    World::StepFor(3);
    director->SetView(SimViewId::Interior); // not through the roof
    World::Step();
    EXPECT_LT(Distance(GetEye(), {0.6f, 2, 4.5f}), 0.01f);
    bridge->EnableIntermediateCam();
    World::Step();
    EXPECT_LT(GetEye().x, -1.8f); // from the pavement on the door's side
    EXPECT_GT(Dot(bridge->GetCamera()->GetObject().GetForward(), Vector3::Right()), 0);
}

TEST_F(RideCameraTest, ADragLooksAroundAndTheViewFindsBack) {
    bridge->Init(bus);
    director->SetView(SimViewId::Interior);
    World::StepFor(2);
    const Vector2 center = Window::GetSize() * 0.5f;
    Input::InjectTouch(0, TouchPhase::Began, center);
    World::Step();
    for (int i = 1; i <= 20; ++i) {
        Input::InjectTouch(0, TouchPhase::Moved, center + Vector2{7.2f, 3.6f} * static_cast<float>(i));
        World::Step();
    }
    Input::InjectTouch(0, TouchPhase::Ended, center + Vector2{144, 72});
    World::StepFor(0.5);
    const Vector3 looks = bridge->GetCamera()->GetObject().GetForward(); // a fifth of the screen: 44 degrees
    EXPECT_NEAR(std::atan2(looks.x, looks.z) * radiansToDegrees, 46, 6);
    EXPECT_NEAR(std::asin(looks.y) * radiansToDegrees, 22, 4);
    World::StepFor(6);
    EXPECT_GT(bridge->GetCamera()->GetObject().GetForward().z, 0.999f);
    Input::InjectAxis(GamepadAxis::RightX, 1); // the same by the gamepad
    Input::InjectAxis(GamepadAxis::RightY, 0.5f);
    World::StepFor(0.4);
    Input::InjectAxis(GamepadAxis::RightX, 0);
    Input::InjectAxis(GamepadAxis::RightY, 0);
    World::StepFor(0.5);
    const Vector3 turned = bridge->GetCamera()->GetObject().GetForward();
    EXPECT_NEAR(std::atan2(turned.x, turned.z) * radiansToDegrees, 46, 6);
    EXPECT_NEAR(std::asin(turned.y) * radiansToDegrees, 22, 4);
    World::StepFor(6);
    EXPECT_GT(bridge->GetCamera()->GetObject().GetForward().z, 0.999f);
}

TEST_F(RideCameraTest, TwoFingersZoomAndTwoTapsBringTheViewBack) {
    bridge->Init(bus);
    director->SetView(SimViewId::Orbit);
    World::StepFor(2);
    const auto getDistance = [&] { return Distance(GetEye(), bus->GetPosition()); };
    const float before = getDistance();
    const Vector2 center = Window::GetSize() * 0.5f;
    const auto pinch = [&](TouchPhase phase, float apart) {
        Input::InjectTouch(0, phase, center - Vector2{apart, 0});
        Input::InjectTouch(1, phase, center + Vector2{apart, 0});
        World::Step();
    };
    pinch(TouchPhase::Began, 40);
    for (float apart = 45; apart <= 100; apart += 5) {
        pinch(TouchPhase::Moved, apart);
    }
    pinch(TouchPhase::Ended, 100);
    World::StepFor(1);
    EXPECT_LT(getDistance(), 0.9f * before);
    for (int tap = 0; tap < 2; ++tap) {
        Input::InjectTap(center);
        World::StepFor(0.1);
    }
    World::StepFor(1.5);
    EXPECT_NEAR(getDistance(), before, 0.1f);
}

TEST_F(RideCameraTest, ChaseStandsBehindByTheLengthAndSwingsToTheFrontInReverse) {
    bridge->Init(bus);
    GetSignals().SetSpeed(20);
    World::StepFor(6);
    EXPECT_NEAR(GetEye().z, -12.667f, 0.05f);
    EXPECT_NEAR(GetEye().y, 5.5f, 0.05f);
    GetSignals().SetGear(-1);
    World::StepFor(0.3); // a gearbox in passing
    EXPECT_LT(GetEye().z, -12);
    World::StepFor(5);
    EXPECT_NEAR(GetEye().z, 12.667f, 0.3f);
    GetSignals().SetGear(1);
    World::StepFor(6);
    EXPECT_NEAR(GetEye().z, -12.667f, 0.3f);

    const auto reverseBefore = [this](SceneObject& thing) {
        GetSignals().SetGear(-1);
        World::StepFor(5);
        EXPECT_NEAR(GetEye().z, -12.667f, 0.3f) << "from there it would see only the " << thing.GetName();
        GetSignals().SetGear(1);
        thing.Destroy();
        World::StepFor(1);
    };
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetLayer(static_cast<int>(foundation::Layer::Environment));
    wall.SetPosition({0, 3, 9});
    wall.AddComponent<BoxCollider>().SetBox({}, {8, 2, 4});
    reverseBefore(wall);
    SceneObject& roof = SceneObject::Create("Roof"); // of a platform
    roof.SetPosition({3.4f, 0, 12});
    roof.AddComponent<world::Roof>().bounds = Bounds::FromMinMax({-2, 0, -16}, {2, 4.8f, 16});
    reverseBefore(roof);
}

TEST_F(RideCameraTest, ChaseStandsBelowSomeRoofsAndOverOthers) {
    bridge->Init(bus);
    World::StepFor(6);
    const Vector3 usual = GetEye();
    const auto getEyeWith = [this](const Bounds& bounds, bool isOpen = false, float height = 0) {
        SceneObject& object = SceneObject::Create("Roof");
        object.SetPosition({0, height, 0});
        world::Roof& roof = object.AddComponent<world::Roof>();
        roof.bounds = bounds;
        roof.isOpen = isOpen;
        World::StepFor(6);
        const Vector3 eye = GetEye();
        EXPECT_TRUE(!isOpen || std::abs(GetEye().x) < 0.1f) << "it goes over a gantry, not round it";
        object.Destroy();
        World::StepFor(6);
        return eye;
    };
    const Bounds station = Bounds::FromMinMax({-10, 0, -20}, {10, 7.0f, 8});
    const Vector3 below = getEyeWith(station);
    EXPECT_NEAR(below.y, usual.y, 0.1f) << "there is no more room below the roof";
    EXPECT_NEAR(below.z, usual.z, 0.1f) << "the bus would fill the picture";
    EXPECT_NEAR(getEyeWith(station, false, -1.5f).y, usual.y - 1.5f, 0.1f) << "the bus has driven uphill below it";
    const Bounds gantry = Bounds::FromMinMax({-3, 0, -9}, {3, 5.8f, -7});
    EXPECT_GT(getEyeWith(gantry, true).y, 5.8f) << "it would drive through the brushes";
    const Bounds platform = Bounds::FromMinMax({-9, 0, -12}, {9, 4.8f, -8});
    EXPECT_GT(getEyeWith(platform).y, usual.y + 0.5f) << "it would see nothing but the roof";
    bus->SetRotation(Quaternion::Euler(-1, 0, 0)); // it leans back
    EXPECT_GT(getEyeWith(platform).y, usual.y + 0.5f);
}

TEST_F(RideCameraTest, FromAboveNoHighRoofHidesTheBus) {
    const auto addRoof = [](float height) {
        SceneObject& object = SceneObject::Create("Roof");
        object.SetActive(false);
        object.AddComponent<world::Roof>().bounds = Bounds::FromMinMax({-9, 0, -9}, {9, height, 9});
        object.AddComponent<MeshRenderer>();
        object.SetActive(true);
        return [roof = object.GetComponent<MeshRenderer>()] { return !roof->isForcedOff; };
    };
    const auto isStationDrawn = addRoof(7.0f);
    const auto isPlatformDrawn = addRoof(4.8f);
    bridge->Init(bus);
    director->SetView(SimViewId::TopDown);
    EXPECT_FALSE(isStationDrawn());
    EXPECT_FALSE(addRoof(7.0f)()) << "on a tile that comes later";
    EXPECT_TRUE(isPlatformDrawn());
    director->SetView(SimViewId::Chase);
    EXPECT_TRUE(isStationDrawn());
    director->SetView(SimViewId::TopDown);
    World::Clear();
    EXPECT_TRUE(addRoof(7.0f)()) << "on the next ride";
}

TEST_F(RideCameraTest, ChaseLooksAlongAPlatformAtWhichTheBusStandsAskew) {
    SceneObject& platform = SceneObject::Create("Roof");
    platform.SetPose({-3.6f, 0, 0}, Quaternion::Euler(0, -15, 0));
    platform.AddComponent<world::Roof>().bounds = Bounds::FromMinMax({-2, 0, -16}, {2, 4.8f, 16});
    bridge->Init(bus);
    World::StepFor(6);
    const Vector3 eye = GetEye();
    EXPECT_FALSE(world::Roof::IsAbove({eye.x, 3, eye.z}));
    EXPECT_LT(eye.z, -10) << "still behind the bus";
    platform.Destroy();
    World::StepFor(6);
    EXPECT_NEAR(GetEye().x, 0, 0.1f);
}

TEST_F(RideCameraTest, ChaseRisesToShowWhoIsRightBeforeTheBus) {
    Body& own = bus->AddComponent<Body>();
    own.usesGravity = false;
    bridge->Init(bus);
    World::StepFor(6);
    const float usual = GetEye().y;
    SceneObject& other = SceneObject::Create("Somebody slower");
    other.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    other.AddComponent<BoxCollider>().SetBox({0, 1, 0}, {1.8f, 1.5f, 4.0f});
    Body& body = other.AddComponent<Body>();
    body.usesGravity = false;
    const auto getHeightBehind = [&](float speed, Quaternion rotation = {}, float ownSpeed = 8, float ahead = 14) {
        World::StepFor(6, [&] {
            own.Teleport({}, {});
            own.SetVelocity({0, 0, ownSpeed});
            body.Teleport({0, 0, ahead}, rotation);
            body.SetVelocity({0, 0, speed});
            return false;
        });
        return GetEye().y;
    };
    EXPECT_GT(getHeightBehind(5), usual + 2.0f);
    EXPECT_GT(getHeightBehind(8), usual + 2.0f) << "he is right before it, and may brake";
    EXPECT_NEAR(getHeightBehind(9), usual, 0.3f) << "nobody runs into him";
    const SimChaseView& chase = *bridge->GetComponentInChildren<SimChaseView>(true);
    EXPECT_FALSE(chase.FindHidden()) << "through a hole in its roof he would seem to ride on that";
    EXPECT_NEAR(getHeightBehind(9, {}, 8, 11), usual, 0.3f);
    ASSERT_TRUE(chase.FindHidden()) << "who is so near is shown all the same";
    EXPECT_NEAR(chase.FindHidden().value_or(0), 3, 0.2f) << "from nose to tail";
    CameraAxis& round = chase.GetComponent<FollowBody>()->horizontal;
    round.value = 120;
    EXPECT_FALSE(chase.FindHidden()) << "he looks back at his bus";
    round.value = 0;
    EXPECT_NEAR(getHeightBehind(-8, Quaternion::Euler(0, 180, 0)), usual, 0.3f) << "he comes along in a bend";
    EXPECT_FALSE(chase.FindHidden());
    EXPECT_GT(getHeightBehind(0, Quaternion::Euler(0, 100, 0)), usual + 2.0f) << "he crosses";
    EXPECT_GT(getHeightBehind(0, {}, 2.5f), usual + 2.0f) << "he sets out behind somebody who stands";
    EXPECT_GT(getHeightBehind(0, {}, 0), usual + 2.0f) << "whom he halted behind is still there";
    EXPECT_GT(getHeightBehind(0, {}, 0, 18), usual + 2.0f) << "and hidden some metres farther away, too";
    EXPECT_NEAR(getHeightBehind(9), usual, 0.3f) << "and has driven on";
    EXPECT_NEAR(getHeightBehind(0, {}, 1.5f, 11), usual, 0.3f) << "he moves up in a queue";
    EXPECT_TRUE(chase.FindHidden()) << "and sees behind whom";

    body.Teleport({0, 0, -500}, {});
    SceneObject& parked = SceneObject::Create("Somebody who parks");
    parked.SetLayer(static_cast<int>(foundation::Layer::Environment));
    parked.SetPosition({0, 0, 14});
    parked.AddComponent<BoxCollider>().SetBox({0, 1, 0}, {1.8f, 1.5f, 4.0f});
    parked.AddComponent<world::GivesWay>().mass = 900;
    World::StepFor(6, [&] {
        own.Teleport({}, {});
        own.SetVelocity({0, 0, 8});
        return false;
    });
    EXPECT_GT(GetEye().y, usual + 2.0f);
}

TEST_F(RideCameraTest, TheBusHasAHoleForAsLongAsItHidesSomebody) {
    const auto paint = [](Color color) {
        const auto material = Material::Create("unlit");
        material->values.SetColor("_Color", color);
        return material;
    };
    const auto addBox = [](SceneObject& parent, Vector3 middle, Vector3 size,
                           const std::shared_ptr<Material>& material) {
        MeshData box;
        box.AddBox(middle, size);
        parent.AddChild("Box").AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(box)), material);
    };
    const auto shirt = paint(Color{0, 1, 0});
    addBox(*bus, {0, 1.5f, 0}, {2.5f, 3, 12}, paint(Color{1, 0, 0}));
    addBox(*bus, {0, 1, 0}, Vector3::One(), shirt);                           // a passenger
    addBox(*bus, {0, 0.4f, 6}, {2.5f, 0.3f, 0.1f}, world::GetTownMaterial()); // its bumper
    const Vector3 somebody{0, 1, 7};
    addBox(SceneObject::Create("Somebody"), somebody, {0.5f, 1.6f, 0.4f}, shirt);
    bridge->Init(bus);
    World::StepFor(1);

    constexpr int size = 128;
    Peephole hole;
    const auto isSeen = [&](double seconds, std::optional<float> away) {
        World::StepFor(seconds, [&] {
            hole.Show(*bus->GetComponent<SimCameraTarget>(), away);
            return false;
        });
        const Picture picture = Renderer::TakePicture(size, size);
        const Vector3 place = bridge->GetCamera()->WorldToViewport(somebody) * size;
        const Color color = picture.GetPixel(static_cast<int>(place.x), static_cast<int>(place.y));
        return color.g > color.r + color.b;
    };
    EXPECT_FALSE(isSeen(0.5, {}));
    EXPECT_TRUE(isSeen(0.5, 0.8f));
    EXPECT_FALSE(world::GetTownMaterial()->HasKeyword("PEEPHOLE")) << "posts and roofs have the hole, too";
    EXPECT_TRUE(isSeen(0.2, {})) << "it flickers when he is out of sight for a moment";
    EXPECT_FALSE(isSeen(1.5, {})) << "he has gone";
    EXPECT_TRUE(isSeen(0.5, 0.8f));
    hole.Close();
    EXPECT_FALSE(shirt->HasKeyword("PEEPHOLE")) << "other views show the whole bus";
}

TEST_F(RideCameraTest, ChaseLooksFromHigherUpWhereTheWayTurnsOff) {
    bridge->Init(bus);
    const Ref<SimChaseView> view = bridge->GetComponentInChildren<SimChaseView>();
    const auto lead = [&](std::vector<Vector3> places) {
        traffic::GPSInfoData info;
        info.route = std::make_shared<traffic::GPSRoute>(traffic::GPSRoute{std::move(places), {}});
        view->OnGPSUpdate(info);
        World::StepFor(6);
    };
    lead({{0, 0, 2}, {0, 0, 100}});
    const float usual = GetEye().y;
    EXPECT_NEAR(bridge->GetCamera()->GetObject().GetForward().x, 0, 0.01f);
    for (const float side : {-1.0f, 1.0f}) {
        lead({{0, 0, 2}, {0, 0, 15}, {side * 5, 0, 20}, {side * 100, 0, 20}});
        EXPECT_GT(GetEye().y, usual + 2.0f);
        EXPECT_GT(bridge->GetCamera()->GetObject().GetForward().x * side, 0.08f);
    }
    lead({});
    EXPECT_NEAR(GetEye().y, usual, 0.1f) << "he is there";
    lead({{0, 0, 2}, {0, 0, -100}, {60, 0, -100}, {60, 0, 200}});
    EXPECT_NEAR(GetEye().y, usual, 0.1f) << "he has to turn round first";
}

TEST_F(RideCameraTest, ChaseLooksAroundAndStaysOutOfHouses) {
    bridge->Init(bus);
    World::StepFor(1);
    const Vector2 center = Window::GetSize() * 0.5f;
    Input::InjectTouch(0, TouchPhase::Began, center);
    World::Step();
    Input::InjectTouch(0, TouchPhase::Moved, center + Vector2{200, 0});
    World::StepFor(0.3);
    Input::InjectTouch(0, TouchPhase::Ended, center + Vector2{200, 0});
    World::StepFor(0.3);
    EXPECT_GT(std::abs(GetEye().x), 6);
    World::StepFor(6);
    EXPECT_NEAR(GetEye().x, 0, 0.1f);

    SceneObject& house = SceneObject::Create("House");
    house.SetLayer(static_cast<int>(foundation::Layer::Environment));
    house.SetPosition({0, 5, -13});
    house.AddComponent<BoxCollider>().SetBox({}, {10, 10, 8}); // its wall is at -9
    World::StepFor(2);
    EXPECT_GT(GetEye().z, -8);
    house.Destroy();
    World::StepFor(5);
    EXPECT_NEAR(GetEye().z, -12.667f, 0.05f);
}

TEST_F(RideCameraTest, TopDownLooksAheadAndOrbitOpensWhereItShould) {
    bridge->Init(bus);
    director->SetView(SimViewId::TopDown);
    World::StepFor(5);
    EXPECT_NEAR(GetEye().y, 35.33f, 0.05f);
    EXPECT_NEAR(GetEye().z, 9.6f, 0.05f);
    EXPECT_GT(Dot(bridge->GetCamera()->GetObject().GetForward(), Vector3::Down()), 0.999f);

    director->SetView(SimViewId::Orbit);
    const Ref<VirtualCamera> orbit = director->GetRig()->GetViews()[1]->GetVirtualCamera();
    const Ref<OrbitBody> body = orbit->GetComponent<OrbitBody>();
    EXPECT_FLOAT_EQ(body->middle.radius, 12);
    EXPECT_FLOAT_EQ(body->top.height, 6.6f);
    EXPECT_FLOAT_EQ(body->horizontal.value, -10.85f);
    body->horizontal.Turn(90);
    World::StepFor(3);
    EXPECT_NEAR(body->horizontal.value, 79.15f, 0.1f); // waits before it finds back
    World::StepFor(6);
    EXPECT_NEAR(body->horizontal.value, -10.85f, 0.1f);
}

TEST_F(RideCameraTest, AMeasuredBusIsFramedAgainWhenItHasGrown) {
    bridge->Init(bus);
    bus->GetComponent<SimCameraTarget>()->SetLengthOverride(22);
    World::StepFor(1);
    EXPECT_NEAR(GetEye().z, -22, 0.3f);
}

// The bus drives on the right side of a field, along its edge.
TEST_F(RideCameraTest, TheFilmStandsWhereItSeesTheBusAndNobodyDrives) {
    const auto addBox = [](foundation::Layer layer, Vector3 middle, Vector3 size) -> SceneObject& {
        SceneObject& box = SceneObject::Create("Box");
        box.SetLayer(static_cast<int>(layer));
        box.AddComponent<BoxCollider>().SetBox(middle, size);
        return box;
    };
    SceneObject& road = addBox(foundation::Layer::Road, {100, -0.5f, 0}, {204, 1, 400});
    road.SetTag(foundation::carriagewayTag);
    SceneObject& field = addBox(foundation::Layer::Terrain, {-102, -0.5f, 0}, {200, 1, 400});
    bridge->Init(bus);
    GetSignals().SetSpeed(15);
    director->SetView(SimViewId::Cinematic);
    SimCinematicView& film = *Scenes::FindFirst<SimCinematicView>();
    film.SetShots({MakeBusShots().front()});
    const auto expectEyes = [&](auto areGood) {
        World::Step();
        for (int i = 0; i < 20; ++i) {
            film.Cut();
            const Vector3 eye = film.GetObject().GetPosition();
            EXPECT_TRUE(areGood(eye)) << eye.x << " " << eye.y << " " << eye.z;
        }
    };
    expectEyes([](Vector3 eye) { return eye.x < -2 && eye.y < 3; });

    SceneObject& house = addBox(foundation::Layer::Environment, {-52, 4, 0}, {100, 8, 400});
    expectEyes([](Vector3 eye) { return eye.y > 15; }); // no parapet hides the bus
    house.DestroyNow();

    road.DestroyNow(); // now the bus is on a bridge
    field.SetPosition({100, -8, 0});
    SceneObject& deck = SceneObject::Create("Deck");
    deck.SetLayer(static_cast<int>(foundation::Layer::Road));
    deck.AddComponent<MeshCollider>().SetMesh(
        CookTriangles({{-4, 0, -200}, {-4, 0, 200}, {4, 0, 200}, {4, 0, -200}}, {0, 1, 2, 0, 2, 3}));
    expectEyes([](Vector3 eye) { return eye.y > 2; });
}

TEST_F(RideCameraTest, ALensThatRidesAlongBeginsOnTheSideWhereNothingComes) {
    SceneObject& house = SceneObject::Create("House");
    house.SetLayer(static_cast<int>(foundation::Layer::Environment));
    house.AddComponent<BoxCollider>().SetBox({-7, 4, 50}, {8, 8, 20}); // on the left, in two or three seconds
    bridge->Init(bus);
    GetSignals().SetSpeed(15);
    director->SetView(SimViewId::Cinematic);
    SimCinematicView& film = *Scenes::FindFirst<SimCinematicView>();
    film.SetShots({MakeBusShots()[2]});
    for (int i = 0; i < 20; ++i) {
        film.Cut();
        World::Step();
        EXPECT_GT(film.GetVirtualCamera()->GetPose().position.x, 0.0f);
    }
}

TEST_F(RideCameraTest, TheFilmCutsWhenSomebodyRidesIntoTheLens) {
    bridge->Init(bus);
    GetSignals().SetSpeed(15);
    director->SetView(SimViewId::Cinematic);
    SimCinematicView& film = *Scenes::FindFirst<SimCinematicView>();
    film.SetShots({MakeBusShots()[3]});
    film.Cut();
    World::StepFor(1);
    int cuts = 0;
    film.OnShotChanged.Add(&film, [&](const SimCinematicShot&) { ++cuts; });
    World::StepFor(0.5);
    EXPECT_EQ(cuts, 0);
    SceneObject& scooter = SceneObject::Create("Scooter");
    scooter.SetLayer(static_cast<int>(foundation::Layer::AIVehicle));
    scooter.SetPosition(film.GetVirtualCamera()->GetPose().position);
    scooter.AddComponent<BoxCollider>().SetBox({}, {0.7f, 1.6f, 1.8f});
    World::StepFor(0.3);
    EXPECT_GT(cuts, 0);
}

TEST_F(RideCameraTest, StopCamerasComeAndGo) {
    bridge->Init(bus);
    std::vector<CameraAngleEnum> told;
    ICameraControllerHelper::CameraChangedEvent listeners = bridge->GetOnCameraChanged();
    listeners.Add([&told](CameraAngleEnum angle) { told.push_back(angle); });
    bridge->SetOnCameraChanged(listeners);

    bridge->SwitchCam(CameraAngleEnum::Cabin);
    bridge->EnableSpecialCam();
    bridge->EnableSpecialCam();
    bridge->DisableSpecialCam();
    EXPECT_EQ(bridge->GetCurrentCameraAngle(), CameraAngleEnum::Cabin);
    bridge->EnableIntermediateCam();
    bridge->SetNextCameraAngle(); // can't leave it
    EXPECT_EQ(director->GetCurrentView(), SimViewId::IntermediateStop);
    EXPECT_EQ(told, (std::vector{CameraAngleEnum::Cabin, CameraAngleEnum::PassengerDoorCam, CameraAngleEnum::Cabin,
                                 CameraAngleEnum::IntermediateStopCam}));

    LogRecorder log;
    GetSignals().SetSpeed(1.9f);
    World::StepFor(2);
    EXPECT_EQ(director->GetCurrentView(), SimViewId::IntermediateStop);
    GetSignals().SetSpeed(3);
    World::StepFor(1);
    EXPECT_EQ(director->GetCurrentView(), SimViewId::Interior);
    EXPECT_TRUE(log.Contains("A stop camera was still held while the bus was driving"));
}

// A film and the views at a stop are none to drive in.
TEST_F(RideCameraTest, TheNextRideBeginsInTheViewThatWasChosenToDriveIn) {
    const auto beginRide = [this] {
        bridge->Init(bus);
        SimCameraLegacySweep& sweep = *bridge->GetComponent<SimCameraLegacySweep>();
        sweep.StartRoutine(sweep.StartFade(bus));
        sweep.StartRoutine(sweep.ContinueStartFade(true));
        World::StepFor(3);
        return bridge->GetCurrentCameraAngle();
    };
    EXPECT_EQ(beginRide(), CameraAngleEnum::Follow);
    bridge->SetNextCameraAngle();
    bridge->SetNextCameraAngle();
    bridge->EnableSpecialCam();
    bridge->SetNextCameraAngle();
    bridge->DisableSpecialCam();
    director->SetView(SimViewId::Cinematic);
    bridge->SetNextCameraAngle();
    EXPECT_NE(bridge->GetCurrentCameraAngle(), CameraAngleEnum::Cabin);
    StoredSettings::Save();
    StoredSettings::Reload();
    EXPECT_EQ(beginRide(), CameraAngleEnum::Cabin);
}

TEST_F(RideCameraTest, SweepsOwnTheScreenAndGiveItBack) {
    bridge->Init(bus);
    const Ref<SimCameraSweep> sweep = bridge->GetComponent<SimCameraSweep>();
    const auto path = std::make_shared<const Spline>(std::vector<Vector3>{{50, 10, 0}, {0, 10, 50}});
    sweep->StartSweep(path, bus, 2, false);
    EXPECT_TRUE(director->IsSuspended());
    World::StepFor(1);
    EXPECT_GT(GetEye().x, 5);
    director->NextView(); // chosen, but not shown
    World::StepFor(1.5);
    EXPECT_FALSE(sweep->IsPlaying());
    EXPECT_EQ(director->GetCurrentView(), SimViewId::Orbit);

    SceneObject& shot = SceneObject::Create("Shot");
    shot.SetPose({0, 2, 20}, Quaternion::Euler(0, 180, 0));
    sweep->Hold(&shot);
    World::StepFor(3);
    EXPECT_TRUE(GetEye() == Vector3(0, 2, 20));
    sweep->SetEnabled(false);
    EXPECT_FALSE(director->IsSuspended());

    SceneObject& cutscene = SceneObject::Create("Cutscene");
    VirtualCamera& first = cutscene.AddChild("Shot 1").AddComponent<VirtualCamera>();
    CutsceneCameraTakeover::Take(cutscene);
    EXPECT_EQ(first.priority, 30);
    CutsceneCameraTakeover::Release(cutscene);
    EXPECT_EQ(first.priority, 0);
}

TEST_F(RideCameraTest, ABrainThatSomethingSwitchedOffComesBack) {
    bridge->Init(bus);
    LogRecorder log;
    for (int i = 0; i < 2; ++i) {
        bridge->GetBrain()->SetEnabled(false);
        World::StepFor(0.1);
        EXPECT_TRUE(bridge->GetBrain()->IsEnabled());
    }
    EXPECT_EQ(log.GetLines().size(), 1u);
    bridge->Init(nullptr);
    EXPECT_TRUE(log.Contains("[SimCameraLegacyBridge] Init called with no bus."));
}

TEST_F(RideCameraTest, ACommandHoldsTheCameraAtAPlaceUntilItIsSetFree) {
    AddConsoleCommands();
    bridge->Init(bus);
    std::string answer;
    ASSERT_TRUE(Console::Run("camera.place 100 20 300 0 0 0", answer)) << answer;
    World::StepFor(1);
    EXPECT_NEAR(Distance(GetEye(), {100, 20, 300}), 0, 0.01f);
    ASSERT_TRUE(Console::Run("camera.place", answer)) << answer;
    World::StepFor(1);
    EXPECT_LT(Distance(GetEye(), bus->GetPosition()), 50);
}

TEST_F(RideCameraTest, AnchorsCanBeOverridden) {
    const Ref<SimCameraTarget> target = bus->GetComponent<SimCameraTarget>();
    const Ref<SceneObject> authored = target->TryGetAnchor(SimViewId::Orbit);
    SceneObject& other = bus->AddChild("Other");
    target->SetAnchor(SimViewId::Orbit, &other);
    EXPECT_EQ(target->TryGetAnchor(SimViewId::Orbit).Get(), &other);
    target->SetAnchor(SimViewId::Orbit, nullptr);
    EXPECT_EQ(target->TryGetAnchor(SimViewId::Orbit), authored);
    EXPECT_FALSE(target->TryGetAnchor(SimViewId::Bumper));
    EXPECT_EQ(target->TryGetAnchor(SimViewId::Chase).Get(), bus.Get());
}

TEST_F(RideCameraTest, GlassIsClearFromInsideAndMirrorsFromOutside) {
    const auto pane = Material::Create("glass", "Windscreen");
    vehicle::GlassReference& glass = bus->AddComponent<vehicle::GlassReference>();
    glass.glass = {pane};
    director->Bind(bus->GetComponent<SimCameraTarget>());
    bridge->SwitchCam(CameraAngleEnum::Follow);
    SceneObject::Create("Ride").AddComponent<VehicleGlassController>().Initialize(&glass, *bridge);
    const std::pair<CameraAngleEnum, float> views[] = {{CameraAngleEnum::Follow, glass.exteriorAlpha},
                                                       {CameraAngleEnum::Cabin, glass.interiorAlpha},
                                                       {CameraAngleEnum::TopOfTheTruck, glass.interiorAlpha},
                                                       {CameraAngleEnum::Orbit, glass.exteriorAlpha}};
    for (const auto& [view, alpha] : views) {
        bridge->SwitchCam(view);
        EXPECT_FLOAT_EQ(pane->values.GetColor("_Color").a, alpha) << ToText(view);
    }
}

TEST_F(RideCameraTest, AngleTablesAnswerAndRemember) {
    const auto addAngle = [this](CameraAngleEnum angle, int order) {
        CameraAngleReferences& reference = bus->AddChild("Angle").AddComponent<CameraAngleReferences>();
        reference.cameraAngleEnum = angle;
        reference.targetTransform = &reference.GetObject();
        reference.orderInManualSwitch = order;
    };
    addAngle(CameraAngleEnum::Orbit, 2);
    addAngle(CameraAngleEnum::Follow, 1);
    CameraAngles& angles = bus->AddComponent<CameraAngles>();
    EXPECT_EQ(angles.GetCameraAngleReferences().front()->cameraAngleEnum, CameraAngleEnum::Follow);
    Ref<SceneObject> place;
    EXPECT_TRUE(angles.TryGetCameraTarget(CameraAngleEnum::Orbit, place));
    EXPECT_FALSE(angles.IsCurrentCameraIsInterior());
    EXPECT_FALSE(angles.TryGetCameraTarget(CameraAngleEnum::Cabin, place));
    EXPECT_TRUE(angles.IsCurrentCameraIsInterior()); // asking is enough
}

} // namespace cameras
