/*
 * Merges the effects of all active volumes into the shared PostEffects, and switches effects on
 * and off by quality. Apply changes the flags in the profile and the second volume's object, then
 * has Refresh work out the picture anew. The controller does this when it is enabled and after
 * each change of settings until it is disabled.
 */
#include "game/foundation/device/PostFxTierController.h"

#include "engine/render/PostEffects.h"
#include "engine/scene/Scene.h"
#include "game/foundation/device/DeviceTierManager.h"

#include <algorithm>

using engine::PostEffects;

namespace foundation {

COMPONENT_CODE(PostFxVolume)
COMPONENT_CODE(PostFxTierController)

void PostFxVolume::Refresh() {
    PostEffects& shown = PostEffects::Get();
    // The loop below only raises strengths, so without this an effect that was switched off would
    // stay visible.
    shown = {};
    // Each pair refers to a field of `shown`: writing to `place` below changes the picture's
    // settings directly.
    const std::pair<PipelineFx, float&> places[] = {{PipelineFx::Bloom, shown.bloom},
                                                    {PipelineFx::FilmGrain, shown.filmGrain},
                                                    {PipelineFx::Vignette, shown.vignette}};
    for (const engine::Ref<PostFxVolume>& volume : engine::Scenes::FindAll<PostFxVolume>()) {
        if (!volume->IsActiveAndEnabled() || !volume->profile) {
            continue;
        }
        for (const auto& [effect, place] : places) {
            const auto found = volume->profile->effects.find(effect);
            if (found != volume->profile->effects.end() && found->second.isActive) {
                place = std::max(place, found->second.strength);
            }
        }
    }
}

void PostFxTierController::SetActive(PostFxProfile& profile, PipelineFx effect, bool on) {
    if (const auto found = profile.effects.find(effect); found != profile.effects.end()) {
        found->second.isActive = on;
    }
}

void PostFxTierController::Apply(PostFxTier tier) {
    if (pipelineVolume && pipelineVolume->profile) {
        for (const PipelineGate& gate : pipelineGates) {
            // At Medium, gates of Low and Medium are on and one of High is off. Effects without a
            // gate keep their state; other volumes that share the profile change as well.
            SetActive(*pipelineVolume->profile, gate.effect, tier >= gate.minTier);
        }
    }
    if (secondaryVolume) {
        secondaryVolume->GetObject().SetActive(tier >= secondaryMinTier);
    }
    // Switching a flag in a profile notifies nobody, so the picture has to be worked out again
    // here.
    PostFxVolume::Refresh();
}

void PostFxTierController::WhenEnabled() {
    Apply(static_cast<PostFxTier>(DeviceTierManager::GetCurrentPreset()));
    SettingsSaveData::OnChanged.Add(this, &PostFxTierController::Follow);
}

void PostFxTierController::WhenDisabled() { SettingsSaveData::OnChanged.Remove(this, &PostFxTierController::Follow); }

void PostFxTierController::Follow(const SettingsSaveData& /*settings*/) {
    // Asks for the preset that is drawn, which can be lower than the one chosen in the settings.
    Apply(static_cast<PostFxTier>(DeviceTierManager::GetCurrentPreset()));
}

} // namespace foundation
