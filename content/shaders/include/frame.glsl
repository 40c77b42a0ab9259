// What is the same for everything in one picture. engine/render/FrameValues.h has the same list.
//
// Directions and places are those of the world: x right, y up, z forward, metres. What is drawn is counted from the
// camera, so that it stays exact many kilometres from the world's middle: offset = place - cameraPosition. Colours are
// amounts of light.

#include "color.glsl"

layout(std140, binding = 0) uniform Frame {
    mat4 offsetToClip;
    mat4 offsetToShadow;
    mat4 clipToDirection;  // from a place in the picture, -1..1, to what is seen there
    vec4 cameraPosition;   // w is the far end of the view
    vec4 cameraForward;    // w is its near end
    vec4 sunDirection;     // towards the sun; w is how much of its disc shows through the clouds
    vec4 sunLight;
    vec4 ambientSky;       // from above
    vec4 ambientEquator;   // from the sides
    vec4 ambientGround;    // from below
    vec4 skyZenith;
    vec4 skyHorizon;       // away from the sun
    vec4 skyMiddle;
    vec4 skySunward;       // the horizon below the sun
    vec4 sunPlace;         // towards the sun, also below the horizon; w is how far towers of cloud have grown
    vec4 cloudLight;
    vec4 clouds;           // flocks, streaks, their seed
    vec4 cloudWind;        // how far clouds have drifted, as shares of the way after which all repeats; metres a second
    vec4 cloudShade;       // how dark it is, from which noise on, how far that has drifted
    vec4 moonPlace;        // towards the moon; w is how much of moon and stars shows
    vec4 moonShape;        // from where its disc is lit: to the right, up, to the eye; w is its halo
    vec4 strike;           // towards lightning; w is how bright it is
    vec4 treeWind;         // where it blows to; w is how strong
    vec4 fogShape;         // density, thinning with height, where it starts, how much of it hides the lower sky
    vec4 hazeAway;         // what far things fade into: away from the sun,
    vec4 hazeSunward;      // what comes to it below the sun,
    vec4 hazeGlow;         // and the glow around the sun
    vec4 shadowValues;     // size of a texel, strength, softness in texels, readings for a pixel
    vec4 reflectionValues; // strength, mip count of _ReflectionCube
    vec4 weather;          // wetness of the ground, how closed the clouds are
    vec4 pictureSize;      // pixels, and 1 over them
    vec4 timeAndExposure;  // seconds, exposure
    vec4 lampOffsets[8];   // w is 1 over the square of the range
    vec4 lampLights[8];    // w is how narrow a headlamp is, 0 for lamps that shine all around
    vec4 lampDirections[8]; // w is 1 for dipped ones
    ivec4 lampCount;
    mat4 offsetToRoom;     // whose ceiling is lit, as in a bus
    vec4 roomSize;         // half of it; w is how brightly it is lit
    vec4 roomLight;        // its colour; w is how brightly it is lit at its front
};

// Clouds, dirt, wear: smooth noise, 0..1, one repeat for each unit of uv.
uniform sampler2D _NoiseTex;
uniform sampler2D _CoarseNoiseTex; // an eighth as fine, and in one size only, which takes half the time to read

vec3 NormalizeOr(vec3 v, vec3 otherwise) {
    float squared = dot(v, v);
    return squared > 1e-12 ? v * inversesqrt(squared) : otherwise;
}
