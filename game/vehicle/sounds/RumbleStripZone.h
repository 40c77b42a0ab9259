#pragma once
// RumbleStripZone: a trigger over ridges on the road. Wheels and vehicles in it are heard, the louder the faster.

#include "engine/audio/AudioSource.h"
#include "engine/physics/Body.h"

#include <map>

namespace vehicle {

class RumbleStripZone : public engine::Component {
    COMPONENT(RumbleStripZone, Component)

public:
    std::string wheelTag = "Wheel";
    engine::LayerMask vehicleLayers = 0;
    engine::Ref<engine::AudioClip> rumbleLoop;
    std::string output = "Master/World";
    bool spatial = true;
    float maxDistance = 60.0f; // metres
    float minSpeed = 1.0f;     // m/s, below which it is silent
    float maxSpeed = 18.0f;
    float minVolume = 0.2f;
    float maxVolume = 1.0f;
    float minPitch = 0.85f;
    float maxPitch = 1.35f;
    float graceTime = 0.12f; // seconds between two axles
    float fadeSpeed = 8.0f;  // a second

    FIELDS(wheelTag, vehicleLayers, rumbleLoop, output, spatial, maxDistance, minSpeed, maxSpeed, minVolume, maxVolume,
           minPitch, maxPitch, graceTime, fadeSpeed)

private:
    void WhenTriggerEntered(engine::Collider& other);
    void WhenTriggerLeft(engine::Collider& other);
    void EachFrame();
    bool IsVehicle(const engine::Collider& other) const;
    void MakeSource();
    float GetFastest();

    std::map<engine::ObjectId, std::pair<engine::Ref<engine::Body>, int>> _occupants; // with their colliders inside
    engine::Ref<engine::AudioSource> _source;
    double _lastInsideTime = -999.0;
};

} // namespace vehicle
