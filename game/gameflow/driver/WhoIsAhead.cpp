#include "game/gameflow/driver/WhoIsAhead.h"

#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

using namespace engine;

namespace gameflow {

// On its way back into its lane also somebody there who has got much slower, as a bus that halts.
void WhoIsAhead::Look() {
    constexpr float sight = 110.0f;    // metres in which it stops gently
    constexpr float muchSlower = 0.5f; // of its own speed
    constexpr float slowest = 3.0f;    // m/s; past a queue it creeps on
    _lead = Find(_place.GetNow(), sight);
    const float speed = _bus.GetForwardSpeed();
    if (_place.IsInLane() && !_place.IsThere() && speed > slowest) {
        const Lead next = Find(0.0f, sight);
        const bool isInTheWay = next.distance < _lead.distance && next.speed < muchSlower * speed;
        _lead = isInTheWay ? next : _lead;
    }
}

// Where the way that is known ends, as at a pump, its nose reaches farther: others may still be there, but no wall is
// in its way.
WhoIsAhead::Lead WhoIsAhead::Find(float aside, float reach) const {
    constexpr float near = 50.0f; // metres in which gaps count
    float step = 2.5f;
    const float toEnd = _bus.GetRest();
    reach = std::min(reach, toEnd + _bus.GetNose() - 0.5f * step);
    for (float ahead = _bus.GetNose() + 1.5f; ahead < reach; ahead += step) {
        step = ahead < near ? 2.5f : 5.0f;
        const LaneSpot lane = _bus.GetSpotAhead(ahead);
        const Vector3 middle = lane.place + lane.GetRight() * _place.FindAhead(aside, ahead) + Vector3{0, 1.2f, 0};
        if (const Ref<Collider> found = FindSomebody(middle, lane.way, step)) {
            const Ref<Body> body = found->GetComponentInParents<Body>();
            const bool isFixed = (foundation::wallLayers >> found->GetObject().GetLayer() & 1u) != 0;
            if (isFixed && ahead > toEnd) {
                return {};
            }
            return {.distance = ahead,
                    .speed = body ? std::max(Dot(body->GetVelocity(), lane.way), 0.0f) : 0.0f,
                    .isFixed = isFixed,
                    .who = body ? &body->GetObject() : &found->GetObject()};
        }
    }
    return {};
}

// Whoever or whatever reaches into the way of the bus there, or is about to.
Ref<Collider> WhoIsAhead::FindSomebody(Vector3 place, Vector3 way, float length) const {
    constexpr float margin = 0.3f; // metres to whoever stands beside the lane
    constexpr float beside = 3.0f; // from where others come over
    constexpr float street = 8.0f; // from where people on the road walk over
    const LayerMask vehicles = foundation::MaskOf({foundation::Layer::AIVehicle});
    std::array<Ref<Collider>, 8> found;
    const auto find = [&](float width, LayerMask layers) {
        const Vector3 half{width, 0.6f, 0.5f * length};
        return std::span(found).first(
            Physics::OverlapBox(place, half, Quaternion::LookRotation(way), found, {.layers = layers}));
    };
    if (!find(OwnBus::halfWidth, foundation::wallLayers).empty()) {
        return found.front();
    }
    const std::span<Ref<Collider>> walkers = find(street, foundation::MaskOf({foundation::Layer::Pedestrian}));
    const auto walker = std::ranges::find_if(walkers, [&](const Ref<Collider>& each) {
        const Ref<people::UtilityPedestrian> person = each->GetComponentInParents<people::UtilityPedestrian>();
        return person && WalksIntoWay(*person, place, way);
    });
    if (walker != walkers.end()) {
        return *walker;
    }
    const std::span<Ref<Collider>> near = find(OwnBus::halfWidth + beside, vehicles);
    const auto cutsIn = std::ranges::find_if(near, [this](const Ref<Collider>& each) {
        const Ref<Body> body = each->GetComponentInParents<Body>();
        return body && CutsIn(*body);
    });
    if (cutsIn != near.end()) {
        return *cutsIn;
    }
    return !near.empty() && !find(OwnBus::halfWidth + margin, vehicles).empty() ? found.front() : nullptr;
}

// Somebody on the road who is in the way of the bus there, or will be when it comes.
bool WhoIsAhead::WalksIntoWay(const people::UtilityPedestrian& person, Vector3 place, Vector3 way) const {
    constexpr float margin = 0.8f;  // metres
    constexpr float respite = 1.0f; // seconds
    constexpr float least = 0.3f;   // m/s to the side; others stand there
    const Vector3 right = Cross(Vector3::Up(), way);
    const float across = Dot(place - person.GetCurrentPosition(), right);
    const float closing = Dot(person.GetVelocity(), right) * std::copysign(1.0f, across);
    const float toWay = std::abs(across) - OwnBus::halfWidth - margin;
    const float speed = std::max(_bus.GetForwardSpeed(), 1.0f);
    const float untilThere = Distance(place, _bus.GetObject().GetPosition()) / speed;
    return toWay < 0.0f || (closing > least && toWay < closing * (untilThere + respite));
}

// Somebody who starts beside the lane and indicates that he comes over into it, as a bus that leaves its stop. Others
// may already be turning.
static bool Announces(const Body& other, float across) {
    constexpr float slow = 3.0f; // m/s
    const auto vehicle = other.GetComponent<ai_vehicles::PhysicsVehicleController>();
    const ai_vehicles::BlinkerState towardsBus =
        across > 0.0f ? ai_vehicles::BlinkerState::Right : ai_vehicles::BlinkerState::Left;
    return vehicle && vehicle->GetBlinker() == towardsBus && other.GetVelocity().Length() < slow;
}

// Somebody so far ahead: unless it would have to brake hard, or has let in others here for long enough. In a stand
// there is always one more.
bool WhoIsAhead::CanLetIn(float ahead) const {
    constexpr float halfBus = 6.0f;  // metres
    constexpr float gentle = 2.0f;   // m/s²
    constexpr float courtesy = 3.0f; // seconds
    const float speed = _bus.GetForwardSpeed();
    return _bus.GetHeldUpFor() < courtesy && ahead > _bus.GetNose() + halfBus + speed * speed / (2.0f * gentle);
}

// Whom it passes only if he gets there before that: he may also be getting round somebody within his own lane.
bool WhoIsAhead::CutsIn(const Body& other) const {
    constexpr float least = 0.35f; // m/s to the side
    constexpr float beside = 1.5f; // metres to the way of the bus
    const Vector3 place = other.GetObject().GetPosition();
    const float ahead = _bus.GetObject().InverseTransformPoint(place).z;
    const LaneSpot lane = _place.GetSpotAhead(ahead);
    const float across = Dot(lane.place - place, lane.GetRight());
    const float closing = Dot(other.GetVelocity(), lane.GetRight()) * std::copysign(1.0f, across);
    const float toWay = std::abs(across) - 2.0f * OwnBus::halfWidth;
    if (toWay < beside && Announces(other, across) && CanLetIn(ahead)) {
        return true; // else he has to wait
    }
    const float pace = _bus.GetForwardSpeed() - Dot(other.GetVelocity(), lane.way);
    return closing > least && toWay < (pace > 0.0f ? closing * ahead / pace : beside);
}

bool WhoIsAhead::IsLeadOfTraffic() const {
    return _lead.who && _lead.who->GetLayer() == static_cast<int>(foundation::Layer::AIVehicle);
}

bool WhoIsAhead::DoesLeadHalt() const {
    constexpr float longest = 13.0f; // metres of a vehicle and the gap before it
    constexpr float queue = 15.0f;
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const float before = _bus.GetDistance() + _lead.distance + longest;
    if (!IsLeadOfTraffic() || _lead.speed > OwnBus::standstill || _lines.FindNext() < before + queue ||
        IsInYard(*roads, FindLane(_bus.GetSpot(before - longest).place))) {
        return false;
    }
    const Vector3 way = (_bus.GetSpot(before + queue).place - _bus.GetSpot(before).place).Normalized();
    return !FindSomebody(_bus.GetSpot(before + 0.5f * queue).place + Vector3{0, 1.2f, 0}, way, queue);
}

bool WhoIsAhead::IsLeadHidden() const {
    constexpr float hidden = 10.0f, beside = 2.0f; // metres
    if (!IsLeadOfTraffic() || _lead.distance - _bus.GetNose() > hidden) {
        return false;
    }
    const LaneSpot lane = _place.GetSpotAhead(_lead.distance);
    return std::abs(Dot(_lead.who->GetPosition() - lane.place, lane.GetRight())) < beside;
}

float WhoIsAhead::GetRoomBehind(float speed) {
    constexpr float gap = 9.0f;     // metres
    constexpr float braking = 2.0f; // m/s²
    return speed * speed / (2.0f * braking) - gap;
}

} // namespace gameflow
