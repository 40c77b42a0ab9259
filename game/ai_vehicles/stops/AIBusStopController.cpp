/*
 * Keeps a due time for each known stop and a list of dispatches, the buses now bound for a berth
 * or standing at one. Poll drops dispatches that have gone wrong, gathers the free berths of due
 * stops, picks one with a bus for it and sets that stop's next due time. TrySend turns the pair
 * into an agenda and a dispatch. From then on agenda events, despawns, removed stops and the
 * timeout decide when it ends, and they all go through Release, which detaches the listener and
 * tells the stop as the entry goes.
 */
#include "game/ai_vehicles/stops/AIBusStopController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Random;
using engine::Ref;
using engine::SceneObject;
using engine::Time;
using traffic::noWaypoint;
using traffic::WaypointType;

COMPONENT_CODE(AIBusStopController)

namespace {

constexpr float markerReach = 20.0f; // metres from a berth to its lane
constexpr float busReach = 50.0f;
constexpr int nearbyHops = 4;         // no other bus is worth looking for
constexpr float noticeSeconds = 6.0f; // to get into the kerb lane and halt without haste

// Stops of one street don't all call at once.
float Vary(float seconds) { return seconds * Random::Shared().Range(0.9f, 1.1f); }

// Empty while there is no road graph, so callers test the result before they use it.
Ref<traffic::IPathQueryService> FindRoads() {
    const Ref<traffic::RuntimePathMergeSystem> graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    return graph ? graph->GetPathQuery() : Ref<traffic::IPathQueryService>();
}

} // namespace

void AIBusStopController::WhenEnabled() {
    _stopContainer = AIBusStopContainer::Load();
    _stopContainer->isServed = true;
    // Stops that were there before this component get their due time here; the events below only
    // tell of later changes.
    for (const Stop& stop : _stopContainer->GetItems()) {
        HandleStopAdded(stop);
    }
    _stopContainer->onStopAdded.Add(this, &AIBusStopController::HandleStopAdded);
    _stopContainer->onStopRemoved.Add(this, &AIBusStopController::HandleStopRemoved);
    traffic::TraffciSpawnEvent::OnDeSpawned.Add(this, &AIBusStopController::HandleDespawned);
}

void AIBusStopController::WhenDisabled() {
    _stopContainer->isServed = false;
    _stopContainer->onStopAdded.Remove(this, &AIBusStopController::HandleStopAdded);
    _stopContainer->onStopRemoved.Remove(this, &AIBusStopController::HandleStopRemoved);
    traffic::TraffciSpawnEvent::OnDeSpawned.Remove(this, &AIBusStopController::HandleDespawned);
}

void AIBusStopController::HandleStopAdded(Stop stop) {
    // try_emplace leaves a known stop's due time alone, so enabling the component again doesn't
    // restart its wait. A new stop waits one timeout first: 40 seconds become 36 to 44.
    _dueAt.try_emplace(stop, Time::GetNow() + Vary(stop->GetDispatchTimeout()));
}

void AIBusStopController::HandleStopRemoved(Stop stop) {
    _dueAt.erase(stop);
    // Backwards, because Recall erases the entry and shifts those behind it, which have been
    // looked at already.
    for (std::size_t i = _dispatches.size(); i-- > 0;) {
        if (_dispatches[i].stop.GetId() == stop.GetId()) {
            Recall(i);
        }
    }
}

void AIBusStopController::HandleDespawned(const traffic::ActiveAgent& agent) {
    for (std::size_t i = _dispatches.size(); i-- > 0;) {
        const Brain& bus = _dispatches[i].bus;
        if (!bus || &bus->GetObject() == agent.obj.Get()) {
            // Release and not Recall: the vehicle is going, so there is no agenda left to call
            // off.
            Release(i);
        }
    }
    _servedStops.erase(agent.obj.GetId());
}

void AIBusStopController::HandleAgendaEvent(Brain bus, const AgendaEvent& event) {
    const auto dispatch = std::ranges::find(_dispatches, bus, &Dispatch::bus);
    // Events about a waypoint other than the berth don't concern the dispatch.
    if (dispatch == _dispatches.end() || event.WaypointId != dispatch->berth) {
        return;
    }
    if (event.Kind == AgendaEventKind::DestinationReached) {
        dispatch->hasArrived = true;
    } else if (event.Kind == AgendaEventKind::StopCompleted || event.Kind == AgendaEventKind::RouteFailed) {
        // A bus that has halted leaves the due time set by Poll as it is. One that gave up before
        // brings the next try forward to _failedDispatchRetry from now.
        if (!dispatch->hasArrived) { // another one may come
            _dueAt[dispatch->stop] = Time::GetNow() + _failedDispatchRetry;
        }
        Release(static_cast<std::size_t>(dispatch - _dispatches.begin()));
    }
}

// --- Berths ---

