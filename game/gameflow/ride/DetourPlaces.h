#pragma once
// DetourPlaces: where the driver can be led to on the tiles that are there, and which of those places the bus still
// gets to.

#include "game/gameflow/ride/DetourPart.h"
#include "game/gameflow/score/RideSoFar.h"

#include <vector>

namespace gameflow {

class DetourPlaces : DetourPart {
public:
    explicit DetourPlaces(const RideSystem& system) : DetourPart(system) {}

    std::vector<engine::Vector3> Get(DetourType detour) const;
    float MeasureToNearest(DetourType detour) const; // metres; infinite when the bus gets to none
    float MeasureToLaterStation() const;             // the same on tiles that are still to come; washes lie there, too
    bool ArePassed(const std::vector<engine::Vector3>& places) const; // all of them

    // On his way, later tiles included.
    bool IsAnyLeft(DetourType station) const;
    void TellNoneLeft(DetourType station) const;
    // He sees one right ahead, on his side of the road, and can't turn off to it any more.
    bool IsPastEntryOf(DetourType station) const;

    // He may want to rest on a ride that doesn't have to: there is a place before him.
    bool CanPlanBreak() const;
    // Whoever goes on from there can't get to the rest stop any more that he still has to visit.
    bool IsBeyondRestStop(engine::Vector3 place) const;
};

} // namespace gameflow
