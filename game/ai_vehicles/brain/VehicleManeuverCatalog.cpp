/*
 * Supplies a driver's longer manoeuvres as actions for a utility AI. A definition says through its
 * conditions when an action may be taken, and a manoeuvre class says how it runs; both only pass
 * questions and orders on to the parts of `VehicleContext`, where the real work and its memory
 * are. A manoeuvre that starts sets `CanSwitchAction` to false, its updates set it to true once
 * the part reports the end, and stopping sets it to true in any case.
 */
#include "game/ai_vehicles/brain/VehicleManeuverCatalog.h"

#include "game/ai_vehicles/brain/VehicleContext.h"

#include <array>
#include <string>

namespace ai_vehicles {

using foundation::AIContext;
using foundation::Gate;
using foundation::UtilityActionDefinition;

namespace {

// Asks a part of the driver's mind.
template <auto part, auto question>
class Asks : public VehicleConsideration {
public:
    // Picks the part by one member pointer and calls the question on it by the other:
    // `RearClearCons` comes down to `vehicle->own.RearIsClear()`. Without a vehicle the answer is
    // 0, the same as a no.
    float Evaluate(const AIContext& context) const override {
        VehicleContext* vehicle = TryVehicle(context);
        return vehicle && ((vehicle->*part).*question)() ? 1.0f : 0.0f;
    }
};

using LeadWedgedForPassCons = Asks<&VehicleContext::freePass, &FreePass::LeadWedgedForPass>;
using AtRestBehindStoppedLeadCons = Asks<&VehicleContext::heldUp, &HeldUp::AtRestBehindStoppedLead>;
using RearClearCons = Asks<&VehicleContext::own, &OwnVehicle::RearIsClear>;
using BackUpPermittedCons = Asks<&VehicleContext::recovery, &Recovery::BackUpPermittedHere>;
using PassViableAfterBackupCons = Asks<&VehicleContext::recovery, &Recovery::PassViableAfterBackup>;
using LaneChangeReadyCons = Asks<&VehicleContext::laneChange, &LaneChange::LaneChangeReady>;
using LaneChangeDesiredCons = Asks<&VehicleContext::laneChange, &LaneChange::LaneChangeDesired>;
using FreePassReadyCons = Asks<&VehicleContext::freePass, &FreePass::FreePassReady>;
using FreePassDesiredCons = Asks<&VehicleContext::freePass, &FreePass::FreePassDesired>;
using SidestepDesiredCons = Asks<&VehicleContext::freePass, &FreePass::SidestepDesired>;
using TightPassWantedCons = Asks<&VehicleContext::tightPlaces, &TightPlaces::TightPassWanted>;
using RecoveryWantedCons = Asks<&VehicleContext::heldUp, &HeldUp::RecoveryWantedNow>;

// One for all vehicles; each condition must hold.
template <class Condition>
engine::Ref<foundation::Consideration> GetGate() {
    // There is one instance for each condition type, so `LaneChangeReadyCons` is the same object
    // in the lane change and in the sidestep. It must therefore hold no state of a single driver.
    static Condition condition;
    condition.gate = Gate::Hard;
    return &condition;
}

// Turns the list of condition types into a list of gates in the same order. All actions get the
// same base utility, so only their gates and cooldowns tell them apart here.
template <class... Conditions>
void Define(UtilityActionDefinition& definition, std::string actionId, float cooldown) {
    // Has to come before the next line, which moves the string away.
    definition.SetName(actionId);
    definition.actionId = std::move(actionId);
    definition.baseUtility = 0.5f;
    definition.cooldown = cooldown;
    definition.preConsiderations = {GetGate<Conditions>()...};
}

struct Definitions {
    UtilityActionDefinition tightPass;
    UtilityActionDefinition backUp;
    UtilityActionDefinition laneChange;
    UtilityActionDefinition freePass;
    UtilityActionDefinition sidestep;
    UtilityActionDefinition recovery;

    Definitions() {
        Define<TightPassWantedCons>(tightPass, "tight_pass", 0);
        // Backing up is worth it only if all five agree: wedged behind a lead, at rest, free
        // behind, permitted here, and with a pass in prospect afterwards. It is also the only
        // action with a cooldown, which keeps it from being repeated at once.
        Define<LeadWedgedForPassCons, AtRestBehindStoppedLeadCons, RearClearCons, BackUpPermittedCons,
               PassViableAfterBackupCons>(backUp, "backup_for_room", 2.5f);
        Define<LaneChangeReadyCons, LaneChangeDesiredCons>(laneChange, "graph_lane_change", 0);
        Define<FreePassReadyCons, FreePassDesiredCons>(freePass, "free_pass", 0);
        Define<LaneChangeReadyCons, SidestepDesiredCons>(sidestep, "deadlock_sidestep", 0);
        Define<RecoveryWantedCons>(recovery, "recovery_ladder", 0);
    }
};

// Makes room in front, so that it can steer round a standing lead.
class BackUpForRoomManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    // Starts one burst in reverse. The recovery part does the driving, and this manoeuvre merely
    // holds the driver until `RecoveryReversing` answers false.
    bool StartAction(AIContext& context) override {
        if (!_vehicle) {
            return false;
        }
        _vehicle->recovery.BeginBackUpBurst();
        context.CanSwitchAction = false;
        return true;
    }
    void UpdateAction(AIContext& context) override {
        context.CanSwitchAction = !_vehicle->recovery.RecoveryReversing();
    }
    void StopAction(AIContext& context) override { context.CanSwitchAction = true; }
};

class GraphLaneChangeManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    bool StartAction(AIContext& context) override {
        // `BeginLaneChangeAttempt` both asks and begins: when it answers false, the manoeuvre
        // doesn't start and `CanSwitchAction` is left alone.
        if (!_vehicle || !_vehicle->laneChange.BeginLaneChangeAttempt()) {
            return false;
        }
        context.CanSwitchAction = false;
        return true;
    }
    void UpdateAction(AIContext& context) override {
        // This call also moves the attempt on, so it belongs in each update. Any result but `Done`
        // keeps the driver with the lane change.
        context.CanSwitchAction = _vehicle->laneChange.TickLaneChangeAttempt() == LaneChange::LaneChangeCommit::Done;
    }
    // Cancels without asking how far the attempt has come, so `CancelLaneChangeAttempt` is also
    // what it meets if stopped after `Done`.
    void StopAction(AIContext& context) override {
        _vehicle->laneChange.CancelLaneChangeAttempt();
        context.CanSwitchAction = true;
    }
};

