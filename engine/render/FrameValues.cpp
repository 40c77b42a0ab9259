#include "engine/render/FrameValues.h"

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/LitRoom.h"
#include "engine/render/SceneLighting.h"
#include "engine/render/ShaderValues.h"
#include "engine/render/SunShadow.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Under a brighter sun lamps change nothing that one sees, and would take a tenth of the time for a picture.
constexpr float brightestSunWithLamps = 3.5f;

Vector4 ToLight(Color shown, float intensity = 1.0f) {
    const Color light = shown.ToLinear();
    return {light.r * intensity, light.g * intensity, light.b * intensity, 0.0f};
}

Vector4 WithW(Vector3 v, float w) { return {v.x, v.y, v.z, w}; }

// The corners of the picture as directions: the view's axes, as long as the picture is wide there.
Matrix4x4 GetClipToDirection(const Camera& camera) {
    const Matrix4x4 projection = camera.GetProjection();
    const SceneObject& object = camera.GetObject();
    const bool isOrthographic = projection.At(3, 2) == 0.0f;
    const Vector3 right = isOrthographic ? Vector3{} : object.GetRight() / projection.At(0, 0);
    const Vector3 up = isOrthographic ? Vector3{} : object.GetUp() / projection.At(1, 1);
    const Vector3 forward = object.GetForward();
    Matrix4x4 matrix;
    for (int row = 0; row < 3; ++row) {
        matrix.At(row, 0) = right[row];
        matrix.At(row, 1) = up[row];
        matrix.At(row, 2) = forward[row];
        matrix.At(row, 3) = 0.0f;
    }
    return matrix;
}

Matrix4x4 GetOffsetToClip(const Camera& camera) {
    Matrix4x4 view = camera.GetWorldToView();
    for (int row = 0; row < 3; ++row) {
        view.At(row, 3) = 0.0f; // the camera is in the middle
    }
    return camera.GetProjection() * view;
}

Vector4 AddStrike(Vector4 light, float strike) {
    return {light.x + 0.64f * strike, light.y + 0.75f * strike, light.z + strike, light.w};
}

} // namespace

FrameValues FrameValues::For(const Camera& camera, Vector2 pictureSize) {
    const SceneLighting& scene = SceneLighting::Get();
    const SceneObject& object = camera.GetObject();
    FrameValues values{};
    values.offsetToClip = GetOffsetToClip(camera);
    values.clipToDirection = GetClipToDirection(camera);
    values.cameraPosition = WithW(object.GetPosition(), camera.farClip);
    values.cameraForward = WithW(object.GetForward(), camera.nearClip);
    values.sunDirection = WithW(scene.sunDirection.Normalized(), 1.0f - scene.overcast);
    values.sunLight = AddStrike(ToLight(scene.sunColor, scene.sunIntensity), scene.strikeLight);
    values.strike = scene.strike;
    values.ambientSky = ToLight(scene.ambientSky, scene.ambientIntensity);
    values.ambientEquator = ToLight(scene.ambientEquator, scene.ambientIntensity);
    values.ambientGround = ToLight(scene.ambientGround, scene.ambientIntensity);
    values.skyZenith = ToLight(scene.skyZenith, scene.skyIntensity);
    values.skyHorizon = ToLight(scene.skyHorizon, scene.skyIntensity);
    const float seconds = static_cast<float>(std::fmod(Time::GetNow(), 3600.0)); // still exact after hours of play
    values.skyMiddle = ToLight(scene.skyMiddle, scene.skyIntensity);
    values.skySunward = ToLight(scene.skySunward, scene.skyIntensity);
    values.sunPlace = WithW(scene.sunPlace.Normalized(), scene.towers);
    values.cloudLight = ToLight(scene.cloudLight, scene.cloudLightIntensity);
    values.clouds = {scene.flocks, scene.streaks, scene.cloudSeed, 0.0f};
    values.cloudWind = scene.cloudWind;
    values.cloudShade = scene.cloudShade;
    values.moonPlace = scene.moonPlace;
    values.moonShape = scene.moonShape;
    values.treeWind = scene.treeWind;
    values.fogShape = {scene.hasFog ? scene.fogDensity : 0.0f, scene.fogThinning, scene.fogStart, scene.fogVeil};
    values.MixHaze(scene);
    const int reflectionMips = scene.reflection ? scene.reflection->GetMipCount() : 0;
    values.reflectionValues = {scene.reflectionIntensity, static_cast<float>(reflectionMips), 0.0f, 0.0f};
    values.weather = {scene.wetness, scene.overcast, 0.0f, 0.0f};
    values.SetPictureSize(pictureSize);
    values.timeAndExposure = {seconds, scene.exposure * scene.strikeExposure, 0.0f, 0.0f};
    if (scene.sunIntensity <= brightestSunWithLamps) {
        values.ChooseLamps(camera);
        values.AddRoom(object.GetPosition());
    }
    // Where there is no graphics card all branches of a shader take their time, whichever holds. So what is the same
    // for a whole picture is a keyword.
    ShaderGlobals::SetKeyword("SUN_SHADOWS", SunShadow::IsCast(scene));
    ShaderGlobals::SetKeyword("REFLECTION_CUBE", scene.reflection != nullptr);
    ShaderGlobals::SetKeyword("LAMPS", values.HasLamps());
    ShaderGlobals::SetKeyword("OVERCAST", scene.overcast > 0.0f || scene.towers > 0.0f);
    ShaderGlobals::SetKeyword("STARS", scene.moonPlace.w > 0.0f);
    ShaderGlobals::SetKeyword("STRIKE", scene.strike.w > 0.0f);
    ShaderGlobals::SetKeyword("WET", scene.wetness > 0.0f);
    return values;
}

