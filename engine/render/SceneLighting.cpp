#include "engine/render/SceneLighting.h"

#include <cmath>

namespace engine {

namespace {

constexpr float sunrise = 6.0f; // hours
constexpr float sunset = 18.5f;

// By the height of the sun, as a share of its way from the horizon (0) to overhead (1); night lies below.
struct Daylight {
    float height;
    Color sun;
    float sunIntensity;
    Color zenith;
    Color horizon;
    Color ambientSky;
    Color ambientEquator;
    Color ambientGround;
    float exposure;
};

constexpr Daylight daylights[] = {
    {-0.25f, Color::FromHex(0xA8BCE4), 0.3f, Color::FromHex(0x0A1024), Color::FromHex(0x242E48),
     Color::FromHex(0x3A4866), Color::FromHex(0x30394C), Color::FromHex(0x1C2028), 1.7f},
    {0.0f, Color::FromHex(0xFF9A60), 0.0f, Color::FromHex(0x2C4A80), Color::FromHex(0xE89A6A), Color::FromHex(0x6478A4),
     Color::FromHex(0x84685E), Color::FromHex(0x42342E), 1.2f},
    {0.08f, Color::FromHex(0xFF9450), 1.8f, Color::FromHex(0x3C64A4), Color::FromHex(0xEAB48A),
     Color::FromHex(0x8098C0), Color::FromHex(0x9A826E), Color::FromHex(0x564638), 1.0f},
    {0.2f, Color::FromHex(0xFFC488), 3.8f, Color::FromHex(0x4A7CC8), Color::FromHex(0xEED8BC), Color::FromHex(0xACBDD8),
     Color::FromHex(0xB6A696), Color::FromHex(0x70604C), 0.78f},
    {0.5f, Color::FromHex(0xFFE9CC), 4.7f, Color::FromHex(0x5A98EE), Color::FromHex(0xE6EEF4), Color::FromHex(0xCFDDF2),
     Color::FromHex(0xCAC6C2), Color::FromHex(0x90826E), 0.58f},
    {1.0f, Color::FromHex(0xFFF3E2), 5.0f, Color::FromHex(0x5A9CF4), Color::FromHex(0xE4EEF8), Color::FromHex(0xD4E1F4),
     Color::FromHex(0xCFCDCB), Color::FromHex(0x948874), 0.46f},
};

Daylight GetDaylight(float height) {
    std::size_t next = 1;
    while (next + 1 < std::size(daylights) && daylights[next].height < height) {
        ++next;
    }
    const Daylight& a = daylights[next - 1];
    const Daylight& b = daylights[next];
    const float share = InverseLerp(a.height, b.height, height);
    return {height,
            Lerp(a.sun, b.sun, share),
            Lerp(a.sunIntensity, b.sunIntensity, share),
            Lerp(a.zenith, b.zenith, share),
            Lerp(a.horizon, b.horizon, share),
            Lerp(a.ambientSky, b.ambientSky, share),
            Lerp(a.ambientEquator, b.ambientEquator, share),
            Lerp(a.ambientGround, b.ambientGround, share),
            Lerp(a.exposure, b.exposure, share)};
}

} // namespace

SceneLighting& SceneLighting::Get() {
    static SceneLighting lighting;
    return lighting;
}

SceneLighting SceneLighting::ForHour(float hour) {
    // From east at sunrise over south at noon to west at sunset, and on below the ground.
    const float angle = (Repeat(hour, 24.0f) - sunrise) / (sunset - sunrise) * pi;
    const float height = std::sin(angle);
    const Daylight light = GetDaylight(height);

    SceneLighting lighting;
    const bool isNight = height < 0.0f; // then it is the moon that shines
    const float elevation = isNight ? 0.8f : std::max(height, 0.06f) * 1.15f;
    const float level = std::cos(elevation);
    lighting.sunDirection = {std::cos(angle) * level, std::sin(elevation), -0.45f * level};
    lighting.sunDirection = lighting.sunDirection.Normalized();
    lighting.sunColor = light.sun;
    lighting.sunIntensity = light.sunIntensity;
    lighting.skyZenith = light.zenith;
    lighting.skyHorizon = light.horizon;
    lighting.ambientSky = light.ambientSky;
    lighting.ambientEquator = light.ambientEquator;
    lighting.ambientGround = light.ambientGround;
    lighting.exposure = light.exposure;
    return lighting;
}

static Color GetGreyer(Color color, float brightness, float share) {
    const float grey = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
    return Lerp(color, Lerp(color, {grey, grey * 1.02f, grey * 1.05f}, 0.8f) * brightness, share);
}

void SceneLighting::CloseSky(float share) {
    overcast = share;
    if (share > 0.8f) {
        sunShadows = SunShadows::None; // nobody would see them
    }
    sunIntensity *= Lerp(1.0f, 0.12f, share);
    sunColor = GetGreyer(sunColor, 1.0f, share);
    shadowStrength = Lerp(1.0f, 0.5f, share);
    skyZenith = GetGreyer(skyZenith, 0.72f, share);
    skyHorizon = GetGreyer(skyHorizon, 0.84f, share);
    ambientSky = GetGreyer(ambientSky, 0.85f, share);
    ambientEquator = GetGreyer(ambientEquator, 0.8f, share);
    ambientGround = GetGreyer(ambientGround, 0.7f, share);
    fogDensity *= Lerp(1.0f, 2.2f, share);
    exposure = Lerp(exposure, std::max(1.25f * exposure, 0.86f), share); // eyes get used to it
}

} // namespace engine
