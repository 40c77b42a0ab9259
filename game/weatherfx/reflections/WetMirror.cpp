#include "game/weatherfx/reflections/WetMirror.h"

#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"
#include "game/weatherfx/reflections/ScreenSpaceReflections.h"

#include <algorithm>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(WetMirror)

void WetMirror::EachLateFrame() {
    if (_camera || !(_camera = Camera::GetMain())) {
        return;
    }
    _copy = Material::Create("behindglass", "Behind Glass");
    _search = Material::Create("mirror", "Mirror");
    _blur = Material::Create("mirrorblur", "Mirror Blur");
    _add = Material::Create("mirroradd", "Mirror Add");
    _add->renderQueue = RenderQueue::transparent;
    _camera->OnHook(RenderHook::BeforeTransparent).Add(this, &WetMirror::Draw);
}

void WetMirror::WhenDisabled() { ShaderGlobals::Get().Remove("_BehindGlass"); }

void WetMirror::Draw(RenderContext& context) {
    const bool isWet = SceneLighting::Get().wetness > 0.0f;
    ShaderGlobals::Get().Remove("_BehindGlass"); // its texture is free for this picture
    if (!IsActiveAndEnabled() || (!isWet && !ScreenSpaceReflections::IsEnabled())) {
        return;
    }
    const std::shared_ptr<Texture> copy = Draw(context, *_copy, 2);
    ShaderGlobals::Get().SetTexture("_BehindGlass", copy);
    if (isWet) {
        MirrorGround(context, copy);
    }
}

void WetMirror::MirrorGround(RenderContext& context, const std::shared_ptr<Texture>& copy) {
    const std::shared_ptr<Texture> found = Draw(context, *_search, 4);
    const std::shared_ptr<Texture> blurred = Draw(context, *_blur, 4, found);
    _add->values.SetTexture("_Mirror", blurred);
    context.DrawFullScreen(*_add);
    context.DrawFullScreen(*_add, copy);
    _add->values.Clear(); // or the textures would stay taken
}

std::shared_ptr<Texture> WetMirror::Draw(const RenderContext& context, Material& material, int divisor,
                                         const std::shared_ptr<Texture>& mirror) {
    const Texture& picture = *context.color;
    const std::shared_ptr<Texture> target = context.GetTemporary(
        std::max(picture.GetWidth() / divisor, 1), std::max(picture.GetHeight() / divisor, 1), picture.GetSettings());
    material.values.SetTexture("_Light", context.color);
    material.values.SetTexture("_Depth", context.depth);
    material.values.SetTexture("_Mirror", mirror);
    context.DrawFullScreen(material, target);
    material.values.Clear();
    return target;
}

} // namespace weatherfx
