// Rain on the ground: how it comes and goes, and that the game counts the puddles that one sees.

#include "game/weatherfx/wet/WeatherFxIntegration.h"

#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/weatherfx/wet/CollisionRippleManager.h"
#include "game/weatherfx/wet/NoiseBaker.h"
#include "game/weatherfx/wet/RoadWaterSampler.h"
#include "game/weatherfx/wet/ShaderPaths.h"

#include <gtest/gtest.h>

#include <array>

using namespace engine;
using sky::WeatherBridge;

namespace weatherfx {
namespace {

// Checks how the ground gets wet and dries, and that game code and shaders agree about puddles.
// The fixture adds a sky in a tier with wet shading, lifts the rain cutoff and installs the
// weather effects, whose wetness is then read from shader globals and SceneLighting. Other tests
// work without it: one draws puddles on the graphics device and compares each pixel with
// RoadWaterSampler, one rolls a wheel through water, and two check the choice and the building of
// cheaper road shaders.
float GetGlobal(const char* name) { return engine::ShaderGlobals::Get().GetFloat(name); }

class WetWorldTest : public testing::Test {
protected:
    void SetUp() override {
        sky::AddSky(SceneObject::Create("Sky"));
        sky::SkyWeatherSystem::Active->quality.SetTier(2);
        // The cutoff is static and one test lowers it, so it is set anew each time; at infinity no
        // hour is too late for rain.
        WeatherFxIntegration::RainCutoffHour = infinity;
        WeatherFxIntegration::EnsureInstalled();
    }

