#pragma once
// PumpVisit: the driver at a pump: which one of a station suits a bus that needs more than fuel, and what becomes of
// what he buys there.

#include "game/gameflow/ride/DetourPart.h"
#include "game/gameflow/score/RideSoFar.h"

namespace facilities {
class PetrolBunkItem;
}

namespace gameflow {

class DetourOffers;

class PumpVisit : DetourPart {
public:
    PumpVisit(const RideSystem& system, DetourOffers& offers) : DetourPart(system), _offers(offers) {}

    // He wants to go to a pump or a wash, and may stand before one that he has sent away.
    void Expect(DetourType station);
    // The pump of the same station from which he gets to the wash, too, or at which he comes by the mechanic, if his
    // bus needs that: no lane has both. What he has asked for comes first.
    engine::Vector3 FindUseful(engine::Vector3 nearest);

    void Arrive(const facilities::PetrolBunkItem& pump);
    void SetServed(bool isServed); // he is asked how much he wants, or no longer
    void KeepFuel();               // he has bought some
    void TakeLatePress() const;    // each frame

private:
    void Leave();
    bool IsOwnBusDirty() const;
    bool IsOwnBusWorn() const;
    bool HasLentBusEnough() const;

    DetourOffers& _offers;
    bool _knowsMechanic = false;          // that he comes by him on the way to this pump
    bool _isWashNext = false;             // he stands before it
    bool _hasFilled = false;              // at this pump
    double _filledAt = -engine::infinity; // real time at which he left one with fuel
};

} // namespace gameflow
