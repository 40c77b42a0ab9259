// The light of street lamps.

#include "engine/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/world/lamps/StreetLamps.h"
#include "game/world/lamps/StreetLightManager.h"
#include "game/world/tiles/dressing/MovingThings.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace world;

TEST(StreetLamps, AreBrightestAtTheirFootAndShineFromWhereTheyHang) {
    const StreetLightBand band{256, 24};
    const std::vector<LampLight> lamps{{{1010, 6, 0}, 6, 26, 20}};
    const std::vector<std::byte> map = PaintStreetLights(lamps, band, {1000, 2, 0});
    const auto read = [&map](int x, int z, int channel) {
        const int texel = (z + 128) * StreetLightBand::resolution + x + 128;
        return static_cast<int>(map[static_cast<std::size_t>(4 * texel + channel)]);
    };
    EXPECT_GT(read(10, 0, 0), 100);
    EXPECT_LT(read(18, 0, 0), read(10, 0, 0));
    EXPECT_GT(read(18, 0, 0), 0);
    EXPECT_EQ(read(40, 0, 0), 0);
    EXPECT_LT(read(18, 0, 1), 100) << "its light comes from the left there";
    EXPECT_NEAR(read(10, 0, 3) * lampHeightRange / 255 - lampHeightsBelow, 4, 0.5f) << "above the camera";
}

// A street with a lamp each 30 m; the camera looks along it.
TEST(StreetLamps, LightTheGroundAtNightWhereverTheCameraGoes) {
    SceneObject& tile = SceneObject::Create("Tile");
    tile.SetPosition({20000, 0, 0});
    auto& reference = tile.AddComponent<StreetLightReference>();
    MeshData data;
    data.AddBox({0, -0.5f, 600}, {40, 1, 1200});
    tile.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(data), "Road"), Material::Create("lit"));
    for (int i = 0; i < 40; ++i) {
        reference.lamps.push_back({{0, 6, 30.0f * static_cast<float>(i)}, 26, 20, 6, {}});
    }
    SceneObject& eye = SceneObject::Create("Camera");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>();
    eye.SetRotation(Quaternion::Euler({60, 0, 0}));
    SceneObject::Create("Lamps").AddComponent<StreetLightManager>();
    sky::SkyWeatherSystem& sky = sky::AddSky(SceneObject::Create("Sky"));
    const auto getBrightness = [&](float z) {
        eye.SetPosition({20000, 3, z});
        World::Step(0.02f);
        return Renderer::TakePicture(32, 32).GetPixel(16, 16).r;
    };
    sky.time.SetTimeOfDay(23);
    World::Step(0.02f);
    const float lit = getBrightness(298);
    EXPECT_NEAR(getBrightness(898), lit, 0.03f);
    reference.SetEnabled(false);
    EXPECT_LT(getBrightness(898), lit - 0.1f);
    World::Clear();
}

TEST(Beacon, FlashesOnceARoundAtWhoSeesItAtNight) {
    SceneObject& eye = SceneObject::Create("Camera");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>();
    SceneObject& lighthouse = SceneObject::Create("Lighthouse");
    lighthouse.SetPosition({0, 0, 300});
    Beacon::Add(lighthouse);
    const MeshRenderer& halo = *lighthouse.GetComponentInChildren<Beacon>()->halo;
    sky::SkyWeatherSystem& sky = sky::AddSky(SceneObject::Create("Sky"));
    const auto countFlashes = [&](float hour) {
        int flashes = 0;
        bool wasLarge = false;
        sky.time.SetTimeOfDay(hour);
        World::StepFor(0.1f);
        World::StepFor(16, [&] {                                           // two rounds
            const bool isLarge = !halo.isForcedOff && halo.tint.a > 30.0f; // metres across
            flashes += isLarge && !wasLarge ? 1 : 0;
            wasLarge = isLarge;
            return false;
        });
        return flashes;
    };
    EXPECT_EQ(countFlashes(12), 0);
    EXPECT_EQ(countFlashes(23), 2);
    World::Clear();
}
