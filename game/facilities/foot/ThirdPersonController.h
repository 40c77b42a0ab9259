#pragma once
// ThirdPersonController: moves somebody on foot as the player wants, seen from the camera: over steps and round what
// stands there, along kerbs and walls, and never onto a carriageway. Others walk round him, and he slides past them.

#include "engine/maths/Vector.h"
#include "engine/physics/Layers.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

#include <optional>
#include <vector>

namespace facilities {

class ThirdPersonController : public engine::Component {
    COMPONENT(ThirdPersonController, Component)

public:
    float walkSpeed = 1.5f;                // metres a second
    float runSpeed = 3.6f;                 // metres a second
    float acceleration = 9.0f;             // metres a second squared
    float radius = 0.3f;                   // metres
    float highestStep = 0.4f;              // metres
    float farthestAway = 60.0f;            // metres from where he set out
    engine::Ref<engine::SceneObject> view; // what he sees ahead of him is ahead; none is the world's north
    FIELDS(walkSpeed, runSpeed, acceleration, radius, highestStep, farthestAway, view)

    // What the player wants, once a frame: right and forward, up to 1. Made at run time.
    engine::Vector2 move;
    bool sprint = false; // made at run time

    void SetOut(engine::Vector3 position, engine::Quaternion rotation);
    engine::Vector3 GetVelocity() const { return _velocity; }
    void LookAt(engine::Vector3 point); // from here on, until he moves
    // The ground there, if it is level with his own, no carriageway, and nothing stands on the way.
    std::optional<engine::Vector3> FindGroundBeside(engine::Vector3 way) const;

private:
    void WhenCreated();
    void WhenDestroyed();
    void EachFrame();
    engine::Vector3 GetWish() const;
    void TurnAndSpeedUp(float seconds);
    engine::Vector3 Slide(engine::Vector3 step) const;
    bool TryGo(engine::Vector3 next, bool isOnRoad);
    void LookAround();
    float GetRoom() const;
    bool IsTaken(engine::Vector3 next) const;
    bool IsAmongOthers() const;
    bool TryFindGround(engine::Vector3 place, engine::Vector3& ground, bool& isCarriageway) const;

    engine::Vector3 _start;
    engine::Vector3 _velocity;
    std::vector<engine::Vector3> _others; // where people are, or will be at once
    float _heldUp = 0.0f;                 // seconds
    // 1 or -1: to the right or left he goes round what stands in his way, until that leads no farther. Between a table
    // and the kerb he would else step to and fro.
    float _side = 1.0f;
};

} // namespace facilities
