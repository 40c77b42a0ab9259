/*
 * Checks small scene components by running them in a world that is emptied before each test. A
 * test adds objects, attaches the component under test, moves time on with World::Step or StepFor,
 * and compares what arrived through events, getters or the log. Listeners write into local strings
 * and counters, so the order of calls shows in the result. The joystick tests build a canvas on
 * top of the same fixture and feed in touches, one frame for each.
 */
#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/scene/FindClosestTransform.h"
#include "game/foundation/scene/FloatingJoyStick.h"
#include "game/foundation/scene/HighlightElement.h"
#include "game/foundation/scene/MaterialChanges.h"
#include "game/foundation/scene/PassedByTarget.h"
#include "game/foundation/scene/RotateAroundLocalAxis.h"
#include "game/foundation/scene/SphereTrigger.h"
#include "game/foundation/scene/SplineHelper.h"
#include "game/rendering/FrameRateManager.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace foundation;
using testing::ElementsAre;
using testing::FloatNear;

namespace scene_component_tests {

class SceneComponentTest : public testing::Test {
protected:
    SceneComponentTest() { World::Clear(); }

    static SceneObject& Add(std::string name, Vector3 position) {
        SceneObject& object = SceneObject::Create(std::move(name));
        object.SetPosition(position);
        return object;
    }
};

TEST_F(SceneComponentTest, TheClosestIsToldWhenItChanges) {
    SceneObject& bus = Add("Bus", {});
    auto& finder = bus.AddComponent<FindClosestTransform>();
    std::string told;
    finder.OnTransformChanged.Add(&bus, [&](Ref<SceneObject> previous, Ref<SceneObject> next) {
        told += (previous ? previous->GetName() : "none") + ">" + next->GetName() + " ";
    });
    SceneObject& west = Add("west", {-10, 0, 0});
    SceneObject& east = Add("east", {10, 0, 0});
    for (SceneObject* target : {&west, &east, &west}) {
        finder.AddTarget(target);
    }
    World::StepFor(0.1);
    // From 0 both targets are 10 away and west is the one reported; from 1 west is 11 away and
    // east 9, so the answer changes.
    bus.SetPosition({1, 0, 0});
    World::StepFor(0.1);
    EXPECT_EQ(told, "none>west west>east ");

    finder.RemoveTarget(&east);
    finder.RemoveTarget(&west);
    // With no targets left the last answer stays and nothing is told. West was added twice but is
    // removed once.
    World::Step();
    EXPECT_EQ(finder.GetClosestTransform(), Ref<SceneObject>(&east));
    EXPECT_EQ(told, "none>west west>east ");
}

TEST_F(SceneComponentTest, AHighlightStandsAtItsTarget) {
    SceneObject& marker = Add("Marker", {5, 5, 5});
    auto& highlight = marker.AddComponent<HighlightElement>();
    highlight.SetTarget(&Add("Stop", {1, 2, 3}));
    EXPECT_EQ(marker.GetPosition(), (Vector3{1, 2, 3}));
    EXPECT_TRUE(marker.IsActive() && highlight.IsHighlightingTarget());
    highlight.SetTarget(nullptr);
    EXPECT_FALSE(marker.IsActive() || highlight.IsHighlightingTarget());
}

TEST_F(SceneComponentTest, ATargetIsPassedWhenItLiesCloseBehind) {
    struct Case {
        Vector3 target;
        bool isPassed;
    };

    // The bus looks along positive z from the origin: 5.9 behind counts as passed, 6.0 is already
    // too far, and 3 ahead has not been passed yet.
    for (const Case& tried : {Case{{0, 0, -5.9f}, true}, Case{{0, 0, -6.0f}, false}, Case{{0, 0, 3}, false}}) {
        auto& checker = Add("Bus", {}).AddComponent<PassedByTarget>();
        int passed = 0;
        checker.OnTargetCrossed.Add(&checker, [&](SceneObject&) { ++passed; });
        // Before StartChecking the answer is true, so a false one means that a target is being
        // watched.
        EXPECT_TRUE(checker.IsTargetCrossed());
        checker.StartChecking(Add("Stop", tried.target));
        World::StepFor(0.1);
        EXPECT_EQ(passed, tried.isPassed) << tried.target.z;
        EXPECT_EQ(checker.IsTargetCrossed(), tried.isPassed) << tried.target.z;
    }
}

TEST_F(SceneComponentTest, SpinsAboutItsAxisAsItStoodAtFirst) {
    SceneObject& wheel = Add("Wheel", {});
    // The object sleeps while its fields are filled in, so that the component starts with the
    // final values: waking it gives 90 + 10 = 100 at once, without a step.
    wheel.SetActive(false);
    wheel.SetEulerAngles({0, 90, 0});
    auto& spin = wheel.AddComponent<RotateAroundLocalAxis>();
    spin.localAxisToRotateAround = LocalAxis::up;
    spin.offset = 10.0f;
    spin.speed = 2.0f;
    wheel.SetActive(true);
    EXPECT_NEAR(wheel.GetEulerAngles().y, 100.0f, 0.01f);
    World::StepFor(1.0);
    // One second at speed 2 turns it by 60 degrees, so speed is not in degrees per second.
    EXPECT_NEAR(wheel.GetEulerAngles().y, 160.0f, 1.1f);
}

TEST_F(SceneComponentTest, TriggersLeadFromOneToTheNext) {
    const auto addTrigger = [](std::string name, float z) -> SphereTrigger& {
        return Add(std::move(name), {0, 0, z}).AddComponent<SphereTrigger>();
    };
    SphereTrigger& start = addTrigger("start ", 20);
    SphereTrigger& alsoStart = addTrigger("other ", 21);
    SphereTrigger& end = addTrigger("end ", 40);
    start.nextTriggers = {&end};

    SceneObject& bus = Add("Bus", {});
    auto& checker = Add("Checker", {}).AddComponent<SequentialSphereTriggerChecker>();
    std::string reached;
    checker.CallBack.Add(&checker, [&](SphereTrigger& trigger) { reached += trigger.GetObject().GetName(); });
    LogRecorder log;
    checker.Init(bus);
    EXPECT_TRUE(log.Contains("[SequentialSphereTriggerChecker/Init]: current trigger not set!"));
    // Both starts are candidates, and the first one reached decides the path. The bus is nearer
    // than 10 to start at z = 11, while the other is still 10 away; from then on the triggers
    // after start count, and end follows at z = 31.
    checker.Init(bus, {&start, &alsoStart});
    for (float z = 0.0f; z <= 60.0f; z += 1.0f) {
        bus.SetPosition({0, 0, z});
        World::Step();
        if (z == 10.0f) {
            EXPECT_EQ(reached, ""); // just at the edge
        }
    }
    EXPECT_EQ(reached, "start end ");
}

TEST_F(SceneComponentTest, AShakyLineKeepsToItsEnds) {
    const std::vector<Vector3> straight = SplineHelper::GeneratePointsWithOffset({}, {8, 0, 0}, 4, 0);
    EXPECT_THAT(straight,
                ElementsAre(Vector3{0, 0, 0}, Vector3{2, 0, 0}, Vector3{4, 0, 0}, Vector3{6, 0, 0}, Vector3{8, 0, 0}));
    // The line runs along x, so the offset may push points sideways along z by up to 0.5 but must
    // not move them up or down.
    for (const Vector3 point : SplineHelper::GeneratePointsWithOffset({}, {8, 0, 0}, 20, 0.5f)) {
        EXPECT_EQ(point.y, 0.0f);
        EXPECT_THAT(point.z, FloatNear(0.0f, 0.5f));
    }
    // Even an offset larger than the line itself leaves the last point exactly on the given end.
    EXPECT_EQ(SplineHelper::GeneratePointsWithOffset({}, {0, 8, 0}, 1, 9.0f).back(), (Vector3{0, 8, 0}));
}

TEST_F(SceneComponentTest, OtherPaintKeepsThePictures) {
    const std::shared_ptr<Texture> picture = Texture::Black();
    const std::shared_ptr<Material> own = Material::Create("lit");
    own->values.SetTexture("_MainTex", picture);
    auto& renderer = Add("Box", {}).AddComponent<MeshRenderer>();
    renderer.materials = {own};
    auto& painter = Add("Painter", {}).AddComponent<MultiObjectMaterialApplicator>();
    painter.materialToApply = Material::Create("unlit");
    painter.Initialize({&renderer});
    painter.ApplyMaterial();
    EXPECT_EQ(renderer.materials[0]->GetShader(), painter.materialToApply->GetShader());
    EXPECT_EQ(renderer.materials[0]->values.GetTexture("_MainTex"), picture);
    painter.ResetToOriginalMaterials();
    // Compares pointers: the reset has to bring back the same material object, not an equal one.
    EXPECT_EQ(renderer.materials[0], own);
}

TEST_F(SceneComponentTest, TheFrameRateFollowsTheScreen) {
    const DeviceFacts device = Device::Get();
    // 50 is raised to 60 and 144 lowered to 120, while 90 lies between the two and stays.
    for (const auto& [screen, target] : std::map<int, const char*>{{50, "60"}, {90, "90"}, {144, "120"}}) {
        DeviceFacts tried = device;
        tried.refreshRate = screen;
        Device::Override(tried);
        LogRecorder log;
        Add("Settings", {}).AddComponent<rendering::FrameRateManager>();
        EXPECT_TRUE(log.Contains(std::string("Frame rate set is ") + target));
    }
    Device::Override(device);
}

class JoyStickTest : public SceneComponentTest {
protected:
    JoyStickTest() {
        Window::SetSize(1920, 1080);
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.AddComponent<Canvas>();
        stick = &canvas.AddComponent<FloatingJoyStick>();
        stick->container = &AddImage(canvas, {300, 300}, 600);
        stick->buttonCircle = &AddImage(canvas, {300, 300}, 500); // deflects by 100
        stick->buttonCircleInner = &AddImage(canvas, {300, 300}, 50);
        World::Step();
    }

