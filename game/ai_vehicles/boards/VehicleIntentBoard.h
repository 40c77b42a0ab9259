#pragma once
// VehicleIntentBoard: what each AI vehicle lets the others know of itself, as of its last tick. Whoever wants to pass,
// queue or make room reads it.

#include "engine/maths/Vector.h"
#include "game/ai_vehicles/Ids.h"
#include "game/ai_vehicles/brain/VehicleBlackboard.h"

#include <unordered_map>
#include <vector>

namespace ai_vehicles {

struct VehicleIntent {
    engine::Vector3 Position = {};
    float Speed = 0.0f;           // m/s
    VehicleId ForwardBlockerId{}; // close ahead and in its way
    float NoProgressTime = 0.0f;  // seconds
    StuckCause Cause = StuckCause::None;
    bool WantsMove = false;
    bool Reversing = false;
    bool RearBlocked = false;
    bool HasTrailer = false;
    std::uint8_t QueueBehind = 0;  // vehicles, while it is slow
    double PassBlockedUntil = 0.0; // nobody is to try to pass it before
    float HalfWidth = 0.0f;        // metres
    float HalfLength = 0.0f;
    bool DeadEnd = false;
    bool ControlStop = false; // waits for a light or a junction
    bool FreePassing = false; // beside its lane, or about to be
    bool Queued = false;      // behind the thing ahead of it
};

class VehicleIntentBoard {
public:
    static void Publish(VehicleId id, const VehicleIntent& intent);
    // An empty intent when there is none.
    static bool TryGetIntent(VehicleId id, VehicleIntent& intent);
    static void Remove(VehicleId id);
    static void ResetStatics();

private:
    static inline std::vector<VehicleIntent> _intents;
    static inline std::vector<VehicleId> _ids; // of the intents
    static inline std::unordered_map<VehicleId, std::size_t> _places;
};

} // namespace ai_vehicles
