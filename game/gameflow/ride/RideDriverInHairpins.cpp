// How a bus that drives itself gets through hairpins: along their left edge, and not together with another long
// vehicle.

#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <array>
#include <span>

using namespace engine;

namespace gameflow {

static constexpr float leastRoom = 0.05f; // metres to the left; junctions have less

// How far a bus in that lane can move to the left: within junctions hardly at all.
static float GetRoomLeft(Vector3 place) {
    constexpr float toEdge = 2.5f; // metres that it needs beside the line in a hairpin, nose and tail included
    constexpr float most = 1.1f;
    const traffic::RuntimeWaypoint* lane =
        traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(FindLane(place));
    return lane ? Clamp(lane->halfWidthLeft - toEdge, 0.0f, most) : 0.0f;
}

// In a hairpin to the left the nose swings out towards whoever comes along, most of all at its end. So the bus keeps to
// the left from before it until behind it.
void RideDriver::KeepLeftInHairpins(std::vector<Vector3>& places) {
    constexpr float widest = 40.0f; // metres of radius
    constexpr float fully = 10.0f;  // metres from the bend
    constexpr float reach = 25.0f;
    const std::vector<Vector3> lane = places;
    std::vector<float> away(lane.size(), infinity); // metres to the nearest such bend
    for (std::size_t i = 1; i + 1 < lane.size(); ++i) {
        const Vector3 before = lane[i] - lane[i - 1];
        const Vector3 after = lane[i + 1] - lane[i];
        const float toTheLeft = Dot(Cross(after.Normalized(), before.Normalized()), Vector3::Up());
        const bool isHairpin = toTheLeft * widest > after.Length() && GetRoomLeft(lane[i]) > leastRoom;
        away[i] = isHairpin ? 0.0f : away[i - 1] + before.Length();
    }
    for (std::size_t i = lane.size() - 1; i-- > 1;) {
        away[i] = std::min(away[i], away[i + 1] + Distance(lane[i], lane[i + 1]));
        if (away[i] < reach) {
            const Vector3 right = Cross(Vector3::Up(), (lane[i + 1] - lane[i - 1]).Normalized());
            places[i] -= right * (GetRoomLeft(lane[i]) * SmoothStep(1.0f, 0.0f, (away[i] - fully) / (reach - fully)));
        }
    }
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

// Metres along the way to where its nose waits before a hairpin until another bus or a lorry has come out of it.
float RideDriver::FindMeeting() const {
    constexpr float sight = 60.0f; // metres
    constexpr float beyond = 35.0f;
    constexpr float step = 5.0f;
    constexpr float sharp = 7.5f;     // degrees within a step
    constexpr float before = 6.0f;    // metres from the bend
    constexpr float patience = 12.0f; // seconds; then the other one waits, too
    if (_waited > patience) {
        return infinity;
    }
    const auto getWay = [this](float at) { return (GetLane(at + step) - GetLane(at)).Normalized(); };
    float bend = infinity;
    for (float at = GetDistance() + GetNose(); at < std::min(bend + beyond, GetDistance() + sight + beyond);
         at += step) {
        const Vector3 way = getWay(at);
        const Vector3 place = GetLane(at);
        if (Angle(way, getWay(at + step)) > sharp && GetRoomLeft(place) > leastRoom) {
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
        const float wait = bend - before - GetNose();
        if (isTaken && wait > GetDistance()) {
            return wait;
        }
    }
    return infinity;
}

} // namespace gameflow
