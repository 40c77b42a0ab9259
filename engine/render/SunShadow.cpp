#include "engine/render/SunShadow.h"

#include "engine/maths/Flat.h"
#include "engine/render/Camera.h"
#include "engine/render/FrameValues.h"
#include "engine/render/RenderTargets.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Metres towards the sun and away from it in which things are looked for that cast shadows.
constexpr float depthReach = 250.0f;
constexpr float softness = 1.1f; // texels

// Into texels, or the edges of all shadows would crawl while the camera moves.
float Snap(float value, float texel) { return std::floor(value / texel) * texel; }

// As fine as the picture deserves: on a software renderer a map costs as much as all that is seen. Pixels each way.
int ChooseMapSize(int pictureHeight) {
    if (pictureHeight <= 400) {
        return 1024;
    }
    return pictureHeight <= 1100 ? 2048 : 4096;
}

} // namespace

std::shared_ptr<Texture> TakeShadowMap(int width, int height) {
    const std::shared_ptr<Texture> map = RenderTargets::Take(width, height,
                                                             {.format = TextureFormat::Depth16, // to a centimetre
                                                              .isSrgb = false,
                                                              .hasMips = false,
                                                              .isTarget = true,
                                                              .wrap = TextureWrap::Clamp});
    // Four texels are compared and averaged for each reading.
    glActiveTexture(GL_TEXTURE15);
    glBindTexture(GL_TEXTURE_2D, map->GetHandle());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    return map;
}

bool SunShadow::IsCast(const SceneLighting& lighting) {
    return Renderer::hasShadows && lighting.sunShadows != SunShadows::None && lighting.shadowStrength > 0.0f &&
           lighting.shadowDistance > 0.0f && lighting.sunIntensity > 0.0f && lighting.sunDirection.y > 0.0f;
}

bool SunShadow::TryFit(const Camera& camera, const SceneLighting& lighting, int pictureHeight, SunShadow& shadow) {
    if (!camera.hasShadows || !IsCast(lighting)) {
        return false;
    }
    const Vector3 towardsSun = lighting.sunDirection.Normalized();
    // A square that begins a little behind the camera, as long as the shadows reach.
    const float radius = lighting.shadowDistance * 0.6f;
    const int mapSize = ChooseMapSize(pictureHeight) >> Clamp(coarseness, 0, 2);
    const float texel = 2.0f * radius / static_cast<float>(mapSize);
    const SceneObject& eye = camera.GetObject();
    const Vector3 forward = eye.GetForward();
    const Vector3 middle = eye.GetPosition() + Flat(forward) * (radius * 0.7f);

    const Quaternion toSun = Quaternion::LookRotation(-towardsSun).Inverse();
    Vector3 seen = toSun * middle;
    seen = {Snap(seen.x, texel), Snap(seen.y, texel), Snap(seen.z, texel)};
    Matrix4x4 sunToClip;
    sunToClip.At(0, 0) = 1.0f / radius;
    sunToClip.At(1, 1) = 1.0f / radius;
    sunToClip.At(2, 2) = 1.0f / std::max(depthReach, lighting.shadowDistance);
    shadow.planes = GetFrustumPlanes(sunToClip * Matrix4x4::Trs(-seen, toSun, Vector3::One()));
    shadow.offsetToShadow = sunToClip * Matrix4x4::Trs(toSun * eye.GetPosition() - seen, toSun, Vector3::One());
    static std::shared_ptr<Texture> lastMap; // mostly the next picture's, too
    if (!lastMap || lastMap->GetWidth() != mapSize) {
        lastMap = TakeShadowMap(mapSize, mapSize);
    }
    shadow.map = lastMap;
    return true;
}

void SunShadow::AddTo(FrameValues& values, const SceneLighting& lighting) const {
    values.offsetToShadow = offsetToShadow;
    const bool isSoft = lighting.sunShadows == SunShadows::Soft && (Renderer::softensShadows || Renderer::IsStill());
    values.shadowValues = {1.0f / static_cast<float>(map->GetWidth()), lighting.shadowStrength,
                           isSoft ? softness : 0.0f, isSoft ? 4.0f : 1.0f};
}

} // namespace engine
