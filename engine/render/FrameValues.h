#pragma once
// FrameValues: what is the same for everything in one picture. Shaders read it as the block Frame, declared alike in
// content/shaders/include/frame.glsl. All that is drawn is counted from the camera: offset = place - cameraPosition.

#include "engine/maths/Matrix4x4.h"
#include "engine/maths/Vector.h"

#include <array>
#include <cstdint>

namespace engine {

class Camera;
struct SceneLighting;

struct FrameValues {
    static constexpr std::size_t mostLamps = 8;

    Matrix4x4 offsetToClip;
    Matrix4x4 offsetToShadow;
    Matrix4x4 clipToDirection; // from a place in the picture, -1..1, to what is seen there
    Vector4 cameraPosition;    // w is the far end of the view
    Vector4 cameraForward;     // w is its near end
    Vector4 sunDirection;      // w is how much of its disc shows through the clouds
    Vector4 sunLight;
    Vector4 ambientSky;
    Vector4 ambientEquator;
    Vector4 ambientGround;
    Vector4 skyZenith;
    Vector4 skyHorizon; // away from the sun
    Vector4 skyMiddle;
    Vector4 skySunward; // the horizon below the sun
    Vector4 sunPlace;   // towards the sun, also below the horizon; w is how far towers of cloud have grown
    Vector4 cloudLight;
    Vector4 clouds;       // flocks, streaks, their seed
    Vector4 cloudWind;    // how far clouds have drifted, as shares of the way after which all repeats; metres a second
    Vector4 cloudShade;   // how dark it is, from which noise on, how far that has drifted
    Vector4 moonPlace;    // towards the moon; w is how much of moon and stars shows
    Vector4 moonShape;    // from where its disc is lit: to the right, up, to the eye; w is its halo
    Vector4 strike;       // towards lightning; w is how bright it is
    Vector4 treeWind;     // where it blows to; w is how strong
    Vector4 fogShape;     // density, thinning with height, where it starts, how much of it hides the lower sky
    Vector4 hazeAway;     // what far things fade into: away from the sun,
    Vector4 hazeSunward;  // what comes to it below the sun,
    Vector4 hazeGlow;     // and the glow around the sun
    Vector4 shadowValues; // size of a texel, strength, softness in texels, readings for a pixel
    Vector4 reflectionValues;                      // strength, mip count of the cube
    Vector4 weather;                               // wetness of the ground, how closed the clouds are
    Vector4 pictureSize;                           // pixels, and 1 over them
    Vector4 timeAndExposure;                       // seconds, exposure
    std::array<Vector4, mostLamps> lampOffsets;    // w is 1 over the square of the range
    std::array<Vector4, mostLamps> lampLights;     // w is how narrow a headlamp is, 0 for lamps that shine all around
    std::array<Vector4, mostLamps> lampDirections; // w is 1 for dipped ones
    std::array<std::int32_t, 4> lampCount;
    Matrix4x4 offsetToRoom;
    Vector4 roomSize;  // half of it; w is how brightly it is lit
    Vector4 roomLight; // its colour; w is how brightly it is lit at its front

    // Without shadows, which whoever draws them adds.
    static FrameValues For(const Camera& camera, Vector2 pictureSize);

    void SetPictureSize(Vector2 size);

    // Hands them to all shaders.
    void Use() const;

private:
    void MixHaze(const SceneLighting& scene);
    void ChooseLamps(const Camera& camera);
    void AddRoom(Vector3 eye);
    bool HasLamps() const;
};

} // namespace engine