void FrameValues::SetPictureSize(Vector2 size) { pictureSize = {size.x, size.y, 1.0f / size.x, 1.0f / size.y}; }

// The sky just above the horizon, with the fog's own colour, so that no pixel has to mix them.
void FrameValues::MixHaze(const SceneLighting& scene) {
    constexpr float fromAbove = 0.12f, glowing = 0.9f;
    const Vector4 tint = ToLight(scene.fogTint);
    const float sky = 1.0f - scene.fogTint.a;
    for (float Vector4::* part : {&Vector4::x, &Vector4::y, &Vector4::z}) {
        const float away = skyHorizon.*part, sunward = skySunward.*part;
        hazeAway.*part = sky * LerpUnclamped(away, skyMiddle.*part, fromAbove) + scene.fogTint.a * (tint.*part);
        hazeSunward.*part = sky * (1.0f - fromAbove) * (sunward - away);
        hazeGlow.*part = sky * glowing * sunward;
    }
}

// At half the angle beside the axis half of the light is left: exp(-narrowness * sine * sine).
static float GetNarrowness(float angle) {
    const float sine = std::sin(0.5f * angle * degreesToRadians);
    return std::log(2.0f) / std::max(sine * sine, 1e-4f);
}

void FrameValues::ChooseLamps(const Camera& camera) {
    struct Candidate {
        const Light* light;
        float importance;
    };

    static std::vector<Candidate> candidates;
    candidates.clear();
    const std::array<Plane, 6> frustum = camera.GetFrustum();
    const Vector3 eye = camera.GetObject().GetPosition();
    for (const Ref<Light>& light : Light::GetAll()) {
        const Vector3 position = light->GetObject().GetPosition();
        const Bounds reach{position, Vector3::One() * light->range};
        if (light->intensity > 0.0f && IsBoxInside(frustum, reach)) {
            const float distance = std::max(Distance(eye, position) - light->range, 1.0f);
            candidates.push_back({light.Get(), light->intensity * light->range / distance});
        }
    }
    const std::size_t count = std::min(candidates.size(), mostLamps);
    std::ranges::partial_sort(candidates, candidates.begin() + static_cast<std::ptrdiff_t>(count), std::greater(),
                              &Candidate::importance);
    for (std::size_t i = 0; i < count; ++i) {
        const Light& light = *candidates[i].light;
        lampOffsets[i] =
            WithW(light.GetObject().GetPosition() - eye, 1.0f / std::max(light.range * light.range, 1e-4f));
        lampLights[i] = ToLight(light.color, light.intensity);
        lampLights[i].w = light.kind == LightKind::Spot ? GetNarrowness(light.spotAngle) : 0.0f;
        lampDirections[i] = WithW(light.GetObject().GetForward(), light.isDipped ? 1.0f : 0.0f);
    }
    lampCount[0] = static_cast<std::int32_t>(count);
}

void FrameValues::AddRoom(Vector3 eye) {
    const LitRoom& room = LitRoom::Get();
    offsetToRoom = room.fromWorld * Matrix4x4::Trs(eye, Quaternion::Identity(), Vector3::One());
    roomSize = WithW(room.halfSize, room.brightness);
    roomLight = ToLight(room.color, 1.0f);
    roomLight.w = room.brightnessInFront;
}

// At night they stand along the streets. Below a closed sky by day there are usually none, and to reckon with them
// would take a quarter of the time for a picture.
bool FrameValues::HasLamps() const {
    return lampCount[0] > 0 || roomSize.w + roomLight.w > 0.0f || ShaderGlobals::Get().GetFloat("_Night") > 0.0f;
}

void FrameValues::Use() const {
    static const unsigned buffer = [] {
        unsigned made = 0;
        glGenBuffers(1, &made);
        return made;
    }();
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer);
    glBufferData(GL_UNIFORM_BUFFER, sizeof *this, this, GL_STREAM_DRAW);
}

} // namespace engine
