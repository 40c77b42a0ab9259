#pragma once
// PlayerCollisionCounter: decides what counts as a collision of the player. Wear, damage, reputation and score all
// listen to it. Nothing counts while his bus stands, even if others push it against a wall, and light things never do.

#include "engine/core/Event.h"
#include "engine/physics/Body.h"
#include "game/foundation/Layers.h"
#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/vehicle/collisions/LastingHits.h"

namespace vehicle {

class BusController;

class PlayerCollisionCounter : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(PlayerCollisionCounter, Component)

public:
    int GetCollisionCount() const { return _collisionCount; }

    // The number of the layer of what was hit, as 9 for an AI vehicle.
    engine::Event<int> OnPlayerCollisionEvent;

    void HandleOnCollisionEnter(const engine::Contact& collision);
    void HandleOnCollisionStay(const engine::Contact& collision) { _lastingHits.Follow(collision); }
    void ManagedUpdate(float deltaTime) override;

    engine::LayerMask _scoreableLayers =
        foundation::MaskOf({foundation::Layer::Environment, foundation::Layer::AIVehicle, foundation::Layer::Pedestrian,
                            foundation::Layer::Obstacle, foundation::Layer::BoundryColliders,
                            foundation::Layer::Facility, foundation::Layer::MapItem}); // as a toll plaza's boom
    bool _logCollisions = false;
    FIELDS(_scoreableLayers, _logCollisions, _collisionCheckInterval, _playerRigidbody)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();

    float _collisionCheckInterval = 5.0f; // seconds after a collision in which no other one counts
    engine::Ref<engine::Body> _playerRigidbody;
    engine::Ref<BusController> _bus;
    LastingHits _lastingHits;
    int _collisionCount = 0;
    float _timer = 0.0f;
    bool _isTimerStarted = false;
};

} // namespace vehicle
