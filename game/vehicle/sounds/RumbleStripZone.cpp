/*
 * Plays a looping sound while vehicles roll over a trigger, and sets its volume and pitch by the
 * fastest of them. The trigger events count the colliders of each body inside; the frame update
 * reads these bodies and moves the source step by step towards what their speed calls for. The
 * source is made at an entry that counts, and until there is one the frame update does nothing.
 */
#include "game/vehicle/sounds/RumbleStripZone.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(RumbleStripZone)

bool RumbleStripZone::IsVehicle(const Collider& other) const {
    if (!wheelTag.empty() && other.GetObject().GetTag() == wheelTag) {
        return true;
    }
    // The layer is read from the body's object if there is one, so a collider on a child counts by
    // the layer of its vehicle.
    const Ref<Body> body = other.GetBody();
    const SceneObject& object = body ? body->GetObject() : other.GetObject();
    return vehicleLayers >> object.GetLayer() & 1u;
}

void RumbleStripZone::WhenTriggerEntered(Collider& other) {
    const Ref<Body> body = other.GetBody();
    if (!body || !IsVehicle(other)) {
        return;
    }
    auto& [occupant, count] = _occupants[body->GetId()];
    occupant = body;
    // One vehicle can enter with several colliders, so its body stays listed until the last of
    // them has left.
    ++count;
    if (!_source) {
        MakeSource();
    }
}

void RumbleStripZone::WhenTriggerLeft(Collider& other) {
    const Ref<Body> body = other.GetBody();
    const auto found = body ? _occupants.find(body->GetId()) : _occupants.end();
    if (found != _occupants.end() && IsVehicle(other) && --found->second.second <= 0) {
        _occupants.erase(found);
    }
}

void RumbleStripZone::MakeSource() {
    if (!rumbleLoop) {
        Log::Warning("[RumbleStripZone] No Rumble Loop assigned on '" + GetObject().GetName() + "'.");
        return;
    }
    _source = &GetObject().AddChild("RumbleAudio").AddComponent<AudioSource>();
    _source->clip = rumbleLoop;
    _source->loops = true;
    _source->volume = 0.0f;
    _source->pitch = minPitch;
    _source->spatialBlend = spatial ? 1.0f : 0.0f;
    _source->nearDistance = 3.0f;
    _source->farDistance = maxDistance;
    _source->group = output;
}

float RumbleStripZone::GetFastest() {
    // Bodies that are gone are dropped first, as the loop below uses each one without asking.
    std::erase_if(_occupants, [](const auto& entry) { return !entry.second.first; });
    float fastest = 0.0f;
    for (const auto& [id, occupant] : _occupants) {
        const Vector3 velocity = occupant.first->GetVelocity();
        fastest = std::max(fastest, std::hypot(velocity.x, velocity.z));
    }
    return fastest;
}

void RumbleStripZone::EachFrame() {
    if (!_source) {
        return;
    }
    const float speed = GetFastest();
    if (!_occupants.empty()) {
        _lastInsideTime = Time::GetNow();
    }
    const bool isHeard = Time::GetNow() - _lastInsideTime <= graceTime && speed >= minSpeed;
    // By default, 9.5 m/s gives (9.5 - 1) / 17 = 0.5, thus volume 0.6 and pitch 1.1.
    const float share = InverseLerp(minSpeed, maxSpeed, speed);
    const float step = fadeSpeed * Time::GetDelta();
    _source->volume = MoveTowards(_source->volume, isHeard ? Lerp(minVolume, maxVolume, share) : 0.0f, step);
    _source->pitch = MoveTowards(_source->pitch, Lerp(minPitch, maxPitch, share), step);
    constexpr float audible = 0.001f;
    // Play and Stop are called only on a change, so the loop isn't begun anew each frame and a
    // fade runs out before it stops.
    if (_source->IsPlaying() != _source->volume > audible) {
        _source->IsPlaying() ? _source->Stop() : _source->Play();
    }
}

} // namespace vehicle
