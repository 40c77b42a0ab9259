#pragma once
// RideTime: the one place that holds the world of a ride still. Whoever wants that names a reason, and time goes on
// when none is left.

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

protected:
    void Unbind() override;

private:
    void Apply() const;

    std::set<TimeHold> _holds;
};

} // namespace gameflow
