#include "game/world/builders/BusLivery.h"

#include "engine/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/world/builders/BusAssembly.h"

#include <gtest/gtest.h>

using namespace engine;

namespace world {
namespace {

struct Ink {
    int left = 1'000;
    int right = 0;
    int count = 0;
    int sum = 0;
};

Ink FindMagenta(const Picture& picture) {
    Ink ink;
    for (int i = 0; i < picture.width * picture.height; ++i) {
        const std::uint8_t* pixel = &picture.rgba[static_cast<std::size_t>(i) * 4];
        if (pixel[0] > pixel[1] + 60 && pixel[2] > pixel[1] + 60) {
            const int x = i % picture.width;
            ink.left = std::min(ink.left, x);
            ink.right = std::max(ink.right, x);
            ink.sum += x;
            ++ink.count;
        }
    }
    return ink;
}

TEST(BusLiveryTest, NamesReadFromLeftToRightOnEachSideOfEachBus) {
    BusDesign coach{.name = "Coach", .length = 11.0f, .floor = 1.4f, .doorWindow = -1};
    BusLivery livery;
    livery.body = livery.wave = livery.line = livery.skirt = Color::White();
    livery.text = Color{1, 0, 1, 1};
    livery.name = livery.shortName = "MMM....."; // heavier where it begins
    SceneObject& eye = SceneObject::Create("Eye");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>().fieldOfView = 50;
    sky::AddSky(SceneObject::Create("Sky"), {.hour = 12}); // another test may have left it dark
    World::Step();
    for (const BusDesign& design : {BusDesign(), coach}) {
        SceneObject& place = SceneObject::Create(design.name);
        AddBus(place, "Bus", livery, design);
        for (const Vector3 from : {Vector3{7, 1, 0}, Vector3{-7, 1, 0}, Vector3{0, 1.2f, 10}, Vector3{0, 1.2f, -10}}) {
            eye.SetPosition(from);
            eye.LookAt({0, 1.2f, 0});
            const Ink ink = FindMagenta(Renderer::TakePicture(640, 360));
            ASSERT_GT(ink.count, 20) << design.name << " from " << from.x << ", " << from.z;
            EXPECT_LT(ink.sum / ink.count, (ink.left + ink.right) / 2)
                << design.name << " from " << from.x << ", " << from.z;
        }
        place.Destroy();
        World::StepFor(0.1);
    }
    World::Clear();
}

} // namespace
} // namespace world
