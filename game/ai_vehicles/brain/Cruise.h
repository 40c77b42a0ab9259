#pragma once
// Cruise: where to steer and how fast, when nobody is in the way.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class Closures;
class LaneChange;
class Leads;
class OwnRoute;
class PassGeometry;
class RoutePlanner;
class TightPass;

class Cruise : public DriverPart {
public:
    Cruise(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads, PassGeometry& passes,
           RoutePlanner& planner, Closures& closures, LaneChange& laneChange);

    // Empties the wishes of the last tick first. False without a route.
    bool ChooseSpeed();
    float SpeedLimitAheadCap(float cruise); // so that it is slow enough where a lower limit begins

private:
    // Of the road ahead; metres from here.
    struct LimitedStretch {
        float Begin = 0.0f;
        float End = 0.0f;
        float Limit = 0.0f; // metres a second; 0 is none
    };

    void StopAtRouteEnd();
    void LimitSpeed();
    float BendAheadCap(float cruise) const;
    void AvoidUnbrakeableBranch();
    int AlternativeEdge(int index, int& bestKmh) const;
    void RepickBranch(int index);
    bool ComputePassBlockedByControl();

    OwnRoute& _route;
    TightPass& _tightPass;
    Leads& _leads;
    PassGeometry& _passes;
    RoutePlanner& _planner;
    Closures& _closures;
    LaneChange& _laneChange;

    std::vector<LimitedStretch> _stretches; // kept for its memory
};

} // namespace ai_vehicles
