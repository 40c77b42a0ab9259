#include "game/weatherfx/lab/GraphicsTierController.h"

#include "engine/render/ShaderValues.h"
#include "engine/scene/Scene.h"
#include "game/weatherfx/reflections/WetMirror.h"
#include "game/weatherfx/spray/VehicleWheelSplash.h"

#include <array>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(GraphicsTierController)

void AddTierList(NightUI& window, const LabTier& current, std::function<void(LabTier)> choose) {
    std::vector<std::string> names;
    for (const LabTier each : EnumValues<LabTier>()) {
        names.emplace_back(ToText(each));
    }
    window.Section("Quality Tier");
    window.Label([&current] { return "current: " + std::string(ToText(current)); });
    window.List(
        std::move(names), [&current] { return static_cast<int>(current); },
        [choose = std::move(choose)](int index) { choose(static_cast<LabTier>(index)); });
}

const GraphicsTierController::Profile& GraphicsTierController::ProfileFor(Tier tier) {
    static constexpr std::array<Profile, 5> profiles{{{false, 4, 2, 0, 0.5f, 0, 0.5f, 30},
                                                      {false, 4, 2, 0, 0.5f, 0, 0.75f, 40},
                                                      {true, 3, 2, 24, 0.3f, 0.35f, 1, 45},
                                                      {true, 1, 3, 44, 0.22f, 0.8f, 1, 55},
                                                      {true, 0, 4, 64, 0.18f, 1, 1, 60}}};
    static_assert(profiles.size() == memberCount<Tier>);
    return profiles[static_cast<std::size_t>(tier)];
}

void GraphicsTierController::Apply(Tier chosen) {
    tier = chosen;
    const Profile& profile = ProfileFor(tier);
    ShaderValues& globals = ShaderGlobals::Get();
    globals.SetFloat("_RippleColTaps", static_cast<float>(profile.taps));
    globals.SetFloat("_RainRippleR", profile.ripples ? 1.0f : 0.0f);
    globals.SetFloat("_ReflLod", profile.reflLod);
    globals.SetFloat("_TierDetailScale", profile.detailScale);
    globals.SetFloat("_VehicleBeadsDisabled", profile.ripples ? 0.0f : 1.0f);
    globals.SetFloat("_RippleFadeFar", profile.rippleFadeFar);
    if (rippleManager) {
        rippleManager->maxActive = profile.rippleCount;
        rippleManager->dropSpacing = profile.dropSpacing;
        rippleManager->SetEnabled(profile.ripples);
    }
    if (wheelSplash) {
        wheelSplash->tierScale = profile.splash;
    }
    VehicleWheelSplash::TierScale = profile.splash;
    if (const Ref<WetMirror> mirror = Scenes::FindFirst<WetMirror>()) {
        mirror->SetEnabled(profile.ripples);
    }
}

void GraphicsTierController::WhenStarted() {
    rippleManager = rippleManager ? rippleManager : Scenes::FindFirst<CollisionRippleManager>();
    wheelSplash = wheelSplash ? wheelSplash : Scenes::FindFirst<WheelSplash>();
    Apply(tier);
    if (showGui) {
        _window = &NightUI::RunWindow("Graphics Tier", {660, 12}, 240);
        AddTierList(*_window, tier, [this](Tier next) { Apply(next); });
    }
}

} // namespace weatherfx
