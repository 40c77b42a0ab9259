#pragma once
// WaypointBlocker: closes the lane in which its object stands, as a gate or a barrier does, for as long as it is on.
// Nobody finds a way through, and agents on their way look for another one.

#include "engine/scene/SceneObject.h"

#include <unordered_map>
#include <vector>

namespace traffic {

class RuntimePathMergeSystem;

class WaypointBlocker : public engine::Component {
    COMPONENT(WaypointBlocker, Component)

public:
    float _radius = 6.0f; // metres in which it looks for its lane; 6 at least
    float _before = 0.0f; // metres of the lane that it closes as well, up to itself and from there on
    float _beyond = 0.0f;
    FIELDS(_radius, _before, _beyond)

    // The barriers across roads that a ride doesn't take close them for everybody.
    static void FitRoadBlocks();

private:
    void WhenEnabled();
    void WhenDisabled();

    void Apply();
    std::vector<int> CollectWanted();
    void FollowLane(std::vector<int>& wanted) const;
    int FindNeighbour(int nearest, float along) const;
    int FindPrevious(int id) const;
    void Replace(std::vector<int> wanted);

    engine::Ref<RuntimePathMergeSystem> _system;
    std::vector<int> _disabled; // what it holds closed
    bool _knowsLane = false;    // or has said that there is none

    static inline std::unordered_map<int, int> _holders; // how many hold a waypoint closed
};

} // namespace traffic
