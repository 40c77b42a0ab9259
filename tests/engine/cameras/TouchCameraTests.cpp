/*
 * Drives a touch camera with injected fingers and checks which point of the ground is seen at a
 * given pixel. The pixel is followed down to the plane y = 0 before and after a gesture, so a map
 * that sticks to the finger gives the same point twice. Movements are smoothed, so the tests let
 * the world run on for a while before they measure.
 */
#include "engine/World.h"
#include "engine/cameras/TouchCamera.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class TouchCameraTest : public testing::Test {
protected:
    void SetUp() override {
        Window::SetSize(1280, 720);
        SceneObject& object = SceneObject::Create("Map Camera");
        object.SetPose({0, 30, -15}, Quaternion::Euler(60, 0, 0));
        eye = &object.AddComponent<Camera>();
        // Brings the TouchCamera along, which is fetched in the next line without having been
        // added.
        object.AddComponent<TouchCameraInput>();
        camera = object.GetComponent<TouchCamera>();
        World::Step();
    }

    void TearDown() override { World::Clear(); }

    // What the player sees at this place of the screen.
    Vector3 GetPointAt(Vector2 pixel) const {
        const Ray ray = eye->ScreenToRay(pixel);
        // Goes along the ray until y is 0, which needs a ray that points downwards. In the middle
        // of the screen at the start: 30 / 0.866 = 34.6 m, which ends at z = -15 + 17.3 = 2.3.
        return ray.origin + ray.direction * (ray.origin.y / -ray.direction.y);
    }

    static void Move(int finger, Vector2 from, Vector2 to) {
        // One event for each step, and the tenth lies exactly on the goal. The touch must have
        // begun before and is not ended here.
        for (int i = 1; i <= 10; ++i) {
            Input::InjectTouch(finger, TouchPhase::Moved, Lerp(from, to, static_cast<float>(i) / 10));
            World::Step();
        }
    }

    Ref<Camera> eye;
    Ref<TouchCamera> camera;
};

} // namespace

TEST_F(TouchCameraTest, TheMapStaysUnderTheFinger) {
    const Vector2 from{400, 300};
    const Vector2 to{700, 420};
    const Vector3 held = GetPointAt(from);
    Input::InjectTouch(0, TouchPhase::Began, from);
    World::Step();
    Move(0, from, to);
    World::StepFor(1);
    EXPECT_LT(Distance(GetPointAt(to), held), 0.1f);
    EXPECT_TRUE(camera->GetComponent<TouchCameraInput>()->IsDragging());
    Input::InjectTouch(0, TouchPhase::Ended, to);
    World::StepFor(1);
    EXPECT_LT(Distance(GetPointAt(to), held), 0.1f); // the finger had come to rest

    camera->highestPoint = {2, 2};
    camera->SetCenter({50, 0, 50});
    World::StepFor(1);
    // The centre asked for lies outside, so it is held at the limit, whose two numbers are x and
    // z.
    EXPECT_LT(Distance(GetPointAt({640, 360}), {2, 0, 2}), 0.1f);
}

TEST_F(TouchCameraTest, TwoFingersZoomAroundTheirMiddle) {
    const Vector2 middle{500, 400};
    const Vector3 held = GetPointAt(middle);
    Input::InjectTouch(0, TouchPhase::Began, middle - Vector2{100, 0});
    Input::InjectTouch(1, TouchPhase::Began, middle + Vector2{100, 0});
    World::Step();
    for (int i = 1; i <= 10; ++i) {
        const Vector2 apart{100 + 6.0f * static_cast<float>(i), 0};
        Input::InjectTouch(0, TouchPhase::Moved, middle - apart);
        Input::InjectTouch(1, TouchPhase::Moved, middle + apart);
        World::Step();
    }
    World::StepFor(1);
    // The fingers go from 200 to 320 pixels apart, a factor of 1.6, which brings the height from
    // 30 down to 18.75.
    EXPECT_NEAR(camera->GetZoom(), 30 / 1.6f, 0.1f);
    EXPECT_LT(Distance(GetPointAt(middle), held), 0.2f);
}

TEST_F(TouchCameraTest, FliesToWhatTheMenuChose) {
    // 500 is more than the camera allows, so the flight ends at zoomMax.
    camera->Focus({40, 0, -20}, Quaternion::Euler(80, 0, 0), 500);
    World::StepFor(0.5);
    EXPECT_TRUE(camera->IsFocusing());
    World::StepFor(0.6);
    EXPECT_FALSE(camera->IsFocusing());
    EXPECT_LT(Distance(GetPointAt({640, 360}), {40, 0, -20}), 0.1f);
    EXPECT_NEAR(eye->GetObject().GetPosition().y, camera->zoomMax, 0.1f);
    camera->StartRoutine(camera->ZoomTo(20, 0.5f));
    World::StepFor(1.5);
    EXPECT_NEAR(eye->GetObject().GetPosition().y, 20, 0.1f);
}
