#include "engine/World.h"
#include "engine/device/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/cameras/BusViews.h"
#include "game/cameras/menu/CameraControl.h"
#include "game/cameras/menu/GarageCamera.h"
#include "game/cameras/menu/PreviewCameraInputOverride.h"
#include "game/world/builders/BusAssembly.h"

#include <gtest/gtest.h>

using namespace engine;

namespace cameras {

// A bus on an empty place, a camera that circles it, and a button in the lower left of the screen.
class MenuCameraTest : public testing::Test {
protected:
    static constexpr Vector2 button{60, 60};
    static constexpr Vector2 open{640, 500};

    void SetUp() override {
        Window::SetSize(1280, 720);
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.AddComponent<Canvas>();
        canvas.AddChild("Button").AddComponent<Image>().GetComponent<RectTransform>()->Place({0, 0}, {}, {200, 200});
        target = &SceneObject::Create("Bus");
        SceneObject& eye = SceneObject::Create("Camera");
        eye.SetActive(false);
        eye.SetTag("MainCamera");
        eye.AddComponent<Camera>();
        camera = &eye.AddComponent<GarageCamera>();
        orbit = eye.GetComponent<OrbitCamera>();
        orbit->target = target;
        orbit->rotationSensitivity = {0.2f, 0.2f};
        input = eye.GetComponent<CameraInput>();
        eye.SetActive(true);
        World::StepFor(0.1);
    }
    void TearDown() override { World::Clear(); }

    static void Drag(int finger, Vector2 from, Vector2 to) {
        Input::InjectTouch(finger, TouchPhase::Began, from);
        World::Step();
        for (int i = 1; i <= 10; ++i) {
            Input::InjectTouch(finger, TouchPhase::Moved, Lerp(from, to, static_cast<float>(i) / 10));
            World::Step();
        }
    }

    static void Lift(int finger, Vector2 from) {
        Input::InjectTouch(finger, TouchPhase::Ended, from);
        World::StepFor(0.1);
    }

