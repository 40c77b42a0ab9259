// The older cameras: which angle comes next, where each stands, and that what shakes comes to rest.

#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "game/older/cameras/CameraControllerNew.h"
#include "game/older/cameras/CameraTransitionManager.h"
#include "game/older/cameras/OrbitToys.h"
#include "tests/game/career/CareerTest.h"

#include <stdexcept>

namespace older {
namespace {

using namespace engine;
using cameras::CameraAngleEnum;
using enum CameraAngleEnum;

// Drives the older camera components on a bare bus and compares where the eye ends up with points
// given in the bus's own space. The fixture puts the bus at z 50 and hangs four anchors on it,
// three ordinary angles and one special, each a unit farther along z than the last. The camera is
// an object of its own, and each test adds to it the controller it needs, initializes that with
// the bus and lets the world run before it measures. The curve and the orbit limits are also
// checked as plain arithmetic, without any stepping.
class OlderCameras : public career::CareerTest {
protected:
    OlderCameras() {
        bus = &SceneObject::Create("Bus");
        bus->SetPosition({0, 0, 50});
        auto& table = bus->AddComponent<vehicle::CameraAngles>();
        int order = 0;
        // The first pair gives the whole list its type. The running order is also the anchor's z:
        // Cabin lies at (1, 2, 0) and PassengerDoorCam at (1, 2, 3), the points that the tests
        // look for.
        for (const auto& [angle, isSpecial] :
             {std::pair{Cabin, false}, {TopOfTheTruck, false}, {Follow, false}, {PassengerDoorCam, true}}) {
            SceneObject& anchor = bus->AddChild(std::string(ToText(angle)));
            anchor.SetLocalPosition({1, 2, static_cast<float>(order)});
            auto& reference = anchor.AddComponent<vehicle::CameraAngleReferences>();
            reference.cameraAngleEnum = angle;
            reference.targetTransform = &anchor;
            reference.isSpecialCamAngle = isSpecial;
            reference.orderInManualSwitch = order++;
        }
        // The anchors have to hang on the bus by now, for the table gathers them here.
        table.CacheAllCameraAngles();
        table.Init();
        eye = &SceneObject::Create("Camera");
        eye->AddComponent<Camera>();
    }

