#include "game/devtools/route/PlaceVisit.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "engine/physics/Body.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/facilities/events/RoadEventPoint.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/world/routes/TileWay.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;

namespace devtools {

namespace {

struct Place {
    Vector3 position; // of a bus that halts there
    Quaternion rotation;
};

// That of the ride, or of a test drive.
SceneObject& GetBus() {
    const Ref<VehicleController> bus = VehicleController::GetActive();
    if (!bus) {
        throw std::invalid_argument("There is no bus to drive.");
    }
    return bus->GetObject();
}

// Where its box is: pumps serve between two bays, and the scale lies under the front one.
Place GetPlace(const world::PlannedForecourt& court) {
    const world::PlannedBay& rear = court.bays.at(0);
    switch (court.kind) {
    case world::ForecourtKind::FuelStation:
        return {(rear.position + court.bays.at(1).position) * 0.5f, rear.rotation};
    case world::ForecourtKind::Weighbridge:
        return {court.bays.at(1).position, court.bays.at(1).rotation};
    default:
        return {rear.position, rear.rotation};
    }
}

// So many metres before them.
std::vector<Place> ListPlaces(const world::TilePlan& plan, std::string_view kind, float before) {
    std::vector<Place> places;
    for (const world::PlannedForecourt& court : plan.forecourts) {
        if (ToText(court.kind) == kind) {
            places.push_back(GetPlace(court));
        }
        if (court.kind == world::ForecourtKind::FuelStation && (kind == "Wash" || kind == "Workshop")) {
            const world::PlannedBay& bay = kind == "Wash" ? court.washBay : court.repairBay;
            places.push_back({bay.position, bay.rotation});
        }
    }
    if (kind == "Toll") {
        for (const world::PlannedToll& toll : plan.tolls) {
            const world::PlannedTollLane& lane = toll.lanes.front();
            places.push_back({lane.stopPoint - lane.forward * 6.0f, Quaternion::LookRotation(lane.forward)});
        }
    }
    if (kind == "Shelter") {
        for (const world::PlannedShelter& shelter : plan.shelters) {
            places.push_back({shelter.position, shelter.rotation});
        }
    }
    if (kind == "Zebra") {
        for (const world::PlannedZebra& zebra : plan.zebras) {
            const Vector3 across = (zebra.to - zebra.from).Normalized();
            const Vector3 way = Cross(across, Vector3::Up());
            places.push_back({Lerp(zebra.from, zebra.to, 0.25f) - way * 16.0f, Quaternion::LookRotation(way)});
        }
    }
    for (Place& place : places) {
        place.position -= place.rotation * Vector3{0, 0, before};
    }
    if (kind == "Sight") { // that far along the road, which may bend
        for (const world::PlannedView& view : plan.views) {
            const float distance = std::max(0.0f, plan.GetRoad(0).curve.Find(view.sight).distance - before);
            places.push_back(
                {plan.Beside(0, distance, -plan.GetRoad(0).GetLane(distance, 1)), plan.LookAlong(0, distance, 1)});
        }
    }
    return places;
}

void Put(Vector3 position, Quaternion rotation, bool isHeld) {
    Body& body = *GetBus().GetComponent<Body>();
    body.SetKinematic(isHeld);
    body.Teleport(position, rotation);
    body.SetVelocity({});
    if (const Ref<gameflow::GameManager> ride = gameflow::GameManager::GetInstance()) {
        ride->checkPoints->OnPlayerRepositioned.Raise();
    }
}

bool IsOnTile(Vector3 place, const SceneObject& tile) {
    const Vector3 away = place - tile.GetPosition();
    return std::max(std::abs(away.x), std::abs(away.z)) <= world::tileReach;
}

// By which the ride crosses the tile below a place, or the first of two that meet there; empty until that has come.
gameflow::BusWay GetWayOfRide(const gameflow::GameManager& ride, Vector3 place) {
    for (const auto& [box, info] : ride.route->_routeGenTerrainLoader->GetBoundsAndTerrainInfos()) {
        const Ref<SceneObject> tile = info->sceneRootTransform;
        if (!tile || !IsOnTile(place, *tile)) {
            continue;
        }
        const world::LaneNet& lanes = tile->GetComponent<world::PlannedTile>()->plan->lanes;
        const world::TileWay through = world::TileWay::Find(*info);
        gameflow::BusWay way;
        way.length = through.length;
        for (const int waypoint : through.waypoints) {
            way.places.push_back(tile->TransformPoint(lanes.At(waypoint).position));
        }
        return way;
    }
    return {};
}

// The kerb lane of the first road, on a tile that lies by itself.
gameflow::BusWay GetFirstRoad(Vector3 place) {
    constexpr float step = 2.0f; // metres
    gameflow::BusWay way;
    for (const Ref<world::PlannedTile>& tile : Scenes::FindAll<world::PlannedTile>()) {
        if (tile->plan->roads.empty() || !IsOnTile(place, tile->GetObject())) {
            continue;
        }
        const world::PlannedRoad& road = tile->plan->GetRoad(0);
        way.length = road.curve.GetLength();
        for (float along = 0.0f; along <= way.length; along += step) {
            way.places.push_back(
                tile->GetObject().TransformPoint(tile->plan->Beside(0, along, -road.GetLane(along, 1))));
        }
        break;
    }
    return way;
}

// Onto the tile below it, and it looks where the way leads; or so far beside that, and turned by so many degrees, both
// to the right. False when there is none.
bool TryPutOntoWay(float metres, float aside = 0.0f, float turned = 0.0f) {
    constexpr float around = 2.0f; // metres
    const Vector3 here = GetBus().GetPosition();
    const Ref<gameflow::GameManager> ride = gameflow::GameManager::GetInstance();
    const gameflow::BusWay way = ride ? GetWayOfRide(*ride, here) : GetFirstRoad(here);
    if (way.places.empty()) {
        return false;
    }
    const float along = std::min(metres, way.length - 2.0f * around);
    const auto lane = Quaternion::LookRotation(way.GetPlace(along + around) - way.GetPlace(along - around));
    Put(way.GetPlace(along) + lane * Vector3{aside, 0.3f, 0}, lane * Quaternion::Euler(0, turned, 0), false);
    return true;
}

std::string VisitWay(const std::vector<std::string>& words) {
    if (!TryPutOntoWay(ReadNumber<float>(words, 1), ReadNumber<float>(words, 2, 0.0f),
                       ReadNumber<float>(words, 3, 0.0f))) {
        throw std::invalid_argument("There is no road below the bus.");
    }
    return "";
}

// From tile to tile, as only the one after that of the bus is ever on its way. Over each it is held until it has come.
Task<> GoToTile(Ref<Body> bus, int number) {
    constexpr float above = 60.0f; // metres
    constexpr float intoTile = 60.0f;
    const auto& ride = *gameflow::GameManager::GetInstance();
    for (int tile = ride.checkPoints->GetTerrainIDIndex(); bus && tile != number;) {
        tile += tile < number ? 1 : -1;
        const auto& tiles = ride.route->_routeGenTerrainLoader->GetBoundsAndTerrainInfos();
        const Vector3 middle = tiles.at(static_cast<std::size_t>(tile)).additiveSceneBounds->GetObject().GetPosition();
        Put(middle + Vector3{0, above, 0}, Quaternion::Identity(), true);
        co_await Until([bus] { return !bus || !bus->IsKinematic() || TryPutOntoWay(intoTile); });
        co_await Until([bus, tile] {
            return !bus || gameflow::GameManager::GetInstance()->checkPoints->GetTerrainIDIndex() == tile;
        });
    }
}

std::string VisitTile(int number) {
    const Ref<gameflow::GameManager> ride = gameflow::GameManager::GetInstance();
    if (!ride) {
        throw std::invalid_argument("There is no ride.");
    }
    const auto& tiles = ride->route->_routeGenTerrainLoader->GetBoundsAndTerrainInfos();
    if (number < 0 || number >= static_cast<int>(tiles.size())) {
        throw std::invalid_argument(Format("The route has {0} tiles, from 0 on.", tiles.size()));
    }
    GoToTile(GetBus().GetComponent<Body>(), number);
    return "";
}

std::string Visit(const std::vector<std::string>& words) {
    if (words.empty()) {
        throw std::invalid_argument("needs a kind of place.");
    }
    SceneObject& bus = GetBus();
    if (words[0] == "Tile" && words.size() == 2) {
        return VisitTile(ReadNumber<int>(words, 1));
    }
    if (words[0] == "Way" && words.size() > 1) {
        return VisitWay(words);
    }
    const auto before = ReadNumber<float>(words, 1, 0.0f);
    std::vector<Place> places;
    for (const Ref<world::PlannedTile>& tile : Scenes::FindAll<world::PlannedTile>()) {
        for (const Place& place : ListPlaces(*tile->plan, words[0], before)) {
            places.push_back(
                {tile->GetObject().TransformPoint(place.position), tile->GetObject().GetRotation() * place.rotation});
        }
    }
    const auto events = Scenes::FindAll<facilities::RoadEventLayout>();
    if (words[0] == "Event" && !events.empty()) { // the newest
        const Ref<SceneObject> gate = events.back()->GetObject().FindChild("Gate2");
        places.push_back({gate->GetPosition() - gate->GetRotation() * Vector3{0, 0, before}, gate->GetRotation()});
    }
    if (places.empty()) {
        throw std::invalid_argument("No such place lies near the bus.");
    }
    const Place& nearest = *std::ranges::min_element(
        places, {}, [&](const Place& place) { return Distance(place.position, bus.GetPosition()); });
    const Vector3 aside{ReadNumber<float>(words, 2, 0.0f), 0, 0};
    Put(nearest.position + nearest.rotation * aside,
        nearest.rotation * Quaternion::Euler(0, ReadNumber<float>(words, 3, 0.0f), 0), false);
    return Format("{0} at {1:F0} {2:F0} {3:F0}", words[0], nearest.position.x, nearest.position.y, nearest.position.z);
}

std::string Look(const std::vector<std::string>& words) {
    if (words.size() != 6) {
        throw std::invalid_argument("needs two places seen from the bus: X Y Z X Y Z");
    }
    std::string command = "camera.place";
    for (std::size_t first = 0; first < 6; first += 3) {
        const auto read = [&](std::size_t i) { return ReadNumber<float>(words, first + i); };
        const Vector3 place = GetBus().TransformPoint({read(0), read(1), read(2)});
        command += Format(" {0:F2} {1:F2} {2:F2}", place.x, place.y, place.z);
    }
    std::string output;
    Console::Run(command, output);
    return output;
}

} // namespace

void AddPlaceVisitCommands() {
    Console::Add(
        "ride.visit",
        "KIND [METRES]: puts the bus to the nearest FuelStation, Wash, Workshop, RestStop, Weighbridge, "
        "BusStand, Toll, Shelter, Zebra, Sight, newest Event, or so far before it; \"Tile 1\" puts it onto the "
        "route's second tile, \"Way 400\" so far along the road there, and \"Way 400 -3 20\" 3 m to its left and "
        "turned to the right, as \"Wash 0 -3 20\" does",
        Visit);
    Console::Add("ride.look", "X Y Z X Y Z: looks from one place beside the bus to another", Look);
}

} // namespace devtools
