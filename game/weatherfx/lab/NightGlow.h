#pragma once
// Lamps and windows of a town at night, for whoever tunes them: how they glow, and what of it each quality shows.

#include "game/weatherfx/lab/GraphicsTierController.h"
#include "game/weatherfx/lab/NightUI.h"
#include "game/weatherfx/lab/TunedMaterials.h"

namespace weatherfx {

class NightGlowTuner : public engine::Component {
    COMPONENT(NightGlowTuner, Component)

public:
    bool fakeGlowEnabled = true;
    float glowIntensity = 4.5f;
    bool windowsEnabled = true;
    float windowIntensity = 1.45f;
    float windowSoftness = 0.8f;
    float windowLitFraction = 0.5f;
    bool showSlider = true;
    FIELDS(fakeGlowEnabled, glowIntensity, windowsEnabled, windowIntensity, windowSoftness, windowLitFraction,
           showSlider)

    void AutoFind();
    void Apply();

private:
    void WhenStarted();
    void WhenDisabled();

    TunedMaterials _glows;
    TunedMaterials _buildings;
    engine::Ref<NightUI> _window;
};

// Follows the controller of the scene; where there is none it has a window of its own.
class NightGraphicsTier : public engine::Component {
    COMPONENT(NightGraphicsTier, Component)

public:
    using Tier = LabTier;

    struct Profile {
        float glowScale;
        float windowScale;
    };

    Tier tier = Tier::VeryHigh;
    bool showGui = true;
    engine::Ref<GraphicsTierController> followController; // none: the first one of the scene
    FIELDS(tier, showGui, followController)

    static Profile ProfileFor(Tier tier);
    void Apply(Tier chosen);

private:
    void WhenStarted();
    void EachFrame();
    void WhenDisabled();

    TunedMaterials _glows;
    TunedMaterials _windows;
    engine::Ref<NightUI> _window;
};

} // namespace weatherfx
