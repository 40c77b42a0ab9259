#include "game/vehicle/BusSounds.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundRecipes.h"

using namespace engine;

namespace vehicle {

void RegisterBusSounds() {
    Resources::Register("Sounds/Bus/Engine", [] { return MakeEngineLoop(); });
    Resources::Register("Sounds/Bus/Starter", [] { return MakeStarter(); });
    Resources::Register("Sounds/Bus/Horn", [] { return MakeHorn(); });
    Resources::Register("Sounds/Bus/Reverse", [] { return MakeReverseBeep(); });
    Resources::Register("Sounds/Bus/Gear Change", [] { return MakeGearChange(); });
    Resources::Register("Sounds/Bus/Crash", [] { return MakeCrash(); });
    Resources::Register("Sounds/Bus/Air", [] { return MakeAirRelease(); });
}

void AddBusSounds(SceneObject& bus) {
    VehicleSounds& sounds = bus.AddComponent<VehicleSounds>();
    const auto give = [](VehicleSound& sound, const char* path, float volume) {
        sound.clips = {Resources::Load<AudioClip>(path)};
        sound.baseVolume = volume;
    };
    give(sounds.engineRunning, "Sounds/Bus/Engine", 0.4f);
    give(sounds.engineStart, "Sounds/Bus/Starter", 0.6f);
    give(sounds.horn, "Sounds/Bus/Horn", 0.7f);
    give(sounds.reverseBeep, "Sounds/Bus/Reverse", 0.25f);
    give(sounds.gearChange, "Sounds/Bus/Gear Change", 0.25f);
    give(sounds.crash, "Sounds/Bus/Crash", 0.9f);
}

} // namespace vehicle
