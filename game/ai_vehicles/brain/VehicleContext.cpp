/*
 * Carries out the tasks of a tick that need several parts of the driver, and resets those parts
 * between lives. `Perceive` fills the snapshot whose lead `FollowOrStop` later reads, so it has to
 * run first. The tasks here answer `Success` on each path and so never end the tick early.
 */
#include "game/ai_vehicles/brain/VehicleContext.h"

#include "game/ai_vehicles/brain/VehicleManeuverSlot.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

namespace ai_vehicles {

VehicleContext::VehicleContext() = default;
VehicleContext::~VehicleContext() = default;

NodeStatus VehicleContext::Perceive() {
    own.LookAround();
    // `lead` refers into the snapshot, so clearing it removes the vehicle for all later tasks too.
    // This must precede `JudgeSituation`, or the situation would still be judged by somebody in
    // another lane.
    if (PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
        IsVehicleLike(lead.Class) && leads.ComesAlongOtherLane(lead.Body)) {
        lead = PerceptionHit::Clear();
    }
    own.JudgeSituation();
    // Both flags count for a single tick; left standing, a request from the last one would act
    // again.
    _bb.Recovery.ReverseRequested = _bb.Recovery.EmergencyBrake = false;
    return NodeStatus::Success;
}

NodeStatus VehicleContext::Cruise() {
    // The timers for being held up, wedged or stalled advance only in ticks in which `ChooseSpeed`
    // answers true.
    if (cruise.ChooseSpeed()) {
        heldUp.TickStillBlocked();
        heldUp.TickSlowLead();
        freePass.TickWedge();
        laneChange.TickGraphPassStall();
    }
    return NodeStatus::Success;
}

NodeStatus VehicleContext::Maneuvers() {
    if (own.HasController()) {
        // The slot needs the controller's object, so it can't be made before there is a
        // controller. Until then `IsBusy` stays as it is.
        if (!_maneuverSlot) {
            _maneuverSlot = std::make_unique<VehicleManeuverSlot>(*this, own.GetController()->GetObject());
        }
        _maneuverSlot->Tick(_bb.TickDelta);
        _bb.Maneuver.IsBusy = _maneuverSlot->IsBusy();
    }
    return NodeStatus::Success;
}

NodeStatus VehicleContext::FollowOrStop() {
    narrowRoads.TakeTurns();
    // A tight pass under way has its own way of following; the usual rules for the lead below are
    // skipped for as long as it lasts.
    if (tightPass.IsUnderWay()) {
        tightPlaces.FollowTightPass();
        return NodeStatus::Success;
    }
    tightPlaces.KeepClearOfTightPasses();
    laneChange.AskForRoomToPass();
    envelope.AnticipateCutIn();
    following.BrakeForStaticInPath();
    const PerceptionHit& lead = _bb.Perception.Snapshot.Forward;
    laneChange.AdoptPassLead(lead);
    following.GuardUnseenGraphPassLead(lead);
    passes.KeepPasserSlot(lead);
    following.FollowRouteLead(lead);
    following.FollowLead(lead);
    return NodeStatus::Success;
}

// Junctions and the manoeuvre slot are reset while the blackboard still holds the old life's
// records, such as `Control.CurrentBox`; after `ResetForSpawn` these are gone. The slot itself is
// kept for the next life.
void VehicleContext::ResetState() {
    junctions.Reset();
    if (_maneuverSlot) {
        _maneuverSlot->ResetForSpawn();
    }
    CruiseCapMS = engine::infinity;
    PassTargetVehicleId = VehicleId::None;
    _bb.ResetForSpawn();
    passes.Reset();
    place.Reset();
    planner.Reset();
    closures.Reset();
    following.Reset();
    narrowRoads.Reset();
    heldUp.Reset();
    laneChange.Reset();
    freePass.Reset();
    tightPlaces.Reset();
}

void VehicleContext::OnHostDisabled() {
    junctions.Leave();
    tightPass.End();
    intent.Withdraw();
}

} // namespace ai_vehicles
