#pragma once
// MoverBase: somebody who follows a path of waypoints on his own feet. The MoverManager moves all of them in one go.
//
//   mover.SetPath(waypoints);
//   mover.SetHold(true);        // waits where he is, and goes on afterwards
//
// A class based on it says what happens at the end of a path.

#include "engine/scene/SceneObject.h"
#include "game/traffic/graph/IPathQueryService.h"

#include <vector>

namespace traffic {

class MoverBase : public engine::Component {
    COMPONENT(MoverBase, Component)
    friend class MoverManager;

public:
    float _maxSpeed = 1.3f;     // m/s
    float _radius = 0.3f;       // metres that others keep off him
    float _stopDistance = 0.5f; // metres at which a waypoint is reached
    float _turning = 6.0f;      // how fast he turns to where he goes
    bool _avoidsOthers = true;
    FIELDS(_maxSpeed, _radius, _stopDistance, _turning, _avoidsOthers)

    // False for an empty one.
    bool SetPath(std::vector<int> waypoints);
    void ClearPath();
    bool HasPath() const { return _hasPath; }
    const std::vector<int>& GetPath() const { return _path; }
    int GetWaypointIndex() const { return _waypointIndex; } // in it, of the one that he goes to

    void SetHold(bool isHeld) { _isHeld = isHeld; }
    bool IsHeld() const { return _isHeld; }

    // What he would do if he were alone, in m/s.
    engine::Vector3 GetWalkingVelocity() const { return _walkingVelocity; }

    // One step along the path, alone. Reports whether it ended.
    bool Follow(const IPathQueryService& roads, float deltaTime);

protected:
    virtual void WhenEnabled();
    virtual void WhenDisabled();
    virtual void OnPathComplete() {}
    virtual void PreUpdate(float /*deltaTime*/) {}
    virtual void PostUpdate(float /*deltaTime*/) {}

private:
    void Move(engine::Vector3 velocity, float deltaTime);

    std::vector<int> _path;
    int _waypointIndex = 0;
    bool _hasPath = false;
    bool _isHeld = false;
    engine::Vector3 _target; // the last known place of the next waypoint
    engine::Vector3 _walkingVelocity;
};

} // namespace traffic
