/*
 * Gives each kind of vehicle its horn, indicator tick and engine, and plays them by the vehicle's
 * state. RegisterVehicleSounds ties a recipe to a path for each kind, and AddVehicleSounds loads
 * clips by the same paths, so both must go through GetPath. From then on the horn follows its
 * switch, and the engine loop follows distance and speed.
 */
#include "game/ai_vehicles/modules/VehicleSoundModules.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundRecipes.h"
#include "game/ai_vehicles/modules/VehicleLampModule.h"

#include <cmath>

namespace ai_vehicles {

using engine::AudioClip;
using engine::AudioSource;
using engine::Resources;
using world::VehicleKind;

COMPONENT_CODE(VehicleHornModule)
COMPONENT_CODE(VehicleEngineSoundModule)

namespace {

struct Voice {
    float idle; // turns a minute
    int cylinders;
    int lowHorn, highHorn; // hertz
    float volume;          // of the engine
    float pitch;           // at its top speed
};

// Feeds both the recipes and the playback limits, so a change here alters the clip and its pitch
// range together.
Voice GetVoice(VehicleKind kind) {
    switch (kind) {
    case VehicleKind::Scooter:
        return {1500, 1, 440, 466, 0.18f, 3.0f};
    case VehicleKind::ThreeWheeler:
        return {1200, 1, 392, 415, 0.24f, 2.6f};
    case VehicleKind::Hatchback:
        return {850, 3, 415, 523, 0.14f, 2.6f};
    case VehicleKind::Saloon:
        return {800, 4, 370, 466, 0.14f, 2.6f};
    case VehicleKind::Van:
        return {780, 4, 349, 440, 0.2f, 2.4f};
    case VehicleKind::Truck:
        return {620, 6, 233, 294, 0.36f, 2.2f};
    case VehicleKind::Bus:
        return {680, 6, 277, 330, 0.32f, 2.2f};
    }
}

// The engine loop is made at this speed, so every pitch meant relative to idle has to be divided
// by it.
constexpr float drawnAt = 1.7f; // times its idle speed: the middle of what is heard

std::string GetPath(const char* folder, VehicleKind kind) {
    return std::string("VehicleAudio/") + folder + "/" + std::string(engine::ToText(kind));
}

AudioSource& AddSource(engine::SceneObject& vehicle, const char* folder, VehicleKind kind, float reach) {
    AudioSource& source = vehicle.AddComponent<AudioSource>();
    source.clip = Resources::Load<AudioClip>(GetPath(folder, kind));
    // Horn and engine sound until they are stopped; the indicator's tick turns this off again.
    source.loops = true;
    source.spatialBlend = 1;
    source.nearDistance = 5;
    source.farDistance = reach;
    source.group = "Master/World/Traffic";
    return source;
}

} // namespace

void VehicleHornModule::OnTick(const VehicleModuleState& state, float) {
    // The exchange stores the new state even when there is no source, and only a change starts or
    // stops the horn; otherwise it would start afresh in each frame.
    if (state.Horn != std::exchange(_prevHorn, state.Horn) && source) {
        state.Horn ? source->Play() : source->Stop();
    }
}

void VehicleEngineSoundModule::OnInitialize() { _speedShare = 0; }

// Whom one hears is heard a little farther, so that nobody stutters at the edge.
bool VehicleEngineSoundModule::IsHeard() const {
    const engine::Ref<engine::AudioListener> listener = engine::AudioListener::GetActive();
    // An engine with a reach of 90 m starts within 90 and stops only beyond 103.5.
    const float reach = source->farDistance * (source->IsPlaying() ? 1.15f : 1.0f);
    // Without a listener it counts as heard. Squares are compared, which saves the root.
    return !listener ||
           (listener->GetObject().GetPosition() - source->GetObject().GetPosition()).SquareLength() < reach * reach;
}

void VehicleEngineSoundModule::OnTick(const VehicleModuleState& state, float deltaTime) {
    const bool isHeard = source && IsHeard();
    if (source && isHeard != source->IsPlaying()) {
        isHeard ? source->Play() : source->Stop();
    }
    if (!isHeard) {
        // The speed share rests while nobody hears it, and eases on from its old value afterwards.
        return;
    }
    // The exponential makes the easing independent of the frame rate: at 6 a second, about 63% of
    // the gap is closed in a sixth of a second.
    _speedShare += (1 - std::exp(-responsiveness * deltaTime)) * (state.GetNormalizedSpeed() - _speedShare);
    source->pitch = engine::Lerp(idlePitch, maxPitch, _speedShare);
    source->volume = engine::Lerp(idleVolume, maxVolume, _speedShare);
}

void AddVehicleSounds(engine::SceneObject& vehicle, VehicleKind kind) {
    const Voice voice = GetVoice(kind);
    vehicle.AddComponent<VehicleHornModule>().source = &AddSource(vehicle, "Horn", kind, 120);
    // The lamp module must be on the vehicle before this call, or the indicators stay silent.
    if (const auto lamps = vehicle.GetComponent<VehicleLampModule>()) {
        AudioSource& tick = AddSource(vehicle, "Blinker", kind, 12);
        tick.loops = false;
        tick.volume = 0.25f;
        lamps->tick = &tick;
    }
    auto& engine = vehicle.AddComponent<VehicleEngineSoundModule>();
    engine.source = &AddSource(vehicle, "Engine", kind, 90);
    // A scooter's loop is made at 1500 * 1.7 = 2550 turns a minute. Its top pitch of 3.0 / 1.7 =
    // 1.76 brings that to 4500, three times idle, and the idle pitch of 0.9 / 1.7 = 0.53 to 1350.
    engine.maxPitch = voice.pitch / drawnAt;
    constexpr float loudness = 1.2f; // the loops leave room for the pulses
    engine.idlePitch = 0.9f / drawnAt;
    engine.maxVolume = voice.volume * loudness;
    // A truck goes from 0.17 at rest to 0.43 at top speed.
    engine.idleVolume = voice.volume * loudness * 0.4f;
}

void RegisterVehicleSounds() {
    for (const VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        const Voice voice = GetVoice(kind);
        // The recipes hold a copy of the voice, since the local one is gone after each round of
        // the loop.
        AudioClip::Register(GetPath("Engine", kind),
                            [voice] { return engine::MakeEngineLoop(voice.idle * drawnAt, voice.cylinders); });
        AudioClip::Register(GetPath("Blinker", kind), [] { return engine::MakeRelay(); });
        AudioClip::Register(GetPath("Horn", kind), [voice] { return engine::MakeHorn(voice.lowHorn, voice.highHorn); });
    }
}

} // namespace ai_vehicles
