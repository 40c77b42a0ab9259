#include "game/traffic/movers/RoadLookout.h"

#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"
#include "game/foundation/Layers.h"
#include "game/traffic/movers/IMover.h"

#include <algorithm>
#include <array>
#include <vector>

namespace traffic {

using engine::Physics;
using engine::Quaternion;
using engine::Ref;
using engine::Vector3;
using foundation::Layer;

namespace {

constexpr float lookInterval = 0.2f; // seconds
constexpr float foresight = 3.0f;    // seconds
constexpr float moment = 0.2f;       // seconds from one look into the future to the next
constexpr float sight = 35.0f;       // metres
constexpr float drives = 0.5f;       // m/s; a slower vehicle lets him pass
constexpr float respect = 0.4f;      // metres between him and a vehicle

// A part of a vehicle that drives.
struct Danger {
    Vector3 position;
    Quaternion rotation;
    engine::Bounds box; // in the vehicle's own space
    Vector3 velocity;
    float turning; // degrees a second

    bool WillTouch(Vector3 person, float radius, float time, float turn) const {
        const Quaternion half = Quaternion::Euler(0, turn * time * 0.5f, 0);
        const Vector3 there = position + half * velocity * time;
        const Vector3 seen = (half * half * rotation).Inverse() * (person - there) - box.center;
        return std::abs(seen.x) < box.extents.x + radius && std::abs(seen.z) < box.extents.z + radius;
    }
};

std::vector<Danger> FindDangers(Vector3 place) {
    std::array<Ref<engine::Collider>, 128> near;
    const std::size_t count =
        Physics::OverlapSphere(place, sight, near, {.layers = foundation::MaskOf({Layer::AIVehicle, Layer::Player})});
    std::vector<Danger> dangers;
    for (std::size_t i = 0; i < count; ++i) {
        const Ref<engine::Body> body = near[i]->GetBody();
        if (body && !near[i]->IsTrigger() && body->GetVelocity().Length() > drives) {
            const engine::SceneObject& vehicle = body->GetObject();
            dangers.push_back({vehicle.GetPosition(), vehicle.GetRotation(),
                               near[i]->GetShapeSeenFrom(vehicle).GetBounds(), body->GetVelocity(),
                               body->GetAngularVelocity().y * engine::radiansToDegrees});
        }
    }
    return dangers;
}

// Seconds until a vehicle hits a person who goes on like this. One that turns may go on to do so, or drive straight on.
float FindHit(const std::vector<Danger>& dangers, Vector3 place, Vector3 velocity, float radius) {
    for (float time = 0; time < foresight; time += moment) {
        const Vector3 person = place + velocity * time;
        if (std::ranges::any_of(dangers, [&](const Danger& danger) {
                return danger.WillTouch(person, radius, time, 0) ||
                       danger.WillTouch(person, radius, time, danger.turning);
            })) {
            return time;
        }
    }
    return engine::infinity;
}

} // namespace

Vector3 RoadLookout::Choose(const IMover& mover, Vector3 wanted, float deltaTime) {
    _nextLook -= deltaTime;
    if (_nextLook <= 0) {
        _nextLook = lookInterval;
        const Vector3 place = mover.GetCurrentPosition();
        const std::vector<Danger> dangers = FindDangers(place);
        float latest = -1;
        for (const float pace : {1.0f, 0.0f, 1.8f, -1.0f}) {
            const float hit = FindHit(dangers, place, wanted * pace, mover.GetRadius() + respect);
            if (hit > latest) {
                latest = hit;
                _pace = pace;
            }
        }
    }
    return wanted * _pace;
}

} // namespace traffic
