// What a designer sets in content/Sky/Profile.json shows in the picture.

#include "engine/World.h"
#include "engine/render/Renderer.h"
#include "game/sky/SkyGradient.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <utility>

using namespace engine;

namespace sky {
namespace {

// A gradient with a single key has the same colour everywhere, so a test needn't care where it is
// read.
Gradient Plain(std::uint32_t hex) { return {{{0.0f, Color::FromHex(hex)}}}; }

enum class Towards {
    Clouds,
    Sun,
    Moon
};

class SkyProfileLooksTest : public testing::Test {
protected:
    void SetUp() override {
        _sky = &AddSky(SceneObject::Create("Sky"));
        _sky->quality.SetTier(3);
        SceneObject& eye = SceneObject::Create("Eye");
        eye.SetTag("MainCamera");
        eye.SetPosition({0, 2, 0});
        eye.AddComponent<Camera>();
        World::StepFor(0.1);
    }

    void TearDown() override { World::Clear(); }

    std::vector<std::uint8_t> Look(Towards towards) {
        // Comes before each picture, so that a changed profile takes effect at once and the time
        // of day doesn't have to move on.
        _sky->SnapToCurrentWeather();
        const Vector3 way = towards == Towards::Sun    ? _sky->time.GetSunDirection()
                            : towards == Towards::Moon ? _sky->time.GetMoonDirection()
                                                       : Vector3{0.2f, 0.25f, 1};
        // The way is worked out after the snap, so the sun and the moon are where the current hour
        // puts them.
        Camera::GetMain()->GetObject().SetRotation(Quaternion::LookRotation(way));
        return Renderer::TakePicture(96, 54).rgba;
    }

    // Whether the picture changes with that value of the profile.
    template <class Value>
    bool Shows(Value SkyProfile::* field, const Value& value, Towards towards) {
        // Takes a picture with the usual value and one with the other, and puts the usual value
        // back before it returns, so that the checks don't influence each other. The value must
        // differ from the usual one, or there is nothing to see.
        SkyProfile& profile = *_sky->sky.profile;
        const auto before = Look(towards);
        const Value usual = std::exchange(profile.*field, value);
        const auto after = Look(towards);
        profile.*field = usual;
        // One differing byte is enough. No time passes between the two pictures, so a difference
        // comes from the value.
        return before != after;
    }

    Ref<SkyWeatherSystem> _sky;
};

TEST_F(SkyProfileLooksTest, EachValueShows) {
    WeatherBridge::ChangeWeather("Clear", true);
    WeatherBridge::SetTimeOfDay(10);
    EXPECT_TRUE(Shows(&SkyProfile::sunDiscColor, Plain(0x2040FF), Towards::Sun));
    EXPECT_TRUE(Shows(&SkyProfile::cloudAmbientColor, Plain(0xFF2010), Towards::Clouds));
    EXPECT_TRUE(Shows(&SkyProfile::cloudAmbientIntensity, 0.2f, Towards::Clouds));
    EXPECT_TRUE(Shows(&SkyProfile::distributions, {0.1f, 0.5f, 0.7f, 0.9f}, Towards::Clouds));
    // How far clouds hide the sun can't be seen in a clear sky, so the weather has to change
    // first.
    WeatherBridge::ChangeWeather("Cloudy", true);
    EXPECT_TRUE(Shows(&SkyProfile::sunOvercastHide, 0.0f, Towards::Sun));
    WeatherBridge::ChangeWeather("Foggy", true);
    EXPECT_TRUE(Shows(&SkyProfile::fogColorFromSky, false, Towards::Clouds));
    // The fog's own colour counts only while it isn't taken from the sky. It stays switched off
    // for the next two checks and is switched on again after them.
    _sky->sky.profile->fogColorFromSky = false;
    EXPECT_TRUE(Shows(&SkyProfile::fogColor, Plain(0xFF2010), Towards::Clouds));
    EXPECT_TRUE(Shows(&SkyProfile::fogColorTimesKey, true, Towards::Clouds));
    _sky->sky.profile->fogColorFromSky = true;

    WeatherBridge::ChangeWeather("Clear", true);
    // About half of a lunar month of 29.5 days, so the moon is full, and at 23 o'clock the night
    // is dark enough for its light to show on the clouds.
    WeatherBridge::SetMoonAge(14.8f);
    WeatherBridge::SetTimeOfDay(23);
    EXPECT_TRUE(Shows(&SkyProfile::moonDiscColor, Plain(0xFF2010), Towards::Moon));
    EXPECT_TRUE(Shows(&SkyProfile::cloudMoonColor, Plain(0xFF2010), Towards::Clouds));
}

TEST_F(SkyProfileLooksTest, TheSkyComesNearestToAllTwelveBands) {
    const Ref<SkyProfile> profile = _sky->sky.profile;
    // Mixes the gradient anew from the profile at each call, so a changed band shows in the next
    // result.
    const auto look = [&profile] {
        constexpr float noon = 0.8597f;
        const SkyGradient sky = SkyGradient::For(*profile, noon);
        return std::array{sky.zenith, sky.middle, sky.horizon, sky.sunward};
    };
    const std::array usual = look();
    // In the order that look returns: zenith, middle, horizon, sunward.
    constexpr std::uint32_t colors[] = {0x4A90EE, 0x9CC6F4, 0xDCE8F2,
                                        0xEEF0EE}; // of which tools/make-sky-tables mixes them
    for (std::size_t i = 0; i < usual.size(); ++i) {
        const Color color = Color::FromHex(colors[i]);
        // The tolerance of 0.015 is a little under 4 steps of 255.
        EXPECT_NEAR(usual[i].r, color.r, 0.015f) << i;
        EXPECT_NEAR(usual[i].g, color.g, 0.015f) << i;
        EXPECT_NEAR(usual[i].b, color.b, 0.015f) << i;
    }
    for (SkyProfile::Bands* const bands : {&profile->frontBands, &profile->backBands}) {
        for (Gradient& band : *bands) {
            // One band at a time turns red, so each has to show its influence alone.
            const Gradient before = std::exchange(band, Plain(0xFF0000));
            const std::array changed = look();
            // Looks at the red of zenith and middle together, as a band may act on just one of
            // them. A band that is left out of the mixing would give exactly 0.
            EXPECT_GT(std::fabs(changed[0].r - usual[0].r) + std::fabs(changed[1].r - usual[1].r), 0.005f);
            // Without this the red would stay in the mix, and a later band could pass because of
            // an earlier one.
            band = before;
        }
    }
}

} // namespace
} // namespace sky
