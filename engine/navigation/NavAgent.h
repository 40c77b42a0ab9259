#pragma once
// NavAgent: walks its object across the walk areas to where it is sent, and turns it where it goes. It goes round all
// others who are on foot, also round those who stand. While it is disabled the object belongs to whoever else moves it.

#include "engine/core/Enum.h"
#include "engine/scene/Component.h"

#include <optional>
#include <vector>

namespace engine {

// How far ahead an agent looks out for others.
GAME_ENUM(AvoidanceQuality, int, None, Low, Medium, High, Good)

class NavAgent : public Component {
    COMPONENT(NavAgent, Component)

public:
    static constexpr bool isOnePerObject = true;
    static constexpr float keptAway = 0.62f; // metres between two who stand together

    float speed = 1.3f;        // metres a second
    float acceleration = 4.0f; // metres a second squared
    float turnSpeed = 240.0f;  // degrees a second
    float radius = 0.25f;      // metres
    AvoidanceQuality avoidance = AvoidanceQuality::Medium;
    int avoidancePriority = 50; // the lower, the less it gives way

    FIELDS(speed, acceleration, turnSpeed, radius, avoidance, avoidancePriority)

    bool IsOnNavMesh() const;
    // Goes as near as it can. False when no way leads there.
    bool SetDestination(Vector3 point);
    bool HasWay() const { return !_way.empty(); }
    // Others have kept it from getting any nearer for a while.
    bool IsHemmedIn() const { return !_way.empty() && _inVain > tries; }
    // Keeps where it was going.
    void SetStopped(bool stopped) { _isStopped = stopped; }
    bool IsStopped() const { return _isStopped; }
    // To the walkable point next to this one; false when there is none near.
    bool Warp(Vector3 point);
    Vector3 GetVelocity() const { return _velocity; }
    // Where it turns while it stands, until it is sent elsewhere.
    void LookAt(Vector3 point) { _lookAt = point; }

private:
    static constexpr float tries = 1.0f; // seconds

    struct Other {
        Vector3 way;    // to him, level
        Vector3 later;  // to where he will be soon
        float distance; // to there
        float share;    // of the way that he is given; none to who isn't on his way himself
    };

    void WhenCreated();
    void WhenDisabled();
    void WhenDestroyed();
    void EachFrame();
    float GetWishedSpeed() const;
    float GetShareFor(const Component& mover) const;
    Vector3 GetGivingWay(Vector3 direction) const;
    void LookAround();
    bool IsFree(Vector3 direction, float gap, float distance) const;
    bool IsCornerTaken() const;
    Vector3 FindWayRound(Vector3 direction, float gap, float distance) const;
    Vector3 FindWayPast(Vector3 direction, float distance) const;
    Vector3 StopBeforeOthers(Vector3 velocity) const;
    void PassCorners();
    void MeasureGain(float seconds);
    bool WaitsForRoom(Vector3 direction) const;
    Vector3 ChooseDirection() const;
    float GetTurnedShare(Vector3 direction) const;
    void SpeedUp(Vector3 wished, float seconds);
    void Go(float seconds);
    Vector3 GetWhereToLook(Vector3 direction) const;

    std::vector<Vector3> _way;  // corners ahead
    std::vector<Other> _others; // who are near
    Vector3 _velocity;
    float _heldUp = 0.0f;      // seconds without getting on
    float _nearest = infinity; // metres of the way that were left at best
    float _inVain = 0.0f;      // seconds since then
    bool _isStopped = false;
    std::optional<Vector3> _lookAt;
};

} // namespace engine
