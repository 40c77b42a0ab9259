#pragma once
// WetMirror: in rain the ground mirrors lamps and all that stands on it, as far as the picture shows them. What the
// mirror is made from, a small copy of the picture, also serves the drops on glass, and what glass mirrors.

#include "engine/render/Camera.h"
#include "engine/render/Material.h"

#include <memory>

namespace weatherfx {

class WetMirror : public engine::Component {
    COMPONENT(WetMirror, Component)

private:
    void EachLateFrame();
    void WhenDisabled();
    void Draw(engine::RenderContext& context);
    void MirrorGround(engine::RenderContext& context, const std::shared_ptr<engine::Texture>& copy);
    // Into a texture so many times smaller than the picture.
    static std::shared_ptr<engine::Texture> Draw(const engine::RenderContext& context, engine::Material& material,
                                                 int divisor, const std::shared_ptr<engine::Texture>& mirror = nullptr);

    engine::Ref<engine::Camera> _camera;
    std::shared_ptr<engine::Material> _copy, _search, _blur, _add;
};

} // namespace weatherfx
