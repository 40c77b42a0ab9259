#pragma once
// DeadlockRegistry: pairs of vehicles that stand nose to nose, and who asks whom to back up for him.

#include "game/ai_vehicles/boards/VehicleIntentBoard.h"

#include <map>
#include <utility>

namespace ai_vehicles {

GAME_ENUM(ContestState, std::uint8_t, Forming, Resolved)

// Times are seconds on the game's clock.
struct DeadlockContest {
    VehicleId LowId{};
    VehicleId HighId{};
    VehicleId YielderId{}; // none until that is decided
    ContestState State = ContestState::Forming;
    bool RoleSwapped = false;
    double FormedAt = 0.0;
    double ResolvedAt = 0.0;
    double LastTouch = 0.0;
};

struct HelpRequest {
    VehicleId FromId{};
    double Expiry = 0.0;
    std::uint8_t Hops = 0; // how many more may pass it on
};

class DeadlockRegistry {
public:
    // The contest of both, which ends when neither has touched it for two seconds. Good until the next call.
    static DeadlockContest& Touch(VehicleId own, VehicleId other, double now);
    // Whether two others settle theirs within this many metres.
    static bool AnyContestNear(engine::Vector3 position, float radius, VehicleId own, double now);

    // Asks a vehicle to back up. Good for two seconds.
    static void PostNeedRoom(VehicleId target, VehicleId from, std::uint8_t hops, double now);
    static bool HasHelpRequest(VehicleId target, double now);
    static bool TryConsumeHelpRequest(VehicleId target, double now, HelpRequest& request);
    static void ClearFor(VehicleId id) { _requests.erase(id); }
    static void ResetStatics();

private:
    using Pair = std::pair<VehicleId, VehicleId>; // the lower one first

    static void Sweep(double now);

    static inline std::map<Pair, DeadlockContest> _contests;
    static inline std::map<VehicleId, HelpRequest> _requests; // by whom they ask
    static inline double _nextSweep = 0.0;
};

// Decides which of two backs up.
class DeadlockNegotiator {
public:
    static int YieldFitness(const VehicleIntent& intent);
    static VehicleId ResolveYielderId(VehicleId a, const VehicleIntent& intentA, VehicleId b,
                                      const VehicleIntent& intentB);
    static bool ShouldYield(bool isYielder, bool isRearClear, bool isEscalated) {
        return isRearClear && (isYielder || isEscalated);
    }
};

} // namespace ai_vehicles
