#pragma once
// YardExit: where a yard's slip road joins the road, turned along it. AI vehicles that come out of the yard wait while
// others come along the road, or the player's bus comes out, too: still in their lane of the yard, where they leave him
// the way out.

#include "engine/scene/SceneObject.h"
#include "game/ai_vehicles/brain/VehicleRegistry.h"

namespace ai_vehicles {
class VehicleContext;
}

namespace facilities {

class YardExit : public engine::Component {
    COMPONENT(YardExit, Component)

public:
    float _neededGap = 9.5f;               // seconds until the next one comes by
    float _longestWait = 25.0f;            // seconds
    float _longestWaitBeforePlayer = 5.0f; // with the player's bus behind it
    FIELDS(_neededGap, _longestWait, _longestWaitBeforePlayer)

private:
    using Brain = ai_vehicles::VehicleRegistry::Brain;

    struct Waiting {
        Brain brain;
        int line = 0; // where it was told to halt
        double since = 0.0;
    };

    void WhenDisabled();
    void EachFrame();
    void LookAt(const Brain& brain, bool isBusy);

    // The last waypoint of its way out where others get past it; none when it doesn't come out of the yard.
    int FindLine(const ai_vehicles::VehicleContext& driver) const;
    bool HoldsUpPlayer(const ai_vehicles::VehicleContext& driver) const;
    bool IsRoadBusy() const;
    bool WillComeBy(const engine::SceneObject& vehicle) const; // along the road
    bool ComesOut(const engine::SceneObject& player) const;    // beside those who wait, or not far behind them

    std::vector<Waiting> _waiting;
    double _nextLook = 0.0; // on the game's clock
};

} // namespace facilities
