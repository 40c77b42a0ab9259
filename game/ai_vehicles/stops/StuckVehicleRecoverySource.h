#pragma once
// StuckVehicleRecoverySource: asks AI vehicles to go that won't get on by themselves any more: those that stand nose to
// nose with the player's bus for a minute, and those on an errand that have found no way out for as long. They vanish
// as all do, when nobody looks.

#include "game/ai_vehicles/agendas/VehicleDirector.h"

#include <map>

namespace ai_vehicles {

class StuckVehicleRecoverySource : public engine::Component, public IDriveDemandSource {
    COMPONENT(StuckVehicleRecoverySource, Component)

public:
    static constexpr float RecoverySeconds = 60.0f;
    static constexpr float ProgressRadius = 5.0f; // metres; a vehicle that gets farther isn't stuck

    void Poll(IVehicleDispatcher& dispatcher) override;

private:
    using Brain = VehicleRegistry::Brain;

    struct Standoff {
        engine::Vector3 anchor; // where it stood when it began
        double since = 0.0;     // on the game's clock
    };

    std::map<Brain, Standoff> _standoffs;
};

} // namespace ai_vehicles
