#include "game/gameflow/driver/WhoComesFirst.h"

#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/driver/Hairpins.h"
#include "game/gameflow/driver/WhoIsAhead.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

using namespace engine;

namespace gameflow {

float WhoComesFirst::FindMerge() const {
    std::array<Ref<Collider>, 32> found;
    float nearest = infinity;
    for (const Ref<Collider>& collider : _bus.FindVehicles({0, 1, 30}, {8, 3, 30}, found)) {
        if (const Ref<Body> body = collider->GetComponentInParents<Body>()) {
            nearest = std::min(nearest, FindRoomTo(*body));
        }
    }
    return _bus.GetDistance() + nearest;
}

// Seconds that the bus takes for so many metres, if it drives on now.
float WhoComesFirst::GetTimeTo(float room) const {
    const float speed = std::max(_bus.GetForwardSpeed(), 0.0f);
    const float then = std::min(std::sqrt(speed * speed + 2.0f * OwnBus::pull * std::max(room, 0.0f)),
                                std::max(_bus.GetTopSpeed(), speed));
    return 2.0f * room / std::max(speed + then, 0.1f);
}

// Metres to somebody whose lane ends in that of the bus, and who will be there first: it follows him as if he were
// before it already.
float WhoComesFirst::FindRoomTo(const Body& other) const {
    constexpr int farthest = 15; // waypoints
    constexpr float leastAlike = 0.7f;
    constexpr float slowest = 3.0f; // m/s; a vehicle that has just started gets faster
    constexpr float lead = 2.2f;    // seconds that he needs; else he lets the bus pass
    constexpr float narrow = 18.0f; // metres before their lanes meet: up to there the bus drives beside him
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Vector3 place = other.GetObject().GetPosition();
    const Vector3 forward = _bus.GetObject().GetForward();
    const traffic::RuntimeWaypoint* lane = roads->TryGetWaypoint(FindLane(place));
    const float speed = Dot(other.GetVelocity(), forward);
    if (!lane || speed < OwnBus::standstill || _bus.FindOnWay(lane->worldPosition) < infinity) {
        return infinity;
    }
    float toMerge = Dot(lane->worldPosition - place, lane->GetForward());
    for (int i = 0; i < farthest; ++i) {
        const traffic::RuntimeWaypoint* after = roads->TryGetWaypoint(roads->GetNextInLane(lane->globalId));
        if (!after || Dot(after->GetForward(), forward) < leastAlike) {
            return infinity;
        }
        toMerge += Distance(lane->worldPosition, after->worldPosition);
        lane = after;
        if (const float merge = _bus.FindOnWay(lane->worldPosition); merge < infinity) {
            const float room = merge - _bus.GetDistance() - _bus.GetNose();
            const bool isFirst = toMerge / std::max(speed, slowest) + lead < GetTimeTo(room);
            return isFirst ? std::max(room - toMerge + WhoIsAhead::GetRoomBehind(speed), room - narrow) : infinity;
        }
    }
    return infinity;
}

// Whether somebody comes along there who needs a part of this lane, too.
static bool ComesAlong(const Collider& collider, Vector3 place, Vector3 way) {
    constexpr float longest = 3.6f; // metres, half of those who keep to their own lane
    constexpr float leastSpeed = 0.5f;
    const Ref<Body> body = collider.GetComponentInParents<Body>();
    return body && collider.GetShapeSeenFrom(body->GetObject()).GetBounds().extents.z > longest &&
           Dot(body->GetObject().GetForward(), way) < -0.3f && body->GetVelocity().Length() > leastSpeed &&
           Distance(body->GetObject().GetPosition(), place) < 8.0f;
}

// Before it, until another bus or a lorry has come out of it.
float WhoComesFirst::FindMeeting() const {
    constexpr float sight = 60.0f; // metres
    constexpr float beyond = 35.0f;
    constexpr float step = 5.0f;
    constexpr float sharp = 7.5f;     // degrees within a step
    constexpr float before = 6.0f;    // metres from the bend
    constexpr float patience = 12.0f; // seconds; then the other one waits, too
    if (_bus.GetWaited() > patience) {
        return infinity;
    }
    const auto getWay = [this](float at) { return (_place.GetPlace(at + step) - _place.GetPlace(at)).Normalized(); };
    const float here = _bus.GetDistance();
    float bend = infinity;
    for (float at = here + _bus.GetNose(); at < std::min(bend + beyond, here + sight + beyond); at += step) {
        const Vector3 way = getWay(at);
        const Vector3 place = _place.GetPlace(at);
        if (Angle(way, getWay(at + step)) > sharp && IsWideForHairpin(place)) {
            bend = std::min(bend, at);
        }
        if (bend == infinity) {
            continue;
        }
        std::array<Ref<Collider>, 16> found;
        const std::size_t count =
            Physics::OverlapSphere(place, 8.0f, found, {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})});
        const bool isTaken = std::ranges::any_of(std::span(found).first(count),
                                                 [&](const auto& each) { return ComesAlong(*each, place, way); });
        const float wait = bend - before - _bus.GetNose();
        if (isTaken && wait > here) {
            return wait;
        }
    }
    return infinity;
}

} // namespace gameflow
