#pragma once
// NavAgent: walks its object across the walk areas to where it is sent, and turns it where it goes. Others are given
// way to a little. While it is disabled the object belongs to whoever else moves it.

#include "engine/core/Enum.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

// How far ahead an agent looks out for others.
GAME_ENUM(AvoidanceQuality, int, None, Low, Medium, High, Good)

class NavAgent : public Component {
    COMPONENT(NavAgent, Component)

public:
    static constexpr bool isOnePerObject = true;

    float speed = 1.3f;        // metres a second
    float acceleration = 4.0f; // metres a second squared
    float turnSpeed = 260.0f;  // degrees a second
    float radius = 0.25f;      // metres
    AvoidanceQuality avoidance = AvoidanceQuality::Medium;
    int avoidancePriority = 50; // the lower, the less it gives way

    FIELDS(speed, acceleration, turnSpeed, radius, avoidance, avoidancePriority)

    bool IsOnNavMesh() const;
    // Goes as near as it can. False when no way leads there.
    bool SetDestination(Vector3 point);
    bool HasWay() const { return !_way.empty(); }
    // Keeps where it was going.
    void SetStopped(bool stopped) { _isStopped = stopped; }
    bool IsStopped() const { return _isStopped; }
    // To the walkable point next to this one; false when there is none near.
    bool Warp(Vector3 point);
    Vector3 GetVelocity() const { return _velocity; }

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    float GetWishedSpeed() const;
    Vector3 GetGivingWay(Vector3 direction) const;

    std::vector<Vector3> _way; // corners ahead
    Vector3 _velocity;
    bool _isStopped = false;
};

} // namespace engine
