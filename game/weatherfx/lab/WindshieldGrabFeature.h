#pragma once
// WindshieldGrabFeature: copies the picture before glass is drawn, and blurs it, for panes whose material has the
// keyword _GRAB_GLASS: they show it in their drops. Others read the copy that the ride makes anyway, see WetMirror.

#include "engine/render/Camera.h"
#include "engine/render/Material.h"

#include <memory>

namespace weatherfx {

class WindshieldGrabFeature : public engine::Component {
    COMPONENT(WindshieldGrabFeature, Component)

public:
    static constexpr int mostIterations = 4;

    int iterations = 1;        // each blurs a picture half as large as the one before
    float blurStrength = 2.0f; // texels from reading to reading
    bool grabOnly = false;     // without blur
    FIELDS(iterations, blurStrength, grabOnly)

    static inline bool TierEnabled = false;
    static inline float TierGrabScale = 0.0f; // of the picture's size; 0 goes by the player's quality
    static float GrabScale();                 // 0.25..1
    static float AutoGrabScale();

private:
    void EachLateFrame();
    void WhenDisabled();
    void Draw(engine::RenderContext& context);
    std::shared_ptr<engine::Texture> Blur(const engine::RenderContext& context,
                                          const std::shared_ptr<engine::Texture>& source, int width, int height,
                                          engine::Vector2 direction);

    engine::Ref<engine::Camera> _camera;
    std::shared_ptr<engine::Material> _copy;
    std::shared_ptr<engine::Material> _blurMaterial;
};

} // namespace weatherfx
