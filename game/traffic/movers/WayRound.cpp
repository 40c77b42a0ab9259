#include "game/traffic/movers/WayRound.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/traffic/movers/IMover.h"
#include "game/traffic/movers/MoverManager.h"

#include <algorithm>

namespace traffic {

using engine::Physics;
using engine::Quaternion;
using engine::Vector3;
using foundation::Layer;

namespace {

constexpr float lookInterval = 0.25f; // seconds
constexpr float reach = 1.8f;         // metres
constexpr float longestWait = 6.0f;   // seconds; whoever comes so slowly is walked round, too

bool FindObstacle(Vector3 from, Vector3 direction, float distance, float radius, engine::Hit& hit) {
    constexpr float hips = 0.8f; // metres: above what one steps over
    static const engine::QueryFilter filter{
        .layers = foundation::wallLayers | foundation::MaskOf({Layer::AIVehicle, Layer::Player, Layer::Obstacle})};
    const Vector3 start = from + Vector3{0, hips, 0};
    return Physics::SphereCast(start, radius, direction, distance, hit, filter) ||
           Physics::Raycast({start, direction}, distance, hit, filter); // what he touches already
}

} // namespace

bool WayRound::IsBlocked(Vector3 from, Vector3 direction, float distance, float radius) {
    engine::Hit hit;
    return FindObstacle(from, direction, distance, radius, hit);
}

Vector3 WayRound::Choose(const IMover& mover, Vector3 wanted, float distance, float deltaTime) {
    _waited = _waits ? _waited + deltaTime : 0.0f;
    _nextLook -= deltaTime;
    if (_nextLook <= 0) {
        // Not all of them in the same frame.
        _nextLook = lookInterval * (0.75f + 0.5f * static_cast<float>(mover.GetMoverId() % 16) / 16);
        Look(mover, wanted, distance);
    }
    return _waits ? Vector3{} : _turn == 0 ? wanted : Quaternion::Euler(0, _turn, 0) * wanted;
}

Vector3 WayRound::StayOutside(const IMover& mover, Vector3 velocity) {
    constexpr float shoulders = 0.2f; // metres
    if (engine::Time::GetNow() - _feltAt > lookInterval) {
        _feltAt = engine::Time::GetNow();
        engine::Hit hit;
        const float soon = velocity.Length() * lookInterval + 0.1f;
        _wall = FindObstacle(mover.GetCurrentPosition(), Flat(velocity).Normalized(), soon, shoulders, hit)
                    ? Flat(hit.normal).Normalized()
                    : Vector3{};
    }
    return velocity - _wall * std::min(Dot(velocity, _wall), 0.0f);
}

void WayRound::Look(const IMover& mover, Vector3 wanted, float distance) {
    constexpr float drives = 0.7f; // m/s
    const Vector3 ahead = Flat(wanted).Normalized();
    const float width = mover.GetRadius() * 0.8f;
    engine::Hit hit;
    _waits = false;
    constexpr float arm = 0.3f; // metres: what he goes to may stand there, as a counter
    if (distance < arm ||
        !FindObstacle(mover.GetCurrentPosition(), ahead, std::min(reach, distance - arm), width, hit)) {
        _turn = 0;
        return;
    }
    if (hit.body && hit.body->GetVelocity().Length() > drives && _waited < longestWait) {
        _waits = true;
        return;
    }
    // The side to which its surface leads, unless he is on his way round already.
    const Vector3 right{ahead.z, 0, -ahead.x};
    const float side = _turn != 0 ? std::copysign(1.0f, _turn) : Dot(hit.normal, right) >= 0 ? 1.0f : -1.0f;
    // From a footpath he only goes onto the road when nothing else is left.
    for (const bool mayStepDown : {mover.StandsOnCarriageway(), true}) {
        for (const float way : {side, -side}) {
            for (const float turn : {30.0f, 55.0f, 80.0f, 105.0f, 130.0f, 155.0f}) {
                const Vector3 place = mover.GetCurrentPosition(), aside = Quaternion::Euler(0, way * turn, 0) * ahead;
                if (!IsBlocked(place, aside, 1.0f, width) &&
                    (mayStepDown || !MoverManager::IsCarriageway(place + aside))) {
                    _turn = way * turn;
                    return;
                }
            }
        }
    }
    _turn = 0; // wedged in: nobody stays there for good
}

} // namespace traffic
