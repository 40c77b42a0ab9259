#include "game/people/boarding/BusInterior.h"

#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/BusWays.h"
#include "game/people/boarding/SittingRow.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/vehicle/PlayerBus.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

namespace people {

using engine::SceneObject;
using engine::Vector3;

namespace {

constexpr float pavement = 0.165f; // as it usually is, above the road

float GetMiddle(const world::BusDoorway& door) { return (door.back + door.front) * 0.5f; }

// Never on the steps: in a high bus they reach farther in.
std::vector<Mark> MakeWayIn(const world::BusMeasures& bus) {
    const world::BusDoorway& door = bus.doorways.front();
    const float middle = GetMiddle(door);
    const float inner = door.stairs.back().x + 0.30f;
    std::vector<Mark> way{{{-1.98f, 0, middle}, 90, 0.46f}, {{-1.70f, 0, middle}, 90, 0.46f}};
    for (const Vector3& tread : door.stairs) {
        const bool isFirst = &tread == &door.stairs.front();
        way.push_back(
            {tread - Vector3{isFirst ? 0.12f : 0.045f, 0, 0}, isFirst ? 90.0f : 94.0f, isFirst ? 0.62f : 0.53f});
    }
    way.push_back({{std::max(-0.50f, inner), bus.floor, middle - 0.10f}, 112, 0.54f});
    way.push_back({{std::max(-0.22f, inner), bus.floor, middle - 0.48f}, 152, 0.48f});
    way.push_back({{-0.07f, bus.floor, middle - 0.98f}, 176, 0.48f});
    return way;
}

std::vector<Mark> MakeWayOut(const world::BusMeasures& bus) {
    const world::BusDoorway& door = bus.doorways.front();
    const float middle = GetMiddle(door);
    const float inner = door.stairs.back().x + 0.33f;
    std::vector<Mark> way{{{-0.07f, bus.floor, middle - 1.0f}, 0, 0.48f},
                          {{std::max(-0.18f, inner), bus.floor, middle - 0.48f}, -35, 0.50f},
                          {{std::max(-0.47f, inner), bus.floor, middle - 0.10f}, -78, 0.50f}};
    for (auto tread = door.stairs.rbegin(); tread != door.stairs.rend(); ++tread) {
        way.push_back({*tread + Vector3{0.03f, 0, 0}, -90, 0.56f});
    }
    way.push_back({{-1.64f, 0, middle + 0.03f}, -90, 0.68f});
    return way;
}

DestinationPoint& AddPoint(SceneObject& parent, std::string name, Vector3 place, float radius) {
    SceneObject& object = parent.AddChild(std::move(name));
    object.SetLocalPosition(place);
    auto& point = object.AddComponent<DestinationPoint>();
    point.SetRadius(radius);
    return point;
}

void AddDoor(SceneObject& bus, const world::BusMeasures& measures) {
    const float doorMiddle = GetMiddle(measures.doorways.front());
    SceneObject& doorway = bus.AddChild("Doorway");
    auto& door = doorway.AddComponent<BusDoor>();
    door._minStairGap = 0.62f;
    door._queueCheckPoint = &AddPoint(doorway, "Check Point", {-4.6f, pavement, doorMiddle}, 2.2f);
    door._queuePoints = {&AddPoint(doorway, "Front Spot", {-2.35f, pavement, doorMiddle}, 0.95f)};
    int number = 0;
    for (const Mark& mark : MakeWayIn(measures)) {
        if (mark.place.y > 0 && number < 3) {
            door._stairPoints.emplace_back(&AddPoint(doorway, "Step " + std::to_string(++number), mark.place, 0.2f));
        }
    }
}

// One row on each side of the aisle, and of berths one on each deck; windows are taken first.
void AddSeats(SceneObject& bus, float floor, std::vector<Vector3> seats, bool areBerths) {
    std::map<std::tuple<int, int, bool>, SittingRow*> rows; // by centimetres along the bus and above the road, and side
    std::ranges::stable_sort(seats, std::greater<>(), [](Vector3 seat) { return std::fabs(seat.x); });
    for (const Vector3 seat : seats) {
        const bool isRight = seat.x > 0;
        const auto height = areBerths ? static_cast<int>(std::lround(seat.y * 100)) : 0; // seats may stand on a wheel
        SittingRow*& row = rows[{static_cast<int>(std::lround(seat.z * 100)), height, isRight}];
        if (!row) {
            SceneObject& object = bus.AddChild("Row " + std::to_string(rows.size()));
            object.SetLocalPosition({isRight ? 0.28f : -0.28f, floor, areBerths ? seat.z : seat.z + seatDepth});
            row = &object.AddComponent<SittingRow>();
            row->isSleeper = areBerths;
        }
        SceneObject& point = row->GetObject().AddChild("Seat " + std::to_string(row->GetSeatCount() + 1));
        const Vector3 place = areBerths ? seat : seat - Vector3{0, seatHeight, 0};
        point.SetLocalPosition(place - row->GetObject().GetLocalPosition());
        row->_seatPoints.push_back({&point, true});
    }
}

// Beside the flaps on both sides, where whoever opens them sees it.
void AddLuggageHold(SceneObject& bus, const world::BusMeasures& measures) {
    const world::BusStretch stretch = world::GetLuggageHold(measures);
    constexpr float spacing = 0.55f;
    const int count = static_cast<int>((stretch.front - stretch.back) / spacing);
    if (count <= 0) {
        return;
    }
    SceneObject& object = bus.AddChild("Luggage Hold");
    auto& hold = object.AddComponent<LuggageContainer>();
    hold._point = &AddPoint(object, "Place", {-1.9f, pavement, (stretch.back + stretch.front) * 0.5f}, hold._radius);
    for (int i = 0; i < 2 * count; ++i) {
        const float side = i < count ? -1.0f : 1.0f;
        const float z = stretch.back + spacing * (static_cast<float>(i % count) + 0.5f);
        hold._luggages.emplace_back(&AddStowedBag(object, i, {side * 0.86f, world::holdFloor, z}));
    }
}

void AddInterior(SceneObject& bus, const world::BusMeasures& measures, const std::vector<Vector3>& seats,
                 bool areBerths) {
    auto& ways = bus.AddComponent<BusWays>();
    ways.wayIn = MakeWayIn(measures);
    ways.wayOut = MakeWayOut(measures);
    ways.leadsToBerths = areBerths;
    AddDoor(bus, measures);
    AddSeats(bus, measures.floor, seats, areBerths);
}

} // namespace

void AddBusInterior(SceneObject& bus, const world::BusMeasures& measures, const std::vector<Vector3>& seats) {
    AddInterior(bus, measures, seats, false);
}

void AddBusInterior(SceneObject& bus, const world::BusModel& model) {
    AddInterior(bus, model.measures, model.seats, model.design.hasBerths);
    AddLuggageHold(bus, model.measures);
}

void FitPlayerBuses() {
    [[maybe_unused]] static const engine::Token once =
        vehicle::OnPlayerBusMade.Add([](const world::Bus& bus) { AddBusInterior(*bus.root, *bus.model); });
}

} // namespace people
