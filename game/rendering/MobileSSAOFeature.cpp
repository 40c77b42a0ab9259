#include "game/rendering/MobileSSAOFeature.h"

#include "engine/render/Renderer.h"

#include <algorithm>
#include <array>

using namespace engine;

namespace rendering {

COMPONENT_CODE(MobileSSAOFeature)

static std::shared_ptr<Material> MakePass(int pass) {
    std::shared_ptr<Material> material = Material::Create("occlusion", "Mobile SSAO");
    material->SetKeyword("BLUR", pass == 1);
    material->SetKeyword("COMPOSITE", pass == 2);
    return material;
}

void MobileSSAOFeature::WhenCreated() {
    static const std::array<std::shared_ptr<Material>, 3> passes = {MakePass(0), MakePass(1), MakePass(2)};
    _occlusion = passes[0];
    _smooth = passes[1];
    _composite = passes[2];
    _composite->renderQueue = RenderQueue::transparent;
}

void MobileSSAOFeature::EachLateFrame() {
    const Ref<Camera> camera = HasComposite ? Camera::GetMain() : nullptr;
    if (camera != _camera) {
        WhenDisabled();
        _camera = camera;
        if (_camera) {
            _camera->OnHook(RenderHook::BeforeTransparent).Add(this, &MobileSSAOFeature::AddRenderPasses);
        }
    }
}

void MobileSSAOFeature::WhenDisabled() {
    if (_camera) {
        _camera->OnHook(RenderHook::BeforeTransparent).Remove(this, &MobileSSAOFeature::AddRenderPasses);
    }
    _camera = nullptr;
}

void MobileSSAOFeature::AddRenderPasses(RenderContext& context) {
    const int share = fullResolution ? 1 : 2;
    const int width = std::max(context.color->GetWidth() / share, 1);
    const int height = std::max(context.color->GetHeight() / share, 1);
    const TextureSettings settings{.format = TextureFormat::Rg16F,
                                   .isSrgb = false,
                                   .hasMips = false,
                                   .isTarget = true,
                                   .wrap = TextureWrap::Clamp};
    const Vector4 texel{1.0f / static_cast<float>(width), 1.0f / static_cast<float>(height), static_cast<float>(width),
                        static_cast<float>(height)};
    std::shared_ptr<Texture> result = context.GetTemporary(width, height, settings);
    _occlusion->values.SetTexture("_Depth", context.depth);
    _occlusion->values.SetVector("_ZelMobileSSAOParams", Vector4{intensity, radius, maxDistance, 0});
    _occlusion->values.SetVector("_ZelMobileSSAOTexel", texel);
    context.DrawFullScreen(*_occlusion, result);
    if (blur) {
        const std::shared_ptr<Texture> raw = std::exchange(result, context.GetTemporary(width, height, settings));
        _smooth->values.SetTexture("_ZelMobileSSAOTex", raw);
        _smooth->values.SetVector("_ZelMobileSSAOTexel", texel);
        context.DrawFullScreen(*_smooth, result);
        _smooth->values.Remove("_ZelMobileSSAOTex");
    }
    _composite->values.SetTexture("_ZelMobileSSAOTex", result);
    _composite->values.SetVector("_ZelMobileSSAOParams",
                                 Vector4{intensity, radius, maxDistance, debugView ? 1.0f : 0.0f});
    context.DrawFullScreen(*_composite);
    _composite->values.Remove("_ZelMobileSSAOTex");
    _occlusion->values.Remove("_Depth");
}

} // namespace rendering
