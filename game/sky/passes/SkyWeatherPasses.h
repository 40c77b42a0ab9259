#pragma once
// Weather that is drawn over the whole picture of the sky's camera: fog before transparent things, for the quality that
// has it there instead of on each surface, and drops on the lens at the end.

#include "engine/render/Camera.h"
#include "engine/render/Material.h"

#include <memory>

namespace sky {

// Draws at one place of the frame of whichever camera the sky follows.
class SkyWeatherFeature : public engine::Component {
    COMPONENT(SkyWeatherFeature, Component)

public:
    explicit SkyWeatherFeature(engine::RenderHook injectionPoint = engine::RenderHook::BeforeTransparent,
                               const char* shader = "")
        : _injectionPoint(injectionPoint), _shader(shader) {}

protected:
    virtual void AddRenderPasses(engine::RenderContext& /*context*/) {}
    // With its shader, while nobody waits for a picture.
    static std::shared_ptr<engine::Material> MakeMaterial(const char* shader);

    std::shared_ptr<engine::Material> _material; // made with the first picture

private:
    void EachLateFrame();
    void WhenDisabled();
    void Draw(engine::RenderContext& context);

    engine::RenderHook _injectionPoint;
    const char* _shader;
    engine::Ref<engine::Camera> _camera;
};

class SkyWeatherFogFeature : public SkyWeatherFeature {
    COMPONENT(SkyWeatherFogFeature, SkyWeatherFeature)

public:
    SkyWeatherFogFeature() : SkyWeatherFeature(engine::RenderHook::BeforeTransparent, "fogfullscreen") {}

private:
    void AddRenderPasses(engine::RenderContext& context) override;
};

class SkyWeatherLensRainFeature : public SkyWeatherFeature {
    COMPONENT(SkyWeatherLensRainFeature, SkyWeatherFeature)

public:
    SkyWeatherLensRainFeature() : SkyWeatherFeature(engine::RenderHook::AfterPostEffects, "lensrain") {}

private:
    void AddRenderPasses(engine::RenderContext& context) override;

    std::shared_ptr<engine::Material> _copy;
};

// What the low sun does to a lens that looks its way.
class SkyWeatherSunFlareFeature : public SkyWeatherFeature {
    COMPONENT(SkyWeatherSunFlareFeature, SkyWeatherFeature)

public:
    SkyWeatherSunFlareFeature() : SkyWeatherFeature(engine::RenderHook::AfterPostEffects, "sunflare") {}

    static inline float Intensity = 0.0f; // 0..1; whoever knows when the sky is clear sets it

private:
    void AddRenderPasses(engine::RenderContext& context) override;
};

} // namespace sky
