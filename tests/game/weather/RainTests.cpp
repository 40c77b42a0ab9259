// Rain round the camera.

#include "game/weather/Rain.h"

#include "engine/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderValues.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/world/dressing/Roof.h"

#include <gtest/gtest.h>

using namespace engine;

namespace weather {
namespace {

// Checks the rain that is drawn round the main camera and the shader globals that keep the inside
// of a bus and roofed places dry. Each test builds a small scene by hand: a camera tagged
// MainCamera, a sky switched at once to a storm, and a Ride object that carries the rain. The
// first compares triangle counts of two pictures, the second reads ShaderGlobals after the world
// has stepped.
TEST(RainTest, IsSeenFromAFastBusWhenFramesAreSlow) {
    SceneObject& eye = SceneObject::Create("Eye");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>();
    sky::AddSky(SceneObject::Create("Sky"));
    sky::WeatherBridge::ChangeWeather("Storm", true);
    Rain::Add(SceneObject::Create("Ride"));
    World::StepFor(0.1);
    const auto countTriangles = [] {
        Renderer::TakePicture(64, 64, 1);
        return Renderer::GetCounters().triangles;
    };
    const int standing = countTriangles();
    EXPECT_GT(standing, 1000);
    // No step follows, so the rain is still placed for the old eye; 25 m/s times 0.1 s gives the
    // 2.5 m.
    eye.SetPosition({0, 0, 2.5f}); // at 90 km/h in a tenth of a second, after the rain has found its place
    EXPECT_EQ(countTriangles(), standing);
    World::Clear();
}

TEST(RainTest, TheBusStaysDryWhereverItDrivesAndUntilTheGroundIsDry) {
    SceneObject& eye = SceneObject::Create("Eye");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>();
    SceneObject& bus = SceneObject::Create("Bus");
    SceneObject::Create("Roof").AddComponent<world::Roof>();
    sky::AddSky(SceneObject::Create("Sky"));
    sky::WeatherBridge::ChangeWeather("Storm", true);
    SceneObject& ride = SceneObject::Create("Ride");
    // The box is a centre and half sizes in the bus's own space.
    Rain::Add(ride).KeepDry(bus, {{0, 1, 0}, {1, 1, 5}});
    World::StepFor(0.1);
    sky::WeatherBridge::ChangeWeather("After Rain", true);
    bus.SetPosition({0, 0, 100});
    World::StepFor(0.1);
    const ShaderValues& globals = ShaderGlobals::Get();
    // With the bus at z = 100 the box centre lies at (0, 1, 100) in the world, which the matrix
    // must take to the origin.
    EXPECT_EQ(globals.GetMatrix("_SW_CabinWorldToLocal").TransformPoint({0, 1, 100}), Vector3::Zero());
    EXPECT_EQ(globals.GetVector("_SW_CabinHalf").z, 5);
    EXPECT_EQ(globals.GetFloat("_RoofCount"), 1);
    ride.DestroyNow();
    EXPECT_EQ(globals.GetVector("_SW_CabinHalf").z, 0) << "the next scene has no bus here";
    EXPECT_EQ(globals.GetFloat("_RoofCount"), 0) << "nor this roof";
    World::Clear();
}

} // namespace
} // namespace weather
