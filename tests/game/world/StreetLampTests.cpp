// The light of street lamps.

#include "engine/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderRehearsal.h"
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
    // Four bytes a texel, row by row, with the camera's place at (128, 128). x and z are counted
    // from there: the lamp at 1010 is found at 10, because the camera is at 1000.
    const auto read = [&map](int x, int z, int channel) {
        const int texel = (z + 128) * StreetLightBand::resolution + x + 128;
        return static_cast<int>(map[static_cast<std::size_t>(4 * texel + channel)]);
    };
    // The foot is bright, 8 m beside it is dimmer but still lit, and 30 m away nothing arrives.
    EXPECT_GT(read(10, 0, 0), 100);
    EXPECT_LT(read(18, 0, 0), read(10, 0, 0));
    EXPECT_GT(read(18, 0, 0), 0);
    EXPECT_EQ(read(40, 0, 0), 0);
    EXPECT_LT(read(18, 0, 1), 100) << "its light comes from the left there";
    // The last channel holds the lamp's height relative to the camera, squeezed into a byte: 6 - 2
    // = 4 m, with half a metre left for rounding.
    EXPECT_NEAR(read(10, 0, 3) * lampHeightRange / 255 - lampHeightsBelow, 4, 0.5f) << "above the camera";
}

// A street with a lamp each 30 m; the camera looks along it.
class StreetAtNight : public testing::Test {
protected:
    StreetAtNight() {
        tile.SetPosition({20000, 0, 0});
        MeshData data;
        // The top of the road is at height 0 and it runs from z = 0 to 1200, under lamps from 0 to
        // 1170.
        data.AddBox({0, -0.5f, 600}, {40, 1, 1200});
        tile.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(data), "Road"), Material::Create("lit"));
        for (int i = 0; i < 40; ++i) {
            reference.lamps.push_back({{0, 6, 30.0f * static_cast<float>(i)}, 26, 20, 6, {}});
        }
        eye.SetTag("MainCamera");
        eye.AddComponent<Camera>();
        // Looks down by 60 degrees. From 3 m up, the middle of the picture is 3 / tan 60 = 1.7 m
        // ahead, so a camera at 298 sees the road at the foot of the lamp at 300.
        eye.SetRotation(Quaternion::Euler({60, 0, 0}));
        ShaderGlobals::Get().Remove("_StreetLightMap"); // of tests before
        SceneObject::Create("Lamps").AddComponent<StreetLightManager>();
    }
    ~StreetAtNight() override { World::Clear(); }

    float GetBrightness(float z) {
        eye.SetPosition({20000, 3, z});
        // The step lets the manager see where the camera is now, before the picture is taken.
        World::Step(0.02f);
        return Renderer::TakePicture(32, 32).GetPixel(16, 16).r;
    }

    // As in the window.
    float GetBrightnessAtOnce(float z) {
        // Lasts until the function returns, so both the step and the picture run under it.
        const ShaderRehearsal::Patience leavesOut(false);
        return GetBrightness(z);
    }

    // Members are made in this order and before the body of the constructor, so the tile has to
    // stand above the component that is added to it.
    SceneObject& tile = SceneObject::Create("Tile");
    StreetLightReference& reference = tile.AddComponent<StreetLightReference>();
    SceneObject& eye = SceneObject::Create("Camera");
    sky::SkyWeatherSystem& sky = sky::AddSky(SceneObject::Create("Sky"));
};

TEST_F(StreetAtNight, IsLitWhereverTheCameraGoes) {
    sky.time.SetTimeOfDay(23);
    World::Step(0.02f);
    const float lit = GetBrightness(298);
    // The lamps at 300 and 900 are alike, so the road must look the same under both.
    EXPECT_NEAR(GetBrightness(898), lit, 0.03f);
    // Without the lamps of the tile it has to get clearly darker, which shows that the light came
    // from them and not from the sky.
    reference.SetEnabled(false);
    EXPECT_LT(GetBrightness(898), lit - 0.1f);
}

// Headlamps are lit before street lamps.
TEST_F(StreetAtNight, IsThereAllThroughDuskWithoutWaitingForShaders) {
    ++ShaderProgram::edition; // none is there from the tests before
    SceneObject& headlamp = SceneObject::Create("Headlamp");
    headlamp.SetPosition({20002, 1, 300});
    // So weak that it hardly changes the measured pixel, but a light that is there before the
    // lamps come on.
    headlamp.AddComponent<Light>().intensity = 0.01f;
    sky.time.SetTimeOfDay(17.5f);
    GetBrightness(298);
    for (float hour = 17.6f; hour < 19.0f; hour += 0.1f) {
        sky.time.SetTimeOfDay(hour);
        // Taken before the patient picture of the same hour. The other way round, that one could
        // get a missing shader ready and hide the gap.
        const float atOnce = GetBrightnessAtOnce(298);
        EXPECT_NEAR(atOnce, GetBrightness(298), 0.01f) << "at " << hour << " h";
    }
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
        // A short run first, so that the halo can follow the new hour before flashes are counted.
        World::StepFor(0.1f);
        World::StepFor(16, [&] {                                           // two rounds
            const bool isLarge = !halo.isForcedOff && halo.tint.a > 30.0f; // metres across
            // Counts the moments at which the halo becomes large, so a flash that lasts many
            // frames is still one. Its width is read from the alpha of the tint.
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
