/*
 * Ties the sounds of a bus to paths in the resources and hands them to the bus's components.
 * RegisterBusSounds pairs each path with a function that makes the clip; the rest of the code asks
 * for clips by those same paths, so a path changed in one place has to change in the other.
 * AddBusSounds puts a VehicleSounds on the bus first, because the sources for brakes, impacts and
 * scrapes are created through it. ExchangeSounds comes after that and swaps the horn and the
 * reverse sound of such a bus.
 */
#include "game/vehicle/BusSounds.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundRecipes.h"
#include "engine/vehicle/VehicleSounds.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/DrivingSounds.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/sounds/Ambience.h"
#include "game/vehicle/sounds/LayerBasedCollisionAndScrapeAudioSystem.h"
#include "game/vehicle/sounds/TruckAudioComponent.h"

using namespace engine;

namespace vehicle {

// Shared by the registration and the collision rules, so that both run over the same knocks.
static constexpr int knockCount = 3;
// Counts from 0 but names from 1: number 0 gives "Sounds/Bus/Knock 1", number 2 gives
// "Sounds/Bus/Knock 3".
static std::string GetKnock(int number) { return "Sounds/Bus/Knock " + std::to_string(number + 1); }

void RegisterBusSounds() {
    RegisterBeds();
    AudioClip::Register("Sounds/Bus/Engine", [] { return MakeEngineLoop(); });
    AudioClip::Register("Sounds/Bus/Starter", [] { return MakeStarter(); });
    AudioClip::Register("Sounds/Bus/Horn", [] { return MakeHorn(); });
    // Same maker as the plain horn, which takes its defaults. This horn and the next two are not
    // given out by AddBusSounds; a bus gets one when its path is passed to ExchangeSounds.
    AudioClip::Register("Sounds/Bus/Deep Horn", [] { return MakeHorn(185, 233); });
    AudioClip::Register("Sounds/Bus/Bright Horn", [] { return MakeHorn(440, 554); });
    AudioClip::Register("Sounds/Bus/Melody Horn",
                        [] { return MakeMelodyHorn({523, 659, 784, 1047, 784, 659, 784, 523}, 0.16f); });
    AudioClip::Register("Sounds/Bus/Reverse", [] { return MakeReverseBeep(); });
    AudioClip::Register("Sounds/Bus/Reverse Chime", [] { return MakeReverseMelody({880, 698}, 0.4f); });
    AudioClip::Register("Sounds/Bus/Reverse Melody",
                        [] { return MakeReverseMelody({659, 622, 659, 622, 659, 494, 587, 523, 440}, 0.2f); });
    AudioClip::Register("Sounds/Bus/Gear Change", [] { return MakeGearChange(); });
    AudioClip::Register("Sounds/Bus/Crash", [] { return MakeCrash(); });
    for (int i = 0; i < knockCount; ++i) {
        // The index is captured by copy, so each maker keeps its own number even if it runs after
        // the loop has ended.
        AudioClip::Register(GetKnock(i), [i] { return MakeKnock(i); });
    }
    AudioClip::Register("Sounds/Bus/Scrape Metal", [] { return MakeScrape(true); });
    AudioClip::Register("Sounds/Bus/Scrape Concrete", [] { return MakeScrape(false); });
    // Lies under "Sounds/Road", so GetClip below, which puts "Sounds/Bus/" before a name, can't
    // reach it.
    AudioClip::Register("Sounds/Road/Rumble", [] { return MakeRumble(); });
    AudioClip::Register("Sounds/Bus/Air", [] { return MakeAirRelease(); });
    AudioClip::Register("Sounds/Bus/Door Open", [] { return MakeDoor(true); });
    AudioClip::Register("Sounds/Bus/Door Close", [] { return MakeDoor(false); });
    AudioClip::Register("Sounds/Bus/Tyres", [] { return MakeTyres(); });
    AudioClip::Register("Sounds/Bus/Wind", [] { return MakeRush(250.0f, 1800.0f); });
    AudioClip::Register("Sounds/Bus/Brake Slow", [] { return MakeBrakeRub(false); });
    AudioClip::Register("Sounds/Bus/Brake Fast", [] { return MakeBrakeRub(true); });
    AudioClip::Register("Sounds/Bus/Brake Squeak", [] { return MakeBrakeSqueak(); });
    AudioClip::Register("Sounds/Bus/Rattle", [] { return MakeRattle(); });
    AudioClip::Register("Sounds/Bus/Wiper Up", [] { return MakeWiperStroke(1.0f); });
    AudioClip::Register("Sounds/Bus/Wiper Down", [] { return MakeWiperStroke(0.84f); });
    // The relay's two clicks differ only in the argument. DrivingSounds asks for both by name when
    // the indicators change.
    AudioClip::Register("Sounds/Bus/Relay On", [] { return MakeRelay(); });
    AudioClip::Register("Sounds/Bus/Relay Off", [] { return MakeRelay(0.75f); });
}

// Takes the name without its folder. The knocks don't go through here, since GetKnock returns a
// whole path already.
static Ref<AudioClip> GetClip(const char* name) {
    return Resources::Load<AudioClip>("Sounds/Bus/" + std::string(name));
}

// People are never heard: nobody wants to know what that sounds like.
static std::vector<CollisionAudioRule> GetCollisionRules() {
    using foundation::Layer;
    // A pattern for the three rules, not a rule itself: it is never returned. It has to be
    // complete before it is copied, with three knocks and the crash as impacts, four clips in all,
    // and metal as the scrape.
    CollisionAudioRule metal;
    for (int i = 0; i < knockCount; ++i) {
        metal.impactClips.push_back(Resources::Load<AudioClip>(GetKnock(i)));
    }
    metal.impactClips.push_back(GetClip("Crash"));
    metal.scrapeLoopClip = GetClip("Scrape Metal");
    CollisionAudioRule vehicles = metal;
    // Differs from the pattern in its layers alone.
    vehicles.targetLayers = foundation::MaskOf({Layer::AIVehicle});
    CollisionAudioRule walls = metal;
    walls.targetLayers = foundation::MaskOf({Layer::BoundryColliders});
    // Replaces the metal loop that came with the copy; the impacts stay the same four clips.
    walls.scrapeLoopClip = GetClip("Scrape Concrete");
    CollisionAudioRule others = metal;
    others.targetLayers = foundation::MaskOf({Layer::Environment, Layer::Obstacle, Layer::Facility, Layer::MapItem});
    // Both limits get the same value, in this rule alone. Vehicles and walls keep the defaults of
    // CollisionAudioRule.
    others.impactTriggerThreshold = others.minImpactForce = 2.0f;
    return {vehicles, walls, others};
}

// Needs the bus's VehicleSounds, which creates the three sources here. Brakes and scrapes loop,
// impacts don't.
static void AddBrakesAndBumps(SceneObject& bus, VehicleSounds& sounds) {
    TruckAudioComponent& audio = bus.AddComponent<TruckAudioComponent>();
    // Slow first, then fast.
    audio.brakeAudioClips = {GetClip("Brake Slow"), GetClip("Brake Fast")};
    audio._brakeAudioSource = &sounds.CreateSource("Brakes", TruckAudioComponent::brakeGroup, true);
    audio._brakeVolumeGain = 0.2f; // linings are heard below the engine
    SceneObject& controllers = GetOrCreateChild(bus, busHolder::controllers);
    // The next line uses the collision system below the controllers without asking whether there
    // is one, and nothing else in this function adds it. So the setup has to run before that
    // search.
    audio.ConfigureSetup(controllers);
    auto& bumps = *controllers.GetComponentInChildren<LayerBasedCollisionAndScrapeAudioSystem>(true);
    bumps.impactSource = &sounds.CreateSource("Impacts", sounds.otherGroup, false);
    bumps.scrapeSource = &sounds.CreateSource("Scrapes", sounds.otherGroup, true);
    bumps.modifyImpactPitch = true;
    bumps.rules = GetCollisionRules();
}

// Call it once for a bus, and before ExchangeSounds, which expects the VehicleSounds added here.
void AddBusSounds(SceneObject& bus) {
    VehicleSounds& sounds = bus.AddComponent<VehicleSounds>();
    // Replaces the whole list of clips by a single one.
    const auto give = [](VehicleSound& sound, const char* name, float volume) {
        sound.clips = {GetClip(name)};
        sound.baseVolume = volume;
    };
    give(sounds.engineRunning, "Engine", 0.32f);
    sounds.engineRunning.volumeRange = 0.2f;
    give(sounds.engineStart, "Starter", 0.6f);
    give(sounds.horn, "Horn", 1.0f);
    give(sounds.reverseBeep, "Reverse", 0.25f);
    give(sounds.gearChange, "Gear Change", 0.4f);
    AddBrakesAndBumps(bus, sounds);
    // Looks up the VehicleSounds when it starts, and names it as a required component.
    bus.AddComponent<DrivingSounds>();
}

// An empty path, or one that loads nothing, keeps the present clip. Only the clip changes: a new
// horn still has the base volume of 1.0 that AddBusSounds gave the old one.
static void Exchange(VehicleSound& sound, const std::string& path) {
    if (const Ref<AudioClip> clip = path.empty() ? nullptr : Resources::Load<AudioClip>(path)) {
        sound.clips = {clip};
    }
}

// Takes whole paths, such as "Sounds/Bus/Deep Horn", unlike GetClip. Either can be empty, to
// change just the other.
void ExchangeSounds(SceneObject& bus, const std::string& horn, const std::string& reverseSound) {
    VehicleSounds& sounds = *bus.GetComponent<VehicleSounds>();
    Exchange(sounds.horn, horn);
    Exchange(sounds.reverseBeep, reverseSound);
}

} // namespace vehicle
