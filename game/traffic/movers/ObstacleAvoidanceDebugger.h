#pragma once
// ObstacleAvoidanceDebugger: shows how people evade each other: around each one his body, and how far he looks beyond
// it; as an arrow, what others change of his way. For developers: people.evade on the console.

#include "engine/maths/Color.h"
#include "engine/scene/Component.h"

namespace traffic {

class IMover;

class ObstacleAvoidanceDebugger : public engine::Component {
    COMPONENT(ObstacleAvoidanceDebugger, Component)

public:
    bool _showRadii = true;
    bool _showAvoidanceVector = true;
    float _velocityArrowScale = 1.0f; // metres for each m/s
    FIELDS(_showRadii, _showAvoidanceVector, _velocityArrowScale)

    static void AddCommand();

private:
    void EachLateFrame();
    void Draw(const IMover& mover) const;
};

} // namespace traffic
