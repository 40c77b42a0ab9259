#pragma once
// WetMirror: in rain the ground mirrors all that stands on it, as far as the picture shows it, and draws lamps out into
// streaks. What the mirror is made from, a small copy of the picture, also serves the drops on glass, and what glass
// mirrors.

#include "engine/render/Camera.h"
#include "engine/render/Material.h"

#include <memory>

namespace weatherfx {

class WetMirror : public engine::Component {
    COMPONENT(WetMirror, Component)

private:
    struct Size {
        int width, height; // pixels
    };

    void EachLateFrame();
    void WhenDisabled();
    void Forget(engine::Camera& camera);
    void Draw(engine::RenderContext& context);
    void MirrorGround(engine::RenderContext& context, const std::shared_ptr<engine::Texture>& copy);
    static Size GetShare(const engine::RenderContext& context, int divisor); // of the picture
    // Into a texture of that size.
    static std::shared_ptr<engine::Texture> Draw(const engine::RenderContext& context, engine::Material& material,
                                                 Size size, const std::shared_ptr<engine::Texture>& mirror = nullptr);

    engine::Ref<engine::Camera> _camera;
    std::shared_ptr<engine::Material> _copy, _search, _lamps, _blur;
    std::shared_ptr<engine::Material> _add, _addToCopy; // whose alpha holds distances
};

} // namespace weatherfx
