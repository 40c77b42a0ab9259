#pragma once
// What the sky draws over the whole picture of its camera: clouds that have a body, before all else; fog before
// transparent things, for the quality that has it there instead of on each surface; the sun's flare and drops on the
// lens at the end.

#include "engine/maths/Matrix4x4.h"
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

// Marches through clouds at a part of the picture's size, a little differently each time, and mixes what comes out with
// the last picture's.
class SkyWeatherCloudsFeature : public SkyWeatherFeature {
    COMPONENT(SkyWeatherCloudsFeature, SkyWeatherFeature)

public:
    float temporalBlend = 0.12f; // share of the new picture
    float historyClip = 2.0f;    // how far the last one may be off
    FIELDS(temporalBlend, historyClip)

    SkyWeatherCloudsFeature() : SkyWeatherFeature(engine::RenderHook::BeforeOpaque, "cloudsraymarch") {}

    static void RequestReleaseTargets() { _isReleaseRequested = true; }
    // The digits of index + 1 behind the point, the last one first: 0.5, 0.25, 0.75, 0.125 ...
    static float Halton(int index, int base);

private:
    void AddRenderPasses(engine::RenderContext& context) override;
    void TakeTargets(int width, int height, bool isTemporal);
    bool Resolve(const engine::RenderContext& context); // false while its shader is on the way

    static inline bool _isReleaseRequested = false;
    std::shared_ptr<engine::Texture> _march, _now, _before;
    std::shared_ptr<engine::Material> _resolve;
    engine::Matrix4x4 _prevViewProjDir;
    bool _historyValid = false;
    int _frame = 0; // 0..1023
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
