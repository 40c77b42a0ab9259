#include "game/weatherfx/lab/NightGlow.h"

#include "engine/scene/Scene.h"
#include "game/world/lamps/StreetLightManager.h"

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(NightGlowTuner)
COMPONENT_CODE(NightGraphicsTier)

void NightGlowTuner::AutoFind() {
    _glows.Find({"_GlowIntensity"});
    _buildings.Find({"_WindowIntensity"});
}

void NightGlowTuner::Apply() {
    if (const Ref<world::StreetLightManager> lamps = Scenes::FindFirst<world::StreetLightManager>()) {
        lamps->SetLightsEnabled(fakeGlowEnabled);
    }
    AutoFind();
    _glows.Set("_GlowIntensity", glowIntensity);
    _buildings.Set("_EmissionEnabled", windowsEnabled ? 1.0f : 0.0f);
    _buildings.Set("_WindowIntensity", windowIntensity);
    _buildings.Set("_WindowSoftness", windowSoftness);
    _buildings.Set("_LitFraction", windowLitFraction);
}

void NightGlowTuner::WhenStarted() {
    Apply();
    if (!showSlider) {
        return;
    }
    const auto apply = [this] { Apply(); };
    _window = &NightUI::RunWindow("Night Controls", {330, 12}, 320);
    _window->Section("Streetlights");
    _window->Toggle("Fake Glow Enabled", fakeGlowEnabled, apply);
    _window->Slider("Glow Intensity", glowIntensity, 0, 16, apply);
    _window->Section("Buildings");
    _window->Toggle("Windows Enabled", windowsEnabled, apply);
    _window->Slider("Window Power", windowIntensity, 0, 5, apply);
    _window->Slider("Window Softness", windowSoftness, 0, 1, apply);
    _window->Slider("Lit Fraction", windowLitFraction, 0, 1, apply);
}

void NightGlowTuner::WhenDisabled() {
    NightUI::Close(_window);
    _glows.Release();
    _buildings.Release();
}

NightGraphicsTier::Profile NightGraphicsTier::ProfileFor(Tier tier) {
    const float scale = tier == Tier::Low ? 0.85f : tier == Tier::Mid ? 0.92f : 1.0f;
    return {scale, scale};
}

// Shares of what shaders show by themselves, whoever else tunes them.
void NightGraphicsTier::Apply(Tier chosen) {
    tier = chosen;
    _glows.Find({"_GlowTierScale"});
    _windows.Find({"_WindowTierScale"});
    _glows.Set("_GlowTierScale", ProfileFor(tier).glowScale);
    _windows.Set("_WindowTierScale", ProfileFor(tier).windowScale);
}

void NightGraphicsTier::WhenStarted() {
    followController = followController ? followController : Scenes::FindFirst<GraphicsTierController>();
    Apply(followController ? followController->tier : tier);
    if (showGui && !followController) {
        _window = &NightUI::RunWindow("Night Glow Tier", {980, 12}, 240);
        AddTierList(*_window, tier, [this](Tier next) { Apply(next); });
    }
}

void NightGraphicsTier::EachFrame() {
    if (followController && followController->tier != tier) {
        Apply(followController->tier);
    }
}

void NightGraphicsTier::WhenDisabled() {
    NightUI::Close(_window);
    _glows.Release();
    _windows.Release();
}

} // namespace weatherfx
