#include "engine/render/LampShadow.h"

#include "engine/render/Camera.h"
#include "engine/render/FrameValues.h"
#include "engine/render/FullScreen.h"
#include "engine/render/RenderTargets.h"
#include "engine/render/Renderer.h"
#include "engine/render/SunShadow.h"

#include <epoxy/gl.h>

namespace engine {

// Wide and low, as headlamps shine.
static Matrix4x4 GetLampToClip() {
    constexpr float width = 1.2f, height = 0.6f; // tangents of half the angles
    constexpr float nearest = 0.4f, farthest = LampShadow::reach;
    Matrix4x4 clip;
    clip.At(0, 0) = 1.0f / width;
    clip.At(1, 1) = 1.0f / height;
    clip.At(2, 2) = (farthest + nearest) / (farthest - nearest);
    clip.At(2, 3) = -2.0f * farthest * nearest / (farthest - nearest);
    clip.At(3, 2) = 1.0f;
    clip.At(3, 3) = 0.0f;
    return clip;
}

static int FindHeadlamp(const FrameValues& values) {
    for (int i = 0; i < values.lampCount[0]; ++i) {
        const auto lamp = static_cast<std::size_t>(i);
        const Vector4& place = values.lampOffsets[lamp];
        if (values.lampLights[lamp].w > 0.0f && Vector3{place.x, place.y, place.z}.Length() < LampShadow::reach) {
            return i;
        }
    }
    return -1;
}

static const Material& GetShade() {
    static const std::shared_ptr<Material> shade = Material::Create("lampshade", "Lamp Shade");
    return *shade;
}

bool LampShadow::TryFit(const Camera& camera, const FrameValues& values, LampShadow& shadow) {
    const bool isDay = ShaderGlobals::Get().GetFloat("_Night") <= 0.0f;
    if (!isOn || isDay || !Renderer::hasShadows || !camera.hasShadows || camera.target) {
        return false;
    }
    const int number = FindHeadlamp(values);
    if (number < 0) {
        return false;
    }
    const Vector4& place = values.lampOffsets[static_cast<std::size_t>(number)];
    const Vector4& way = values.lampDirections[static_cast<std::size_t>(number)];
    const Vector3 lamp{place.x, place.y, place.z}, ahead = Vector3{way.x, 0.0f, way.z}.Normalized();
    const Quaternion toLamp = Quaternion::LookRotation(ahead).Inverse();
    const Matrix4x4 clip = GetLampToClip();
    shadow.towardsLamp = -ahead;
    shadow.offsetToShadow = clip * Matrix4x4::Trs(toLamp * -lamp, toLamp, Vector3::One());
    const Vector3 inWorld = camera.GetObject().GetPosition() + lamp;
    shadow.planes = GetFrustumPlanes(clip * Matrix4x4::Trs(toLamp * -inWorld, toLamp, Vector3::One()));
    const int width = values.pictureSize.y <= 400.0f ? 512 : 1024;
    static std::shared_ptr<Texture> lastMap; // mostly the next picture's, too
    if (!lastMap || lastMap->GetWidth() != width) {
        lastMap = TakeShadowMap(width, width / 2);
    }
    shadow.map = lastMap;
    return true;
}

void LampShadow::Darken(const Texture& light, const std::shared_ptr<Texture>& depth) const {
    const std::shared_ptr<Texture> lit = RenderTargets::Take(light.GetWidth(), light.GetHeight(), light.GetSettings());
    RenderTargets::Copy(light, lit.get());
    ShaderValues values;
    values.SetTexture("_Light", lit);
    values.SetTexture("_Depth", depth);
    values.SetTexture("_LampShadow", map);
    values.SetMatrix("_OffsetToLamp", offsetToShadow);
    RenderTargets::Bind(&light, nullptr);
    glDisable(GL_DEPTH_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_FALSE); // it says how much wet ground mirrors
    DrawOverTarget(GetShade(), &values);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glEnable(GL_DEPTH_TEST);
}

} // namespace engine
