#pragma once
// WayToRestStop: leads the driver to a rest stop: to one that the job asks for, wherever it lies on the route, or to
// one that he wants. What he has chosen besides comes before it or after it, as the road has it.

#include "game/gameflow/ride/DetourPart.h"

namespace gameflow {

class DetourGoal;
class DetourOffers;
class DetourPlaces;
class DetourWay;

class WayToRestStop : DetourPart {
public:
    WayToRestStop(const RideSystem& system, const DetourPlaces& places, DetourOffers& offers, DetourGoal& goal,
                  DetourWay& way)
        : DetourPart(system), _places(places), _offers(offers), _goal(goal), _way(way) {}

    void Plan();     // on a ride that doesn't have to
    void EndBreak(); // he has rested, or no longer wants to

    void Follow(); // each frame
    void FollowAtOnce();

private:
    void OfferFuel();
    void LookForMissed();
    void Lead();
    void ShowAhead();

    const DetourPlaces& _places;
    DetourOffers& _offers;
    DetourGoal& _goal;
    DetourWay& _way;
    float _sinceLook = 0.0f; // seconds since the way to the one that he has to visit was looked at
    int _misses = 0;         // looks in a row that found no way to it
};

} // namespace gameflow
