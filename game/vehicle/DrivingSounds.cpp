/*
 * Plays the sounds of tyres, wind, brake air and indicator relay. WhenStarted creates their
 * sources through the bus's VehicleSounds. EachFrame then fits the two loops to the speed and
 * clicks the relay when the indicators change, while the air is let out by an event of the brakes.
 */
#include "game/vehicle/DrivingSounds.h"

#include "engine/assets/Resources.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleLights.h"

#include <cmath>
#include <utility>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(DrivingSounds)

static Ref<AudioClip> GetClip(const char* name) {
    return Resources::Load<AudioClip>(std::string("Sounds/Bus/") + name);
}

void DrivingSounds::WhenStarted() {
    // Vehicle and lights may be missing, and their sounds then stay silent. VehicleSounds is
    // required.
    _vehicle = GetComponent<VehicleController>();
    _lights = GetComponent<VehicleLights>();
    VehicleSounds& sounds = *GetComponent<VehicleSounds>();
    const auto create = [&sounds](const char* name, bool loops) {
        AudioSource& source = sounds.CreateSource(name, "Master/Vehicle/Road", loops);
        source.clip = GetClip(name);
        return Ref<AudioSource>(&source);
    };
    _tyres = create("Tyres", true);
    _wind = create("Wind", true);
    _air = create("Air", false);
    _relay = create("Relay On", false);
    // Replaces the road group that create gave it.
    _relay->group = "Master/Vehicle/Cab";
    _relay->spatialBlend = 0.0f; // the driver hears it from wherever he looks
    if (_vehicle) {
        _vehicle->brakes.OnDeactivated.Add(this, &DrivingSounds::LetAirOut);
    }
}

// The sources are still empty if this comes before the start. Only the loops are stopped; once
// frames run again, Rush starts them anew.
void DrivingSounds::WhenDisabled() {
    for (const Ref<AudioSource>& source : {_tyres, _wind}) {
        if (source) {
            source->Stop();
        }
    }
}

void DrivingSounds::EachFrame() {
    if (_vehicle) {
        FollowSpeed();
    }
    if (_lights) {
        FollowIndicators();
    }
}

// Connected only if there is a vehicle, so it needs no check. Brakes released at 1 m/s (3.6 km/h)
// or more make no sound.
void DrivingSounds::LetAirOut() {
    constexpr float standstill = 1.0f; // m/s
    if (_vehicle->GetSpeed() < standstill) {
        _air->PlayOneShot(_air->clip, airVolume);
    }
}

// Stops a loop that is too quiet to hear instead of playing it on, and starts it again once it is
// loud enough.
static void Rush(AudioSource& source, float volume, float pitch) {
    constexpr float audible = 0.004f;
    if (volume < audible) {
        source.Stop();
        return;
    }
    source.volume = volume;
    source.pitch = pitch;
    if (!source.IsPlaying()) {
        source.Play();
    }
}

void DrivingSounds::FollowSpeed() {
    const float speed = _vehicle->GetSpeed() * 3.6f; // km/h
    // Off the ground this is 0, which silences the tyres; the wind goes on.
    const float rolling = _vehicle->IsGrounded() ? speed / 50.0f : 0.0f;
    const float blowing = speed / 100.0f;
    // At 25 km/h rolling is 0.5, which gives a volume of about 0.18 * 0.33 = 0.06 and a pitch of
    // 0.9.
    Rush(*_tyres, tyreVolume * std::pow(rolling, 1.6f), 0.8f + 0.2f * rolling);
    Rush(*_wind, windVolume * blowing * blowing, 0.8f + 0.4f * blowing);
}

void DrivingSounds::FollowIndicators() {
    const bool isLit = _lights->leftBlinkers.IsLit() || _lights->rightBlinkers.IsLit();
    // The exchange stores the new state and returns the old one, so there is one click for each
    // change, not one a frame.
    if (std::exchange(_wasIndicatorLit, isLit) != isLit) {
        _relay->PlayOneShot(GetClip(isLit ? "Relay On" : "Relay Off"), relayVolume);
    }
}

} // namespace vehicle