    Ref<SceneObject> target;
    Ref<GarageCamera> camera;
    Ref<OrbitCamera> orbit;
    Ref<CameraInput> input;
};

TEST_F(MenuCameraTest, AFingerTurnsItUnlessItCameDownOnAButton) {
    Drag(0, button, open);
    Lift(0, open);
    EXPECT_FLOAT_EQ(orbit->GetRot().y, 0.0f);
    Drag(0, open, button); // goes on over the button
    const float turned = orbit->GetRot().y;
    EXPECT_NEAR(turned, 0.2f * (button.x - open.x), 1.0f);
    Lift(0, button);
    World::StepFor(0.5);
    EXPECT_FLOAT_EQ(orbit->GetRot().y, turned); // and doesn't turn on by itself
    input->_cameraInputAllowedUILayers = MaskOf({0});
    Drag(0, button, open);
    EXPECT_GT(orbit->GetRot().y, turned);
}

TEST_F(MenuCameraTest, TwoFingersZoomWithinTheLimitsAndDoNotTurn) {
    orbit->zoomSensitivity = 0.02f;
    orbit->SetDistance(10.0f);
    Drag(0, {600, 400}, {600, 400});
    Drag(1, {680, 400}, {880, 400});
    EXPECT_NEAR(orbit->GetDistance(), 6.0f, 0.6f);
    EXPECT_FLOAT_EQ(orbit->GetRot().y, 0.0f);
    orbit->SetDistance(100.0f);
    World::Step();
    EXPECT_FLOAT_EQ(orbit->GetDistance(), orbit->maxDistance);
}

TEST_F(MenuCameraTest, LeftAloneItTurnsSlowlyBetweenItsLimits) {
    orbit->_autoRotate = true;
    orbit->_autoRotateDelay = 1.0f;
    orbit->_autoRotateSpeed = 10.0f;
    orbit->horizontalMaxAngle = 15.0f;
    orbit->horizontalMinAngle = -15.0f;
    World::StepFor(0.8);
    EXPECT_FLOAT_EQ(orbit->GetRot().y, 0.0f);
    World::StepFor(1.2);
    EXPECT_GT(orbit->GetRot().y, 5.0f);
    float highest = 0.0f;
    float lowest = 0.0f;
    for (int i = 0; i < 60; ++i) {
        World::StepFor(0.1);
        highest = std::max(highest, orbit->GetRot().y);
        lowest = std::min(lowest, orbit->GetRot().y);
    }
    EXPECT_NEAR(highest, 15.0f, 0.5f);
    EXPECT_LT(lowest, -10.0f);
}

TEST_F(MenuCameraTest, ScreensMoveItWithinItsLimits) {
    orbit->MoveCameraToAngleAndDistance(500, 30, 100, 0.0f, true);
    EXPECT_FLOAT_EQ(orbit->GetRot().x, orbit->verticalMaxAngle); // 500 is 140
    EXPECT_FLOAT_EQ(orbit->GetDistance(), orbit->maxDistance);
    orbit->MoveCameraToAngle(10, 0, 2.0f);
    World::StepFor(0.3);
    orbit->MoveCameraToAngle(20, 60, 0.5f); // takes the place of the first
    World::StepFor(3);
    EXPECT_FLOAT_EQ(orbit->GetRot().x, 20.0f);
    EXPECT_FLOAT_EQ(orbit->GetRot().y, 60.0f);
}

TEST_F(MenuCameraTest, APreviewAreaTakesOverAndGivesBack) {
    SceneObject& area = Scenes::FindFirst<Canvas>()->GetObject().AddChild("Area");
    area.AddComponent<RectTransform>().Place({1, 1}, {}, {700, 700});
    area.AddComponent<PreviewCameraInputOverride>();
    World::Step();
    const Vector2 inside{1100, 600};
    Drag(0, inside, inside - Vector2{100, 0});
    EXPECT_TRUE(input->ManualCameraRotation);
    EXPECT_NEAR(orbit->GetRot().y, -0.2f * 150.0f, 5.0f); // 1.5 times as quickly
    area.SetActive(false);                                // in the middle of it
    EXPECT_FALSE(input->ManualCameraRotation);
    Lift(0, inside);
    area.SetActive(true);
    Input::InjectMouseMove(inside);
    Input::InjectWheel(1);
    World::Step();
    World::Step();
    EXPECT_TRUE(input->ManualCameraRotation);
    World::StepFor(0.3);
    EXPECT_FALSE(input->ManualCameraRotation);
}

TEST_F(MenuCameraTest, InTheGarageItGlidesToPartsAndBack) {
    const world::Bus bus = world::AddBus(*target, "Bus");
    vehicle::CameraAngles& angles = AddGarageViews(*bus.root, *bus.model);
    Ref<SceneObject> cabin;
    ASSERT_TRUE(angles.TryGetCameraTarget(vehicle::CameraAngleEnum::GarageCabin, cabin));
    camera->SetOrbitTarget(cabin);
    camera->garageInteriorCamera->Iniialize(bus.root);
    int focused = 0;
    camera->OnCameraFocused.Add(&*camera, [&focused] { ++focused; });
    const SceneObject& eye = camera->GetObject();
    using enum garage::CustomizablePartType;
    camera->SwitchCamera({.customizablePartType = Front_Guard});
    World::StepFor(4);
    EXPECT_EQ(focused, 1);
    EXPECT_GT(eye.GetPosition().z, bus.model->measures.front); // before the bus
    Drag(0, open, open + Vector2{200, 0});
    EXPECT_GT(Dot(eye.GetForward(), Vector3{0, 0, -1}), 0.5f); // still looks at it
    Lift(0, open);
    camera->SwitchCamera({.customizablePartType = Tiger}); // has no place of its own
    World::StepFor(4);
    EXPECT_EQ(focused, 3); // at once, and on arrival
    EXPECT_LT(Distance(eye.GetPosition(), cabin->GetPosition()), 0.02f);
    Drag(0, open, open + Vector2{3000, 0});
    World::StepFor(1);
    EXPECT_NEAR(Angle(eye.GetRotation(), cabin->GetRotation()), camera->garageInteriorCamera->LookingBackLimitAngle, 2);
}

TEST(MapCameraTest, OnlyTheLastFlightReportsAndAQuestionTurnsTheMapGrey) {
    SceneObject& eye = SceneObject::Create("Map Camera");
    eye.SetPose({0, 30, -15}, Quaternion::Euler(60, 0, 0));
    CameraControl& control = eye.AddComponent<CameraControl>();
    float percent = -1.0f;
    control.CamZoomLevel = [&percent](float now) { percent = now; };
    int first = 0;
    int second = 0;
    control.MoveCameraToPosition(Vector3{5, 0, 5}, [&first] { ++first; }, 60.0f);
    World::StepFor(0.3);
    control.MoveCameraToPosition(Vector3{-20, 0, 5}, [&second] { ++second; }, 10.0f);
    World::StepFor(2);
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1);
    EXPECT_NEAR(control.GetTouchCamera().GetCenter().x, -20.0f, 0.1f);
    EXPECT_FLOAT_EQ(percent, 0.0f);

    std::vector<CameraMovementState> states;
    control.cameraStateUpdate.Add(&control, [&states](CameraMovementState state) { states.push_back(state); });
    control.ChangeCameraState(CameraMovementState::CantMoveAndZoom, true);
    EXPECT_FALSE(eye.GetComponent<TouchCameraInput>()->IsEnabled());
    World::StepFor(0.4);
    EXPECT_EQ(states, std::vector{CameraMovementState::CantMoveAndZoom});
    EXPECT_FLOAT_EQ(eye.GetComponent<CameraGrayScale>()->transition, 1.0f);

    control.ChangeCameraState(CameraMovementState::CanMoveAndZoom, true);
    eye.SetActive(false); // behind another screen
    World::StepFor(0.4);
    eye.SetActive(true);
    World::StepFor(0.4);
    EXPECT_FLOAT_EQ(eye.GetComponent<CameraGrayScale>()->transition, 0.0f);
    World::Clear();
}

} // namespace cameras
