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

    Color skyZenith = Color::FromHex(0x5A98EE);
    Color skyHorizon = Color::FromHex(0xE6EEF4);
    float skyIntensity = 1.0f;
    float cloudCover = 0.35f; // 0..1
    float overcast = 0.0f;    // 0..1, how much of the sky a closed cover with dark bellies hides
    float wetness = 0.0f;     // 0..1, of roads and soil

    // Light from above, from the side and from the ground.
    Color ambientSky = Color::FromHex(0xCFDDF2);
    Color ambientEquator = Color::FromHex(0xCAC6C2);
    Color ambientGround = Color::FromHex(0x90826E);
    float ambientIntensity = 1.0f;

    bool hasFog = true;
    // Share of the view lost for each metre; the fog takes the sky's colour in the direction of the view.
    float fogDensity = 0.0016f;

    float reflectionIntensity = 1.0f;
    std::shared_ptr<Texture> reflection; // a cube with mips; null reflects the sky

    float exposure = 0.58f;

    // For shaders that draw the sky or move with the wind; what they mean is the writer's business.
    Vector4 sunPlace{0, 1, 0, 0};
    Vector4 moonPlace{0, -1, 0, 0};
    Vector4 cloudWind;
    Vector4 treeWind{1, 0, 0, 0};

    static SceneLighting& Get();
};

} // namespace engine
