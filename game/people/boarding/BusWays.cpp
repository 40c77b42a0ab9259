#include "game/people/boarding/BusWays.h"

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/WalkArea.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"

#include <algorithm>
#include <cmath>

namespace people {

using engine::Vector3;

COMPONENT_CODE(BusWays)

namespace {

constexpr float atWindow = 0.7f;   // metres from the middle from which on a seat is the one at the window
constexpr float aisleStep = 0.66f; // metres, of a tall man
constexpr float aisleSeconds = 0.44f;
constexpr float approachStep = 0.50f;
constexpr float highStep = 0.25f;    // metres, as from the pavement into a bus
constexpr float shortStep = 0.8f;    // of a tall man's: of whoever wears a sari, or is old
constexpr float shortReach = 0.6f;   // metres from the kerb to the step, for them
constexpr float besideBus = -1.29f;  // metres from its middle line, where heels are beside it
constexpr float beforeStep = 0.40f;  // metres, on the road
constexpr float besideBerth = 0.08f; // metres from the middle, where one gets in and out

// Short steps are quick ones.
float GetAisleSeconds(const Body& body) { return aisleSeconds * (0.55f + 0.45f * body.step); }

float GetAisleStep(const Body& body) { return aisleStep * body.legs * std::min(body.step, 1.0f); }

} // namespace

float BusWays::GetGround(Vector3 place, float height) const {
    constexpr float overhang = 0.3f, knees = 0.4f; // metres
    const Vector3 point = GetObject().TransformPoint({place.x, height, place.z});
    engine::Hit hit;
    if (engine::Physics::Raycast({point + Vector3{0, knees, 0}, Vector3::Down()}, 2 * knees + height, hit,
                                 {.layers = foundation::groundLayers})) {
        return GetObject().InverseTransformPoint(hit.point).y;
    }
    const std::optional<Vector3> ground = engine::WalkArea::FindNearest(point, overhang);
    return ground ? GetObject().InverseTransformPoint(*ground).y : 0.0f;
}

// But for the last place, to which all ways lead.
static float GetGap(const std::vector<Vector3>& places, const std::vector<TripWalker::Bystander>& bystanders) {
    constexpr float halfStep = 0.2f, foreseen = 0.8f; // seconds
    float gap = engine::infinity;
    for (const TripWalker::Bystander& other : bystanders) {
        for (std::size_t half = 1; half + 2 < 2 * places.size(); ++half) {
            const Vector3 here = Flat(places[half / 2] + places[(half + 1) / 2]) * 0.5f;
            const float time = std::min(halfStep * static_cast<float>(half), foreseen);
            gap = std::min({gap, Distance(other.place, here), Distance(other.place + other.velocity * time, here)});
        }
    }
    return gap;
}

// The first places of a way in so many steps: straight, or in the flattest bow past those who stand there or come
// along.
static std::vector<Vector3> GoRound(Vector3 start, Vector3 way, int count, int steps,
                                    const std::vector<TripWalker::Bystander>& bystanders) {
    constexpr float room = 0.45f; // metres
    const Vector3 ahead = Flat(way).Normalized(), right{ahead.z, 0, -ahead.x};
    std::vector<Vector3> best;
    float most = -1.0f;
    for (const float bow : {0.0f, 0.2f, -0.2f, 0.4f, -0.4f, 0.6f, -0.6f, 0.8f, -0.8f}) {
        std::vector<Vector3> places{start};
        for (int i = 1; i <= steps; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(steps);
            places.push_back(start + way * share + right * (bow * std::sin(engine::pi * share)));
        }
        const float gap = std::min(GetGap(places, bystanders), room);
        if (gap > most) {
            most = gap;
            best.assign(places.begin() + 1, places.begin() + 1 + count);
        }
    }
    return best;
}

// Where one stands before the step: at the kerb, if it can be stepped over from there, with the toes over its edge.
Vector3 BusWays::GetLastPlace(const Mark& beforeStep, float height) const {
    constexpr float toes = 0.02f, farthest = 0.30f, search = 0.03f; // metres
    for (float back = 0; back <= farthest; back += search) {
        const Vector3 place = beforeStep.place - Vector3{back, 0, 0};
        const float ground = GetGround(place + Vector3{toes, 0, 0}, height);
        if (std::fabs(ground - height) < 0.05f) {
            return {place.x, ground, place.z};
        }
    }
    return {beforeStep.place.x, GetGround(beforeStep.place, height), beforeStep.place.z};
}

// Where one steps down to: onto the pavement, if it begins below his foot. Short steps don't reach far: they lead onto
// the road beside the bus first.
Vector3 BusWays::GetFirstPlace(Vector3 usual, const Vector3& step, const Body& body, float height) const {
    constexpr float heel = 0.07f, toes = 0.21f, edge = 0.05f, search = 0.03f; // metres
    const auto getPlace = [&](float x) { return Vector3{x, GetGround({x + heel, 0, usual.z}, height), usual.z}; };
    const auto isLevel = [&](Vector3 place) { return GetGround(place - Vector3{toes, 0, 0}, height) - place.y < edge; };
    const float farthest = body.step < shortStep ? step.x - shortReach : usual.x - heel - toes;
    for (float x = usual.x; x > farthest; x -= search) {
        if (const Vector3 place = getPlace(x); isLevel(place)) {
            return place;
        }
    }
    for (float x = usual.x; x < besideBus - heel; x += search) {
        if (const Vector3 place = getPlace(x); isLevel(place)) {
            return place;
        }
    }
    return {usual.x, GetGround(usual, height), usual.z};
}

// To where he steps up, from wherever he stands.
std::vector<Mark> BusWays::GetWayToDoor(const TripWalker& walker, const Mark& start, const Mark& before) const {
    const Vector3 last = GetLastPlace(before, start.place.y);
    const Vector3 approach = last - start.place;
    const int steps = static_cast<int>(std::hypot(approach.x, approach.z) / approachStep);
    const float heading = std::atan2(approach.x, approach.z) * engine::radiansToDegrees;
    const float yaw = steps > 0 ? before.yaw + engine::DeltaAngle(before.yaw, heading) : before.yaw;
    std::vector<Mark> marks = TurnRound(start.place, start.yaw, yaw);
    const std::vector<TripWalker::Bystander> bystanders = TripWalker::FindBystanders(GetObject(), walker);
    for (const Vector3 place : GoRound(start.place, approach, steps, steps + 1, bystanders)) {
        marks.push_back({{place.x, GetGround(place, start.place.y), place.z}, yaw, 0.40f});
    }
    if (steps > 0) {
        marks.back().yaw += 0.5f * engine::DeltaAngle(yaw, before.yaw); // the rest at the door
    }
    marks.push_back({last, before.yaw, before.seconds});
    return marks;
}

// `ground` is the height on which he stood.
void BusWays::AddSteps(std::vector<Mark>& marks, std::span<const Mark> steps, const Body& body, float ground) const {
    for (const Mark& mark : steps) {
        const bool isHigh = mark.place.y - marks.back().place.y > highStep;
        if (isHigh && body.step < shortStep && mark.place.x - marks.back().place.x > shortReach) {
            const Vector3 between = mark.place - Vector3{beforeStep, 0, 0}; // down onto the road first
            marks.push_back({{between.x, GetGround(between, ground), between.z}, mark.yaw, 0.46f});
        }
        marks.push_back(mark);
        if (isHigh && body.step < shortStep) {
            marks.push_back(mark); // both feet, before the next one
        }
    }
}

// With such a number of steps that the foot on the side of the seat begins the turn.
static void AddWayAlongAisle(std::vector<Mark>& marks, const Body& body, float end, float side, float pace) {
    const Vector3 begin = marks.back().place;
    const float length = begin.z - end;
    int count = std::max(static_cast<int>(std::ceil(length / GetAisleStep(body))), 1);
    const int turning = side > 0 ? 0 : 1;
    if (((static_cast<int>(marks.size()) + count + 1) & 1) != turning) {
        ++count;
    }
    for (int i = 1; i <= count; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(count);
        marks.push_back({{begin.x * (1 - std::min(share * 2, 1.0f)), begin.y, begin.z - length * share},
                         180,
                         GetAisleSeconds(body) * pace});
    }
}

std::vector<Mark> BusWays::GetWayIn(const TripWalker& walker, const Mark& start, Vector3 seat, float pace) const {
    const Body& body = walker.GetBody();
    const float side = seat.x > 0 ? 1.0f : -1.0f;
    const float row = leadsToBerths ? seat.z : seat.z + seatDepth;
    const auto isOnGround = [](const Mark& mark) { return mark.place.y == 0; };
    const auto step = std::ranges::find_if_not(wayIn, isOnGround);
    std::vector<Mark> marks = GetWayToDoor(walker, start, *(step - 1));
    AddSteps(marks, {step, wayIn.end()}, body, start.place.y);
    const float floor = marks.back().place.y;
    AddWayAlongAisle(marks, body, row + 0.12f, side, pace);
    if (leadsToBerths) {
        marks.push_back({{besideBerth * side, floor, row + 0.05f}, 180 - side * 45, 0.46f});
        marks.push_back({{besideBerth * side, floor, row}, 180 - side * 90, 0.44f});
    } else {
        AddWayToSeat(marks, seat, row, floor);
    }
    return marks;
}

std::vector<Mark> BusWays::GetWayOut(const TripWalker& walker, Vector3 seat, Vector3 end) const {
    const Body& body = walker.GetBody();
    const float side = seat.x > 0 ? 1.0f : -1.0f;
    const float row = leadsToBerths ? seat.z : seat.z + seatDepth;
    const Vector3 begin = wayOut.front().place;
    std::vector<Mark> marks;
    if (leadsToBerths) {
        marks.push_back({{besideBerth * side, begin.y, row}, side * 45, 0.44f});
    } else {
        if (std::fabs(seat.x) > atWindow) {
            marks.push_back({{passing * side, begin.y, row}, 0, 0.44f});
            marks.push_back({{passing * side, begin.y, row}, 0, 0.40f});
        }
        marks.push_back({{0.28f * side, begin.y, row}, 0, 0.44f});
        marks.push_back({{0.26f * side, begin.y, row}, 0, 0.40f});
    }
    marks.push_back({{0, begin.y, row + 0.04f}, 0, 0.44f});
    const float length = begin.z - row;
    const int count = std::max(static_cast<int>(std::ceil(length / GetAisleStep(body))), 1);
    for (int i = 1; i < count; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(count);
        marks.push_back(
            {{begin.x * std::max(share * 2 - 1, 0.0f), begin.y, row + length * share}, 0, GetAisleSeconds(body)});
    }
    for (Mark mark : wayOut) {
        mark.place = mark.place.y == 0 ? GetFirstPlace(mark.place, marks.back().place, body, end.y) : mark.place;
        marks.push_back(mark);
    }
    AddWayFromDoor(marks, walker, end);
    return marks;
}

// To where he wants to go then, past all who stand there.
void BusWays::AddWayFromDoor(std::vector<Mark>& marks, const TripWalker& walker, Vector3 end) const {
    const Mark last = marks.back();
    const Vector3 way = end - last.place;
    const float turn = engine::DeltaAngle(last.yaw, std::atan2(way.x, way.z) * engine::radiansToDegrees);
    const int steps = static_cast<int>(std::ceil(way.Length() / 0.6f));
    float turned = 0;
    const std::vector<TripWalker::Bystander> bystanders = TripWalker::FindBystanders(GetObject(), walker);
    for (Vector3 place : GoRound(last.place, way, steps, steps, bystanders)) {
        place.y = GetGround(place, end.y); // of the road first, and then of the pavement
        turned = engine::MoveTowards(turned, turn, stepTurn);
        marks.push_back({place, last.yaw + turned, 0.52f});
    }
}

void BusWays::AddWayToSeat(std::vector<Mark>& marks, Vector3 seat, float row, float floor) const {
    const float side = seat.x > 0 ? 1.0f : -1.0f;
    const float ahead = 180 - side * 180;
    marks.push_back({{0.05f * side, floor, row + 0.05f}, 180 - side * 62, 0.46f});
    marks.push_back({{0.12f * side, floor, row + 0.01f}, 180 - side * 128, 0.46f});
    marks.push_back({{0.28f * side, floor, row}, ahead, 0.44f});
    if (std::fabs(seat.x) > atWindow) {
        marks.push_back({{passing * side, floor, row}, ahead, 0.42f});
        marks.push_back({{passing * side, floor, row}, ahead, 0.40f});
    }
    marks.push_back({{seat.x, floor, row}, ahead, 0.42f});
}

std::optional<Trip> BusWays::TryPlanWayIn(const TripWalker& walker, Vector3 seat) const {
    const Vector3 place = GetObject().InverseTransformPoint(walker.GetObject().GetPosition());
    const Vector3 forward = GetObject().InverseTransformDirection(walker.GetObject().GetForward());
    const Body& body = walker.GetBody();
    const float facing = std::atan2(forward.x, forward.z) * engine::radiansToDegrees;
    // A passenger behind a slow one walks slower himself, too.
    for (float pace : {1.0f, 1.12f, 1.25f, 1.4f, 1.6f}) {
        std::vector<Mark> marks = GetWayIn(walker, {place, facing}, seat, pace);
        Trip trip(body, place, marks.front().yaw + engine::DeltaAngle(marks.front().yaw, facing), 0);
        trip.Walk(std::move(marks), 0, 1);
        if (leadsToBerths) {
            trip.UseBerth(seat);
        }
        trip.SitDown(0);
        if (TripWalker::IsClear(trip, GetObject(), walker)) {
            return trip;
        }
    }
    return std::nullopt;
}

std::optional<Trip> BusWays::TryPlanWayOut(const TripWalker& walker, Vector3 seat, Vector3 end) const {
    const Body& body = walker.GetBody();
    const float side = seat.x > 0 ? 1.0f : -1.0f;
    const Vector3 beside{besideBerth * side, wayOut.front().place.y, seat.z};
    Trip trip = leadsToBerths ? Trip(body, beside, side * 90, -4) : Trip(body, seat + Vector3{0, 0, seatDepth}, 0, -4);
    if (leadsToBerths) {
        trip.UseBerth(seat);
    }
    // He sits since a while.
    trip.SitDown(-4);
    trip.StandUp(0);
    trip.Walk(GetWayOut(walker, seat, GetObject().InverseTransformPoint(end)), 0, seat.x > 0 ? 0 : 1);
    return TripWalker::IsClear(trip, GetObject(), walker) ? std::optional(trip) : std::nullopt;
}

} // namespace people
