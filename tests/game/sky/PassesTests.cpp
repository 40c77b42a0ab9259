// Weather that is drawn over the whole picture.

#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/sky/passes/SkyWeatherPasses.h"

#include "engine/World.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderRehearsal.h"

#include <gtest/gtest.h>

#include <chrono>

using namespace engine;

namespace sky {
namespace {

class PassesTest : public testing::Test {
protected:
    void SetUp() override {
        _sky = &AddSky(SceneObject::Create("Sky"));
        _sky->quality.SetTier(2);
        SceneObject& eye = SceneObject::Create("Eye");
        // Camera::GetMain, which the tests use to turn and move the view, needs a camera with this
        // tag.
        eye.SetTag("MainCamera");
        eye.SetPosition({0, 2, 0});
        eye.AddComponent<Camera>();
    }

    void TearDown() override {
        // Both switches are static and outlive the World, so they would carry over into the next
        // test.
        SkyWeatherSystem::InteriorView = PrecipitationDriver::LensRainAllowedByUser = false;
        World::Clear();
    }

    Ref<SkyWeatherSystem> _sky;
};

TEST_F(PassesTest, DropsGatherOnTheLensOnlyWhileNothingKeepsItDry) {
    PrecipitationDriver::LensRainAllowedByUser = true;
    WeatherBridge::ChangeWeather("Storm", true);
    World::StepFor(1);
    // One second wets the lens by about 0.35. Under InteriorView it dries by about 0.18 a second,
    // roughly half as fast.
    EXPECT_NEAR(_sky->effects.GetLensRainAmount(), 0.35f, 0.02f);
    SkyWeatherSystem::InteriorView = true;
    World::StepFor(1);
    EXPECT_NEAR(_sky->effects.GetLensRainAmount(), 0.17f, 0.02f);
    SkyWeatherSystem::InteriorView = false;
    World::StepFor(4);
    // From 0.17, four seconds at 0.35 would lead to about 1.57, so the exact 1 shows the upper
    // limit.
    EXPECT_EQ(_sky->effects.GetLensRainAmount(), 1.0f);
    const Picture wet = Renderer::TakePicture(160, 90);
    PrecipitationDriver::LensRainAllowedByUser = false;
    World::StepFor(6);
    // Drying from 1 at 0.18 a second takes about 5.6 seconds, so after six the amount has stopped
    // at exactly 0.
    EXPECT_EQ(_sky->effects.GetLensRainAmount(), 0.0f);
    EXPECT_NE(wet.rgba, Renderer::TakePicture(160, 90).rgba);
}

TEST_F(PassesTest, FogOverTheWholePictureLooksLikeThatOnSurfaces) {
    MeshData data;
    data.AddBox({}, Vector3::One());
    SceneObject& wall = SceneObject::Create("Wall");
    wall.SetPosition({0, 0, 300});
    // Wide and high enough to fill the middle of the picture from 300 away, so the pixel that is
    // read belongs to the wall and not to the sky.
    wall.SetLocalScale({400, 80, 1});
    wall.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(data), "Wall"), Material::Create("lit"));
    _sky->fog.clearDensity = 0.02f;
    World::StepFor(1);
    const Ref<QualityTier> tier = _sky->quality.GetCurrent();
    const auto look = [] { return Renderer::TakePicture(64, 36).GetPixel(32, 18); };
    const Color onSurfaces = look();
    // -1 means that the full-screen fog hasn't been drawn yet, so the first colour comes from the
    // shader of the surface alone.
    EXPECT_EQ(_sky->fog.GetLastFullScreenFrame(), -1);
    tier->fogMode = FogMode::FullScreen;
    World::StepFor(0.1);
    const Color overAll = look();
    EXPECT_GT(_sky->fog.GetLastFullScreenFrame(), 0);
    _sky->fog.clearDensity = 0.0f;
    _sky->fog.isEnabled = false;
    World::StepFor(0.1);
    const Color none = look();
    // The tier was changed in place, so its mode is put back before the checks.
    tier->fogMode = FogMode::ObjectShader;
    EXPECT_NEAR(onSurfaces.g, overAll.g, 0.02f);
    // Without this, both ways could look alike simply because neither of them draws any fog.
    EXPECT_GT(std::fabs(onSurfaces.g - none.g), 0.05f);
}

