#include "game/weatherfx/lab/WindshieldGrabFeature.h"

#include "engine/maths/Maths.h"
#include "engine/render/Renderer.h"
#include "game/foundation/settings/SettingsSaveData.h"

#include <algorithm>
#include <array>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(WindshieldGrabFeature)

float WindshieldGrabFeature::AutoGrabScale() {
    constexpr std::array scales{0.5f, 0.75f, 1.0f, 1.0f};
    return scales[static_cast<std::size_t>(foundation::SettingsSaveData::Instance()->graphicsSaveData.Preset) % 4];
}

float WindshieldGrabFeature::GrabScale() {
    return Clamp(TierGrabScale > 0.0f ? TierGrabScale : AutoGrabScale(), 0.25f, 1.0f);
}

void WindshieldGrabFeature::EachLateFrame() {
    if (_camera || !(_camera = Camera::GetMain())) {
        return;
    }
    _copy = Material::Create("copy", "Windshield Grab");
    _blurMaterial = Material::Create("separableblur", "Windshield Blur");
    _camera->OnHook(RenderHook::BeforeTransparent).Add(this, &WindshieldGrabFeature::Draw);
}

void WindshieldGrabFeature::WhenDisabled() {
    if (_camera) {
        _camera->OnHook(RenderHook::BeforeTransparent).Remove(this, &WindshieldGrabFeature::Draw);
    }
    _camera = nullptr;
    ShaderGlobals::Get().Remove("_WindshieldGrabTexture");
    ShaderGlobals::Get().Remove("_GrabBlurTexture_0");
}

void WindshieldGrabFeature::Draw(RenderContext& context) {
    if (!TierEnabled || context.camera.target) {
        return;
    }
    const float scale = GrabScale();
    const auto part = [scale](int size) { return std::max(4, RoundToInt(scale * static_cast<float>(size))); };
    int width = part(context.color->GetWidth()), height = part(context.color->GetHeight());
    std::shared_ptr<Texture> current = context.GetTemporary(width, height, context.color->GetSettings());
    _copy->values.SetTexture("_MainTex", context.color);
    context.DrawFullScreen(*_copy, current);
    _copy->values.Clear();
    ShaderGlobals::Get().SetTexture("_WindshieldGrabTexture", current);
    for (int i = 0; i < std::min(iterations, mostIterations) && !grabOnly; ++i) {
        width = std::max(2, width / 2);
        height = std::max(2, height / 2);
        current = Blur(context, current, width, height, {blurStrength / static_cast<float>(width), 0});
        current = Blur(context, current, width, height, {0, blurStrength / static_cast<float>(height)});
    }
    ShaderGlobals::Get().SetTexture("_GrabBlurTexture_0", current);
}

std::shared_ptr<Texture> WindshieldGrabFeature::Blur(const RenderContext& context,
                                                     const std::shared_ptr<Texture>& source, int width, int height,
                                                     Vector2 direction) {
    const std::shared_ptr<Texture> target = context.GetTemporary(width, height, context.color->GetSettings());
    _blurMaterial->values.SetTexture("_MainTex", source);
    _blurMaterial->values.SetVector("offsets", Vector4{direction.x, direction.y, 0, 0});
    context.DrawFullScreen(*_blurMaterial, target);
    _blurMaterial->values.Clear();
    return target;
}

} // namespace weatherfx