    void TearDown() override { World::Clear(); }
};

TEST_F(WetWorldTest, PuddlesFillInTenSecondsAndDryInThirty) {
    WeatherBridge::ChangeWeather("Heavy Rain", true);
    // The snap skips the ten seconds of filling, so the drying below starts from exactly 1.
    sky::SkyWeatherSystem::Active->SnapToCurrentWeather();
    EXPECT_EQ(GetGlobal("_Wetness"), 1.0f) << "it has rained before";
    WeatherBridge::ChangeWeather("Clear", false);
    // Drying takes 30 s, so after 15 s half of the water is left: 1 - 15 / 30 = 0.5.
    World::StepFor(15);
    EXPECT_NEAR(GetGlobal("_Wetness"), 0.5f, 0.02f) << "dries from the first moment, though drops still fall";
    EXPECT_EQ(SceneLighting::Get().wetness, GetGlobal("_Wetness"));
    World::StepFor(16);
    EXPECT_EQ(GetGlobal("_Wetness"), 0.0f);

    WeatherBridge::ChangeWeather("Heavy Rain", false);
    float wet = 0.0f;
    // Filling takes 10 s, or 0.01 in each 0.1 s, and the limit of 0.012 leaves a little slack. The
    // loop may run for 30 s because this change of weather isn't immediate.
    for (int i = 0; i < 300 && wet < 1.0f; ++i) {
        World::StepFor(0.1);
        EXPECT_LE(GetGlobal("_Wetness") - wet, 0.012f) << "never all at once";
        wet = GetGlobal("_Wetness");
    }
    EXPECT_EQ(wet, 1.0f);
}

TEST_F(WetWorldTest, StaysDryAfterTheCutoffAndInTheLowestQuality) {
    // 15.0 is later than the cutoff of 14.5, so even a storm leaves the road dry.
    WeatherBridge::SetTimeOfDay(15.0f);
    WeatherFxIntegration::RainCutoffHour = 14.5f;
    WeatherBridge::ChangeWeather("Storm", true);
    World::StepFor(5);
    EXPECT_EQ(GetGlobal("_Wetness"), 0.0f);

    WeatherFxIntegration::RainCutoffHour = infinity;
    World::StepFor(5);
    // With the cutoff lifted the same storm wets the road: 5 s of the 10 it takes give 0.5.
    EXPECT_NEAR(GetGlobal("_Wetness"), 0.5f, 0.02f);
    sky::SkyWeatherSystem::Active->quality.SetTier(0);
    World::StepFor(1);
    EXPECT_EQ(SceneLighting::Get().wetness, 0.0f) << "no wet shaders";
    // The lowest tier only hides the water from the lighting. The wetness itself goes on rising,
    // so a better tier shows a wet road again without a new start.
    EXPECT_GT(GetGlobal("_Wetness"), 0.5f);
    sky::SkyWeatherSystem::Active->quality.SetTier(1);
    World::StepFor(1);
    EXPECT_GT(SceneLighting::Get().wetness, 0.5f);
    EXPECT_EQ(GetGlobal("_RainRippleR"), 0.0f) << "no rings yet";
}

TEST(RoadWaterSamplerTest, CountsThePuddlesThatShadersDraw) {
    constexpr int size = 64; // pixels, one a metre
    // Writes the puddle pattern to red and green and the damp cover to blue, to be matched with
    // coverage, depth and dampCover below. The offset of 900 and -350 tries places far from the
    // origin, with negative ones among them.
    const char* const source = R"(
uniform vec4 weather;
#include "puddles.glsl"
#include "fullscreen.glsl"
#ifdef FRAGMENT
uniform float _Style;
layout(location = 0) out vec4 pixel;
void main() {
    vec2 place = uv * 64.0 + vec2(900.0, -350.0);
    pixel = vec4(GetPuddlePattern(_Style, place, vec2(uv.x, place.y / 7.0), 8.75), GetDampCover(place), 1.0);
}
#endif
)";
    World::Clear();
    WeatherManager& manager = SceneObject::Create("Weather").AddComponent<WeatherManager>();
    manager.puddleAmount = 0.8f;
    NoiseBaker::Bake();
    SceneObject& camera = SceneObject::Create("Camera");
    camera.AddComponent<Camera>().target = Texture::Create(8, 8, {.isTarget = true});
    // A camera renders once between the baking and the check of the flag. The check is an ASSERT
    // because a comparison without baked noise would mean nothing.
    camera.GetComponent<Camera>()->RenderNow();
    ASSERT_EQ(GetGlobal("_BakedNoiseReady"), 1.0f);
    Material drawn(Shader::FromSource("puddles in a test", source));
    drawn.SetKeyword("PUDDLE_STYLES", true);
    // Without sRGB and mips the pixels read back hold the numbers as the shader wrote them.
    const auto picture = Texture::Create(size, size, {.isSrgb = false, .hasMips = false, .isTarget = true});
    for (const PuddleStyle style : EnumValues<PuddleStyle>()) {
        for (const float rain : {0.4f, 1.0f}) {
            manager.SetRainImmediate(rain);
            // The manager gets at least Patchy while the shader gets the style unchanged, so for a
            // lower style both sides must still agree.
            manager.roadPuddleStyle = std::max(style, PuddleStyle::Patchy);
            // Rain and style reach the shaders only when published, so this comes before the
            // drawing.
            manager.Publish();
            drawn.values.SetVector("weather", Vector4{rain, 0, 0, 0});
            drawn.values.SetFloat("_Style", static_cast<float>(style));
            Renderer::DrawInto(picture, drawn);
            const Picture pixels = picture->Read();
            int wrong = 0;
            for (int i = 0; i < size * size; ++i) {
                // The half takes the middle of a pixel, where the shader is run: pixel 0 has a uv
                // of 0.5 / 64 and lies at 900.5, -349.5.
                const Vector2 uv{(static_cast<float>(i % size) + 0.5f) / size,
                                 (static_cast<float>(i / size) + 0.5f) / size};
                const Vector2 place = uv * 64.0f + Vector2{900.0f, -350.0f};
                // The lane coordinates and the 8.75 have to be the same as in the shader source
                // above.
                const WaterSample water = RoadWaterSampler::Sample(place, {uv.x, place.y / 7.0f}, 8.75f, nullptr, 1.0f);
                const Color seen = pixels.GetPixel(i % size, i / size);
                const float error = std::max({std::fabs(seen.r - water.coverage), std::fabs(seen.g - water.depth),
                                              std::fabs(seen.b - water.dampCover)});
                wrong += error > 0.1f;
            }
            // Fewer than 40 of 4096 pixels may differ by more than 0.1, which allows for rounding
            // at the edges of puddles.
            EXPECT_LT(wrong, size * size / 100) << ToText(style) << " in rain of " << rain;
        }
    }
    World::Clear();
}

TEST(CollisionRippleTest, WheelsLeaveRingsInPuddlesByTheWayTheyGo) {
    auto& weather = SceneObject::Create("Weather").AddComponent<WeatherManager>();
    // A sheet of water everywhere makes the number of rings depend on the way alone, not on where
    // puddles lie.
    weather.roadPuddleStyle = PuddleStyle::UniformSheet;
    weather.SetRainImmediate(1);
    SceneObject& wheel = SceneObject::Create("Wheel");
    auto& ripples = SceneObject::Create("Bus").AddComponent<CollisionRippleManager>();
    ripples.emitters = {Ref(&wheel)};
    const auto roll = [&](float way) {
        wheel.SetPosition(wheel.GetPosition() + Vector3{way, 0, 0});
        World::Step(0.1);
        return ripples.GetCount();
    };
    // The first step only notes where the wheel is, so its 5 m leave no ring.
    EXPECT_EQ(roll(5), 0) << "where it begins";
    // The counts fit a ring about every 0.5 m: 1.2 m gives two and leaves 0.2, the next 0.2 makes
    // 0.4, and another makes 0.6, enough for the third.
    EXPECT_EQ(roll(1.2f), 2);
    EXPECT_EQ(roll(0.2f), 2);
    EXPECT_EQ(roll(0.2f), 3) << "what was left counts";
    // 0.2 m in a step of 0.1 s is 2 m/s, published as a share of 6 m/s.
    EXPECT_NEAR(GetGlobal("_ColWakeSpeed"), 2.0f / 6.0f, 0.001f) << "2 m/s";
    // 100 m would give some 200 rings, so the count has to stop at MAX.
    EXPECT_EQ(roll(100), CollisionRippleManager::MAX);
    weather.SetRainImmediate(0);
    roll(1);
    EXPECT_EQ(GetGlobal("_ColRippleCount"), 0.0f) << "a dry road";
    World::Clear();
}

TEST(ShaderPathsTest, OldChipsTakeTheCheapRoad) {
    // Chips up to A10 are old, whether a letter follows the number, as in A8X, or no "GPU" comes
    // after it.
    for (const char* old : {"Apple A10 GPU", "Apple A8X GPU", "Apple A9"}) {
        EXPECT_TRUE(RoadShaderPath::IsLegacyAppleGpu(old)) << old;
    }
    // The name must begin with "Apple A" and a number. One too long for a 32-bit integer mustn't
    // wrap round into a small, old one, and a missing number or an empty name counts as not old.
    for (const char* good : {"Apple A11 GPU", "Apple A99999999999999", "Apple M1", "Apple A", "My Apple A9", ""}) {
        EXPECT_FALSE(RoadShaderPath::IsLegacyAppleGpu(good)) << good;
    }
}

TEST(ShaderPathsTest, CheapWetRoadsAndPaintHaveShaders) {
    // The recorder starts before the keywords are set, so that it also hears errors from building
    // these variants.
    const LogRecorder log;
    const std::array keywords{"WET", "WFX_ROAD_LITE", "WFX_LITE"};
    for (const char* keyword : keywords) {
        engine::ShaderGlobals::SetKeyword(keyword, true);
    }
    for (const char* shader : {"road", "livery", "vehicle"}) {
        // Use makes each material's shader ready with the keywords that are on at this moment.
        Material::Create(shader)->Use(ShaderPass::Color, {}, DrawStyle::Solid);
    }
    for (const char* keyword : keywords) {
        // Keywords are global and would change the shaders of later tests if they stayed on.
        engine::ShaderGlobals::SetKeyword(keyword, false);
    }
    EXPECT_EQ(log.CountErrors(), 0);
}

} // namespace
} // namespace weatherfx
