// Rain round the camera.

#include "game/weather/Rain.h"

#include "engine/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"

#include <gtest/gtest.h>

using namespace engine;

namespace weather {
namespace {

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
    eye.SetPosition({0, 0, 2.5f}); // at 90 km/h in a tenth of a second, after the rain has found its place
    EXPECT_EQ(countTriangles(), standing);
    World::Clear();
}

} // namespace
} // namespace weather
