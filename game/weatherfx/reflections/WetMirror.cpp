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
    _lamps = Material::Create("mirrorlamps", "Mirror Lamps");
    _blur = Material::Create("mirrorblur", "Mirror Blur");
    _addToCopy = Material::Create("mirroradd", "Mirror Add");
    _addToCopy->renderQueue = RenderQueue::transparent;
    _add = _addToCopy->Copy();
    _addToCopy->SetKeyword("BY_MIRROR", true);
    _camera->OnHook(RenderHook::BeforeTransparent).Add(this, &WetMirror::Draw);
    Camera::OnAfterAny.Add(this, &WetMirror::Forget);
}

void WetMirror::WhenDisabled() { ShaderGlobals::Get().Remove("_BehindGlass"); }

// The next camera sees something else.
void WetMirror::Forget(Camera& /*camera*/) { ShaderGlobals::Get().Remove("_BehindGlass"); }

WetMirror::Size WetMirror::GetShare(const RenderContext& context, int divisor) {
    return {std::max(context.color->GetWidth() / divisor, 1), std::max(context.color->GetHeight() / divisor, 1)};
}

void WetMirror::Draw(RenderContext& context) {
    const bool isWet = SceneLighting::Get().wetness > 0.0f;
    ShaderGlobals::Get().Remove("_BehindGlass"); // its texture is free for this picture
    if (!IsActiveAndEnabled() || (!isWet && !ScreenSpaceReflections::IsEnabled())) {
        return;
    }
    const std::shared_ptr<Texture> copy = Draw(context, *_copy, GetShare(context, 2));
    ShaderGlobals::Get().SetTexture("_BehindGlass", copy);
    if (isWet) {
        MirrorGround(context, copy);
    }
}

void WetMirror::MirrorGround(RenderContext& context, const std::shared_ptr<Texture>& copy) {
    const Size quarter = GetShare(context, 4);
    const Size lampCells{std::min(quarter.width, 480), 36};
    const std::shared_ptr<Texture> found = Draw(context, *_search, quarter);
    _blur->values.SetTexture("_Lamps", Draw(context, *_lamps, lampCells));
    const std::shared_ptr<Texture> blurred = Draw(context, *_blur, quarter, found);
    _add->values.SetTexture("_Mirror", blurred);
    _addToCopy->values.SetTexture("_Mirror", blurred);
    context.DrawFullScreen(*_add, nullptr, Blending::OnWater);
    context.DrawFullScreen(*_addToCopy, copy);
    _add->values.Clear(); // or the textures would stay taken
    _addToCopy->values.Clear();
}

std::shared_ptr<Texture> WetMirror::Draw(const RenderContext& context, Material& material, Size size,
                                         const std::shared_ptr<Texture>& mirror) {
    const std::shared_ptr<Texture> target = context.GetTemporary(size.width, size.height, context.color->GetSettings());
    material.values.SetTexture("_Light", context.color);
    material.values.SetTexture("_Depth", context.depth);
    material.values.SetTexture("_Mirror", mirror);
    context.DrawFullScreen(material, target);
    material.values.Clear();
    return target;
}

} // namespace weatherfx
