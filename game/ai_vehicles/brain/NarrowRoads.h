#pragma once
// NarrowRoads: where a road has one lane for each way, the vehicle gets past somebody who stands in its own through the
// other one, in turns with those who come along there.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class Leads;
class OwnRoute;
class PassGeometry;
class TightPass;

class NarrowRoads : public DriverPart {
public:
    NarrowRoads(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads, PassGeometry& passes)
        : DriverPart(own), _route(route), _tightPass(tightPass), _leads(leads), _passes(passes) {}

    void Reset() { _turnLead = nullptr; } // for another life

    void TakeTurns();
    bool WaitsInNarrowQueue() const;
    bool MayBorrowOncomingLane() const;

private:
    bool AskForTurn();
    bool LetOthersPast(const Ref<Body>& lead, bool isHeld);
    void KeepClearOf(const Ref<Body>& lead, float aside, Vector3 way);

    OwnRoute& _route;
    TightPass& _tightPass;
    Leads& _leads;
    PassGeometry& _passes;

    Ref<Body> _turnLead; // whom it passes through the other half
};

} // namespace ai_vehicles
