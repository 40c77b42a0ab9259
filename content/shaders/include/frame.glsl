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
    vec4 skyHorizon;
    vec4 fogAndClouds;     // fog density, its thinning with height, cloud cover, seconds for what drifts
    vec4 shadowValues;     // size of a texel, strength, 1 when soft, softness in texels
    vec4 reflectionValues; // strength, mip count of _ReflectionCube or 0 for the plain sky
    vec4 weather;          // wetness of the ground, how closed the clouds are
    vec4 pictureSize;      // pixels, and 1 over them
    vec4 timeAndExposure;  // seconds, exposure
    vec4 lampOffsets[8];   // w is 1 over the square of the range
    vec4 lampLights[8];    // w is the cosine at a spot's edge, -2 for lamps that shine all around
    vec4 lampDirections[8];
    ivec4 lampCount;
};

// Clouds, dirt, wear: smooth noise, 0..1, one repeat for each unit of uv.
uniform sampler2D _NoiseTex;

vec3 NormalizeOr(vec3 v, vec3 otherwise) {
    float squared = dot(v, v);
    return squared > 1e-12 ? v * inversesqrt(squared) : otherwise;
}
