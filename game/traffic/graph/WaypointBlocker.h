#pragma once
// WaypointBlocker: closes the lane in which its object stands, as a gate or a barrier does, for as long as it is on.
// Nobody finds a way through, and who was on his way looks for another one.

#include "engine/scene/SceneObject.h"

#include <unordered_map>
#include <vector>

namespace traffic {

class RuntimePathMergeSystem;

class WaypointBlocker : public engine::Component {
    COMPONENT(WaypointBlocker, Component)

public:
    float _radius = 6.0f; // metres in which it looks for its lane; 6 at least
    FIELDS(_radius)

    // The barriers across roads that a ride doesn't take close them for everybody.
    static void FitRoadBlocks();

private:
    void WhenEnabled();
    void WhenDisabled();

    void Apply();
    std::vector<int> CollectWanted();
    int FindNeighbour(int nearest, float along) const;
    void Replace(std::vector<int> wanted);

    engine::Ref<RuntimePathMergeSystem> _system;
    std::vector<int> _disabled; // what it holds closed
    bool _warnedNone = false;

    static inline std::unordered_map<int, int> _holders; // how many hold a waypoint closed
};

} // namespace traffic
