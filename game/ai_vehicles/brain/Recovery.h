#pragma once
// Recovery: out of jams: first another target, then back up; nose to nose, one of the two makes room.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class FreePass;
class HeldUp;
class LaneChange;
class Leads;
class OwnRoute;
class PassGeometry;
class RoutePlanner;
class TightPass;

class Recovery : public DriverPart {
public:
    Recovery(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads, PassGeometry& passes,
             RoutePlanner& planner, HeldUp& heldUp, LaneChange& laneChange, FreePass& freePass);

    NodeStatus RecoveryWatchdog();
    bool IsShutOffByPlayer() const;

    // --- Out of a jam, as a manoeuvre ---

    bool TickRecoveryLadder(); // whether it goes on
    bool RecoveryBusy() const;
    void AbandonRecoveryLadder();

    // --- Backing up for room to steer round the lead ---

    bool BackUpPermittedHere() const;
    bool PassViableAfterBackup();
    void BeginBackUpBurst();
    bool RecoveryReversing() const { return _bb.Recovery.Reversing; }
    void RequestReverse(); // in this tick
    void AskForRoomBehind() const;
    void StandFartherBack(); // when it has come closer to its lead than it would stop behind him

private:
    static constexpr std::uint8_t NeedRoomHops = 3; // how far a request for room goes down a queue

    // What the thing ahead means for one who wants to move.
    struct BlockerClass {
        bool isQueuing = false; // waits in a line, as this one does
        bool isFacing = false;  // nose to nose, or each waits for the other
        bool isPlayerStandoff = false;
        bool isBlockedAhead = false;
    };

    BlockerClass ClassifyBlocker() const;
    bool IsHeldByControl() const;
    bool IsHeldByUnseen() const;
    void NoteProgress();
    void TickHopelessTime(const BlockerClass& blocker);
    bool AnswerRequestForRoom();
    bool ChooseOtherTarget();
    void ResolveDeadlock();
    void StartReverse(RecoveryState& recovery, float durationScale);
    void TickReverse(const BlockerClass& blocker);
    void MakeRoom(float metres);

    OwnRoute& _route;
    TightPass& _tightPass;
    Leads& _leads;
    PassGeometry& _passes;
    RoutePlanner& _planner;
    HeldUp& _heldUp;
    LaneChange& _laneChange;
    FreePass& _freePass;

    bool _isMakingRoom = false; // backs up to steer round its lead
    Vector3 _backedUpFrom;
    float _roomToMake = 0.0f; // metres
};

} // namespace ai_vehicles
