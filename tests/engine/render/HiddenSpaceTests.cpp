#include "engine/render/HiddenSpace.h"

#include "engine/World.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace engine {
namespace {

// As a camera in the middle of the world sees that looks along +z.
Matrix4x4 GetOffsetToClip() {
    SceneObject& object = SceneObject::Create("Camera");
    Camera& camera = object.AddComponent<Camera>();
    camera.SetAspect(16.0f / 9.0f);
    const Matrix4x4 toClip = camera.GetWorldToClip();
    World::Clear();
    return toClip;
}

Bounds MakeBox(Vector3 center, Vector3 size) { return {center, size * 0.5f}; }

TEST(HiddenSpaceTest, OnlyWhatLiesWhollyBehindSolidThingsIsHidden) {
    const Bounds house = MakeBox({}, {8, 10, 6});
    HiddenSpace space;
    space.Start(GetOffsetToClip());
    EXPECT_FALSE(space.Hides(MakeBox({0, 0, 60}, {1, 1, 1}))) << "before there is anything";
    space.Add(house, Matrix4x4::Trs({0, 0, 20}, Quaternion::Euler(0, 90, 0), Vector3::One()));
    space.Add(house, Matrix4x4::Trs({8.02f, 0, 20}, Quaternion::Identity(), Vector3::One()));

    struct Case {
        const char* what;
        Bounds box;
        bool isHidden;
    };

    const Case cases[] = {
        {"behind one house", MakeBox({0, 0, 60}, {4, 4, 4}), true},
        {"behind both", MakeBox({9, 0, 60}, {14, 4, 4}), true},
        {"before them", MakeBox({0, 0, 10}, {1, 1, 1}), false},
        {"around one of them", MakeBox({0, 0, 20}, {10, 12, 10}), false},
        {"half inside", MakeBox({0, 0, 16}, {1, 1, 2}), false},
        {"higher than they are", MakeBox({0, 16, 60}, {2, 12, 2}), false},
        {"beside them", MakeBox({-14, 0, 60}, {2, 2, 2}), false},
        {"from behind the camera to behind the house", MakeBox({0, 0, 30}, {1, 1, 80}), false},
        {"behind the camera", MakeBox({0, 0, -30}, {1, 1, 1}), false},
    };
    for (const Case& each : cases) {
        EXPECT_EQ(space.Hides(each.box), each.isHidden) << each.what;
    }

    space.Start(GetOffsetToClip());
    space.Add(MakeBox({}, {4, 4, 4}), Matrix4x4::Identity());
    EXPECT_FALSE(space.Hides(MakeBox({0, 0, 60}, {1, 1, 1}))) << "from within a house";
}

// Whether the way from the camera to a point leads through a box that stands in its place.
bool IsInTheWay(const Bounds& box, const Matrix4x4& place, Vector3 point) {
    const Matrix4x4 toBox = place.Inverse();
    const Vector3 from = toBox.GetPosition(), way = toBox.TransformPoint(point) - from;
    float entry = 0.0f, exit = 1.0f;
    for (int axis = 0; axis < 3; ++axis) {
        const float a = (box.GetMin()[axis] - from[axis]) / way[axis];
        const float b = (box.GetMax()[axis] - from[axis]) / way[axis];
        entry = std::max(entry, std::min(a, b));
        exit = std::min(exit, std::max(a, b));
    }
    return entry < exit;
}

TEST(HiddenSpaceTest, WhatPeepsOutBehindAHouseIsSeen) {
    const Matrix4x4 toClip = GetOffsetToClip();
    Random random(7);
    const auto place = [&](float near, float far) {
        const float distance = random.Range(near, far);
        return Vector3{random.Range(-0.9f, 0.9f) * distance, random.Range(-0.5f, 0.5f) * distance, distance};
    };
    int hidden = 0;
    for (int i = 0; i < 20000; ++i) {
        const Bounds core =
            MakeBox({}, {random.Range(2.0f, 12.0f), random.Range(2.0f, 12.0f), random.Range(2.0f, 9.0f)});
        const Matrix4x4 pose = Matrix4x4::Trs(
            place(5, 30), Quaternion::Euler(random.Range(-9.0f, 9.0f), random.Range(0.0f, 360.0f), 0), Vector3::One());
        const Bounds box = MakeBox(place(10, 90), {random.Range(0.1f, 6.0f), random.Range(0.1f, 6.0f), 2});
        HiddenSpace space;
        space.Start(toClip);
        space.Add(core, pose);
        if (!space.Hides(box)) {
            continue;
        }
        ++hidden;
        for (int corner = 0; corner < 8; ++corner) {
            const Vector3 side{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
            const Vector3 point =
                box.center + Vector3{side.x * box.extents.x, side.y * box.extents.y, side.z * box.extents.z};
            const Vector4 seen = toClip.Transform({point.x, point.y, point.z, 1});
            const bool isInPicture = std::max(std::abs(seen.x), std::abs(seen.y)) < seen.w;
            EXPECT_TRUE(!isInPicture || IsInTheWay(core, pose, point)) << "try " << i << ", corner " << corner;
        }
    }
    EXPECT_GT(hidden, 200);
}

} // namespace
} // namespace engine
