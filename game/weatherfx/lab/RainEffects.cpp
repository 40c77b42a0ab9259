/*
 * Keeps one level of rain for the ground and hands it to an applicator beside each surface. A
 * loaded tile makes its applicators and gives them to the manager; an unloaded one takes them
 * back. A change of weather is looked up in a table, and the level found there is stored and
 * passed to all that are registered.
 */
#include "game/weatherfx/lab/RainEffects.h"

#include "engine/render/MeshRenderer.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(RainEffectsApplicator)
COMPONENT_CODE(RainEffectsManager)
COMPONENT_CODE(RainEffectsReference)
COMPONENT_CODE(RainEffectsIntegration)

void RainEffectsManager::AddApplicators(const Applicators& applicators) {
    // Nothing looks for duplicates: an applicator added twice is counted twice, and
    // RemoveApplicator takes out one entry a call.
    _applicators.insert(_applicators.end(), applicators.begin(), applicators.end());
}

void RainEffectsManager::RemoveApplicator(const Ref<RainEffectsApplicator>& applicator) {
    if (const auto found = std::ranges::find(_applicators, applicator); found != _applicators.end()) {
        _applicators.erase(found);
    }
}

void RainEffectsManager::SetRainEffects(RainEffectID level) {
    _level = level;
    UpdateEffects();
}

void RainEffectsManager::UpdateEffects() {
    // Has to come before the loop, which calls through each reference.
    std::erase(_applicators, nullptr);
    for (const Ref<RainEffectsApplicator>& applicator : _applicators) {
        applicator->ApplyEffects(_level);
    }
}

// Meant to run once for a tile, as each call adds new applicators and appends them to the list.
void RainEffectsReference::Initialize() {
    for (const Ref<SceneObject>& parent : _meshRenderersParents) {
        for (const Ref<MeshRenderer>& renderer : parent->GetComponentsInChildren<MeshRenderer>()) {
            _rainEffectsApplicators.emplace_back(&renderer->GetObject().AddComponent<RainEffectsApplicator>());
        }
    }
}

void RainEffectsIntegration::WhenStarted() {
    // Only reported: the other methods check for the manager themselves and do nothing without it.
    if (!_rainEffectsManager) {
        foundation::GameDebug::LogError("[RainEffectsIntegration/Initialize]: RainEffects Manager Reference not set!");
    }
}

void RainEffectsIntegration::OnTerrainLoad(SceneObject& tile) const {
    const auto reference = tile.GetComponent<RainEffectsReference>();
    if (reference && _rainEffectsManager) {
        reference->Initialize();
        _rainEffectsManager->AddApplicators(reference->GetRainEffectsApplicators());
        // New applicators start at NoRain and would stay there until the next change of weather,
        // so they are told the current level now.
        _rainEffectsManager->UpdateEffects();
    }
}

void RainEffectsIntegration::OnTerrainUnload(SceneObject& tile) const {
    const auto reference = tile.GetComponent<RainEffectsReference>();
    if (reference && _rainEffectsManager) {
        for (const Ref<RainEffectsApplicator>& applicator : reference->GetRainEffectsApplicators()) {
            _rainEffectsManager->RemoveApplicator(applicator);
        }
    }
}

void RainEffectsIntegration::CheckAndUpdateRainEffects(const Ref<sky::WeatherType>& weather) const {
    if (!_rainEffectsManager) {
        return;
    }
    const auto& table = rainEffectsIDAndEnvironmentWeatherPresets;
    // An entry matches by its preset, not by how hard that preset rains, and the first match
    // counts.
    const auto found = std::ranges::find(table, weather, &Entry::environmentWeatherPreset);
    _rainEffectsManager->SetRainEffects(found != table.end() ? found->rainEffectsID : RainEffectID::NoRain);
}

} // namespace weatherfx
