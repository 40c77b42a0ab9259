/*
 * Turns touches into counted collisions. To count, a touch must be on a scoreable layer, be the
 * driver's fault according to LastingHits, and fall outside the interval after the last counted
 * one. ManagedUpdate runs that interval down.
 */
#include "game/vehicle/collisions/PlayerCollisionCounter.h"

#include "engine/core/Log.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/vehicle/BusController.h"

namespace vehicle {

COMPONENT_CODE(PlayerCollisionCounter)

void PlayerCollisionCounter::WhenCreated() {
    // The counter sits on an object below the bus, so both are searched for upwards. A body that
    // was set beforehand is kept.
    if (!_playerRigidbody) {
        _playerRigidbody = GetComponentInParents<engine::Body>(true);
    }
    _bus = GetComponentInParents<BusController>(true);
}

void PlayerCollisionCounter::WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }

void PlayerCollisionCounter::WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

void PlayerCollisionCounter::HandleOnCollisionEnter(const engine::Contact& collision) {
    const engine::SceneObject& other = *collision.otherObject;
    const int layer = other.GetLayer();
    if (_logCollisions) {
        engine::Log::Info("[Collision] " + other.GetName() + " on layer " + std::to_string(layer) + " (" +
                          std::string(engine::ToText(static_cast<foundation::Layer>(layer))) + ")");
    }
    // Layer 9 scores when bit 9 of the mask is set.
    const bool isScoreable = _scoreableLayers >> layer & 1u;
    const bool isStanding = _bus && _bus->IsStanding();
    // IsToBlame comes before the timer's test because it also keeps the list of hits up to date,
    // which must go on during the interval.
    if (!isScoreable || !_lastingHits.IsToBlame(collision, GetObject(), _playerRigidbody, isStanding) ||
        _isTimerStarted) {
        return;
    }
    _isTimerStarted = true;
    // IsToBlame adds only hits that aren't his fault. Without this line, touching the same thing
    // again after the interval would count anew.
    _lastingHits.Add(collision);
    ++_collisionCount;
    OnPlayerCollisionEvent.Raise(layer);
}

void PlayerCollisionCounter::ManagedUpdate(float deltaTime) {
    if (!_isTimerStarted) {
        return;
    }
    _timer += deltaTime;
    if (_timer >= _collisionCheckInterval) {
        _isTimerStarted = false;
        _timer = 0.0f;
    }
}

} // namespace vehicle
