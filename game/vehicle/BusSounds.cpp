#include "game/vehicle/BusSounds.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundRecipes.h"
#include "engine/vehicle/VehicleSounds.h"
#include "game/vehicle/DrivingSounds.h"

using namespace engine;

namespace vehicle {

void RegisterBusSounds() {
    Resources::Register("Sounds/Bus/Engine", [] { return MakeEngineLoop(); });
    Resources::Register("Sounds/Bus/Starter", [] { return MakeStarter(); });
    Resources::Register("Sounds/Bus/Horn", [] { return MakeHorn(); });
    Resources::Register("Sounds/Bus/Deep Horn", [] { return MakeHorn(185, 233); });
    Resources::Register("Sounds/Bus/Bright Horn", [] { return MakeHorn(440, 554); });
    Resources::Register("Sounds/Bus/Melody Horn",
                        [] { return MakeMelodyHorn({523, 659, 784, 1047, 784, 659, 784, 523}, 0.16f); });
    Resources::Register("Sounds/Bus/Reverse", [] { return MakeReverseBeep(); });
    Resources::Register("Sounds/Bus/Reverse Chime", [] { return MakeReverseMelody({880, 698}, 0.4f); });
    Resources::Register("Sounds/Bus/Reverse Melody",
                        [] { return MakeReverseMelody({659, 622, 659, 622, 659, 494, 587, 523, 440}, 0.2f); });
    Resources::Register("Sounds/Bus/Gear Change", [] { return MakeGearChange(); });
    Resources::Register("Sounds/Bus/Crash", [] { return MakeCrash(); });
    Resources::Register("Sounds/Bus/Air", [] { return MakeAirRelease(); });
    Resources::Register("Sounds/Bus/Door Open", [] { return MakeDoor(true); });
    Resources::Register("Sounds/Bus/Door Close", [] { return MakeDoor(false); });
    Resources::Register("Sounds/Bus/Tyres", [] { return MakeRush(90.0f, 700.0f); });
    Resources::Register("Sounds/Bus/Wind", [] { return MakeRush(250.0f, 1800.0f); });
    Resources::Register("Sounds/Bus/Brake Squeak", [] { return MakeBrakeSqueak(); });
    Resources::Register("Sounds/Bus/Rattle", [] { return MakeRattle(); });
    Resources::Register("Sounds/Bus/Wiper Up", [] { return MakeWiperStroke(1.0f); });
    Resources::Register("Sounds/Bus/Wiper Down", [] { return MakeWiperStroke(0.84f); });
    Resources::Register("Sounds/Bus/Relay On", [] { return MakeRelay(); });
    Resources::Register("Sounds/Bus/Relay Off", [] { return MakeRelay(0.75f); });
}

void AddBusSounds(SceneObject& bus) {
    VehicleSounds& sounds = bus.AddComponent<VehicleSounds>();
    const auto give = [](VehicleSound& sound, const char* path, float volume) {
        sound.clips = {Resources::Load<AudioClip>(path)};
        sound.baseVolume = volume;
    };
    give(sounds.engineRunning, "Sounds/Bus/Engine", 0.32f);
    sounds.engineRunning.volumeRange = 0.2f;
    give(sounds.engineStart, "Sounds/Bus/Starter", 0.6f);
    give(sounds.horn, "Sounds/Bus/Horn", 1.0f);
    give(sounds.reverseBeep, "Sounds/Bus/Reverse", 0.25f);
    give(sounds.gearChange, "Sounds/Bus/Gear Change", 0.4f);
    give(sounds.crash, "Sounds/Bus/Crash", 0.9f);
    bus.AddComponent<DrivingSounds>();
}

static void Exchange(VehicleSound& sound, const std::string& path) {
    if (const Ref<AudioClip> clip = path.empty() ? nullptr : Resources::Load<AudioClip>(path)) {
        sound.clips = {clip};
    }
}

void ExchangeSounds(SceneObject& bus, const std::string& horn, const std::string& reverseSound) {
    VehicleSounds& sounds = *bus.GetComponent<VehicleSounds>();
    Exchange(sounds.horn, horn);
    Exchange(sounds.reverseBeep, reverseSound);
}

} // namespace vehicle
