#pragma once
// LanePlace: where in or beside its lane the vehicle drives: one offset from the lane's middle, which eases in and out.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class OwnRoute;
class PassGeometry;
class RoomBeside;

class LanePlace : public DriverPart {
public:
    LanePlace(OwnVehicle& own, OwnRoute& route, PassGeometry& passes, RoomBeside& room)
        : DriverPart(own), _route(route), _passes(passes), _room(room) {}

    void Reset(); // for another life
    void TickEasedLateralOffset();

private:
    // The offset that it wants now
    float FindManoeuvreOffset(LaneSide side);
    float FindWayBack();
    float KeepSideGoal();
    float ComputeHaltGoal() const;
    float ComputeKeepSideGoal() const;
    float BendClamped(float goal) const;

    void ApplyLateralOffset(LaneSide side, float offset);
    bool ShortPassAim(LaneSide side, float& aimRange);

    OwnRoute& _route;
    PassGeometry& _passes;
    RoomBeside& _room;

    double _easeLastTick = 0.0;
    float _keepGoalCached = 0.0f;
    double _keepNextCheck = 0.0;
    bool _passCloseAimLatched = false;
};

} // namespace ai_vehicles
