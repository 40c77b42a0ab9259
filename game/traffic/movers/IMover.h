#pragma once
// IMover: somebody who follows a path of waypoints on his own feet. The MoverManager moves all of them in one go.
//
//   mover.SetPath(waypoints);
//   mover.SetHold(true);        // waits where he is, and goes on afterwards
//
// A component derives from it beside its base class, and registers with the manager while it is enabled. MoverBase is
// one that has no other base.

#include "engine/scene/SceneObject.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/movers/RoadLookout.h"
#include "game/traffic/movers/WayRound.h"

#include <optional>
#include <vector>

namespace traffic {

class IMover {
    friend class MoverManager;

public:
    // --- Who he is ---

    virtual int GetMoverId() const = 0; // of his component
    virtual engine::SceneObject& GetTransform() const = 0;
    virtual float GetMaxSpeed() const = 0;           // m/s
    virtual float GetRadius() const { return 0.3f; } // metres that others keep off him
    virtual bool AvoidanceEnabled() const { return true; }
    // The one at whose side he walks, closer than others would; 0 is nobody.
    virtual int GetCompanionId() const { return 0; }
    // Others take all of the evasion.
    virtual bool AvoidanceImmovable() const {
        return _isHeld || _lookout.IsWaiting() || (!_hasActivePath && _velocity == engine::Vector3{});
    }
    // He is where others drive, and looks out for them.
    virtual bool MindsVehicles() const { return false; }

    // --- Where he goes ---

    // False for an empty path. With an end he doesn't stop at the last waypoint but there, as before a counter.
    bool SetPath(std::vector<int> waypoints, std::optional<engine::Vector3> end = {});
    void ClearPath();
    bool HasActivePath() const { return _hasActivePath; }
    const std::vector<int>& GetCurrentPath() const { return _currentPath; }
    int GetCurrentWaypointIndex() const { return _currentWaypointIndex; } // in it, of the one that he goes to

    void SetHold(bool isHeld) { _isHeld = isHeld; }
    bool IsHeld() const { return _isHeld; }

    engine::Vector3 GetCurrentPosition() const { return GetTransform().GetPosition(); }
    // Where vehicles drive, whatever brought him there.
    bool StandsOnCarriageway() const { return _standsOnCarriageway; }
    // What he would do if he were alone, in m/s.
    engine::Vector3 GetVelocity() const { return _velocity; }
    // What others change of that.
    engine::Vector3 GetAvoidanceVelocity() const { return _avoidanceVelocity; }
    // What came of both in the last frame: whoever looks elsewhere turns first.
    engine::Vector3 GetMovement() const { return _movement; }
    // How fast his feet go, in m/s: also on the spot while he turns.
    float GetPace() const { return _pace; }
    // The agent that stands in his way and holds him up; 0 is nobody.
    int GetAvoidanceBlockerId() const { return _avoidanceBlockerId; }

    // One step along the path, alone. Reports whether it ended.
    bool Follow(const IPathQueryService& roads, float deltaTime);

protected:
    ~IMover() = default;

    virtual void OnPathComplete() {}
    virtual void PreUpdate(float /*deltaTime*/) {}
    virtual void PostUpdate(float /*deltaTime*/) {}
    // For whoever goes without a path, as a child beside his mother: says what he wants to do. False when he has none.
    virtual bool Steer(float /*deltaTime*/, engine::Vector3& /*velocity*/) { return false; }
    // What he looks at; none looks where he goes.
    virtual std::optional<engine::Vector3> GetGaze() const { return {}; }

    static constexpr float turning = 6.0f;       // how fast he turns, 1/s
    static constexpr float fastestTurn = 240.0f; // degrees a second, all the same

private:
    static constexpr float stopDistance = 0.5f; // metres at which a waypoint is reached
    static constexpr float endDistance = 0.15f; // the same for a place beside it

    bool IsPastTarget(const IPathQueryService& roads, float distance) const;
    engine::Vector3 MindVehicles(engine::Vector3 wanted, float deltaTime);
    void Move(float deltaTime);

    std::vector<int> _currentPath;
    std::optional<engine::Vector3> _end;
    int _currentWaypointIndex = 0;
    bool _hasActivePath = false;
    bool _isHeld = false;
    engine::Vector3 _target; // the last known place of the next waypoint
    engine::Vector3 _velocity;
    engine::Vector3 _avoidanceVelocity;
    engine::Vector3 _movement;
    float _pace = 0.0f;
    int _avoidanceBlockerId = 0;
    std::optional<float> _ground; // its height below him, or below his next step
    bool _standsOnCarriageway = false;
    WayRound _wayRound;
    RoadLookout _lookout;
};

} // namespace traffic
