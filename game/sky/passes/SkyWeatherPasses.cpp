#include "game/sky/passes/SkyWeatherPasses.h"

#include "engine/render/Renderer.h"
#include "game/sky/SkyWeatherSystem.h"

#include <algorithm>

using engine::Camera;
using engine::Material;
using engine::Ref;
using engine::RenderContext;
using engine::RenderHook;
using engine::Texture;

namespace sky {

COMPONENT_CODE(SkyWeatherFeature)
COMPONENT_CODE(SkyWeatherFogFeature)
COMPONENT_CODE(SkyWeatherLensRainFeature)
COMPONENT_CODE(SkyWeatherSunFlareFeature)

void SkyWeatherFeature::EachLateFrame() {
    const Ref<SkyWeatherSystem> sky = SkyWeatherSystem::Active;
    const Ref<Camera> camera = sky ? sky->GetTargetCamera() : nullptr;
    if (camera != _camera) {
        WhenDisabled();
        _camera = camera;
        if (_camera) {
            _camera->OnHook(_injectionPoint).Add(this, &SkyWeatherFeature::Draw);
        }
    }
}

void SkyWeatherFeature::WhenDisabled() {
    if (_camera) {
        _camera->OnHook(_injectionPoint).Remove(this, &SkyWeatherFeature::Draw);
    }
    _camera = nullptr;
}

void SkyWeatherFeature::Draw(RenderContext& context) {
    if (const Ref<SkyWeatherSystem> sky = SkyWeatherSystem::Active; !sky || !sky->IsInitialized()) {
        return;
    }
    if (!_material) {
        _material = MakeMaterial(_shader);
        _material->renderQueue = engine::RenderQueue::transparent;
    }
    AddRenderPasses(context);
}

std::shared_ptr<Material> SkyWeatherFeature::MakeMaterial(const char* shader) {
    std::shared_ptr<Material> material = Material::Create(shader, shader);
    material->GetProgram(engine::ShaderPass::Color);
    return material;
}

void SkyWeatherFogFeature::AddRenderPasses(RenderContext& context) {
    FogDriver& fog = SkyWeatherSystem::Active->fog;
    if (!fog.IsFullScreenRequested()) {
        return;
    }
    _material->values.SetTexture("_Depth", context.depth);
    _material->values.SetVector("_FsFogParams", fog.GetFogParams());
    _material->values.SetVector("_FsFogColorBlend", fog.GetFogColorBlend());
    context.DrawFullScreen(*_material);
    _material->values.Remove("_Depth");
    fog.NotifyFullScreenRendered();
}

void SkyWeatherLensRainFeature::AddRenderPasses(RenderContext& context) {
    constexpr float leastAmount = 0.001f;
    const PrecipitationDriver& effects = SkyWeatherSystem::Active->effects;
    _copy = _copy ? _copy : MakeMaterial("copy");
    if (effects.GetLensRainAmount() <= leastAmount) {
        return;
    }
    const int width = context.color->GetWidth(), height = context.color->GetHeight();
    const std::shared_ptr<Texture> copy =
        context.GetTemporary(std::max(width / 2, 1), std::max(height / 2, 1), context.color->GetSettings());
    _copy->values.SetTexture("_MainTex", context.color);
    context.DrawFullScreen(*_copy, copy);
    _copy->values.Clear();
    _material->values.SetTexture("_MainTex", copy);
    _material->values.SetFloat("_SW_LensRain", effects.GetLensRainAmount());
    _material->values.SetFloat("_SW_LensRainTime", effects.GetLensRainTime());
    _material->values.SetFloat("_SW_LensAspect", static_cast<float>(width) / static_cast<float>(height));
    _material->values.SetFloat("_SW_LensStrength", effects.lensRainStrength);
    context.DrawFullScreen(*_material);
    _material->values.Remove("_MainTex");
}

// Nothing is drawn while the sun is out of the picture.
void SkyWeatherSunFlareFeature::AddRenderPasses(RenderContext& context) {
    constexpr float border = 0.05f; // of the picture
    const Camera& camera = context.camera;
    const engine::Vector3 sun = SkyWeatherSystem::Active->time.GetSunDirection();
    const engine::Vector3 place =
        camera.WorldToViewport(camera.GetObject().GetPosition() + sun * (0.9f * camera.farClip));
    const auto isShown = [](float share) { return share > -border && share < 1.0f + border; };
    if (Intensity <= 0.0f || sun.y <= 0.0f || place.z <= 0.0f || !isShown(place.x) || !isShown(place.y)) {
        return;
    }
    _material->values.SetTexture("_Depth", context.depth);
    _material->values.SetVector("_Sun", engine::Vector4{place.x, place.y, camera.GetAspect(), Intensity});
    context.DrawFullScreen(*_material);
    _material->values.Remove("_Depth");
}

} // namespace sky
