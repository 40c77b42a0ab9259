#pragma once
// PostFxTierController: gives each quality its own effects of lens and film. A PostFxVolume has them all; those whose
// quality isn't reached are switched off, and a second volume goes as a whole.

#include "engine/scene/Component.h"
#include "game/foundation/settings/SettingsSaveData.h"

#include <map>
#include <memory>
#include <vector>

namespace foundation {

GAME_ENUM(PostFxTier, int, Low, Medium, High, UltraHigh) // the same numbers as those of QualityPreset
GAME_ENUM(PipelineFx, int, Bloom, FilmGrain, Vignette)

// Volumes may share one.
struct PostFxProfile {
    struct Effect {
        float strength = 0.0f;
        bool isActive = true;
    };
    std::map<PipelineFx, Effect> effects;
};

// Shows what its profile has as long as it is switched on; of several ones the strongest counts.
class PostFxVolume : public engine::Component {
    COMPONENT(PostFxVolume, Component)

public:
    std::shared_ptr<PostFxProfile> profile; // made at run time, by the scene

    static void Refresh();

private:
    void WhenEnabled() { Refresh(); }
    void WhenDisabled() { Refresh(); }
};

class PostFxTierController : public engine::Component {
    COMPONENT(PostFxTierController, Component)

public:
    struct PipelineGate {
        PipelineFx effect = PipelineFx::Bloom;
        PostFxTier minTier = PostFxTier::Low;
        RECORD(PipelineGate, effect, minTier)
    };

    engine::Ref<PostFxVolume> pipelineVolume;
    engine::Ref<PostFxVolume> secondaryVolume;
    PostFxTier secondaryMinTier = PostFxTier::High;
    std::vector<PipelineGate> pipelineGates;
    FIELDS(pipelineVolume, secondaryVolume, secondaryMinTier, pipelineGates)

    void Apply(PostFxTier tier);
    // Does nothing for an effect that the profile hasn't got.
    static void SetActive(PostFxProfile& profile, PipelineFx effect, bool on);

private:
    void WhenEnabled();
    void WhenDisabled();
    void Follow(const SettingsSaveData& settings);
};

} // namespace foundation
