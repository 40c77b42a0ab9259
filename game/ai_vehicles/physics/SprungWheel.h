#pragma once
// SprungWheel: a wheel that carries its share of a vehicle or trailer on a spring. It feels the road by a ray.

#include "engine/maths/Shapes.h"
#include "game/ai_vehicles/physics/VehicleConfig.h"

#include <array>
#include <optional>
#include <vector>

namespace engine {
class Body;
}

namespace ai_vehicles {

class SprungWheel {
public:
    // `load` is the weight that it carries at rest, N.
    SprungWheel(const WheelData& data, float load, float stiffness) : _data(data), _load(load), _stiffness(stiffness) {}

    // Both once a step. The second one takes the plane for the road: far away that is good enough.
    void Touch(const engine::Body& body);
    void Touch(const engine::Body& body, const std::optional<engine::Plane>& plane);

    bool IsGrounded() const { return _rayDistance > 0; }
    engine::Vector3 GetGroundPosition() const { return _groundPosition; }
    engine::Vector3 GetNormal() const { return _normal; }
    // Half the spring's way above the wheel at rest, in the world.
    engine::Vector3 GetSuspensionPosition() const { return _suspensionPosition; }
    float GetLoad() const { return _load; }
    float GetSpringForce() const { return _springForce; } // N, upwards
    const WheelData& GetData() const { return _data; }
    // Metres that it is up, as one sees it.
    float GetLift() const;

private:
    struct Look {
        engine::Ray ray;
        float raise, reach;
    };

    Look Aim(const engine::Body& body);
    void Settle(const engine::Body& body, bool isGrounded, float distance, engine::Vector3 normal, const Look& look);

    WheelData _data;
    float _load;
    float _stiffness;
    engine::Vector3 _suspensionPosition, _groundPosition, _normal;
    float _rayDistance = 0.0f; // 0 without ground below it
    float _springForce = 0.0f;
};

// Of all: front left, front right, rear left, rear right. A single wheel counts for both sides.
std::array<float, 4> GetLifts(const std::vector<SprungWheel>& wheels);

} // namespace ai_vehicles
