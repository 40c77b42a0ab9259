#pragma once
// HeldUp: for how long the vehicle has been held up, and by whom. Each clock starts anew for another obstacle.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class Leads;
class PassGeometry;

class HeldUp : public DriverPart {
public:
    HeldUp(OwnVehicle& own, Leads& leads, PassGeometry& passes) : DriverPart(own), _leads(leads), _passes(passes) {}

    void Reset() { _stillBlockedId = _slowLeadId = ColliderId::None; } // for another life

    // Once a tick
    void TickStillBlocked();
    void TickSlowLead();

    bool HeldBehindSlowLead() const { return _bb.Held.SlowLeadTime >= _settings.PassHeldSeconds; }
    float HeldFollowRange() const;
    bool AtRestBehindStoppedLead() const;
    bool PinnedBehindStoppedLead() const;
    bool WedgeGivenUp() const { return _bb.Held.WedgedTime >= _settings.WedgeGiveUpTime; }
    bool ContactBackupDue() const { return WedgeGivenUp() && PinnedBehindStoppedLead(); }
    bool RecoveryWantedNow() const {
        return _bb.Recovery.WantsMove && _bb.Recovery.NoProgressTime >= _settings.JamResolveTime;
    }

private:
    Leads& _leads;
    PassGeometry& _passes;

    ColliderId _stillBlockedId{};
    ColliderId _slowLeadId{};
};

} // namespace ai_vehicles
