/*
 * Replaces the single engine loop of a bus with two sets of loops, for outside and for the cab,
 * and feeds them from the vehicle in each frame. LoadSets draws the clips in the background or
 * takes those of the ride before, builds both sets, and only then turns the single loop off, so
 * that the bus isn't without an engine sound in between. Until then _sets is empty and EachFrame
 * has nothing to feed.
 */
#include "game/vehicle/sounds/EngineSoundBridge.h"

#include "engine/audio/AudioOutput.h"
#include "engine/scene/Background.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleSounds.h"
#include "game/vehicle/sounds/AudioManager.h"
#include "game/vehicle/sounds/EngineClips.h"

#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(EngineSoundBridge)

void EngineSoundBridge::Install(SceneObject& bus, const std::string& kind) {
    if (EngineClips::IsKnown(kind)) {
        bus.AddComponent<EngineSoundBridge>()._kind = kind;
    }
}

void EngineSoundBridge::WhenStarted() {
    _vehicle = GetComponent<VehicleController>();
    _sounds = GetComponent<VehicleSounds>();
    if (_vehicle && _sounds) {
        StartRoutine(LoadSets());
    }
}

Routine EngineSoundBridge::LoadSets() {
    // The engine that was heard last: the next ride with the same bus needn't wait.
    static std::shared_ptr<const EngineClips> last;
    // What `last` was drawn for: the kind and the power in steps of 10 kW. 154 kW becomes 15 and
    // is drawn as 150, so a bus of 149 kW can use the same clips.
    static std::pair<std::string, int> lastEngine;
    co_await Until([] { return AudioOutput::IsHeard(); });
    constexpr float step = 10.0f; // kW, that somebody could hear
    const std::pair engine(_kind, static_cast<int>(std::round(_vehicle->engine.maxPower / step)));
    if (!last || lastEngine != engine) {
        last = nullptr; // two wouldn't fit beside music and radio
        // The background work gets its own copy of the kind and power, and so doesn't depend on
        // this component.
        last = co_await InBackground(
            [engine] { return EngineClips::Draw(engine.first, step * static_cast<float>(engine.second)); });
        lastEngine = engine;
    }
    // The sets take bare pointers to the clips, so this share has to last as long as they play,
    // even when `last` moves on to another engine.
    _clips = last;
    // Outside first, inside second: EachFrame picks the set by this index.
    _sets = {&AddSet(false), &AddSet(true)};
    _sounds->engineRunning.isEnabled = false;
}

EngineSoundSet& EngineSoundBridge::AddSet(bool isInside) {
    EngineSoundSet& set =
        GetObject().AddChild(isInside ? "Engine Inside" : "Engine Outside").AddComponent<EngineSoundSet>();
    const EngineClips::Loops& loops = isInside ? _clips->inside : _clips->outside;
    for (std::size_t i = 0; i < EngineClips::speeds.size(); ++i) {
        const auto speed = static_cast<float>(EngineClips::speeds[i]);
        set.turning.push_back({loops.turning[i].get(), speed, {}});
        set.pulling.push_back({loops.pulling[i].get(), speed, {}});
    }
    set.worn = {loops.worn.get(), EngineClips::wornSpeed, {}};
    set.charger = _clips->charger.get();
    // In the cab the whistle of the charger has a fifth of its strength.
    set.chargerVolume *= isInside ? 0.2f : 1.0f;
    return set;
}

void EngineSoundBridge::WhenDisabled() {
    for (const Ref<EngineSoundSet>& set : _sets) {
        if (set) {
            set->isHeard = false;
        }
    }
}

void EngineSoundBridge::EachFrame() {
    constexpr float loudness = 1.5f;                        // the mix for the cab takes some of it away
    const float sound = EngineRunningSound().maxDistortion; // of an engine in order; its loops have that already
    const std::size_t active = AudioManager::IsInCabin() ? 1 : 0;
    for (std::size_t i = 0; i < _sets.size(); ++i) {
        EngineSoundSet& set = *_sets[i];
        // At most one set is heard, and neither while the starter turns. Both still get their
        // values, so that a change of view finds the other one up to date.
        set.isHeard = i == active && !_vehicle->engine.IsStarterActive();
        set.rpm = _vehicle->engine.GetRpm() * (1.0f + _sounds->engineRunning.pitchOffset); // a worn one limps
        set.load = _vehicle->engine.GetLoad();
        // Wear is 0 at the distortion of an engine in order and 1 at twice that; one and a half
        // times gives 0.5.
        set.wear = InverseLerp(sound, 2.0f * sound, _sounds->engineRunning.maxDistortion);
        set.volume = loudness * _sounds->masterVolume;
    }
}

} // namespace vehicle
