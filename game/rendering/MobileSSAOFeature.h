#pragma once
// MobileSSAOFeature: corners, and the ground below what stands on it, get less light from the sky. Worked out from the
// distances in the picture, at half its size, before anything transparent is drawn.

#include "engine/render/Camera.h"
#include "engine/render/Material.h"

#include <memory>

namespace rendering {

class MobileSSAOFeature : public engine::Component {
    COMPONENT(MobileSSAOFeature, Component)

public:
    static inline bool HasComposite = false; // whether pictures show it: only the best quality does

    float intensity = 0.7f;
    float radius = 0.8f;       // metres
    float maxDistance = 80.0f; // metres from the eye, towards which it fades
    bool blur = true;
    bool fullResolution = false;
    bool debugView = false; // it alone
    FIELDS(intensity, radius, maxDistance, blur, fullResolution, debugView)

private:
    void WhenCreated();
    void WhenDisabled();
    void EachLateFrame();
    void AddRenderPasses(engine::RenderContext& context);

    std::shared_ptr<engine::Material> _occlusion;
    std::shared_ptr<engine::Material> _smooth;
    std::shared_ptr<engine::Material> _composite;
    engine::Ref<engine::Camera> _camera;
};

} // namespace rendering
