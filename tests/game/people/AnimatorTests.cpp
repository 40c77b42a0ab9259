#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "game/people/crowd/GPUAClipLibrary.h"
#include "game/people/crowd/GPUAnimator.h"
#include "game/people/crowd/GPUAnimatorSpawner.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace people;
using testing::ElementsAre;

namespace {

class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        const auto addClip = [this](const char* name, float length, bool loops) {
            data.clips.push_back({.name = name,
                                  .startFrame = 10 * static_cast<int>(data.clips.size()),
                                  .frameCount = 10,
                                  .clipLength = length,
                                  .loop = loops});
        };
        addClip("Idle", 2, true);
        addClip("Walk", 1, true);
        addClip("Run", 0.5f, true);
        addClip("Nod", 0.4f, false);
        data.totalFrameCount = 40;
    }

    GPUAnimatorInstance& AddInstance() {
        SceneObject& object = SceneObject::Create("Person");
        object.SetActive(false);
        renderer = &object.AddComponent<MeshRenderer>();
        auto& instance = object.AddComponent<GPUAnimatorInstance>();
        instance.animationData = &data;
        object.SetActive(true);
        return instance;
    }

    GPUAnimator& AddAnimator(GPUAnimatorController& graph) {
        GPUAnimatorInstance& instance = AddInstance();
        auto& animator = instance.GetObject().AddComponent<GPUAnimator>();
        animator.throttleEvalToLod = false;
        animator.controller = &graph;
        animator.ReloadController();
        return animator;
    }

    GPUAnimationData data;
    Ref<MeshRenderer> renderer;
};

TEST_F(AnimatorTest, TellsTheShaderWhatToShow) {
    GPUAnimatorInstance& instance = AddInstance();
    instance.Play("Walk");
    instance.UpdateAnimation(0.25f, -1);
    EXPECT_NEAR(renderer->tint.r * 40, 12.5f, 1e-3f); // a quarter through the second clip
    EXPECT_EQ(renderer->tint.b, 0);
    instance.PlayWithTransition("Run", 0.2f);
    instance.UpdateAnimation(0.1f, -1);
    EXPECT_NEAR(renderer->tint.r * 40, 13.5f, 1e-3f);
    EXPECT_NEAR(renderer->tint.g * 40, 22.0f, 1e-3f);
    EXPECT_NEAR(renderer->tint.b, 0.5f, 1e-3f);
    instance.UpdateAnimation(0.1f, -1);
    EXPECT_EQ(instance.clipIndex, 2); // the fade is over
}

TEST_F(AnimatorTest, ClipsEndOnceAndHoldTheirEnd) {
    GPUAnimatorInstance& instance = AddInstance();
    int finished = 0;
    instance.OnClipFinished.Add(&instance, [&](int clip) { finished += clip; });
    instance.Play("Nod");
    for (int i = 0; i < 10; ++i) {
        instance.UpdateAnimation(0.1f, -1);
    }
    EXPECT_EQ(finished, 3);
    EXPECT_EQ(instance.GetNormalizedTime(), 1);
    EXPECT_FALSE(instance.IsPlaying());
    instance.Play("Nod");
    EXPECT_TRUE(instance.IsPlaying());
}

TEST_F(AnimatorTest, FarAwayThePictureChangesLessOften) {
    struct Case {
        float distance; // squared
        int rate;
    };

    for (const Case& tried : {Case{-1, 24}, Case{99, 24}, Case{100, 12}, Case{900, 6}, Case{2500, 3}}) {
        GPUAnimatorInstance& instance = AddInstance();
        instance.UpdateAnimation(0.001f, tried.distance);
        EXPECT_NEAR(instance.GetLodUpdateInterval(), 1.0f / static_cast<float>(tried.rate), 1e-6f) << tried.distance;
    }
}

TEST_F(AnimatorTest, GaitsKeepTheirStepWhenTheyAreBlended) {
    GPUAnimatorInstance& instance = AddInstance();
    instance.Play("Walk");
    instance.UpdateAnimation(0.3f, -1);
    instance.SetBlend("Walk", "Run", 0.5f);
    EXPECT_NEAR(instance.GetNormalizedTime(), 0.3f, 1e-4f);
    EXPECT_EQ(instance.clipIndex, 2);
    instance.UpdateAnimation(0.15f, -1); // 0.75 s for both
    EXPECT_NEAR(instance.GetNormalizedTime(), 0.5f, 1e-4f);
    instance.SetBlend("Walk", "Run", 0.2f);
    EXPECT_NEAR(instance.GetNormalizedTime(), 0.5f, 1e-4f);
}

