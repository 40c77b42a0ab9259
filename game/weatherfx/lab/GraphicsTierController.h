#pragma once
// GraphicsTierController: what each quality shows of wet ground, puddles and spray, chosen in a window.

#include "game/weatherfx/lab/NightUI.h"
#include "game/weatherfx/lab/WheelSplash.h"
#include "game/weatherfx/wet/CollisionRippleManager.h"

namespace weatherfx {

GAME_ENUM(LabTier, int, Low, Mid, High, VeryHigh, Ultra)

// A section with a button for each tier. `current` must outlive the window.
void AddTierList(NightUI& window, const LabTier& current, std::function<void(LabTier)> choose);

class GraphicsTierController : public engine::Component {
    COMPONENT(GraphicsTierController, Component)

public:
    using Tier = LabTier;

    struct Profile {
        bool ripples;        // rings of drops on water, and what wet ground mirrors
        float reflLod;       // how blurred that is
        int taps;            // groups of rings that wheels leave
        int rippleCount;     // most of them at once
        float dropSpacing;   // metres from ring to ring
        float splash;        // share of all spray
        float detailScale;   // of the water that runs down paint
        float rippleFadeFar; // metres
    };

    Tier tier = Tier::High;
    bool showGui = true;
    engine::Ref<CollisionRippleManager> rippleManager; // none: the first one of the scene
    engine::Ref<WheelSplash> wheelSplash;
    FIELDS(tier, showGui, rippleManager, wheelSplash)

    static const Profile& ProfileFor(Tier tier);
    void Apply(Tier chosen);

private:
    void WhenStarted();
    void WhenDisabled() { NightUI::Close(_window); }

    engine::Ref<NightUI> _window;
};

} // namespace weatherfx
