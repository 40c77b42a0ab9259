#pragma once
// VehicleContext: the mind of one AI vehicle. Its brain ticks a behaviour tree whose tasks are methods of this class:
//
//   Perceive            what is around, and what it means
//   the route           a new one, or the next lane step, or the next waypoint: one of them a tick
//   ClosurePass         another way round a closed lane
//   Cruise              where to steer and how fast; empties the wishes of the last tick
//   ClosureSpeed ... RecoveryWatchdog     each adds wishes: slower, stop there, ...
//   TurnSignal, Headlights, HornControl
//   Apply               makes one command of all wishes and hands it to the wheels
//
// To slow down or stop, submit a wish to the blackboard's arbiter with its reason; the lowest speed and the nearest
// stop win. To steer elsewhere, change the blackboard's `Target` and `Next` after Cruise. A task that answers `Failure`
// ends the tick before Apply, and the vehicle goes on as it was told last.
//
// The thinking is done by the parts below. Each knows only those above it, and what they all remember stands in the
// blackboard. Main thread only.

#include "game/ai_vehicles/brain/Closures.h"
#include "game/ai_vehicles/brain/Cruise.h"
#include "game/ai_vehicles/brain/DriverOutput.h"
#include "game/ai_vehicles/brain/Following.h"
#include "game/ai_vehicles/brain/Footprint.h"
#include "game/ai_vehicles/brain/FreePass.h"
#include "game/ai_vehicles/brain/HeldUp.h"
#include "game/ai_vehicles/brain/JunctionRules.h"
#include "game/ai_vehicles/brain/LaneChange.h"
#include "game/ai_vehicles/brain/LanePlace.h"
#include "game/ai_vehicles/brain/Leads.h"
#include "game/ai_vehicles/brain/NarrowRoads.h"
#include "game/ai_vehicles/brain/Orders.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/ai_vehicles/brain/PassGeometry.h"
#include "game/ai_vehicles/brain/Recovery.h"
#include "game/ai_vehicles/brain/RoomBeside.h"
#include "game/ai_vehicles/brain/RoutePlanner.h"
#include "game/ai_vehicles/brain/SafetyEnvelope.h"
#include "game/ai_vehicles/brain/SharedIntent.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/brain/TightPlaces.h"

#include <memory>
#include <string_view>

namespace ai_vehicles {

class VehicleManeuverSlot;

class VehicleContext : public DriverSettings {
    VehicleBlackboard _bb; // before the parts, which keep it at hand

public:
    VehicleContext();
    ~VehicleContext();
    VehicleContext(const VehicleContext&) = delete;
    VehicleContext& operator=(const VehicleContext&) = delete;

    // --- Its parts ---

    OwnVehicle own{*this, _bb};
    OwnRoute route{own};
    Footprint footprint{own, route};
    TightPass tightPass{own, route};
    Leads leads{own, route};
    PassGeometry passes{own, route, leads};
    JunctionRules junctions{own, route, tightPass, leads};
    RoomBeside room{own, route, leads, passes};
    LanePlace place{own, route, passes, room};
    RoutePlanner planner{own, route, footprint, tightPass, junctions};
    Closures closures{own, route, leads, planner};
    Following following{own, route, tightPass, leads, passes, room};
    NarrowRoads narrowRoads{own, route, tightPass, leads, passes};
    HeldUp heldUp{own, leads, passes};
    LaneChange laneChange{own, route, footprint, leads, passes, junctions, room, place, planner, closures, heldUp};
    DriverOutput output{own};
    ai_vehicles::Cruise cruise{own, route, tightPass, leads, passes, planner, closures, laneChange};
    FreePass freePass{own, route, leads, passes, room, narrowRoads, heldUp, laneChange};
    Orders orders{own, route, planner};
    SharedIntent intent{own, route, leads, orders};
    Recovery recovery{own, route, tightPass, leads, passes, planner, heldUp, laneChange, freePass};
    TightPlaces tightPlaces{own, route, tightPass, leads, passes, room, planner, laneChange, recovery};
    SafetyEnvelope envelope{own, route, tightPass, leads, passes};

    VehicleBlackboard& GetBlackboard() { return _bb; }
    const VehicleBlackboard& GetBlackboard() const { return _bb; }
    std::string_view GetReason() const { return _bb.Wishes.Reason; } // why it brakes or stands; empty when it is free

    void ResetState(); // for another life
    void OnHostDisabled();

    // --- The tasks of a tick, in their order ---

    NodeStatus Perceive();
    NodeStatus NeedsRoute() { return planner.NeedsRoute(); }
    NodeStatus AcquireRoute() { return planner.AcquireRoute(); }
    NodeStatus LaneStepDue() { return laneChange.LaneStepDue(); }
    NodeStatus CommitLaneStep() { return laneChange.CommitLaneStep(); }
    NodeStatus ReachedTarget() { return planner.ReachedTarget(); }
    NodeStatus AdvanceOrLoop() { return planner.AdvanceOrLoop(); }
    NodeStatus ClosurePass() { return closures.ClosurePass(); }
    NodeStatus Cruise();
    NodeStatus ClosureSpeed() { return closures.ClosureSpeed(); }
    NodeStatus Maneuvers(); // the longer ones, see VehicleManeuverCatalog
    NodeStatus GiveWayForPlayer() { return laneChange.GiveWayForPlayer(); }
    NodeStatus FollowOrStop();
    NodeStatus YieldPedestrian() { return following.YieldPedestrian(); }
    NodeStatus ObeyTrafficControl() { return junctions.ObeyTrafficControl(); }
    NodeStatus GiveWay() { return junctions.GiveWay(); }
    NodeStatus LetPlayerPassAtLaneEnd() { return following.LetPlayerPassAtLaneEnd(); }
    NodeStatus IntersectionSpace() { return junctions.IntersectionSpace(); }
    NodeStatus AgendaConstraints() { return orders.AgendaConstraints(); }
    NodeStatus RecoveryWatchdog() { return recovery.RecoveryWatchdog(); }
    NodeStatus TurnSignal() { return intent.TurnSignal(); }
    NodeStatus Headlights() { return output.Headlights(); }
    NodeStatus HornControl() { return output.HornControl(); }
    NodeStatus Apply() { return output.Apply(); }

private:
    std::unique_ptr<VehicleManeuverSlot> _maneuverSlot; // made at first use
};

} // namespace ai_vehicles