TEST_F(AnimatorTest, BlendTreesTakeTheSamplesAround) {
    GPUABlendTree1DNode tree;
    tree.samples = {{"Idle", 0}, {"Walk", 1}, {"Run", 2}};
    struct Case {
        float value;
        const char* a;
        const char* b;
        float weight;
    };

    for (const Case& tried : {Case{-1, "Idle", "Idle", 0}, Case{0.25f, "Idle", "Walk", 0.25f},
                              Case{1, "Walk", "Walk", 0}, Case{1.5f, "Walk", "Run", 0.5f}, Case{9, "Run", "Run", 0}}) {
        GPUABlendTree1DNode::Blend blend;
        ASSERT_TRUE(tree.TryResolve(tried.value, blend));
        EXPECT_EQ(blend.clipA, tried.a) << tried.value;
        EXPECT_EQ(blend.clipB, tried.b) << tried.value;
        EXPECT_NEAR(blend.weight, tried.weight, 1e-5f) << tried.value;
    }
}

TEST_F(AnimatorTest, WalksThroughItsStates) {
    GPUAClipNode idle, nod;
    idle.clipName = "Idle";
    idle.isDefault = true;
    nod.clipName = "Nod";
    nod.tag = "Nodding";
    GPUASubStateMachineNode greeting;
    nod.parent = &greeting;
    GPUAnimatorController graph;
    graph.parameters = {{.name = "Nod", .type = GPUAnimatorParamType::Trigger},
                        {.name = "Mood", .type = GPUAnimatorParamType::Float}};
    graph.allNodes = {&nod, &idle, &greeting};
    GPUAStateTransition begins, ends;
    begins.from = &idle;
    begins.to = &greeting;
    begins.conditions = {{"Nod", GPUAnimatorParamType::Trigger, GPUAConditionOp::IsTrue, 0},
                         {"Mood", GPUAnimatorParamType::Float, GPUAConditionOp::GreaterThan, 0.5f}};
    ends.from = &nod;
    ends.to = &idle;
    ends.hasExitTime = true;
    graph.transitions = {begins, ends};
    GPUAnimator& animator = AddAnimator(graph);
    GPUAnimatorInstance& instance = *animator.GetComponent<GPUAnimatorInstance>();

    animator.UpdateAnimator();
    EXPECT_EQ(animator.GetCurrentClipName(), "Idle");
    animator.SetTrigger("Nod"); // used up, though the mood is wrong
    animator.UpdateAnimator();
    EXPECT_FALSE(animator.IsTriggerPending("Nod"));
    animator.SetFloat("Mood", 1);
    animator.UpdateAnimator();
    EXPECT_EQ(animator.GetCurrentClipName(), "Idle");
    animator.SetTrigger("Nod");
    animator.UpdateAnimator();
    EXPECT_TRUE(animator.HasStateTag("Nodding"));
    animator.UpdateAnimator();
    EXPECT_TRUE(animator.HasStateTag("Nodding")); // until the clip is over
    for (int i = 0; i < 8; ++i) {
        instance.UpdateAnimation(0.1f, -1);
    }
    animator.UpdateAnimator();
    EXPECT_EQ(animator.GetCurrentClipName(), "Idle");
}

TEST_F(AnimatorTest, WhatIsSetBeforeTheFirstCallbackHolds) {
    GPUAnimatorController graph;
    graph.parameters = {{.name = "Speed", .type = GPUAnimatorParamType::Float}};
    SceneObject& object = SceneObject::Create("Sleeper");
    object.SetActive(false);
    auto& animator = object.AddComponent<GPUAnimator>();
    animator.controller = &graph;
    animator.SetFloat("Speed", 2);
    object.SetActive(true);
    animator.UpdateAnimator();
    EXPECT_EQ(animator.GetFloat("Speed"), 2);
}

TEST_F(AnimatorTest, ConditionsCompareByTheirType) {
    GPUAnimatorController graph;
    graph.parameters = {{.name = "On", .type = GPUAnimatorParamType::Bool},
                        {.name = "Count", .type = GPUAnimatorParamType::Int}};
    GPUAnimator& animator = AddAnimator(graph);
    animator.SetInt("Count", 4);
    const auto check = [&](const char* name, GPUAnimatorParamType type, GPUAConditionOp op, float with) {
        return animator.Check(StringToHash(name), type, op, with);
    };
    EXPECT_TRUE(check("On", GPUAnimatorParamType::Bool, GPUAConditionOp::GreaterThan, 0));   // reads as "is false"
    EXPECT_TRUE(check("Count", GPUAnimatorParamType::Int, GPUAConditionOp::EqualInt, 3.5f)); // halves to the even one
    EXPECT_FALSE(check("Count", GPUAnimatorParamType::Int, GPUAConditionOp::EqualInt, 2.5f));
    EXPECT_FALSE(check("Count", GPUAnimatorParamType::Int, GPUAConditionOp::IsTrue, 4));
    EXPECT_FALSE(check("Unknown", GPUAnimatorParamType::Float, GPUAConditionOp::GreaterThan, 0));
}