// Past somebody without a lane to change into; `begin` says for what reason.
template <auto begin>
class PassManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    bool StartAction(AIContext& context) override {
        if (!_vehicle || !(_vehicle->freePass.*begin)()) {
            return false;
        }
        // The object may be used for many passes, so the phase must be set back here; otherwise a
        // second pass would skip the signalling.
        _phase = Phase::Indicating;
        context.CanSwitchAction = false;
        return true;
    }

    // Runs in two phases. While indicating, it ticks the attempt and leaves `CanSwitchAction`
    // false until the attempt answers true. From the next update on it manages the pass itself,
    // until `FreeOvertaking` answers false.
    void UpdateAction(AIContext& context) override {
        if (_phase == Phase::Passing) {
            _vehicle->freePass.ManageFreeOvertake();
            context.CanSwitchAction = !_vehicle->freePass.FreeOvertaking();
            return;
        }
        if (!_vehicle->freePass.TickFreePassAttempt()) {
            return;
        }
        _phase = Phase::Passing;
        // An attempt can be over without a pass having come of it. `FreeOvertaking` is then false
        // already, and the driver is released in this same update.
        context.CanSwitchAction = !_vehicle->freePass.FreeOvertaking();
    }

    void StopAction(AIContext& context) override {
        _vehicle->freePass.CancelFreePassAttempt();
        context.CanSwitchAction = true;
    }

private:
    CLASS_ENUM(Phase, int, Indicating, Passing)

    Phase _phase = Phase::Indicating;
};

using FreePassManeuver = PassManeuver<&FreePass::BeginFreePassAttempt>;
using DeadlockSidestepManeuver = PassManeuver<&FreePass::BeginSidestepAttempt>;

// Between bumpers and trees, where no lane leads past a standing lead.
class TightPassManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    bool StartAction(AIContext& context) override {
        _vehicle->tightPlaces.BeginTightPass();
        context.CanSwitchAction = false;
        return true;
    }
    // `TickTightPass` moves the pass on and answers true while it still needs the driver.
    void UpdateAction(AIContext& context) override { context.CanSwitchAction = !_vehicle->tightPlaces.TickTightPass(); }
    void StopAction(AIContext& context) override {
        _vehicle->tightPlaces.EndTightPass();
        context.CanSwitchAction = true;
    }
};

class RecoveryLadderManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    bool StartAction(AIContext& context) override {
        // Without a vehicle nothing starts, and switching stays allowed.
        context.CanSwitchAction = !_vehicle;
        return _vehicle != nullptr;
    }
    void UpdateAction(AIContext& context) override {
        // The ladder keeps the driver only while its tick answers true and recovery is busy. The
        // order matters: the tick comes first and may change what `RecoveryBusy` answers, which
        // isn't asked at all after a false.
        context.CanSwitchAction = !_vehicle->recovery.TickRecoveryLadder() || !_vehicle->recovery.RecoveryBusy();
    }
    void StopAction(AIContext& context) override {
        _vehicle->recovery.AbandonRecoveryLadder();
        context.CanSwitchAction = true;
    }
};

} // namespace

// Finds the driver through the element that the AI context carries. A context without that element
// gives null, which the conditions turn into 0.
VehicleContext* VehicleConsideration::TryVehicle(const AIContext& context) {
    const engine::Ref<VehicleAIElement> element = context.TryGet<VehicleAIElement>();
    return element ? element->Vehicle : nullptr;
}

// Looked up once and then kept as a plain pointer that owns nothing, so the vehicle has to outlive
// its manoeuvres or they must be initialized again.
void VehicleManeuver::Initialize(AIContext& context) { _vehicle = VehicleConsideration::TryVehicle(context); }

// Each call makes new manoeuvres, since they remember their vehicle and phase, but all of them
// point to one set of definitions. That set is static because the manoeuvres keep using it after
// the call; a change to it would reach all drivers.
std::vector<std::unique_ptr<VehicleManeuver>> VehicleManeuverCatalog::CreateActions() {
    static Definitions definitions;
    std::vector<std::unique_ptr<VehicleManeuver>> actions;
    actions.push_back(std::make_unique<TightPassManeuver>(&definitions.tightPass));
    actions.push_back(std::make_unique<BackUpForRoomManeuver>(&definitions.backUp));
    actions.push_back(std::make_unique<GraphLaneChangeManeuver>(&definitions.laneChange));
    actions.push_back(std::make_unique<FreePassManeuver>(&definitions.freePass));
    actions.push_back(std::make_unique<DeadlockSidestepManeuver>(&definitions.sidestep));
    actions.push_back(std::make_unique<RecoveryLadderManeuver>(&definitions.recovery));
    return actions;
}

} // namespace ai_vehicles
