#pragma once
// Trailer: what a vehicle tows: a body of its own on its own wheels, held by a joint. Its wheels roll where it is
// pulled, and it speeds up and brakes with the vehicle, so that neither pushes the other out of its way.

#include "engine/scene/SceneObject.h"
#include "game/ai_vehicles/physics/SprungWheel.h"

#include <vector>

namespace ai_vehicles {

class Trailer {
public:
    struct Pose {
        engine::Vector3 place; // as seen from the vehicle
        engine::Quaternion turn;
    };

    // Puts it into its place behind the vehicle. Logs an error when nothing holds the two together.
    Trailer(engine::Body& towing, engine::Body& trailer, const std::vector<WheelData>& wheels, const Pose& rest);

    // `acceleration` is that of the vehicle along its way, m/s².
    void Step(float acceleration);
    void SetFrozen(bool isFrozen);
    std::array<float, 4> GetLifts() const { return ai_vehicles::GetLifts(_wheels); }

private:
    // Back into its place, when it has folded or turned over.
    void Reseat();
    bool IsBroken();
    engine::Vector3 GetSideForce(const SprungWheel& wheel, float& held) const;

    engine::Ref<engine::Body> _towing;
    engine::Ref<engine::Body> _body;
    std::vector<SprungWheel> _wheels;
    std::vector<float> _sideForces; // N, of each wheel: tyres need some way to build them up
    Pose _rest;
    float _foldedFor = 0.0f; // seconds
};

} // namespace ai_vehicles
