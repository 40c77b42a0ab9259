// What is heard of the player's bus and around it.

#include "game/vehicle/BusSounds.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioOutput.h"
#include "engine/vehicle/VehicleSounds.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"
#include "game/vehicle/sounds/AmbientBedPlayer.h"
#include "game/vehicle/sounds/AudioManager.h"
#include "game/vehicle/sounds/EngineSoundBridge.h"
#include "game/vehicle/sounds/LayerBasedCollisionAndScrapeAudioSystem.h"
#include "game/vehicle/sounds/RumbleStripZone.h"
#include "game/vehicle/sounds/TruckAudioComponent.h"
#include "tests/engine/vehicle/TestBus.h"

#include <gtest/gtest.h>

using namespace engine;

namespace vehicle {
namespace {

// A test bus with its engine running and all of its sounds attached. Tests press the pedals, let
// time pass and then look at the audio sources, so what counts is whether a source plays, with
// which clip and how loudly.
class BusSoundsTest : public testing::Test {
protected:
    void SetUp() override {
        RegisterBusSounds();
        AudioManager::RegisterMixes();
        bus = std::make_unique<TestBus>();
        SceneObject& object = bus->vehicle->GetObject();
        // The rumble strips pick their vehicles by this layer. On another one the bus would cross
        // them in silence.
        object.SetLayer(static_cast<int>(foundation::Layer::Player));
        AddBusSounds(object);
        audio = object.GetComponent<TruckAudioComponent>();
        bus->StartEngine();
    }
    void TearDown() override { World::Clear(); }

    // Full throttle up to the speed, then both pedals are let go and the bus rolls. It can only
    // speed up, so a test that calls this more than once has to go from slow to fast.
    void DriveTo(float kmh) const {
        bus->Press(1, 0);
        bus->MeasureTimeTo(kmh);
        bus->Press(0, 0);
        World::StepFor(0.1);
    }