    Ref<SceneObject> bus;
    Ref<SceneObject> eye;
};

TEST_F(OlderCameras, GoRoundTheAnglesOfTheBusAndThoseOfItsStops) {
    auto& controller = eye->AddComponent<CameraController>();
    controller.Init(bus);
    // The angle after Init comes first, so three changes give four entries: the three ordinary
    // angles and Cabin again. The special door angle never turns up in the round.
    std::vector<CameraAngleEnum> seen{controller.GetCurrentCameraAngle()};
    for (int i = 0; i < 3; ++i) {
        controller.SetNextCameraAngle();
        seen.push_back(controller.GetCurrentCameraAngle());
    }
    EXPECT_EQ(seen, (std::vector{Cabin, TopOfTheTruck, Follow, Cabin}));
    World::StepFor(0.5);
    EXPECT_LT(Distance(eye->GetPosition(), bus->TransformPoint({1, 2, 0})), 0.05f) << "in the driver's seat";
    controller.EnableSpecialCam();
    World::StepFor(1.5);
    EXPECT_LT(Distance(eye->GetPosition(), bus->TransformPoint({1, 2, 3})), 0.05f) << "it has glided to the door";
    controller.DisableSpecialCam();
    // Leaving the special angle leads to Follow, though Cabin was the angle before it.
    EXPECT_EQ(controller.GetCurrentCameraAngle(), Follow);
    World::StepFor(2);
    // Taken after two seconds of rest, as the shake is measured against this place: more than
    // 0.001 away while it lasts, within 0.01 once it is over.
    const Vector3 behind = eye->GetPosition();
    EXPECT_LT(behind.z, bus->GetPosition().z - 8);
    eye->GetComponent<CameraShake>()->TriggerShake(0.3f, 5);
    World::StepFor(0.1);
    EXPECT_GT(Distance(eye->GetPosition(), behind), 1e-3f);
    World::StepFor(2);
    EXPECT_LT(Distance(eye->GetPosition(), behind), 0.01f);
    controller.SetCurrentCameraAngle(Orbit);
    World::StepFor(0.5);
    EXPECT_GT(Distance(eye->GetPosition(), bus->GetPosition()), 9.0f) << "it circles a whole bus";
}

TEST_F(OlderCameras, LetAShotHoldTheCameraAndTakeItBack) {
    auto& controller = eye->AddComponent<CameraController>();
    controller.Init(bus);
    World::StepFor(0.1);
    SceneObject& front = SceneObject::Create("Front");
    front.SetPosition({20, 3, 80});
    auto& sweep = eye->AddComponent<CameraSweep>();
    sweep.cameraController = &controller;
    // The routine has to own the camera wholly: the place is compared exactly, so a controller
    // still pulling at it would fail the test. Enabling the controller afterwards is what gives
    // the camera back.
    sweep.StartRoutine(sweep.StartFade(&front));
    World::StepFor(0.5);
    EXPECT_EQ(eye->GetPosition(), front.GetPosition());
    controller.SetEnabled(true);
    World::StepFor(0.5);
    EXPECT_LT(Distance(eye->GetPosition(), bus->TransformPoint({1, 2, 0})), 0.05f) << "in the driver's seat again";
}

TEST_F(OlderCameras, FlyPastTheBusAndSitDownAgain) {
    auto& controller = eye->AddComponent<CameraController>();
    controller.Init(bus);
    auto& sweep = eye->AddComponent<CameraSweep>();
    sweep.cameraController = &controller;
    const Ref<vehicle::CameraAngles> angles = bus->GetComponent<vehicle::CameraAngles>();
    // The path is in the bus's space, 15 to its side, from 15 before it to 15 behind. After one
    // second z is near 5, so 10 of the 30 units are done, a third of the way.
    angles->dollyPath = std::make_shared<Spline>(std::vector<Vector3>{{-15, 3, 15}, {-15, 3, -15}});
    sweep.StartRoutine(sweep.SweepCam(angles));
    World::StepFor(1);
    const Vector3 place = bus->InverseTransformPoint(eye->GetPosition());
    EXPECT_NEAR(place.x, -15, 0.1f);
    EXPECT_NEAR(place.z, 5, 1);
    EXPECT_LT(Angle(eye->GetForward(), bus->GetPosition() - eye->GetPosition()), 15) << "it looks at the bus";
    // Nobody enables the controller here: unlike StartFade, this shot gives the camera back by
    // itself when it is over.
    World::StepFor(3);
    EXPECT_LT(Distance(eye->GetPosition(), bus->TransformPoint({1, 2, 0})), 0.05f) << "in the driver's seat again";
}

TEST_F(OlderCameras, FlyAlongACurveWithFourPointsAndRefuseFewer) {
    const std::vector<Vector3> points{{0, 0, 0}, {0, 0, 3}, {3, 0, 3}, {3, 0, 0}};
    // At 0.5 the four points weigh 1/8, 3/8, 3/8 and 1/8, so x is 9/8 + 3/8 = 1.5 and z is 9/8 +
    // 9/8 = 2.25. At 0 the derivative is three times the first leg, 3 * (0, 0, 3). Such numbers
    // are exact in a float, hence the plain comparison.
    EXPECT_EQ(CameraTransitionManager::CalculateCubicBezierPoint(points, 0.5f), (Vector3{1.5f, 0, 2.25f}));
    EXPECT_EQ(CameraTransitionManager::CalculateCubicBezierFirstDerivative(points, 0), (Vector3{0, 0, 9}));
    EXPECT_THROW(CameraTransitionManager::CalculateCubicBezierPoint(std::span(points).first(3), 0.5f),
                 std::invalid_argument);
    auto& manager = eye->AddComponent<CameraTransitionManager>();
    manager.Initialize(eye->GetComponent<Camera>(), bus->GetComponent<vehicle::CameraAngles>());
    // An angle that the bus lacks must leave the current one as it was, not an empty view.
    manager.TransitionToAngle(DriverSeatView); // the bus has none
    World::StepFor(0.1);
    EXPECT_EQ(manager.GetCurrentAngle(), Cabin);
    manager.TransitionToAngle(PassengerDoorCam);
    World::StepFor(0.1);
    EXPECT_EQ(manager.GetCurrentAngle(), PassengerDoorCam);
    EXPECT_EQ(eye->GetPosition(), bus->TransformPoint({1, 2, 3}));
}

TEST_F(OlderCameras, StandFartherFromLongVehiclesAndBeforeWalls) {
    // Kinematic, so that gravity doesn't move the bus while the camera is measured against it.
    bus->AddComponent<Body>().SetKinematic(true);
    bus->AddComponent<BoxCollider>().SetBox({0, 1.5f, 0}, {2.5f, 3, 12});
    const Ref<VehicleController> vehicle = &bus->AddComponent<VehicleController>();
    auto& camera = eye->AddComponent<CameraControllerNew>();
    // The first preset wants a seat for which the bus has no anchor, so Initialize has to pass on
    // to the second, the plain default.
    camera.CameraPresets = {CameraPreset{.cameraAngle = DriverSeatView, .IsFirstPerson = true}, CameraPreset{}};
    camera.Initialize(vehicle);
    EXPECT_FALSE(camera.GetActivePreset().IsFirstPerson) << "the bus has no such seat";
    World::StepFor(1);
    const float free = Distance(eye->GetPosition(), bus->GetPosition());
    // The 12 is the length of the box above. The preset's place for that length, plus 0.3, has to
    // agree with the real distance to within one unit.
    EXPECT_NEAR(free, CameraPreset{}.GetPlace(12).Length() + 0.3f, 1.0f);
    EXPECT_LT(CameraPreset{}.GetPlace(5).Length(), CameraPreset{}.GetPlace(12).Length());
    SceneObject& wall = SceneObject::Create("Wall");
    // Eight behind the bus, so at z 42. The camera has to end on the bus's side of it, with a
    // greater z.
    wall.SetPosition(bus->TransformPoint({0, 2, -8}));
    wall.AddComponent<BoxCollider>().SetBox({}, {20, 20, 0.5f});
    World::StepFor(1);
    EXPECT_GT(eye->GetPosition().z, wall.GetPosition().z);
}

TEST_F(OlderCameras, OrbitsKeepWithinTheirLimits) {
    OrbitView view{.yawLimits = {-30, 30}};
    // Far more than the limits allow in each direction: yaw stops at 30, and pitch and distance
    // stop at the x of their limits.
    view.Turn(500, -500);
    view.Zoom(500);
    EXPECT_EQ(view.yaw, 30);
    EXPECT_EQ(view.pitch, view.pitchLimits.x);
    EXPECT_EQ(view.distance, view.distanceLimits.x);
    auto& showcase = eye->AddComponent<TruckCameraController>();
    showcase.truck = bus;
    // Five changes lead to Hood and two more to Exterior360, so a mode that is added or moved
    // changes these counts.
    for (int i = 0; i < 5; ++i) {
        showcase.CycleCameraMode();
    }
    World::StepFor(0.1);
    EXPECT_EQ(showcase.cameraMode, ShowcaseMode::Hood);
    // The two directions are nearly opposite, within about 8 degrees, so the camera stands before
    // the bus and looks back at it.
    EXPECT_LT(Dot(eye->GetForward(), bus->GetForward()), -0.99f) << "it looks at the bus";
    showcase.CycleCameraMode();
    showcase.CycleCameraMode();
    EXPECT_EQ(showcase.cameraMode, ShowcaseMode::Exterior360);
}

} // namespace
} // namespace older