    // With the pivot in the middle, center is the middle of the image: the container of 600 around
    // (300, 300) covers 0 to 600 both ways, which puts a touch at 700 outside.
    static Image& AddImage(SceneObject& canvas, Vector2 center, float size) {
        SceneObject& object = canvas.AddChild("Image");
        auto& image = object.AddComponent<Image>();
        object.GetComponent<RectTransform>()->Place({0, 0}, {}, {size, size}).SetPivot({0.5f, 0.5f});
        object.GetComponent<RectTransform>()->SetAnchoredPosition(center);
        return image;
    }

    static void Touch(TouchPhase phase, Vector2 position) {
        Input::InjectTouch(1, phase, position);
        World::Step();
    }

    FloatingJoyStick* stick;
};

TEST_F(JoyStickTest, SteersFromWhereTheFingerTouchedFirst) {
    Touch(TouchPhase::Began, {700, 700}); // outside, and stays so
    Touch(TouchPhase::Moved, {300, 300});
    EXPECT_FALSE(stick->IsFingerDown());
    Touch(TouchPhase::Ended, {300, 300});

    Touch(TouchPhase::Began, {200, 200});
    // 10 of the 100 it can travel gives 0.1 raw, which lies in the dead zone and so comes out as
    // zero; 50 downwards gives -0.5 in full.
    Touch(TouchPhase::Moved, {210, 200});
    EXPECT_TRUE(stick->IsFingerDown());
    EXPECT_EQ(stick->GetOutput(), Vector2());
    EXPECT_NEAR(stick->GetOutputRaw().x, 0.1f, 0.001f);
    Touch(TouchPhase::Moved, {200, 150});
    EXPECT_NEAR(stick->GetOutput().y, -0.5f, 0.001f);

    // 200 upwards is twice the travel, so the output stops at 1.
    Touch(TouchPhase::Moved, {200, 400});
    EXPECT_NEAR(stick->GetOutput().y, 1.0f, 0.001f);
    EXPECT_FALSE(stick->IsHolding());
    // Holding starts only after the finger has rested for a while; the move just before this
    // counts against it.
    World::StepFor(2.0);
    EXPECT_TRUE(stick->IsHolding());
    Touch(TouchPhase::Ended, {200, 400});
    EXPECT_FALSE(stick->IsHolding() || stick->IsFingerDown());
    World::StepFor(2.0);
    EXPECT_LT(Distance(stick->buttonCircle->GetObject().GetPosition(), {300, 300, 0}), 0.01f);
}

} // namespace scene_component_tests
