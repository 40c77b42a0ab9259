#include "game/sky/ClosedSky.h"

#include "engine/maths/Maths.h"

#include <algorithm>

namespace sky {

using engine::Color;
using engine::Lerp;

static float GetBrightness(Color color) { return 0.3f * color.r + 0.59f * color.g + 0.11f * color.b; }

static Color GetGreyer(Color color, float brightness, float share) {
    const float grey = GetBrightness(color);
    return Lerp(color, Lerp(color, {grey, grey * 1.02f, grey * 1.05f}, 0.8f) * brightness, share);
}

// 0..1, by the light that is left.
static float GetNight(const engine::SceneLighting& lighting) {
    constexpr float duskLight = 0.42f, nightLight = 0.22f;
    return engine::InverseLerp(duskLight, nightLight, GetBrightness(lighting.ambientSky));
}

void CloseSky(engine::SceneLighting& lighting, float share) {
    lighting.overcast = share;
    lighting.sunShadows = share > 0.8f ? engine::SunShadows::None : engine::SunShadows::Soft; // nobody would see them
    lighting.shadowStrength = Lerp(1.0f, 0.5f, share);
    lighting.sunColor = GetGreyer(lighting.sunColor, 1.0f, share);
    lighting.skyZenith = GetGreyer(lighting.skyZenith, 0.72f, share);
    lighting.skyMiddle = GetGreyer(lighting.skyMiddle, 0.78f, share);
    lighting.skyHorizon = GetGreyer(lighting.skyHorizon, 0.84f, share);
    lighting.skySunward = GetGreyer(lighting.skySunward, 0.84f, share);
    lighting.cloudLightIntensity *= Lerp(1.0f, 0.3f, share * share);
    lighting.ambientSky = GetGreyer(lighting.ambientSky, 1.0f, share);
    lighting.ambientEquator = GetGreyer(lighting.ambientEquator, 0.94f, share);
    lighting.ambientGround = GetGreyer(lighting.ambientGround, 0.82f, share);
    // At night clouds throw back the light of towns.
    constexpr float glow = 0.9f;
    constexpr Color townLight{1.75f, 1.45f, 1.5f};
    const float lit = share * GetNight(lighting);
    lighting.ambientIntensity *= 1.0f + glow * lit;
    lighting.skyHorizon = Lerp(lighting.skyHorizon, lighting.skyHorizon * townLight, lit);
    lighting.skySunward = Lerp(lighting.skySunward, lighting.skyHorizon, lit);
    lighting.exposure =
        Lerp(lighting.exposure, std::max(1.25f * lighting.exposure, 0.86f), share); // eyes get used to it
}

void GrowTowers(engine::SceneLighting& lighting, float share) {
    lighting.towers = share;
    const float open = 1.0f - lighting.overcast;
    const float dark =
        share * (1.0f - 0.75f * lighting.overcast * lighting.overcast); // it is dark below a cover already
    const auto darken = [dark](Color& color, std::uint32_t slate, float most) {
        color = Lerp(color, Color::FromHex(slate) * (0.25f + GetBrightness(color)), most * dark);
    };
    darken(lighting.skyZenith, 0x2C4A70, 0.85f);
    darken(lighting.skyMiddle, 0x466690, 0.9f);
    darken(lighting.skyHorizon, 0x8AA2B8, 0.8f);
    darken(lighting.skySunward, 0xA4AEB0, 0.8f);
    darken(lighting.ambientSky, 0x8EA2BC, 0.6f);
    lighting.ambientIntensity *= 1.0f - 0.25f * dark;
    lighting.sunColor = Lerp(lighting.sunColor, lighting.sunColor * Color::FromHex(0xFFE4B8), 0.8f * dark);
    lighting.sunIntensity *= 1.0f + 0.35f * dark * open;
    lighting.cloudLight = Lerp(lighting.cloudLight, lighting.cloudLight * Color::FromHex(0xFFF0D8), 0.8f * dark);
    lighting.cloudLightIntensity *= 1.0f + 1.1f * dark * open;
}

} // namespace sky