TEST_F(PassesTest, TheSkyIsSeenWhileShadersOfMarchedCloudsAreOnTheWay) {
    using Clock = std::chrono::steady_clock;
    ++ShaderProgram::edition; // none is there from the tests before
    Camera::GetMain()->GetObject().SetRotation(Quaternion::Euler(-30, 0, 0));
    World::StepFor(1);
    // Reads the blue of the middle pixel, which shows sky because the camera is turned upwards.
    const auto look = [](int width) { return Renderer::TakePicture(width, 54).GetPixel(width / 2, 27).b; };
    const float usual = look(96);
    const Ref<QualityTier> tier = _sky->quality.GetCurrent();
    tier->cloudMode = CloudMode::Volumetric;
    _sky->sky.OnQualityTierApplied(*tier, 2);
    const ShaderRehearsal::Patience leavesOut(false);
    for (const int width : {96, 128}) { // drivers make other programs for powers of two
        bool isWhole = false;
        // Shaders become ready in real time and not in that of the World, so the limit of 60
        // seconds for each width is taken from a steady clock.
        for (const auto end = Clock::now() + std::chrono::seconds(60); !isWhole && Clock::now() < end;) {
            ShaderRehearsal::TakeOver();
            // Made anew for each picture, so that HasLeftOut speaks of this picture alone.
            const ShaderRehearsal::Patience ofThisOne(false);
            // Holds for every picture on the way, not just for the finished one: while shaders are
            // missing, the sky may not turn dark.
            EXPECT_GT(look(width), 0.5f * usual) << width;
            isWhole = !ofThisOne.HasLeftOut();
        }
        EXPECT_TRUE(isWhole) << width;
    }
    tier->cloudMode = CloudMode::Layer2D;
}

TEST_F(PassesTest, CloudsMayBeMarchedThroughForTheMainCameraAlone) {
    // The values are those of base 2 for index + 1: index 1 stands for 2, binary 10, which
    // mirrored behind the point is 0.01, or 0.25. Index 4 stands for 5, binary 101, which gives
    // 0.625.
    const std::pair<int, float> chances[] = {{1, 0.25f}, {2, 0.75f}, {3, 0.125f}, {4, 0.625f}, {5, 0.375f}};
    for (const auto& [index, chance] : chances) {
        EXPECT_FLOAT_EQ(SkyWeatherCloudsFeature::Halton(index, 2), chance);
    }
    Camera::GetMain()->GetObject().SetRotation(Quaternion::Euler(-30, 0, 0));
    WeatherBridge::ChangeWeather("Clear", true);
    World::StepFor(1);
    const auto look = [] { return Renderer::TakePicture(96, 54).rgba; };
    const auto painted = look();
    const Ref<QualityTier> tier = _sky->quality.GetCurrent();
    // Setting the mode on the tier isn't enough: the sky must be told that the tier has been
    // applied.
    const auto choose = [&](CloudMode mode) {
        tier->cloudMode = mode;
        _sky->sky.OnQualityTierApplied(*tier, 2);
    };
    choose(CloudMode::Volumetric);
    EXPECT_NE(look(), painted);
    // The picture is 96 wide, and the clouds are drawn at half of that and one more, 49.
    EXPECT_EQ(engine::ShaderGlobals::Get().GetTexture("_SW_VolCloudTex")->GetWidth(), 49);
    EXPECT_EQ(engine::ShaderGlobals::Get().GetFloat("_SW_CloudsExternal"), 0.0f) << "until the next picture";
    choose(CloudMode::Layer2D);
    // Equal byte for byte, so the marched clouds leave nothing behind once they are switched off.
    EXPECT_EQ(look(), painted);

    const auto driveOn = [] {
        SceneObject& camera = Camera::GetMain()->GetObject();
        camera.SetPosition(camera.GetPosition() + Vector3{0, 0, 100});
    };
    driveOn();
    // Painted clouds depend on the direction of the view and not on the place, so 100 further on
    // nothing changes.
    EXPECT_EQ(look(), painted);
    choose(CloudMode::Journey);
    const auto passing = look();
    driveOn();
    EXPECT_NE(look(), passing) << "one drives below them";

    choose(CloudMode::Off);
    for (const char* weather : {"Clear", "Cloudy 4"}) {
        WeatherBridge::ChangeWeather(weather, true);
        // Lets the new weather and mode arrive before the first picture, so that a difference
        // after 20 seconds could only come from drifting.
        World::StepFor(0.1);
        const auto bare = look();
        World::StepFor(20);
        EXPECT_EQ(look(), bare) << "there is something that drifts: " << weather;
    }
    // The tier was changed in place, so it gets its painted clouds back.
    choose(CloudMode::Layer2D);
}

} // namespace
} // namespace sky
