#pragma once
// TollGates: the boom across one lane of a toll plaza. It is up until a ride closes it. Then it rises for whoever has
// paid, and by itself for others, who have a pass behind their windscreens. It never comes down on anybody.

#include "engine/physics/Collider.h"
#include "engine/scene/Component.h"
#include "game/foundation/Layers.h"

namespace facilities {

GAME_ENUM(TollGateState, int, Opened, Closed)

class TollGates : public engine::Component {
    COMPONENT(TollGates, Component)

public:
    // Across the lane, whose way is the object's forward direction. The boom hangs `side` metres to the right of the
    // lane's middle. For tiles that are being built.
    static TollGates& Add(engine::SceneObject& place, float side);

    // Closed until it has risen, and again when it has come down.
    TollGateState GetTollGateState() const { return tollGateState; }
    void PlayOpenTollGateAnimation() { _isWanted = true; }
    void PlayCloseTollGateAnimation() { _isWanted = false; }
    // At once, for a bus that already stands below it.
    void RaiseNow();
    // Whether the player's bus stands before the boom, even if only with its side: it may stand before two at once.
    bool IsInWayOfPlayer() const;

    TollGateState tollGateState = TollGateState::Opened;
    engine::Ref<engine::SceneObject> tollGateAnimation; // the boom, which turns about its hinge
    float raisedAngle = 84.0f;                          // degrees
    engine::Ref<engine::SceneObject> laneLight;         // above the lane: green while one may go
    FIELDS(tollGateState, tollGateAnimation, raisedAngle, laneLight)

private:
    void EachPhysicsStep();
    bool IsFree(float from, float to, foundation::Layer layer, float halfWidth = 1.3f) const;
    bool IsSomebodyThere() const;
    void ShowLight(bool mayGo);

    bool _isWanted = true;
    bool _letsOthersPass = false;
    bool _showsGo = true;
    double _nextLook = 0.0;
    float _angle = raisedAngle; // degrees that it is up
};

// A boom on its post, without colliders: it reaches along x, and turns about z. Returns the boom.
engine::SceneObject& PlaceBoom(engine::SceneObject& place, float length);

} // namespace facilities
