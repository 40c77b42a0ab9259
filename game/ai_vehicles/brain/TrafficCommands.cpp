/*
 * Console commands for watching AI traffic and for meddling with it. Each command takes its words
 * as a list and answers with a text; input it can't use ends in an std::invalid_argument. Places
 * typed as X and Z are mostly moved to the nearest lane by ReadPlace and FindLane first, so that
 * routes, blockers and the choice of a vehicle start from a waypoint. The vehicles come from
 * VehicleRegistry or, for those that are free to be sent, from the VehicleDirector.
 * AddTrafficCommands ties the functions to their names.
 */
#include "game/ai_vehicles/brain/TrafficCommands.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "engine/maths/Flat.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/ai_vehicles/agendas/BusAgenda.h"
#include "game/ai_vehicles/agendas/VehicleDirector.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/TrafficView.h"
#include "game/ai_vehicles/brain/VehicleRegistry.h"
#include "game/ai_vehicles/stops/IAIBusStop.h"
#include "game/traffic/control/TrafficIntersection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointBlocker.h"

#include <map>
#include <stdexcept>

namespace ai_vehicles {

using namespace engine;

namespace {

using Arguments = std::vector<std::string>;

std::string ToggleView(const Arguments&) {
    // The view's presence in the scene is the only state: if there is one, the command removes it,
    // otherwise it creates one.
    if (const Ref<TrafficView> view = Scenes::FindFirst<TrafficView>()) {
        view->GetObject().Destroy();
        return "";
    }
    SceneObject::Create("Traffic View").AddComponent<TrafficView>();
    return Format("{0} vehicles", VehicleRegistry::GetAll().size());
}

std::string CountReasons(const Arguments&) {
    struct Group {
        int count = 0;
        float speed = 0; // km/h, of all together
        std::string Describe() const {
            // At least 1 as the divisor, since the group of all is described even when nobody
            // drives.
            return Format("{0,4} at {1:F0} km/h", count, speed / static_cast<float>(std::max(count, 1)));
        }
    };
    std::map<std::string, Group, std::less<>> groups;
    Group all;
    for (const VehicleRegistry::Brain& brain : VehicleRegistry::GetAll()) {
        // Each vehicle counts twice, in the group of its reason and in the total. Two of them at
        // 10 and 20 m/s add up to 108 km/h, which Describe turns into an average of 54.
        for (Group* group : {&groups[std::string(brain->GetContext()->GetReason())], &all}) {
            ++group->count;
            group->speed += brain->GetSpeed() * 3.6f;
        }
    }
    std::string text = all.Describe();
    for (const auto& [reason, group] : groups) {
        text += "\n" + group.Describe() + "  " + (reason.empty() ? "free" : reason);
    }
    return text;
}

// Nearest first.
std::string ListNear(const Arguments& arguments) {
    if (arguments.size() < 2) {
        throw std::invalid_argument("needs a place: X Z");
    }
    // Unlike most commands this one takes the place as typed, without looking for a lane, so it
    // works far from roads, too.
    const Vector3 place{ReadNumber<float>(arguments, 0), 0, ReadNumber<float>(arguments, 1)};
    const auto reach = ReadNumber<float>(arguments, 2, 40.0f);
    // Sorted by its key, the distance, so that the lines come out in order without a sort of their
    // own.
    std::map<float, std::string> lines;
    for (const VehicleRegistry::Brain& brain : VehicleRegistry::GetAll()) {
        const Vector3 there = brain->GetObject().GetPosition();
        const Vector3 way = brain->GetObject().GetForward();
        // The typed place has a height of 0, so the vehicle's height has to go as well, or those
        // on a hill would seem farther away.
        const float distance = Distance(Flat(there), place);
        if (distance < reach) {
            lines[distance] =
                Format("\n{0} at {1:F1} {2:F1}, heading {3:F0}, {4:F0} km/h: {5}", brain->GetObject().GetName(),
                       there.x, there.z, std::atan2(way.x, way.z) * radiansToDegrees, brain->GetSpeed() * 3.6f,
                       brain->GetContext()->GetReason());
        }
    }
    std::string text = Format("{0} vehicles", lines.size());
    for (const auto& [distance, line] : lines) {
        text += line;
    }
    return text;
}

// The lane nearest to the first two arguments. Further ones are left to the caller, which may read
// them by their index.
traffic::RuntimeWaypoint ReadPlace(const Arguments& arguments) {
    if (arguments.size() < 2) {
        throw std::invalid_argument("needs a place: X Z");
    }
    return FindLane({ReadNumber<float>(arguments, 0), 0, ReadNumber<float>(arguments, 1)});
}

// All waypoints of the shortest way; none when there is none.
std::vector<int> FindWay(Vector3 from, const traffic::RuntimeWaypoint& to, bool mayChangeLanes) {
    std::vector<traffic::RoutePathStep> steps;
    // Here the merge system is used without a check: both callers got `to` from ReadPlace, which
    // throws when there is none.
    traffic::RuntimePathMergeSystem::TryGetInstance()->GetPathQuery()->TryFindPath(
        FindLane(from).globalId, to.globalId, steps, {.includeLaneChanges = mayChangeLanes});
    std::vector<int> waypoints;
    std::ranges::transform(steps, std::back_inserter(waypoints), &traffic::RoutePathStep::globalId);
    return waypoints;
}

// Whoever has nothing to do and the shortest way there drives there, waits, and drives on.
std::string Send(Arguments arguments) {
    // The word is taken out wherever it stands, which is why the arguments come as a copy. The
    // numbers then keep their places: in "X Z back 20" the 20 becomes the third argument, the
    // seconds.
    const bool backsOut = std::erase(arguments, "back") > 0;
    const traffic::RuntimeWaypoint place = ReadPlace(arguments);
    const BusAgenda::Stop stop{.StopWaypoint = place.globalId,
                               .BoardSeconds = ReadNumber<float>(arguments, 2, 10.0f),
                               .ReverseExit = backsOut,
                               .ReverseDistance = 8.0f};
    const auto director = Scenes::FindFirst<VehicleDirector>();
    // A director that is created here stays in the scene, and the next call finds it.
    VehicleDirector& sender =
        director ? *director : SceneObject::Create("Vehicle Director").AddComponent<VehicleDirector>();
    std::vector<VehicleRegistry::Brain> idle;
    sender.CollectEligible({}, idle);
    // The key is the number of waypoints on the way, not metres. Of several vehicles with equally
    // many, emplace keeps the first.
    std::map<std::size_t, VehicleRegistry::Brain> byWay;
    for (const VehicleRegistry::Brain& brain : idle) {
        byWay.emplace(FindWay(brain->GetObject().GetPosition(), place, true).size(), brain);
    }
    // No waypoints means no way, and as the smallest key it would come first. With ways of 0, 12
    // and 30 waypoints, the vehicle with 12 is sent.
    byWay.erase(0);
    const auto agenda = std::make_shared<BusAgenda>(std::vector{stop});
    // The check for an empty map has to come first, as begin() has nothing to point to then.
    if (byWay.empty() || !sender.DispatchTo(agenda, {}, byWay.begin()->second)) {
        return "nobody finds a way there";
    }
    return byWay.begin()->second->GetObject().GetName() + " is on its way";
}

VehicleRegistry::Brain FindNearest(Vector3 place) {
    const auto measure = [&](const VehicleRegistry::Brain& brain) {
        return Distance(brain->GetObject().GetPosition(), place);
    };
    const auto& all = VehicleRegistry::GetAll();
    // An empty list gives end(), which mustn't be dereferenced; hence the exception below.
    const auto nearest = std::ranges::min_element(all, {}, measure);
    if (nearest == all.end()) {
        throw std::invalid_argument("nobody drives here");
    }
    return *nearest;
}

// Takes a copy and changes it relative to the style passed in, except for the overtaking ratio and
// the time until the horn, which are set outright. A stop gap of 2 m becomes 1.2 m.
DrivingStyle Hurry(DrivingStyle style) {
    style.DesiredSpeedRatio *= 1.4f;
    style.OvertakeSpeedRatio = 0.95f;
    style.StopGap *= 0.6f;
    style.HornBlockedTime = 1.0f;
    return style;
}

std::string Tell(const Arguments& arguments) {
    const Vector3 place = ReadPlace(arguments).worldPosition;
    // Exactly three arguments are needed: with more or fewer the word stays empty and ends in the
    // exception below, before the vehicle has been told anything.
    const std::string word = arguments.size() == 3 ? arguments[2] : "";
    const VehicleRegistry::Brain brain = FindNearest(place);
    const Ref<VehicleController> player = VehicleController::GetActive();
    if (word == "hurry") {
        brain->ApplyDrivingStyle(Hurry(brain->CurrentDrivingStyle()));
    } else if (word == "pass" && player) {
        brain->SetPassTarget(player->GetComponent<Body>());
    } else if (word == "usual") {
        // Takes back both other words, as hurry changes only the style and pass only the target.
        brain->RestoreDrivingStyle();
        brain->ClearPassTarget();
    } else {
        throw std::invalid_argument("needs a place and hurry, pass or usual; only a player's bus can be passed");
    }
    return brain->GetObject().GetName() + " has heard it";
}

// Along the very lanes that lead there, whoever stands in the way.
std::string Lead(const Arguments& arguments) {
    const traffic::RuntimeWaypoint from = ReadPlace(arguments);
    // The line above has thrown already if there were fewer than two arguments, so begin() + 2
    // stays within the list. Keep this order. If fewer than two are left for the second place,
    // this call throws in turn.
    const traffic::RuntimeWaypoint to = ReadPlace({arguments.begin() + 2, arguments.end()});
    const VehicleRegistry::Brain brain = FindNearest(from.worldPosition);
    // Without lane changes, so a place that can only be reached by changing lanes gives an empty
    // route.
    const std::vector<int> waypoints = FindWay(brain->GetObject().GetPosition(), to, false);
    return brain->GetObject().GetName() + (brain->SetRoute(waypoints) ? " is on its way" : " finds no way there");
}

// Closes a lane, or opens it again.
std::string Close(const Arguments& arguments) {
    const Vector3 place = ReadPlace(arguments).worldPosition;
    const std::string where = Format(" at {0:F0} {1:F0}", place.x, place.z);
    for (const Ref<traffic::WaypointBlocker>& blocker : Scenes::FindAll<traffic::WaypointBlocker>()) {
        // A barrier is put exactly on the waypoint that ReadPlace finds, so the same command finds
        // it again here and removes it instead of adding a second one.
        if (Distance(blocker->GetObject().GetPosition(), place) < 1) { // the lane beside has one of its own
            blocker->GetObject().Destroy();
            return "open" + where;
        }
    }
    SceneObject& barrier = SceneObject::Create("Closed Lane");
    barrier.SetPosition(place);
    barrier.AddComponent<traffic::WaypointBlocker>();
    return "closed" + where;
}

// Keeps a group of the nearest junction's signals green; without a group they change again.
std::string HoldGreen(const Arguments& arguments) {
    const Vector3 place = ReadPlace(arguments).worldPosition;
    const auto junctions = Scenes::FindAll<traffic::TrafficIntersection>();
    // The distance is measured from the lane's waypoint, not from the place as typed.
    const auto nearest = std::ranges::min_element(junctions, {}, [&](const Ref<traffic::TrafficIntersection>& each) {
        return Distance(each->GetObject().GetPosition(), place);
    });
    if (nearest == junctions.end()) {
        throw std::invalid_argument("there are no signals here");
    }
    traffic::TrafficIntersection& junction = **nearest;
    if (arguments.size() < 3) {
        junction.ClearForcedGreen();
        return Format("its {0} groups take turns again", junction._groups.size());
    }
    junction.SetRoadToGreen(ReadNumber<int>(arguments, 2));
    // Names the group that the junction itself reports as active, not the number that was typed.
    return Format("group {0} of {1} is green", junction.GetActiveGroup(), junction._groups.size());
}

// Nearest to the camera first.
std::string ListStops(const Arguments&) {
    const Ref<Camera> camera = Camera::GetMain();
    // Without a main camera the distances are measured from the origin, so the list still comes
    // out.
    const Vector3 eyes = camera ? camera->GetObject().GetPosition() : Vector3();
    std::map<float, std::string> lines;
    for (const AIBusStopContainer::Stop& stop : AIBusStopContainer::Load()->GetItems()) {
        const Vector3 place = stop->GetBusStandPosition();
        std::vector<StopDetails> berths;
        // Has to run before the line is built, since it fills the berths that are counted there.
        const bool isFree = stop->TryGetStops(berths);
        lines[Distance(place, eyes)] =
            Format("\n{0} at {1:F1} {2:F1}: {3}", ToText(stop->GetStopType()), place.x, place.z,
                   isFree ? Format("{0} free", berths.size()) : std::string("taken"));
    }
    std::string text = Format("{0} stops", lines.size());
    for (const auto& [distance, line] : lines) {
        text += line;
    }
    return text;
}

} // namespace

// Turns any place into the nearest waypoint for vehicles. It throws both when there is no road
// graph and when no waypoint is within reach, so callers can use the result without a check, and a
// command ends there with a message for the user.
traffic::RuntimeWaypoint FindLane(Vector3 place) {
    constexpr float reach = 500.0f; // metres; roads bend
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    int waypoint = noWaypoint;
    // The graph is tested first, as the query on the next line goes through it.
    if (!graph ||
        !graph->GetPathQuery()->TryGetNearestWaypoint(place, reach, waypoint, traffic::WaypointType::Vehicle)) {
        throw std::invalid_argument(Format("there is no road within {0} m of that place", reach));
    }
    return *graph->TryGetWaypoint(waypoint);
}

void AddTrafficCommands() {
    // The help texts name the arguments in the order in which the functions read them by index, so
    // a change to one needs a change to the other.
    Console::Add("traffic.view", "shows or hides what the drivers of AI vehicles think", ToggleView);
    Console::Add("traffic.send",
                 "X Z [SECONDS] [back]: the nearest AI vehicle drives there, waits, and drives on, or first backs out",
                 Send);
    Console::Add("traffic.lead", "X Z X Z: the AI vehicle nearest to one place drives to another, in its own lane",
                 Lead);
    Console::Add("traffic.tell", "X Z hurry|pass|usual: how the nearest AI vehicle is to drive; it may pass the player",
                 Tell);
    Console::Add("traffic.stops", "where buses of other companies may halt", ListStops);
    Console::Add("traffic.close", "X Z: closes the lane there for AI vehicles, or opens it", Close);
    Console::Add("traffic.green", "X Z [GROUP]: keeps these signals of the nearest junction green, or lets them change",
                 HoldGreen);
    Console::Add("traffic.near", "X Z [METRES]: who drives there, and what holds him up", ListNear);
    Console::Add("traffic.count", "how many AI vehicles are held up by what", CountReasons);
}

} // namespace ai_vehicles