    std::unique_ptr<TestBus> bus;
    Ref<TruckAudioComponent> audio;
};

TEST_F(BusSoundsTest, BrakesPressOnAndFallSilentWithThePedal) {
    const AudioSource& brakes = *audio->_brakeAudioSource;
    // One speed on each side of the 15 km/h at which another clip is chosen. The pedal is pressed
    // by only a tenth, so the bus loses little speed while it is listened to.
    for (const float kmh : {12.0f, 60.0f}) {
        DriveTo(kmh);
        bus->Press(0, 0.1f);
        World::StepFor(0.1);
        bus->Press(0, 0);
        World::StepFor(0.4);
        EXPECT_FALSE(brakes.IsPlaying()) << "a touch of the pedal is heard";
        bus->Press(0, 0.1f);
        World::StepFor(0.5);
        EXPECT_TRUE(brakes.IsPlaying());
        EXPECT_EQ(brakes.clip, audio->brakeAudioClips[kmh < 15 ? 0 : 1]);
        // The sound swells: half a second later it must be louder than now, yet still below its
        // upper limit.
        const float early = brakes.volume;
        World::StepFor(0.5);
        EXPECT_GT(brakes.volume, early);
        EXPECT_LT(brakes.volume, audio->_maxBrakeVolume);
        bus->Press(0, 0);
        World::StepFor(0.05);
        EXPECT_FALSE(brakes.IsPlaying());
    }
}

TEST_F(BusSoundsTest, OrTheySoundOnceForEachPress) {
    audio->_brakeSoundMode = BrakeSoundMode::OneShot;
    AudioSource& brakes = *audio->_brakeAudioSource;
    // The source is stopped first, so that the answer is about this press and not a sound left
    // from the one before. The pedal stays down afterwards, so it must be let go before the next
    // call can count as a press.
    const auto press = [&](double seconds) {
        brakes.Stop();
        bus->Press(0, 0.1f);
        World::StepFor(seconds);
        return brakes.IsPlaying();
    };
    DriveTo(40);
    EXPECT_TRUE(press(0.1));
    EXPECT_NEAR(brakes.volume, 0.55f, 0.03f);
    EXPECT_NEAR(brakes.pitch, 1.04f, 0.005f);
    bus->Press(0, 0);
    World::StepFor(0.1);
    EXPECT_FALSE(press(0.1)) << "too soon after the last one";
    // Six seconds of full braking from 40 km/h or less bring the bus to a stand before the pedal
    // is let go and pressed again.
    bus->Press(0, 1);
    World::StepFor(6);
    bus->Press(0, 0);
    World::StepFor(0.2);
    EXPECT_FALSE(press(0.1)) << "the bus stands";
}

TEST_F(BusSoundsTest, AWallIsHeardAsLongAsTheBusSlidesAlongIt) {
    SceneObject& object = bus->vehicle->GetObject();
    // The collision handler only passes on what it is told by the physics. Both the first touch
    // and each further one have to reach the audio component, because the scrape lives on the
    // latter.
    object.AddComponent<VehicleCollisionHandler>().OnCollisionEnterHandler.Add(
        &*audio, &TruckAudioComponent::HandleOnCollisionEnter);
    object.GetComponent<VehicleCollisionHandler>()->OnCollisionStayHandler.Add(
        &*audio, &TruckAudioComponent::HandleOnCollisionStay);
    const LayerBasedCollisionAndScrapeAudioSystem& bumps =
        *object.GetComponentInChildren<LayerBasedCollisionAndScrapeAudioSystem>(true);
    DriveTo(40);
    SceneObject& wall = SceneObject::Create("Wall");
    // The layer of the wall decides on the clip, here the one for concrete.
    wall.SetLayer(static_cast<int>(foundation::Layer::BoundryColliders));
    // The wall begins about level with the bus and is 60 long. Its turn of 6 degrees brings it 10
    // * tan 6° = 1.05 units nearer to the path with every 10 ahead, so the bus meets it at a slant
    // and slides instead of crashing head on.
    wall.SetPose(bus->GetPosition() + Vector3{3.4f, 1, 30}, Quaternion::Euler(0, -6, 0));
    wall.AddComponent<BoxCollider>().SetBox({}, {0.5f, 2, 60});
    // Stops at the first scrape, and after 300 * 0.02 = 6 s at the latest.
    for (int i = 0; i < 300 && !bumps.scrapeSource->IsPlaying(); ++i) {
        World::StepFor(0.02);
    }
    ASSERT_TRUE(bumps.scrapeSource->IsPlaying());
    EXPECT_EQ(bumps.scrapeSource->clip, Resources::Load<AudioClip>("Sounds/Bus/Scrape Concrete"));
    // The wall vanishes while the bus still leans on it. No further touch is reported from then
    // on, and the scrape has to end by itself.
    wall.Destroy();
    World::StepFor(0.5);
    EXPECT_FALSE(bumps.scrapeSource->IsPlaying());
}

TEST_F(BusSoundsTest, RidgesRumbleUnderWhoIsOnThem) {
    SceneObject& ridges = SceneObject::Create("Ridges");
    ridges.SetPosition(bus->GetPosition() + Vector3{0, 0, 60});
    // The box is 20 long, so it reaches 10 to either side of its middle, and being 1.5 high around
    // 0.75 it stands on the ground.
    ridges.AddComponent<BoxCollider>().SetBox({0, 0.75f, 0}, {4, 1.5f, 20});
    ridges.GetComponent<BoxCollider>()->SetTrigger(true);
    RumbleStripZone& zone = ridges.AddComponent<RumbleStripZone>();
    zone.vehicleLayers = foundation::MaskOf({foundation::Layer::Player});
    zone.rumbleLoop = Resources::Load<AudioClip>("Sounds/Road/Rumble");
    bus->Press(1, 0);
    bool wasHeard = false;
    // Goes on until the bus is 30 beyond the middle, well clear of the box, or until 1500 * 0.02 =
    // 30 s are over.
    for (int i = 0; i < 1500 && bus->GetPosition().z < ridges.GetPosition().z + 30; ++i) {
        World::StepFor(0.02);
        // Looked up anew in every step, as there may be no source yet while nobody has touched the
        // ridges.
        const Ref<AudioSource> source = ridges.GetComponentInChildren<AudioSource>();
        const bool isHeard = source && source->IsPlaying();
        wasHeard |= isHeard;
        // At 17 before the middle there are still 7 units from the bus's position to the edge of
        // the box, so any sound up to there would come too early.
        EXPECT_FALSE(isHeard && bus->GetPosition().z < ridges.GetPosition().z - 17);
    }
    EXPECT_TRUE(wasHeard);
    EXPECT_FALSE(ridges.GetComponentInChildren<AudioSource>()->IsPlaying());
}

TEST_F(BusSoundsTest, TheWholeBusIsMutedUntilItGoes) {
    const AudioGroup& all = AudioGroup::Get("Master/Vehicle");
    audio->ToggleVehicleAudio();
    EXPECT_EQ(all.GetGain(), 0);
    audio->ToggleVehicleAudio();
    EXPECT_EQ(all.GetGain(), 1);
    // The gain belongs to a mixer group that outlives the bus. If a muted bus left it at 0, the
    // next one would be silent from the start.
    audio->ToggleVehicleAudio();
    audio->GetObject().Destroy();
    World::StepFor(0.1);
    EXPECT_EQ(all.GetGain(), 1);
}

TEST_F(BusSoundsTest, ItsEngineComesFromInsideWhereTheDriverSitsAndRunsRoughWhenWorn) {
    SceneObject& object = bus->vehicle->GetObject();
    object.AddComponent<AudioListener>();
    AudioManager& ears = object.AddComponent<AudioManager>();
    // An unknown name must leave the bus as it is, with its own engine sound and without a bridge.
    EngineSoundBridge::Install(object, "nothing that anybody knows");
    EXPECT_FALSE(object.GetComponent<EngineSoundBridge>());
    EngineSoundBridge::Install(object, "Plain Four");
    AudioOutput::StartRecording();
    World::StepFor(1);
    EXPECT_TRUE(object.GetComponent<EngineSoundBridge>()->IsReady());
    // Once the bridge is ready it takes over, and the plain engine loop has to be quiet or the
    // engine would be heard twice.
    EXPECT_FALSE(object.GetComponent<VehicleSounds>()->engineRunning.source->IsPlaying());
    const auto isHeard = [&object](const char* set) {
        const std::vector<Ref<AudioSource>> loops = object.FindChild(set)->GetComponentsInChildren<AudioSource>();
        return std::ranges::any_of(loops, [](const Ref<AudioSource>& loop) { return loop->IsPlaying(); });
    };
    // Goes in and out again, so both directions are tried. The second of waiting lets the old set
    // fade out completely, since a loop that is merely turned down still counts as playing.
    for (const bool isInside : {false, true, false}) {
        ears.SetCabinView(isInside);
        World::StepFor(1);
        EXPECT_EQ(isHeard("Engine Inside"), isInside);
        EXPECT_EQ(isHeard("Engine Outside"), !isInside);
    }
    const EngineSoundSet& outside = *object.FindChild("Engine Outside")->GetComponent<EngineSoundSet>();
    // A reference into the running component, so each change below is felt by the engine sound at
    // once. Doubling and halving are exact for a float, so the repaired engine has the very value
    // it began with.
    float& distortion = object.GetComponent<VehicleSounds>()->engineRunning.maxDistortion;
    EXPECT_FALSE(outside.worn.source) << "it is in order";
    distortion *= 2;
    World::StepFor(0.5);
    // The source for a worn engine is made only when it is first needed. Afterwards it is kept and
    // merely stopped.
    ASSERT_TRUE(outside.worn.source);
    EXPECT_TRUE(outside.worn.source->IsPlaying());
    distortion /= 2;
    World::StepFor(0.5);
    EXPECT_FALSE(outside.worn.source->IsPlaying()) << "it was repaired";
}

TEST_F(BusSoundsTest, WhatIsHeardAllAroundFollowsPlaceAndHour) {
    AmbientBedSet& beds = *Resources::Load<AmbientBedSet>(AmbientBedPlayer::SetPath);
    for (const auto& [hour, bed] : {std::pair(3.0f, "City Night"), {5.0f, "City Dawn"}, {18.0f, "City Evening"}}) {
        EXPECT_EQ(beds.GetBed(hour, true), bed);
    }
    AudioOutput::StartRecording();
    AmbientBedPlayer::Install(true);
    const AmbientBedPlayer& player = *Scenes::FindFirst<AmbientBedPlayer>();
    EXPECT_EQ(player.GetBed(), "City Day"); // noon, where there is no sky
    World::StepFor(1);
    // The change comes during the fade that began with the installation. It is remembered rather
    // than dropped: the bed is still the old one a second later, but the new one follows without
    // another event.
    BusEvents::OnAreaChanged.Raise(ZELAreaType::Highway);
    World::StepFor(1);
    EXPECT_EQ(player.GetBed(), "City Day") << "one fade at a time";
    World::StepFor(7);
    EXPECT_EQ(player.GetBed(), "Country Day");
    // A rest stop keeps the bed of the country, so no new fade begins here.
    BusEvents::OnAreaChanged.Raise(ZELAreaType::RestStop);
    for (int i = 0; i < 30; ++i) { // also where its loop begins anew
        World::StepFor(1);
        float power = 0;
        for (const Ref<AudioSource>& source : player.GetObject().GetComponents<AudioSource>()) {
            // The squares of the volumes are added because two different sounds add up by their
            // power. In the middle of a fade each source has about 0.71 of the full volume, and
            // 0.5 + 0.5 gives the whole again. A plain linear fade would dip to half the power
            // there.
            power += source->IsPlaying() ? source->volume * source->volume : 0.0f;
        }
        EXPECT_NEAR(power, beds.volume * beds.volume, 0.01f);
    }
    EXPECT_EQ(player.GetBed(), "Country Day");
}

} // namespace
} // namespace vehicle
