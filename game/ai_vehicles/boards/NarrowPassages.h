#pragma once
// NarrowPassages: where somebody stands in a road with one lane for each way, both sides drive past him in turns.
//
// Whoever wants past asks in each tick, and drives on once he may. There is a passage for as long as somebody asks
// whose lane is taken, and a few seconds longer.

#include "engine/physics/Body.h"
#include "game/ai_vehicles/Ids.h"

#include <vector>

namespace ai_vehicles {

class NarrowPassages {
public:
    struct Asker {
        VehicleId Id{};
        bool IsLaneTaken = false; // has to get past through the other half
        bool IsInside = false;    // is on its way past, or can't stop any more
    };

    static bool MayPass(const engine::Ref<engine::Body>& obstacle, const Asker& asker, double now);
    static void Leave(VehicleId id);
    static bool IsAsking(VehicleId id);

    // Those who stand there while somebody wants past them.
    static std::vector<engine::Ref<engine::Body>> GetObstacles(double now);

private:
    struct Known : Asker {
        double Seen = 0.0;
        double Began = -1.0; // below 0 while it waits
        double LastInside = 0.0;
    };
    struct Passage {
        engine::Ref<engine::Body> Obstacle;
        std::vector<Known> Askers = {};
        bool IsTurnOfTaken = true;
        double TurnBegan = 0.0;
        double Opened = 0.0;
        double LastNeeded = 0.0; // by somebody whose lane is taken
    };

    static void Sweep(double now);

    static inline std::vector<Passage> _passages;
};

} // namespace ai_vehicles
