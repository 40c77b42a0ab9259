/*
 * Finds the road below a wheel and turns its distance into a spring force. Both Touch methods aim
 * the same ray and differ in what it meets, colliders or a plane; Settle then stores the result.
 * Aim reads IsGrounded as the step before left it, so it has to run before Settle.
 */
#include "game/ai_vehicles/physics/SprungWheel.h"

#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/Layers.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Clamp;
using engine::Vector3;

// The ray begins half the spring's way above the wheel at rest; at rest the spring is half pressed in.
SprungWheel::Look SprungWheel::Aim(const engine::Body& body) {
    const engine::SceneObject& object = body.GetObject();
    const Vector3 up = object.GetUp();
    const float raise = IsGrounded() ? 0.0f : 1.0f; // a wheel without ground may have sunk into it
    _suspensionPosition = object.TransformPoint(_data.mount) + up * (0.5f * _data.GetTravel());
    return {{_suspensionPosition + up * raise, -up}, raise, _data.GetRaycastLength() + raise};
}

void SprungWheel::Touch(const engine::Body& body) {
    const Look look = Aim(body);
    engine::Hit hit;
    const bool isGrounded = engine::Physics::Raycast(look.ray, look.reach, hit, {.layers = foundation::groundLayers});
    Settle(body, isGrounded, hit.distance, hit.normal, look);
}

void SprungWheel::Touch(const engine::Body& body, const std::optional<engine::Plane>& plane) {
    const Look look = Aim(body);
    float distance = 0;
    const bool isGrounded = plane && plane->Raycast(look.ray, distance) && distance <= look.reach;
    Settle(body, isGrounded, distance, plane ? plane->normal : Vector3::Up(), look);
}

void SprungWheel::Settle(const engine::Body& body, bool isGrounded, float distance, Vector3 normal, const Look& look) {
    _springForce = 0;
    _rayDistance = 0;
    // Ground position and normal keep their old values here, so callers have to ask IsGrounded
    // first.
    if (!isGrounded) {
        return;
    }
    // Ground above the suspension would give a length below 0. The bound keeps it positive, which
    // IsGrounded reads as contact.
    _rayDistance = std::max(distance - look.raise, 0.02f);
    _groundPosition = look.ray.GetPoint(distance);
    _normal = normal;
    // With a radius of 0.4 and a travel of 0.2 the ray is 0.5 long at rest: pressed is 0.5, spring
    // is 1, and on level ground the wheel carries just its load. Fully pressed, with a stiffness
    // of 5, spring is 2 + 0.4 * 5 = 4.
    const float pressed = std::min(1 - (_rayDistance - _data.wheelRadius) / _data.GetTravel(), 1.0f);
    const float spring = 2 * pressed + std::max(pressed - 0.6f, 0.0f) * _stiffness;
    const float sinking = body.GetPointVelocity(_suspensionPosition).y;
    _springForce = _load * (normal.y * spring - Clamp(0.5f * sinking, -2.0f, 2.0f));
}

float SprungWheel::GetLift() const {
    const float half = _data.GetTravel() * 0.5f;
    return IsGrounded() ? Clamp(half - (_rayDistance - _data.wheelRadius), -half, half) : -half;
}

std::array<float, 4> GetLifts(const std::vector<SprungWheel>& wheels) {
    std::array<float, 4> lifts{};
    // Where several wheels share a corner, the last one in the list counts; a corner without a
    // wheel stays at 0.
    for (const SprungWheel& wheel : wheels) {
        const std::size_t left = wheel.GetData().wheelPosition == WheelPosition::Front ? 0 : 2;
        const float x = wheel.GetData().mount.x;
        if (x <= 0) {
            lifts[left] = wheel.GetLift();
        }
        if (x >= 0) {
            lifts[left + 1] = wheel.GetLift();
        }
    }
    return lifts;
}

} // namespace ai_vehicles
