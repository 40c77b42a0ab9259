#include "game/ai_vehicles/brain/TrafficCommands.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "engine/maths/Flat.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/agendas/BusAgenda.h"
#include "game/ai_vehicles/agendas/VehicleDirector.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/TrafficView.h"
#include "game/ai_vehicles/brain/VehicleRegistry.h"
#include "game/ai_vehicles/stops/IAIBusStop.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointBlocker.h"

#include <map>
#include <stdexcept>

namespace ai_vehicles {

using namespace engine;

namespace {

using Arguments = std::vector<std::string>;

std::string ToggleView(const Arguments&) {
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
            return Format("{0,4} at {1:F0} km/h", count, speed / static_cast<float>(std::max(count, 1)));
        }
    };
    std::map<std::string, Group, std::less<>> groups;
    Group all;
    for (const VehicleRegistry::Brain& brain : VehicleRegistry::GetAll()) {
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
    const Vector3 place{ReadNumber<float>(arguments, 0), 0, ReadNumber<float>(arguments, 1)};
    const auto reach = ReadNumber<float>(arguments, 2, 40.0f);
    std::map<float, std::string> lines;
    for (const VehicleRegistry::Brain& brain : VehicleRegistry::GetAll()) {
        const Vector3 there = brain->GetObject().GetPosition();
        const Vector3 way = brain->GetObject().GetForward();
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

traffic::RuntimeWaypoint ReadPlace(const Arguments& arguments) {
    if (arguments.size() < 2) {
        throw std::invalid_argument("needs a place: X Z");
    }
    return FindLane({ReadNumber<float>(arguments, 0), 0, ReadNumber<float>(arguments, 1)});
}

// The nearest vehicle that has nothing to do drives there, waits, and drives on.
std::string Send(const Arguments& arguments) {
    const traffic::RuntimeWaypoint place = ReadPlace(arguments);
    const auto seconds = ReadNumber<float>(arguments, 2, 10.0f);
    const auto director = Scenes::FindFirst<VehicleDirector>();
    VehicleDirector& sender =
        director ? *director : SceneObject::Create("Vehicle Director").AddComponent<VehicleDirector>();
    const auto agenda = std::make_shared<BusAgenda>(
        std::vector<BusAgenda::Stop>{{.StopWaypoint = place.globalId, .BoardSeconds = seconds}});
    const VehicleRegistry::Brain sent = sender.TryDispatch(agenda, {}, {.Near = place.worldPosition});
    return sent ? sent->GetObject().GetName() + " is on its way" : "everybody is busy";
}

// Closes a lane, or opens it again.
std::string Close(const Arguments& arguments) {
    const Vector3 place = ReadPlace(arguments).worldPosition;
    const std::string where = Format(" at {0:F0} {1:F0}", place.x, place.z);
    for (const Ref<traffic::WaypointBlocker>& blocker : Scenes::FindAll<traffic::WaypointBlocker>()) {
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

// Nearest to the camera first.
std::string ListStops(const Arguments&) {
    const Ref<Camera> camera = Camera::GetMain();
    const Vector3 eyes = camera ? camera->GetObject().GetPosition() : Vector3();
    std::map<float, std::string> lines;
    for (const AIBusStopContainer::Stop& stop : AIBusStopContainer::Load()->GetItems()) {
        const Vector3 place = stop->GetBusStandPosition();
        std::vector<StopDetails> berths;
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

traffic::RuntimeWaypoint FindLane(Vector3 place) {
    constexpr float reach = 500.0f; // metres; roads bend
    const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    int waypoint = noWaypoint;
    if (!graph ||
        !graph->GetPathQuery()->TryGetNearestWaypoint(place, reach, waypoint, traffic::WaypointType::Vehicle)) {
        throw std::invalid_argument(Format("there is no road within {0} m of that place", reach));
    }
    return *graph->TryGetWaypoint(waypoint);
}

void AddTrafficCommands() {
    Console::Add("traffic.view", "shows or hides what the drivers of AI vehicles think", ToggleView);
    Console::Add("traffic.send", "X Z [SECONDS]: the nearest AI vehicle drives there, waits, and drives on", Send);
    Console::Add("traffic.stops", "where buses of other companies may halt", ListStops);
    Console::Add("traffic.close", "X Z: closes the lane there for AI vehicles, or opens it", Close);
    Console::Add("traffic.near", "X Z [METRES]: who drives there, and what holds him up", ListNear);
    Console::Add("traffic.count", "how many AI vehicles are held up by what", CountReasons);
}

} // namespace ai_vehicles
