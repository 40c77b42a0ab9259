#pragma once
// GettingRound: drives round what stands in its lane, as far as the road reaches, and back behind it; and past whoever
// stands beside it and keeps it from changing lanes.

#include "game/gameflow/driver/PlaceBesideLane.h"

namespace gameflow {

class HaltBesideLane;
class LinesAhead;
class RoadBeside;
class WhoIsAhead;
class WhoIsBeside;

class GettingRound {
public:
    GettingRound(OwnBus& bus, PlaceBesideLane& place, const LinesAhead& lines, const WhoIsAhead& ahead,
                 const WhoIsBeside& beside, const RoadBeside& road, const HaltBesideLane& halt)
        : _bus(bus), _place(place), _lines(lines), _ahead(ahead), _beside(beside), _road(road), _halt(halt) {}

    // Each frame. False when it waits in vain for what is before it, and no way leads round that.
    bool PassLead();
    void PassWhoStandsBeside(); // each frame, but on its way out

private:
    void CountPatience();
    bool HasGivenUpLead() const;
    bool IsStuck() const;
    bool IsLeadInTheWay() const;
    bool FindWayRound();
    void ComeBack();
    bool CanPass(float aside, float ahead, float room) const;
    bool IsBetweenLanes() const;
    bool IsStoppedBeside() const;

    OwnBus& _bus;
    PlaceBesideLane& _place;
    const LinesAhead& _lines;
    const WhoIsAhead& _ahead;
    const WhoIsBeside& _beside;
    const RoadBeside& _road;
    const HaltBesideLane& _halt;
    float _leadHaltsFor = 0.0f; // seconds that somebody stands alone before it
    float _givenUpFor = 0.0f;   // seconds
    double _nextLook = 0.0;     // for a way round whoever has made it wait; game time
    double _nextTry = 0.0;      // to get past whoever stands beside it; game time
};

} // namespace gameflow
