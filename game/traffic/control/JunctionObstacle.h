#pragma once
// JunctionObstacle: on the player's bus. While it stands in a junction, the ways through it that the bus stands in are
// obstructed: others turn off where they still can. The player is led as always.

#include "engine/scene/SceneObject.h"

#include <vector>

namespace traffic {

class JunctionObstacle : public engine::Component {
    COMPONENT(JunctionObstacle, Component)

public:
    float _patience = 6.0f; // seconds; a vehicle that stands for less has only stopped
    FIELDS(_patience)

private:
    void WhenDisabled() {
        Obstruct({});
        _stoppedAt = 0.0;
    }
    void EachFrame();
    std::vector<int> FindWaysBelow() const;
    void Obstruct(std::vector<int> waypoints);

    std::vector<int> _obstructed;
    engine::Vector3 _place;  // where it stopped
    double _stoppedAt = 0.0; // on the game's clock; infinite once the ways are obstructed
    double _nextLook = 0.0;
};

} // namespace traffic
