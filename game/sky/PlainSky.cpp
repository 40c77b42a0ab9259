/*
 * Builds one sky profile and one weather in code, each on the first call that asks for it, and
 * hands out that same object from then on. Callers get it by plain reference, so a change made by
 * one is seen by the rest.
 */
#include "game/sky/PlainSky.h"

namespace sky {

using engine::Color;
using engine::Curve;
using engine::Gradient;

SkyProfile& GetPlainSky() {
    static SkyProfile& plain = []() -> SkyProfile& {
        constexpr float night = 0.42f, day = 0.55f; // keys
        const auto blend = [](std::uint32_t atNight, std::uint32_t byDay) {
            return Gradient{{{night, Color::FromHex(atNight)}, {day, Color::FromHex(byDay)}}};
        };
        const Gradient horizon = blend(0x1E2740, 0xDCE6EE), middle = blend(0x111A30, 0x9CC2F0);
        auto& profile = engine::CreateAsset<SkyProfile>("Plain");
        profile.frontBands = profile.backBands = {horizon, horizon, middle, middle, middle, blend(0x080D1E, 0x4C8CE6)};
        profile.ambientSky = blend(0x2E3A54, 0xCFDDF2);
        profile.ambientEquator = blend(0x262C3A, 0xCAC6C2);
        profile.ambientGround = blend(0x1B1D22, 0x90826E);
        profile.sunColor = blend(0xFF9450, 0xFFE9CC);
        // Starts later than the colours' first key, 0.42; halfway between its own two keys, at
        // 0.5132, it is 2.35.
        profile.sunLightIntensity = Curve::Linear(0.4764f, 0.0f, day, 4.7f);
        profile.moonColor = blend(0xB4C4E2, 0xB4C4E2);
        profile.moonLightIntensity = Curve::Constant(0.34f);
        profile.cloudSunColor = blend(0x8698C0, 0xFFF2E0);
        profile.cloudLightIntensity = Curve::Linear(night, 0.16f, day, 2.3f);
        profile.exposure = Curve::Linear(night, 1.7f, day, 0.58f);
        return profile;
    }();
    return plain;
}

WeatherType& GetPlainWeather() {
    static auto& plain = engine::CreateAsset<WeatherType>("Clear");
    return plain;
}

} // namespace sky
