/*
 * Carries a towed body on its own wheels and keeps it behind the vehicle. Step first checks
 * whether the trailer has come out of its place and reseats it if so, then gathers spring, side
 * and forward forces into one force and one torque. The joint is looked for on either body but not
 * made here; without it the constructor logs an error and goes on. _wheels and _sideForces belong
 * together by index.
 */
#include "game/ai_vehicles/physics/Trailer.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::Body;
using engine::Clamp;
using engine::SceneObject;
using engine::Vector3;

namespace {

constexpr float step = engine::Time::physicsStep;

bool AreJoined(const Body& a, const Body& b) {
    const auto holds = [](const Body& one, const Body& other) {
        return std::ranges::any_of(one.GetObject().GetComponents<engine::Joint>(),
                                   [&](const auto& joint) { return joint->connectedBody.Get() == &other; });
    };
    return holds(a, b) || holds(b, a);
}

} // namespace

Trailer::Trailer(Body& towing, Body& trailer, const std::vector<WheelData>& wheels, const Pose& rest)
    : _towing(&towing), _body(&trailer), _sideForces(wheels.size()), _rest(rest) {
    if (!AreJoined(towing, trailer)) {
        engine::Log::Error("[VehiclePhysics] " + towing.Describe() + " and " + trailer.Describe() +
                           " have no joint: nothing holds them together.");
    }
    // Counts at least one wheel, so that an empty list doesn't divide by zero.
    const float load =
        trailer.mass * -engine::Physics::GetGravity().y / static_cast<float>(std::max<std::size_t>(wheels.size(), 1));
    for (const WheelData& wheel : wheels) {
        _wheels.emplace_back(wheel, load, 5.0f);
    }
    Reseat();
}

void Trailer::Reseat() {
    const SceneObject& towing = _towing->GetObject();
    _body->Teleport(towing.TransformPoint(_rest.place), towing.GetRotation() * _rest.turn);
    // It takes over the vehicle's speed, so that it doesn't tug at the joint once it is back.
    _body->SetVelocity(_towing->GetVelocity());
    _body->SetAngularVelocity({});
    _foldedFor = 0;
}

void Trailer::SetFrozen(bool isFrozen) { _body->SetKinematic(isFrozen); }

void Trailer::Step(float acceleration) {
    if (IsBroken()) {
        Reseat();
    }
    const SceneObject& object = _body->GetObject();
    const Vector3 center = _body->GetWorldCenterOfMass();
    Vector3 force, torque;
    const auto push = [&](Vector3 by, Vector3 at) {
        force += by;
        torque += Cross(at - center, by);
    };
    int grounded = 0;
    for (std::size_t i = 0; i < _wheels.size(); ++i) {
        SprungWheel& wheel = _wheels[i];
        wheel.Touch(*_body);
        if (wheel.IsGrounded()) {
            ++grounded;
            push(Vector3::Up() * wheel.GetSpringForce(), wheel.GetGroundPosition());
            push(GetSideForce(wheel, _sideForces[i]), wheel.GetGroundPosition());
        } else {
            _sideForces[i] = 0;
        }
    }
    if (grounded > 0) {
        force += object.GetForward() * (_body->mass * acceleration);
    }
    _body->AddForce(force);
    _body->AddTorque(torque);
}

// Grows with the angle at which the wheel slips, up to its load.
Vector3 Trailer::GetSideForce(const SprungWheel& wheel, float& held) const {
    constexpr float stiffness = 12, relaxLength = 0.5f; // a radian; metres
    const SceneObject& object = _body->GetObject();
    const Vector3 velocity = _body->GetPointVelocity(wheel.GetSuspensionPosition());
    const float along = std::fabs(Dot(velocity, object.GetForward()));
    // The floor under the forward speed keeps a nearly standing wheel from seeming to slip at a
    // right angle. At 10 m/s forward, 0.5 m/s sideways is a slip of 0.05, so 12 * 0.05 = 0.6 of
    // the load pushes back.
    const float slip = std::atan2(Dot(velocity, object.GetRight()), std::max(along, 0.3f));
    const float load = std::max(wheel.GetSpringForce(), 0.25f * wheel.GetLoad());
    const float wanted = -load * Clamp(stiffness * slip, -1.0f, 1.0f);
    // The reference is to the caller's entry in _sideForces, so the force carries over to the next
    // step. It nears what is wanted by metres rolled, not by time; the floor of 0.5 m/s lets it
    // settle even at a standstill.
    held += engine::Clamp01(step * std::max(along, 0.5f) / relaxLength) * (wanted - held);
    return object.GetRight() * held;
}

bool Trailer::IsBroken() {
    const SceneObject &towing = _towing->GetObject(), &trailer = _body->GetObject();
    const float folded = Angle(towing.GetForward(), trailer.GetForward());
    const bool stands = _towing->GetVelocity().Length() < 0.3f && _body->GetVelocity().Length() < 0.3f;
    // Each call adds a step to the timer, so it may run just once a step. A fold of 70° is borne
    // in motion and reseated after more than 2 s at a standstill; one beyond 85° is reseated at
    // once.
    _foldedFor = folded > 60 && stands ? _foldedFor + step : 0.0f;
    return folded > 85 || _foldedFor > 2 || Angle(towing.GetUp(), trailer.GetUp()) > 25 ||
           trailer.GetPosition().y - towing.GetPosition().y > 2.5f;
}

} // namespace ai_vehicles