int AIBusStopController::TryResolveBerthWaypoint(const Ref<SceneObject>& stopPoint) {
    const Ref<traffic::IPathQueryService> roads = FindRoads();
    int waypoint = noWaypoint;
    const bool isFound =
        roads && stopPoint &&
        roads->TryGetNearestWaypoint(stopPoint->GetPosition(), markerReach, waypoint, WaypointType::Vehicle);
    return isFound ? waypoint : noWaypoint;
}

bool AIBusStopController::IsBerthTaken(int berth) const {
    return std::ranges::count(_dispatches, berth, &Dispatch::berth) > 0;
}

int AIBusStopController::CountBuses(const Stop& stop) const {
    return static_cast<int>(std::ranges::count(_dispatches, stop, &Dispatch::stop));
}

// --- Sending buses ---

void AIBusStopController::Poll(IVehicleDispatcher& dispatcher) {
    // Stands before the enabled check and the poll timer, so that running dispatches are still
    // watched while no new ones are made.
    ReleaseOverdue();
    if (!IsActiveAndEnabled() || Time::GetNow() < _nextPoll) {
        return;
    }
    _nextPoll = Time::GetNow() + _pollTimer;
    std::vector<Offer> offers;
    for (const auto& [stop, dueAt] : _dueAt) {
        if (stop && dueAt <= Time::GetNow()) {
            CollectOffers(stop, offers);
        }
    }
    if (offers.empty()) {
        return;
    }
    // The list is built anew each time, so the index is only a rough turn among the offers. With
    // three offers it goes 0, 1, 2, and then 3 is out of range and starts at 0 again.
    _roundRobin = _roundRobin < offers.size() ? _roundRobin : 0;
    const Offer& offer = offers[_roundRobin++];
    // One offer is tried per poll. After a failure the stop is due again in 4.5 to 5.5 seconds
    // with the default retry, and other stops get their turn meanwhile.
    const float pause = TrySend(dispatcher, offer, ChooseBus(dispatcher, offer)) ? offer.stop->GetDispatchTimeout()
                                                                                 : _failedDispatchRetry;
    _dueAt[offer.stop] = Time::GetNow() + Vary(pause);
}

void AIBusStopController::CollectOffers(const Stop& stop, std::vector<Offer>& offers) const {
    std::vector<StopDetails> berths;
    if (!stop->TryGetStops(berths)) {
        return;
    }
    for (const StopDetails& berth : berths) {
        const int halt = TryResolveBerthWaypoint(berth.stopPoint);
        const int resume = TryResolveBerthWaypoint(berth.resumePoint);
        // Both ends must lie on a road, or the bus would have no place to halt or none to rejoin
        // the traffic. A berth is known by its halt waypoint, so two markers that resolve to the
        // same one can't both be in use.
        if (halt != noWaypoint && resume != noWaypoint && !IsBerthTaken(halt)) {
            offers.push_back(
                {stop, {halt, Vary(berth.boardSeconds), berth.reverseExit, berth.reverseDistance, resume}});
        }
    }
}

bool AIBusStopController::TrySend(IVehicleDispatcher& dispatcher, const Offer& offer, const Brain& bus) {
    const auto agenda = std::make_shared<BusAgenda>(std::vector{offer.berth});
    // The bus may be empty, as ChooseBus returns that when none fits; it is dereferenced only once
    // DispatchTo has accepted it. The status is checked as well because the listener is added
    // afterwards and would miss an agenda that ended at once.
    if (!dispatcher.DispatchTo(agenda, engine::Resources::Load<AgendaConfig>("Traffic/BusAgenda"), bus) ||
        agenda->GetStatus() != AgendaStatus::Running) {
        return false;
    }
    SceneObject& object = bus->GetObject();
    const engine::Token listener = bus->GetContext()->planner.AgendaEventRaised.Add(
        this, [this, bus](const AgendaEvent& event) { HandleAgendaEvent(bus, event); });
    _dispatches.push_back({.bus = bus,
                           .stop = offer.stop,
                           .berth = offer.berth.StopWaypoint,
                           .sentAt = Time::GetNow(),
                           .agenda = agenda,
                           .listener = listener});
    // Noted on sending, not on arrival: a bus that fails on the way isn't sent to this stop again
    // either, until it despawns.
    _servedStops[object.GetId()].insert(offer.stop.GetId());
    offer.stop->OnAIBusAssigned(object);
    return true;
}

// He would have to wait behind it: at a shelter buses halt in the lane.
bool AIBusStopController::IsBeforePlayer(const Brain& bus, const Stop& stop) const {
    constexpr float reach = 60.0f, besideLane = 2.5f; // metres
    const auto spawner = GetComponent<traffic::TrafficSpawnSystem>();
    const Ref<SceneObject> player = spawner ? spawner->GetPlayer() : nullptr;
    if (!player || stop->GetStopType() != AIBusStopType::Intermediate) {
        return false;
    }
    // The player's place as seen from the bus: negative z is behind it, x is to the side. At x 1
    // and z -30 he is right behind it; at x 4 he is in another lane and doesn't count.
    const engine::Vector3 place = bus->GetObject().InverseTransformPoint(player->GetPosition());
    return place.z < 0.0f && place.z > -reach && std::abs(place.x) < besideLane;
}