TEST_F(AnimatorTest, ThingsFollowTheBoneThatCarriesThem) {
    BoneSocketData socket{
        .boneName = "rig:RightHand", .humanBone = HumanBone::RightHand, .legacyFrames = {}, .clipFrames = {}};
    socket.clipFrames = {{.clipIndex = 1, .frames = {}}};
    for (int frame = 0; frame < 10; ++frame) {
        socket.clipFrames[0].frames.push_back({{0, static_cast<float>(frame), 0}, Quaternion::Identity()});
    }
    data.sockets = {socket};
    GPUAnimatorInstance& instance = AddInstance();
    instance.GetObject().SetPosition({5, 0, 0});
    SceneObject& bag = SceneObject::Create("Bag");
    instance.attachments = {{.legacyBoneName = "RightHand", .attachedObjects = {&bag}}};
    instance.Play("Walk");
    instance.UpdateAnimation(0.55f, -1);
    EXPECT_EQ(bag.GetPosition(), Vector3(5, 5, 0));
    instance.Play("Idle"); // no frames for that: it stays
    instance.UpdateAnimation(0.1f, -1);
    EXPECT_EQ(bag.GetPosition(), Vector3(5, 5, 0));
}

TEST_F(AnimatorTest, ACrowdFillsItsRectangleHoweverNarrowThatIs) {
    const Ref<SceneObject> person = &AddInstance().GetObject();
    SceneObject& floor = SceneObject::Create("Floor");
    floor.AddComponent<BoxCollider>().SetBox({0, -2.5f, 0}, {50, 1, 50});
    for (const float width : {12.0f, 0.5f}) {
        auto& crowd = SceneObject::Create("Crowd").AddComponent<GPUAnimatorSpawner>();
        crowd.manVariant02 = crowd.womanVariant01 = person;
        crowd.areaWidth = width;
        LogRecorder log;
        World::Step();
        EXPECT_TRUE(log.Contains("[GPUAnimatorSpawner]")) << "six templates are missing";
        const auto people = crowd.GetObject().GetComponentsInChildren<GPUAnimatorInstance>(true);
        ASSERT_EQ(people.size(), 40u);
        for (const Ref<GPUAnimatorInstance>& each : people) {
            const Vector3 place = each->GetObject().GetPosition();
            EXPECT_NEAR(place.y, -2, 0.01f);
            EXPECT_LE(std::abs(place.x), 0.5f * width);
            EXPECT_TRUE(width < 1 || std::ranges::count_if(
                                         people,
                                         [&](const Ref<GPUAnimatorInstance>& other) {
                                             return Distance(other->GetObject().GetPosition(), place) <
                                                    crowd.minSpacing;
                                         }) == 1);
        }
    }
    World::Clear();
}

TEST(ClipLibraryTest, PacksTurnsIntoSixteenBits) {
    GPUAClipLibrary library;
    library.boneNames = {"Hips"};
    library.totalFrameCount = 2;
    library.clips.resize(1);
    const Quaternion turns[] = {Quaternion::Identity(), {-0.5f, 0.5f, 0.5f, 0.5f}};
    const Vector3 roots[] = {{0, 1, 0}, {0, 1.5f, 0}};
    library.SetMotion(turns, roots);
    EXPECT_THAT(library.packedRotations, ElementsAre(0x00, 0x80, 0x00, 0x80, 0x00, 0x80, 0xFF, 0xFF, 0x00, 0x40, 0xFF,
                                                     0xBF, 0xFF, 0xBF, 0xFF, 0xBF));
    EXPECT_TRUE(library.IsUsable());
    EXPECT_GT(Dot(library.GetLocalRotation(1, 0), turns[1]), 0.99999f);
    EXPECT_EQ(library.GetRootPosition(1), roots[1]);
    EXPECT_EQ(library.GetLocalRotation(2, 0), Quaternion::Identity());
    EXPECT_EQ(library.GetRootPosition(-1), Vector3::Zero());
    library.packedRotations.pop_back();
    EXPECT_FALSE(library.IsUsable());
}

} // namespace
