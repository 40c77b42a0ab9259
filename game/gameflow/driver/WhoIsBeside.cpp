#include "game/gameflow/driver/WhoIsBeside.h"

#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/driver/WhoIsAhead.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace gameflow {

// Without him it would have more room.
bool WhoIsBeside::StandsSomebodyInItsWay() const { return FindRoom(_place.GetWanted(), true) > _room; }

bool WhoIsBeside::IsLaneFree(float aside) const {
    const float room = _place.MustComeBack() ? 2.0f : 6.0f; // metres before and behind it
    const SceneObject& bus = _bus.GetObject();
    const Vector3 middle = bus.TransformPoint({aside - _place.GetNow(), 1.2f, 0});
    return Physics::IsBoxFree(middle, {1.5f, 0.6f, _bus.GetNose() + room}, bus.GetRotation(),
                              {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})}) &&
           FindRoom(aside) == infinity;
}

// The box round somebody, in the space of the bus.
static Bounds MeasureFrom(const SceneObject& bus, const Collider& collider, const Body& body) {
    const Bounds own = collider.GetShapeSeenFrom(body.GetObject()).GetBounds();
    const Vector3 ahead = bus.InverseTransformDirection(body.GetObject().GetForward());
    const float along = std::abs(ahead.z);
    const float across = std::abs(ahead.x);
    return {.center = bus.InverseTransformPoint(body.GetObject().TransformPoint(own.center)),
            .extents = {along * own.extents.x + across * own.extents.z, own.extents.y,
                        along * own.extents.z + across * own.extents.x}};
}

float WhoIsBeside::FindRoom(float aside, bool ignoresStanding) const {
    const SceneObject& bus = _bus.GetObject();
    std::array<Ref<Collider>, 64> found;
    float nearest = infinity;
    for (const Ref<Collider>& collider : _bus.FindVehicles({0, 1, -15}, {12, 2, 30}, found)) {
        const Ref<Body> body = collider->GetComponentInParents<Body>();
        if (!body || (ignoresStanding && body->GetVelocity().Length() < OwnBus::standstill)) {
            continue;
        }
        const Bounds other = MeasureFrom(bus, *collider, *body);
        const Vector3 velocity = bus.InverseTransformDirection(body->GetVelocity());
        nearest = std::min(nearest, IsCutOff(other, *body) ? 0.0f : FindTouch(other, velocity, aside));
    }
    return nearest;
}

// By somebody who has come past its middle and pulls in before its nose.
bool WhoIsBeside::IsCutOff(const Bounds& other, const Body& body) const {
    constexpr float leastRoom = 0.7f; // metres between the two
    const bool isAlongside = other.center.z > 0.0f && other.center.z - other.extents.z < _bus.GetNose();
    return isAlongside && std::abs(other.center.x) - other.extents.x - OwnBus::halfWidth < leastRoom &&
           _ahead.CutsIn(body);
}

// Along the lane of somebody who drives there; both as seen from the bus. A bus that leaves its stop is still at an
// angle to it.
Vector3 WhoIsBeside::FindWayOf(Vector3 other, Vector3 velocity) const {
    constexpr float leastAlike = 0.7f; // others turn off or cross
    const SceneObject& bus = _bus.GetObject();
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Vector3 course = velocity.Normalized();
    const traffic::RuntimeWaypoint* lane = roads->TryGetWaypoint(FindLane(bus.TransformPoint(other)));
    const Vector3 along = lane ? bus.InverseTransformDirection(lane->GetForward()) : course;
    return Dot(along, course) > leastAlike ? along : course;
}

// Metres to where the bus would touch somebody beside it by moving to his side, if he drives on as he does; both as
// seen from the bus, which wants to get so far beside its lane.
float WhoIsBeside::FindTouch(const Bounds& other, Vector3 velocity, float aside) const {
    constexpr float foresight = 4.0f; // seconds
    constexpr float notice = 3.0f;    // that others get; then those who come up behind it let it in
    constexpr float foresightThen = 1.0f;
    constexpr float ownLane = 1.0f;    // metres beside the bus: a vehicle that follows there looks out itself
    constexpr float leastShift = 0.5f; // metres; where two tiles meet lanes have small steps
    constexpr float leastMove = 0.1f;  // of a bus that means to get farther aside
    constexpr float beside = 15.0f;
    constexpr float margin = 0.25f;
    constexpr float steepest = 0.3f; // metres aside for one along the way
    constexpr float before = 1.0f;   // metres along the way: the other may come closer meanwhile
    const float side = std::copysign(1.0f, other.center.x);
    const float speed = _bus.GetForwardSpeed();
    if (std::abs(other.center.x) < other.extents.x + ownLane) {
        return infinity;
    }
    // Slip roads lead to him without a bend.
    const bool isBeside = std::abs(other.center.z) < beside && velocity.Length() > 1.0f;
    const Vector3 his = Cross(Vector3::Up(), isBeside ? FindWayOf(other.center, velocity) : Vector3::Forward());
    const bool isAlongside = std::abs(other.center.z) < other.extents.z + _bus.GetNose();
    const float wanted = aside - _bus.GetDistanceOffCourse();
    const float least = wanted * side > leastShift ? leastMove : leastShift;
    const float end = _bus.GetAskedFor() > notice && !isAlongside ? foresightThen : foresight;
    for (float seconds = 0.0f; seconds < end; seconds += 0.25f) {
        const float way = std::min(speed + 0.5f * OwnBus::pull * seconds, _bus.GetTopSpeed()) * seconds;
        const float most = PlaceBesideLane::sidewards * seconds;
        const float move = Clamp(_place.GetShift(way) + Clamp(wanted, -most, most), -steepest * way, steepest * way);
        const Vector3 there = other.center + velocity * seconds - Vector3{move, 0, way};
        if (Dot({move, 0, way}, his) * side > least &&
            std::abs(there.x) < other.extents.x + OwnBus::halfWidth + margin &&
            std::abs(there.z) < other.extents.z + _bus.GetNose() + 1.0f) {
            return std::max(way - before, 0.0f);
        }
    }
    return infinity;
}

} // namespace gameflow