AIBusStopController::Brain AIBusStopController::ChooseBus(const IVehicleDispatcher& dispatcher,
                                                          const Offer& offer) const {
    const engine::Vector3 stand = offer.stop->GetBusStandPosition();
    std::vector<Brain> buses;
    dispatcher.CollectEligible({offer.stop->GetEligibleAgents(), stand, offer.stop->GetMaxBusSearchDistance()}, buses);
    // Left out are buses that have a dispatch already, those that were sent to this stop before,
    // and those the player would be held up by.
    std::erase_if(buses, [&](const Brain& bus) {
        const auto served = _servedStops.find(bus->GetObject().GetId());
        return std::ranges::count(_dispatches, bus, &Dispatch::bus) > 0 ||
               (served != _servedStops.end() && served->second.contains(offer.stop.GetId())) ||
               IsBeforePlayer(bus, offer.stop);
    });
    const auto getDistance = [stand](const Brain& bus) { return Distance(bus->GetObject().GetPosition(), stand); };
    std::ranges::sort(buses, {}, getDistance);

    // The straight line is never longer than the way, so buses beyond this reach, 580 metres by
    // default, needn't be looked at. Sorting by distance lets the loop end at the first of them.
    const float reach = _averageHopLength * static_cast<float>(_maxDispatchHops);
    const std::size_t count = std::min(buses.size(), static_cast<std::size_t>(std::max(_maxCandidatesScored, 0)));
    Brain best;
    // One more than allowed, which is also what CountHops returns without a way, so such a bus
    // can't win.
    int fewest = _maxDispatchHops + 1;
    for (std::size_t i = 0; i < count && getDistance(buses[i]) <= reach && fewest >= nearbyHops; ++i) {
        const int hops = CountHops(buses[i], offer.berth.StopWaypoint);
        const float needed = noticeSeconds * buses[i]->GetSpeed();
        // The way must leave time to slow down. At 10 metres per second 60 metres are needed: 10
        // hops are 58 and too short, 11 are 63.8 and will do.
        if (hops < fewest && _averageHopLength * static_cast<float>(hops) >= needed) {
            fewest = hops;
            best = buses[i];
        }
    }
    return best;
}

int AIBusStopController::CountHops(const Brain& bus, int berth) const {
    const Ref<traffic::IPathQueryService> roads = FindRoads();
    const float reach = _averageHopLength * static_cast<float>(_maxDispatchHops);
    int start = noWaypoint;
    std::vector<traffic::RoutePathStep> way;
    if (!roads ||
        !roads->TryGetNearestWaypoint(bus->GetObject().GetPosition(), busReach, start, WaypointType::Vehicle) ||
        !roads->TryFindPath(start, berth, way, {.includeLaneChanges = true, .blockedTags = 0, .maxCost = reach})) {
        return _maxDispatchHops + 1;
    }
    // A bus already at the berth's waypoint has no hops to go, whatever steps the path holds.
    return start == berth ? 0 : static_cast<int>(way.size());
}

// --- Letting them go ---

void AIBusStopController::ReleaseOverdue() {
    for (std::size_t i = _dispatches.size(); i-- > 0;) {
        const Dispatch& dispatch = _dispatches[i];
        // Counts from the sending and only until arrival, so boarding may take longer. A limit of
        // zero or less turns it off.
        const bool isOverdue =
            !dispatch.hasArrived && _maxAssignedSeconds > 0 && Time::GetNow() - dispatch.sentAt > _maxAssignedSeconds;
        const bool isInHisWay =
            dispatch.bus && !dispatch.hasArrived && IsBeforePlayer(dispatch.bus, dispatch.stop); // he has caught up
        if (!dispatch.bus || isOverdue || isInHisWay || !dispatch.bus->IsScripted()) {
            Recall(i);
        }
    }
}

void AIBusStopController::Recall(std::size_t index) {
    // A copy, since Release erases the entry. Releasing first also detaches the listener, so
    // calling off the agenda can't come back through HandleAgendaEvent as a failure.
    const Dispatch dispatch = _dispatches[index];
    Release(index);
    if (dispatch.bus && dispatch.agenda->GetStatus() == AgendaStatus::Running) {
        dispatch.bus->AssignAgenda(nullptr);
    }
}

void AIBusStopController::Release(std::size_t index) {
    const Dispatch dispatch = _dispatches[index];
    // The entry goes before the stop is told, so that the berth already counts as free in
    // OnAIBusRemoved.
    _dispatches.erase(_dispatches.begin() + static_cast<std::ptrdiff_t>(index));
    if (dispatch.bus) {
        dispatch.bus->GetContext()->planner.AgendaEventRaised.Remove(dispatch.listener);
        if (dispatch.stop) {
            dispatch.stop->OnAIBusRemoved(dispatch.bus->GetObject());
        }
    }
}

} // namespace ai_vehicles
