#pragma once
// RideTime: the one place that holds the world of a ride still, or lets it run faster. Whoever wants that names a
// reason, and time goes on when none is left.

#include "game/gameflow/ride/RideSystem.h"

#include <set>

namespace gameflow {

GAME_ENUM(TimeHold, int, Distraction, MissingTile, LoadingTile)

class RideTime : public RideSystem {
    COMPONENT(RideTime, RideSystem)

public:
    void Hold(TimeHold reason);
    void Release(TimeHold reason);
    void SetHold(TimeHold reason, bool isHeld) { isHeld ? Hold(reason) : Release(reason); }
    bool IsHeldFor(TimeHold reason) const { return _holds.contains(reason); }
    // 1 is as usual. Holds win.
    void SetSpeed(float speed);

protected:
    void Unbind() override;

private:
    void Apply() const;

    std::set<TimeHold> _holds;
    float _speed = 1.0f;
};

} // namespace gameflow
