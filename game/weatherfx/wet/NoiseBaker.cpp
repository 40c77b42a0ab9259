#include "game/weatherfx/wet/NoiseBaker.h"

#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderRehearsal.h"

#include <utility>

using namespace engine;

namespace weatherfx {

static bool isAsked = false;

void NoiseBaker::Bake() {
    // Without a window nobody takes pictures, and there is nothing to paint with.
    [[maybe_unused]] static const Token painting = Camera::OnBeforeAny.Add([](Camera&) {
        if (std::exchange(isAsked, false)) {
            Paint();
        }
    });
    [[maybe_unused]] static const Token ending = World::OnQuitting.Add([] { Teardown(); });
    isAsked = true;
}

void NoiseBaker::Paint() {
    constexpr int size = 1024;      // pixels
    constexpr float period = 48.0f; // cells from side to side
    if (!Shader::Find("noisebake")) {
        Log::Warning("[NoiseBaker] NoiseBake shader missing from Resources; noise stays procedural.");
        return;
    }
    Material painter(Shader::Find("noisebake"), "Noise Bake");
    painter.values.SetFloat("_BakePeriod", period);
    const ShaderRehearsal::Patience waits(true); // it is painted once
    const std::shared_ptr<Texture> noise = Texture::Create(size, size, {.isSrgb = false, .isTarget = true});
    Renderer::DrawInto(noise, painter);
    const auto chance = [] { return Random::Shared().Range(0.0f, 1.0f); };
    ShaderValues& globals = ShaderGlobals::Get();
    globals.SetTexture("_BakedNoiseTex", noise);
    globals.SetFloat("_BakedNoiseInvPeriod", 1.0f / period);
    globals.SetVector("_BakedNoiseOffset", Vector4{chance(), chance(), 0, 0});
    globals.SetFloat("_BakedNoiseReady", 1.0f);

    const std::shared_ptr<Texture> ground =
        Texture::Create(size, size, {.isSrgb = false, .hasMips = false, .isTarget = true});
    Renderer::DrawInto(ground, *Material::Create("groundbake", "Ground Bake"));
    globals.SetTexture("_BakedGroundTex", ground);
}

void NoiseBaker::Teardown() {
    ShaderGlobals::Get().SetFloat("_BakedNoiseReady", 0.0f);
    ShaderGlobals::Get().Remove("_BakedNoiseTex");
    ShaderGlobals::Get().Remove("_BakedGroundTex");
}

} // namespace weatherfx
