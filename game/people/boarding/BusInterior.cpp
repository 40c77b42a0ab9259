#include "game/people/boarding/BusInterior.h"

#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/BusWays.h"
#include "game/people/boarding/SittingRow.h"

#include <cmath>
#include <map>

namespace people {

using engine::SceneObject;
using engine::Vector3;
using world::BusModel;

namespace {

constexpr float firstStep = 0.49f, secondStep = 0.69f, cabin = BusModel::floor; // metres above the road
constexpr float doorMiddle = 4.88f;                                             // along the bus
constexpr float pavement = 0.165f;                                              // as it usually is

const std::vector<Mark> wayIn = {
    {{-1.98f, 0, doorMiddle}, 90, 0.46f},          {{-1.70f, 0, doorMiddle}, 90, 0.46f},
    {{-1.125f, firstStep, doorMiddle}, 90, 0.66f}, {{-0.845f, secondStep, doorMiddle}, 94, 0.56f},
    {{-0.50f, cabin, 4.80f}, 112, 0.54f},          {{-0.22f, cabin, 4.42f}, 152, 0.48f},
    {{-0.07f, cabin, 3.92f}, 176, 0.48f}};

const std::vector<Mark> wayOut = {{{-0.07f, cabin, 3.90f}, 0, 0.48f},
                                  {{-0.18f, cabin, 4.42f}, -35, 0.50f},
                                  {{-0.47f, cabin, 4.80f}, -78, 0.50f},
                                  {{-0.76f, secondStep, doorMiddle}, -90, 0.56f},
                                  {{-1.03f, firstStep, doorMiddle}, -90, 0.56f},
                                  {{-1.64f, 0, doorMiddle + 0.03f}, -90, 0.68f}};

DestinationPoint& AddPoint(SceneObject& parent, std::string name, Vector3 place, float radius) {
    SceneObject& object = parent.AddChild(std::move(name));
    object.SetLocalPosition(place);
    auto& point = object.AddComponent<DestinationPoint>();
    point.SetRadius(radius);
    return point;
}

void AddDoor(SceneObject& bus) {
    SceneObject& doorway = bus.AddChild("Doorway");
    auto& door = doorway.AddComponent<BusDoor>();
    door._minStairGap = 0.62f;
    door._queueCheckPoint = &AddPoint(doorway, "Check Point", {-4.6f, pavement, doorMiddle}, 2.2f);
    door._queuePoints = {&AddPoint(doorway, "Front Spot", {-2.35f, pavement, doorMiddle}, 0.75f)};
    int number = 0;
    for (const Mark& mark : wayIn) {
        if (mark.place.y > 0 && number < 3) {
            door._stairPoints.emplace_back(&AddPoint(doorway, "Step " + std::to_string(++number), mark.place, 0.2f));
        }
    }
}

// One row on each side of the aisle; windows are taken first.
void AddSeats(SceneObject& bus, const BusModel& model) {
    std::map<std::pair<int, bool>, SittingRow*> rows; // by centimetres along the bus, and side
    std::vector<Vector3> seats = model.seats;
    std::ranges::stable_sort(seats, std::greater<>(), [](Vector3 seat) { return std::fabs(seat.x); });
    for (const Vector3 seat : seats) {
        const Vector3 floor = seat - Vector3{0, seatHeight, 0};
        const bool isRight = seat.x > 0;
        SittingRow*& row = rows[{static_cast<int>(std::lround(seat.z * 100)), isRight}];
        if (!row) {
            SceneObject& object = bus.AddChild("Row " + std::to_string(rows.size()));
            object.SetLocalPosition({isRight ? 0.28f : -0.28f, cabin, seat.z + seatDepth});
            row = &object.AddComponent<SittingRow>();
        }
        SceneObject& point = row->GetObject().AddChild("Seat " + std::to_string(row->GetSeatCount() + 1));
        point.SetLocalPosition(floor - row->GetObject().GetLocalPosition());
        row->_seatPoints.push_back({&point, true});
    }
}

} // namespace

void AddBusInterior(SceneObject& bus, const BusModel& model) {
    auto& ways = bus.AddComponent<BusWays>();
    ways.wayIn = wayIn;
    ways.wayOut = wayOut;
    AddDoor(bus);
    AddSeats(bus, model);
}

} // namespace people
