#include "game/sky/passes/SkyWeatherPasses.h"

#include "engine/maths/Maths.h"
#include "engine/render/Renderer.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/clouds/CloudVolume.h"

#include <algorithm>
#include <cmath>
#include <utility>

using engine::Camera;
using engine::Material;
using engine::Ref;
using engine::RenderContext;
using engine::Texture;

namespace sky {

COMPONENT_CODE(SkyWeatherFeature)
COMPONENT_CODE(SkyWeatherFogFeature)
COMPONENT_CODE(SkyWeatherLensRainFeature)
COMPONENT_CODE(SkyWeatherCloudsFeature)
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
        _material = Material::Create(_shader, _shader);
        _material->renderQueue = engine::RenderQueue::transparent;
    }
    AddRenderPasses(context);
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

float SkyWeatherCloudsFeature::Halton(int index, int base) {
    float value = 0.0f, digit = 1.0f;
    for (int rest = index + 1; rest > 0; rest /= base) {
        digit /= static_cast<float>(base);
        value += digit * static_cast<float>(rest % base);
    }
    return value;
}

void SkyWeatherCloudsFeature::TakeTargets(int width, int height, bool isTemporal) {
    const bool isReleased = std::exchange(_isReleaseRequested, false);
    const bool fits = _now && _now->GetWidth() == width && _now->GetHeight() == height && isTemporal == !!_before;
    if (fits && !isReleased) {
        return;
    }
    const auto make = [&] {
        return Texture::Create(width, height,
                               {.format = engine::TextureFormat::Rgba16F,
                                .isSrgb = false,
                                .hasMips = false,
                                .isTarget = true,
                                .wrap = engine::TextureWrap::Clamp});
    };
    _now = make();
    _before = isTemporal ? make() : nullptr;
    _march = isTemporal ? make() : nullptr;
    _historyValid = false;
}

void SkyWeatherCloudsFeature::AddRenderPasses(RenderContext& context) {
    const SkyRenderer& sky = SkyWeatherSystem::Active->sky;
    engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    const CloudVolume* const volume = sky.CloudsReadyForExternalPass() ? CloudVolume::Find() : nullptr;
    if (!volume) {
        engine::ShaderGlobals::SetKeyword("VOLUMETRIC", false);
        _now = _before = _march = nullptr;
        return;
    }
    [[maybe_unused]] static const engine::Token others =
        Camera::OnAfterAny.Add([](Camera&) { engine::ShaderGlobals::Get().SetFloat("_SW_CloudsExternal", 0.0f); });
    const int divisor = engine::Clamp(sky.GetCloudResolutionDivisor(), 1, 8);
    // Odd: for powers of two drivers make other programs, and the sky would be missing until then.
    const auto shrink = [divisor](int size) { return std::max(16, (size + divisor - 1) / divisor) | 1; };
    const bool isTemporal = sky.IsCloudTemporal();
    TakeTargets(shrink(context.color->GetWidth()), shrink(context.color->GetHeight()), isTemporal);
    std::swap(_now, isTemporal ? _before : _now);
    _frame = (_frame + 1) % 1024;
    _material->renderQueue = engine::RenderQueue::opaque;
    _material->values.SetTexture("_CloudShape", volume->shape);
    _material->values.SetTexture("_CloudDetail", volume->detail);
    _material->values.SetTexture("_CloudLit", volume->light);
    _material->values.SetVector("_SW_CloudPassParams", engine::Vector4{isTemporal ? Halton(_frame, 2) : 0.5f, 0, 0, 0});
    const bool isMarched = context.DrawFullScreen(*_material, isTemporal ? _march : _now);
    if (isTemporal ? Resolve(context) : isMarched) {
        globals.SetTexture("_SW_VolCloudTex", _now);
        globals.SetFloat("_SW_CloudsExternal", 1.0f);
        engine::ShaderGlobals::SetKeyword("VOLUMETRIC", true); // until now the sky keeps the shader that it has
    }
}

bool SkyWeatherCloudsFeature::Resolve(const RenderContext& context) {
    _resolve = _resolve ? _resolve : Material::Create("cloudsresolve", "cloudsresolve");
    _resolve->values.SetTexture("_SW_CloudCurrent", _march);
    _resolve->values.SetTexture("_SW_CloudHistory", _before);
    _resolve->values.SetMatrix("_SW_PrevViewProjDir", _prevViewProjDir);
    _resolve->values.SetVector("_SW_CloudTemporal",
                               engine::Vector4{temporalBlend, _historyValid ? 1.0f : 0.0f, historyClip, 0});
    _historyValid = context.DrawFullScreen(*_resolve, _now);
    engine::Matrix4x4 view = context.camera.GetWorldToView();
    for (int row = 0; row < 3; ++row) {
        view.At(row, 3) = 0.0f; // directions have no place
    }
    _prevViewProjDir = context.camera.GetProjection() * view;
    return _historyValid;
}

// The picture is divided into cells, with room for a drop in each. As shares of its height:
static constexpr float largeDrops = 0.34f, smallDrops = 0.13f;

static int GetCellCount(float aspect, float size) {
    return static_cast<int>(std::ceil(aspect / size) * std::ceil(1.0f / size));
}

void SkyWeatherLensRainFeature::AddRenderPasses(RenderContext& context) {
    constexpr float leastAmount = 0.001f;
    const PrecipitationDriver& effects = SkyWeatherSystem::Active->effects;
    if (effects.GetLensRainAmount() <= leastAmount || SkyWeatherSystem::InteriorView) {
        return; // a view from inside has another lens
    }
    _copy = _copy ? _copy : Material::Create("copy", "copy");
    const int width = context.color->GetWidth(), height = context.color->GetHeight();
    const std::shared_ptr<Texture> copy =
        context.GetTemporary(std::max(width / 2, 1), std::max(height / 2, 1), context.color->GetSettings());
    _copy->values.SetTexture("_MainTex", context.color);
    context.DrawFullScreen(*_copy, copy);
    _copy->values.Clear();
    _material->values.SetTexture("_MainTex", copy);
    _material->values.SetFloat("_SW_LensRain", effects.GetLensRainAmount());
    _material->values.SetFloat("_SW_LensRainTime", effects.GetLensRainTime());
    const float aspect = static_cast<float>(width) / static_cast<float>(height);
    const int wide = GetCellCount(aspect, largeDrops), narrow = GetCellCount(aspect, smallDrops);
    _material->values.SetFloat("_SW_LensAspect", aspect);
    _material->values.SetFloat("_SW_LensStrength", effects.lensRainStrength);
    _material->values.SetVector("_SW_LensDrops", engine::Vector4{largeDrops, smallDrops, static_cast<float>(wide), 0});
    context.DrawSpots(*_material, wide + narrow);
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
