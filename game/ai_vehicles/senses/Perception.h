#pragma once
// VehiclePerception: what a vehicle's senses have found around it. A plain record, which tests fill by hand.

#include "engine/core/Enum.h"
#include "engine/maths/Vector.h"
#include "engine/physics/Body.h"
#include "game/ai_vehicles/Ids.h"

namespace ai_vehicles {

GAME_ENUM(ObstacleClass, std::uint8_t, None, Vehicle, Pedestrian, Player, Static)

// AI vehicles and the player's bus.
constexpr bool IsVehicleLike(ObstacleClass type) {
    return type == ObstacleClass::Vehicle || type == ObstacleClass::Player;
}

// One thing that was found. A default one is nothing.
struct PerceptionHit {
    bool Has = false;
    ObstacleClass Class = ObstacleClass::None;
    float Distance = engine::infinity; // metres from the bumper, or from the side
    float ClosingSpeed = 0.0f;         // m/s; above 0 when it comes closer
    ai_vehicles::ColliderId ColliderId = {};
    engine::Vector3 Point = {};
    engine::Vector3 Heading = {}; // where the thing looks; zero for what has no body
    VehicleId OtherVehicleId = {};
    engine::Ref<engine::Body> Body = {};
    engine::Vector3 LocalPoint = {}; // the point as seen from the body
    bool Held = false;               // remembered, not seen in this tick

    static PerceptionHit Clear() { return {}; }
    static PerceptionHit Blocked() { return {.Has = true, .Class = ObstacleClass::Static, .Distance = 0.0f}; }
};

// A default one is that of a vehicle without senses: nothing ahead, but the sides and the rear count as blocked.
struct VehiclePerception {
    PerceptionHit Forward;
    PerceptionHit Pedestrian;
    PerceptionHit Rear = PerceptionHit::Blocked();
    PerceptionHit Obstacle; // fixed things ahead, when they are looked for by themselves
    bool NeedToGiveWayForPlayer = false;
    float LeftDistance = 0.0f; // metres; infinite when free, 0 when nobody has looked lately
    float RightDistance = 0.0f;
    double UpdateTime = 0.0; // on the game's clock
    double ForwardHitTime = 0.0;
    double SideDataTime = -engine::infinity;
    double RearDataTime = -engine::infinity;

    bool LeftBlocked() const { return LeftDistance != engine::infinity; }
    bool RightBlocked() const { return RightDistance != engine::infinity; }
    const PerceptionHit& NearestAhead() const {
        return Pedestrian.Has && (!Forward.Has || Pedestrian.Distance < Forward.Distance) ? Pedestrian : Forward;
    }
};

} // namespace ai_vehicles
