#pragma once
// PassGeometry: how far a pass has come: how much room there is to the lead, how fast the vehicle may creep past him,
// and the room that it keeps for somebody who passes it. A graph pass goes through the next lane; a free pass has none.
// It alone writes what the driver remembers of that: `Pass`, and of `Maneuver` the pass and the last change of lane.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class Leads;
class OwnRoute;

class PassGeometry : public DriverPart {
public:
    PassGeometry(OwnVehicle& own, OwnRoute& route, Leads& leads) : DriverPart(own), _route(route), _leads(leads) {}

    void Reset(); // for another life

    bool LateralManeuverActive() const;
    bool PullingOut() const;
    bool PassingStandingLead() const;
    bool GraphPassCanStart() const;
    bool GraphPassProgressing() const;

    // --- What it remembers ---

    void BeginPass(const Ref<Body>& lead, float leadHalfWidth); // has so much time from now on
    void GiveUpPass();
    void SetOvertaking(bool isOvertaking);
    void LatchTrigger(float distance) { _bb.Pass.TriggerLatched = distance; }
    void ExtendDeadline();                // it gets on
    void RetryLater();                    // not at once
    void StampPassFailure(float seconds); // others needn't try for so long
    void NoteLaneChange();                // or an attempt: the next one has to wait
    void RefusalCooldown();               // a shorter wait

    // --- Whether somebody is the one that is being passed ---

    bool IsBesideGraphPass(const Ref<Body>& body) const;
    bool IsGraphPassLeadOfLaneLeft(const PerceptionHit& lead) const;
    bool IsFreePassLead(const PerceptionHit& lead) const;
    bool PassCreepLead(const PerceptionHit& lead) const; // so slowly that it may come closer to him
    bool DrivesBesideLead(const PerceptionHit& lead);

    // --- Room ---

    float LateralGapTo(const Ref<Body>& body, Vector3 fallback) const;
    float GraphPassLateralGap() const;
    float GraphPassClearNeed() const;
    float TurnedFrom(const Ref<Body>& body) const;
    float FindGapBehind(const PerceptionHit& lead) const;
    float PassCreepSpeed(float centreGap, float leadHalfWidth) const;
    void PassCreep(const PerceptionHit& lead, float lateralGap, float leadHalfWidth, float side); // 1 right, -1 left

    void KeepPasserSlot(const PerceptionHit& forward);

private:
    float FindWayToTail(const PerceptionHit& lead) const;
    bool IsSlowOrClear(float lateralGap, float leadHalfWidth) const;
    bool FreePassPlayerClear(const PerceptionHit& lead) const;
    void HoldSlotFor(const Ref<Body>& passer, VehicleId passerId);

    OwnRoute& _route;
    Leads& _leads;

    Ref<Body> _slotPasserBody; // for whom it keeps room
    VehicleId _slotPasserId{};
    Ref<Body> _lastLeadBody;
    VehicleId _lastLeadId{};
};

} // namespace ai_vehicles
