/*
 * Turns the bus's signals and collisions into camera movement. One component sends single impulses
 * to CameraShake, for gear changes and impacts; the other smooths the speed into a share from 0 to
 * 1 and drives the lens and the noise of its view with it.
 */
#include "game/cameras/SimCameraShakes.h"

#include "engine/cameras/CameraShake.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimImpulseDriver)
COMPONENT_CODE(SimSpeedFeedback)

// --- SimImpulseDriver ---

void SimImpulseDriver::WhenStarted() {
    _target = GetComponent<SimCameraTarget>();
    if (!_target) {
        Log::Warning("[SimImpulseDriver] No SimCameraTarget on this object — gear-shift impulses will not fire.");
    }
}

void SimImpulseDriver::Fire(float force) { CameraShake::AddImpulse(GetObject().GetForward() * -force); }

void SimImpulseDriver::EachFrame() {
    const bool isShifting = _target && _target->GetSignals().IsShifting();
    // Fires in the first frame of a shift alone. _wasShifting is kept up to date even with
    // _shiftImpulse off, so switching that on in mid-shift gives no late kick.
    if (isShifting && !_wasShifting && _shiftImpulse) {
        Fire(_shiftForce);
    }
    _wasShifting = isShifting;
}

void SimImpulseDriver::WhenTouched(const Contact& contact) {
    const float speed = contact.relativeVelocity.Length();
    if (!_collisionImpulse || contact.points.empty() || speed < _minImpactSpeed ||
        Time::GetNow() - _lastImpactTime < _impactCooldown) {
        return;
    }
    // Set by hits that shake, not by those refused above, so a long scrape shakes again after each
    // cooldown instead of being silenced throughout.
    _lastImpactTime = Time::GetNow();
    constexpr float lightest = 0.15f, reach = 60.0f; // metres
    // With the defaults, 8.25 m/s lies halfway between 2.5 and 14, which gives 0.15 + 0.5 * 0.85 =
    // 0.575.
    const float force = Lerp(lightest, _maxImpactForce, InverseLerp(_minImpactSpeed, _maxImpactSpeed, speed));
    CameraShake::AddImpulseAt(contact.points.front().point, contact.points.front().normal * -force, reach);
}

// --- SimSpeedFeedback ---

void SimSpeedFeedback::WhenCreated() {
    _view = GetComponent<SimCameraView>();
    _perlin = GetComponent<CameraNoise>();
}

void SimSpeedFeedback::WhenDisabled() {
    // Both go back to zero, so the next start builds up from standstill without the old momentum.
    _speedFactor = _speedVelocity = 0.0f;
    if (_perlin) {
        _perlin->amplitudeGain = 0.0f;
        _perlin->frequencyGain = 1.0f;
    }
}

void SimSpeedFeedback::EachFrame() {
    if (!_view || !_view->GetTarget()) {
        return;
    }
    const float speed = _view->GetTarget()->GetSignals().GetSpeed();
    const float goal = _topSpeed > 0.01f ? Clamp01(speed / _topSpeed) : 0.0f;
    _speedFactor = SmoothDamp(_speedFactor, goal, _speedVelocity, _responseTime, Time::GetDelta());
    const float share = Clamp01(_speedFactor);
    if (_driveFieldOfView) {
        // Added to the view's base and not to the present lens, or the widening would pile up from
        // frame to frame. At a steady 12.5 m/s of 25, share settles at 0.5: 4.5 degrees wider,
        // with an amplitude of 0.265.
        _view->GetVirtualCamera()->lens.fieldOfView = _view->GetBaseFieldOfView() + _fieldOfViewGain * share;
    }
    if (_driveNoise && _perlin) {
        _perlin->amplitudeGain = Lerp(_idleAmplitude, _topSpeedAmplitude, share);
        _perlin->frequencyGain = Lerp(_idleFrequency, _topSpeedFrequency, share);
    }
}

} // namespace cameras
