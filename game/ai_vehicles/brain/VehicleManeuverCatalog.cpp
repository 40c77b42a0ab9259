#include "game/ai_vehicles/brain/VehicleManeuverCatalog.h"

#include "game/ai_vehicles/brain/VehicleContext.h"

#include <array>
#include <string>

namespace ai_vehicles {

using foundation::AIContext;
using foundation::Gate;
using foundation::UtilityActionDefinition;

namespace {

template <auto question>
class Asks : public VehicleConsideration {
public:
    float Evaluate(const AIContext& context) const override {
        VehicleContext* vehicle = TryVehicle(context);
        return vehicle && (vehicle->*question)() ? 1.0f : 0.0f;
    }
};

using LeadWedgedForPassCons = Asks<&VehicleContext::LeadWedgedForPass>;
using AtRestBehindStoppedLeadCons = Asks<&VehicleContext::AtRestBehindStoppedLead>;
using RearClearCons = Asks<&VehicleContext::RearIsClear>;
using BackUpPermittedCons = Asks<&VehicleContext::BackUpPermittedHere>;
using PassViableAfterBackupCons = Asks<&VehicleContext::PassViableAfterBackup>;
using LaneChangeReadyCons = Asks<&VehicleContext::LaneChangeReady>;
using LaneChangeDesiredCons = Asks<&VehicleContext::LaneChangeDesired>;
using FreePassReadyCons = Asks<&VehicleContext::FreePassReady>;
using FreePassDesiredCons = Asks<&VehicleContext::FreePassDesired>;
using SidestepDesiredCons = Asks<&VehicleContext::SidestepDesired>;
using TightPassWantedCons = Asks<&VehicleContext::TightPassWanted>;
using RecoveryWantedCons = Asks<&VehicleContext::RecoveryWantedNow>;

// One for all vehicles; each condition must hold.
template <class Condition>
engine::Ref<foundation::Consideration> GetGate() {
    static Condition condition;
    condition.gate = Gate::Hard;
    return &condition;
}

template <class... Conditions>
void Define(UtilityActionDefinition& definition, std::string actionId, float cooldown) {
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

    bool StartAction(AIContext& context) override {
        if (!_vehicle) {
            return false;
        }
        _vehicle->BeginBackUpBurst();
        context.CanSwitchAction = false;
        return true;
    }
    void UpdateAction(AIContext& context) override { context.CanSwitchAction = !_vehicle->RecoveryReversing(); }
    void StopAction(AIContext& context) override { context.CanSwitchAction = true; }
};

class GraphLaneChangeManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    bool StartAction(AIContext& context) override {
        if (!_vehicle || !_vehicle->BeginLaneChangeAttempt()) {
            return false;
        }
        context.CanSwitchAction = false;
        return true;
    }
    void UpdateAction(AIContext& context) override {
        context.CanSwitchAction = _vehicle->TickLaneChangeAttempt() == VehicleContext::LaneChangeCommit::Done;
    }
    void StopAction(AIContext& context) override {
        _vehicle->CancelLaneChangeAttempt();
        context.CanSwitchAction = true;
    }
};

// Past somebody without a lane to change into; `begin` says for what reason.
template <auto begin>
class PassManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    bool StartAction(AIContext& context) override {
        if (!_vehicle || !(_vehicle->*begin)()) {
            return false;
        }
        _phase = Phase::Indicating;
        context.CanSwitchAction = false;
        return true;
    }

    void UpdateAction(AIContext& context) override {
        if (_phase == Phase::Passing) {
            _vehicle->ManageFreeOvertake();
            context.CanSwitchAction = !_vehicle->FreeOvertaking();
            return;
        }
        if (!_vehicle->TickFreePassAttempt()) {
            return;
        }
        _phase = Phase::Passing;
        context.CanSwitchAction = !_vehicle->FreeOvertaking();
    }

    void StopAction(AIContext& context) override {
        _vehicle->CancelFreePassAttempt();
        context.CanSwitchAction = true;
    }

private:
    CLASS_ENUM(Phase, int, Indicating, Passing)

    Phase _phase = Phase::Indicating;
};

using FreePassManeuver = PassManeuver<&VehicleContext::BeginFreePassAttempt>;
using DeadlockSidestepManeuver = PassManeuver<&VehicleContext::BeginSidestepAttempt>;

// Between bumpers and trees, where no lane leads past a standing lead.
class TightPassManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    bool StartAction(AIContext& context) override {
        _vehicle->BeginTightPass();
        context.CanSwitchAction = false;
        return true;
    }
    void UpdateAction(AIContext& context) override { context.CanSwitchAction = !_vehicle->TickTightPass(); }
    void StopAction(AIContext& context) override {
        _vehicle->EndTightPass();
        context.CanSwitchAction = true;
    }
};

class RecoveryLadderManeuver : public VehicleManeuver {
public:
    using VehicleManeuver::VehicleManeuver;

    bool StartAction(AIContext& context) override {
        context.CanSwitchAction = !_vehicle;
        return _vehicle != nullptr;
    }
    void UpdateAction(AIContext& context) override {
        context.CanSwitchAction = !_vehicle->TickRecoveryLadder() || !_vehicle->RecoveryBusy();
    }
    void StopAction(AIContext& context) override {
        _vehicle->AbandonRecoveryLadder();
        context.CanSwitchAction = true;
    }
};

} // namespace

VehicleContext* VehicleConsideration::TryVehicle(const AIContext& context) {
    const engine::Ref<VehicleAIElement> element = context.TryGet<VehicleAIElement>();
    return element ? element->Vehicle : nullptr;
}

void VehicleManeuver::Initialize(AIContext& context) { _vehicle = VehicleConsideration::TryVehicle(context); }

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
