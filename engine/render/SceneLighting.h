#pragma once
// SceneLighting: one record of all light that doesn't come from lamps: sun, sky, ambient, fog, reflections. Whoever
// rules the weather writes it; the sky, the fog's colour and what glass and paint reflect all follow from it.

#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"
#include "engine/render/Texture.h"

#include <memory>

namespace engine {

GAME_ENUM(SunShadows, int, None, Hard, Soft)

// Starts as a clear morning.
struct SceneLighting {
    // Towards the sun, of length 1.
    Vector3 sunDirection = Vector3{0.62f, 0.62f, -0.4f}.Normalized();
    Color sunColor = Color::FromHex(0xFFE9CC);
    float sunIntensity = 4.7f;
    SunShadows sunShadows = SunShadows::Soft;
    float shadowStrength = 1.0f;
    float shadowDistance = 120.0f; // metres

    // Towards the sun as the sky shows it: it also colours the sky from below the horizon.
    Vector3 sunPlace = sunDirection;
    Color skyZenith = Color::FromHex(0x4C8CE6);
    Color skyMiddle = Color::FromHex(0x9CC2F0);
    Color skyHorizon = Color::FromHex(0xDCE6EE); // away from the sun
    Color skySunward = Color::FromHex(0xF4EFE2); // the horizon below it
    float skyIntensity = 1.0f;
    Color cloudLight = Color::FromHex(0xFFF2E0); // high up the sun shines longer than on the ground
    float cloudLightIntensity = 2.3f;
    float flocks = 0.5f;    // 0..1, of small clouds high up
    float streaks = 0.34f;  // 0..1, of ice above them
    float cloudSeed = 0.0f; // 0..1, another one moves both
    float towers = 0.0f;    // 0..1, how far the clouds have grown that bring rain
    float overcast = 0.0f;  // 0..1, how much of the sky a closed cover with dark bellies hides
    float wetness = 0.0f;   // 0..1, of roads and soil
    Vector4 cloudWind; // how far clouds have drifted, as shares of the way after which all repeats; metres a second
    // That of clouds on the land: how much sunlight it takes, from which value of the noise on, and how far that has
    // drifted, in its repeats.
    Vector4 cloudShade;
    Vector4 treeWind{1, 0, 0, 0.2f}; // where it blows to; w is how strong, 0..3
    Vector4 moonPlace{0, -1, 0, 0};  // towards it; w is how much of moon and stars shows
    Vector4 moonShape{0, 0, 1, 1};   // from where its disc is lit: to the right, up, to the eye; w is its halo

    // Light from above, from the side and from the ground.
    Color ambientSky = Color::FromHex(0xCFDDF2);
    Color ambientEquator = Color::FromHex(0xCAC6C2);
    Color ambientGround = Color::FromHex(0x90826E);
    float ambientIntensity = 1.0f;

    bool hasFog = true;
    // Share of the view lost for each metre; the fog takes the sky's colour in the direction of the view.
    float fogDensity = 0.0016f;
    float fogThinning = 0.022f; // 1 over the height at which there is half of it
    float fogStart = 0.0f;      // metres from the eye
    float fogVeil = 0.0f;       // how much of it hides the lower sky, too
    Color fogTint{1, 1, 1, 0};  // alpha is how much of its own colour it has

    float reflectionIntensity = 1.0f;
    std::shared_ptr<Texture> reflection; // a cube with mips; null reflects the sky

    float exposure = 0.58f;

    // Lightning: towards it, w is how brightly it is seen, 0..1; the light that it adds, and how much brighter all is.
    Vector4 strike;
    float strikeLight = 0.0f;
    float strikeExposure = 1.0f;

    static SceneLighting& Get();
};

} // namespace engine
