#include "game/ai_vehicles/boards/DeadlockRegistry.h"

#include <algorithm>

namespace ai_vehicles {

namespace {

constexpr double lifetime = 2.0;
constexpr double betweenSweeps = 5.0;

bool IsNear(VehicleId id, engine::Vector3 position, float radius) {
    VehicleIntent intent;
    const engine::Vector3 way = VehicleIntentBoard::TryGetIntent(id, intent) ? intent.Position - position
                                                                             : engine::Vector3{engine::infinity, 0, 0};
    return way.x * way.x + way.z * way.z <= radius * radius;
}

} // namespace

DeadlockContest& DeadlockRegistry::Touch(VehicleId own, VehicleId other, double now) {
    Sweep(now);
    const Pair pair = std::minmax(own, other);
    const auto [place, isNew] = _contests.try_emplace(pair);
    DeadlockContest& contest = place->second;
    if (isNew || now - contest.LastTouch > lifetime) {
        contest = {.LowId = pair.first, .HighId = pair.second, .FormedAt = now, .ResolvedAt = now};
    }
    contest.LastTouch = now;
    return contest;
}

void DeadlockRegistry::Sweep(double now) {
    if (now < _nextSweep) {
        return;
    }
    _nextSweep = now + betweenSweeps;
    std::erase_if(_contests, [&](const auto& entry) { return now - entry.second.LastTouch > lifetime; });
    std::erase_if(_requests, [&](const auto& entry) { return entry.second.Expiry <= now; });
}

bool DeadlockRegistry::AnyContestNear(engine::Vector3 position, float radius, VehicleId own, double now) {
    return std::ranges::any_of(_contests, [&](const auto& entry) {
        const DeadlockContest& contest = entry.second;
        return contest.State == ContestState::Resolved && now - contest.LastTouch <= lifetime && contest.LowId != own &&
               contest.HighId != own &&
               (IsNear(contest.LowId, position, radius) || IsNear(contest.HighId, position, radius));
    });
}

void DeadlockRegistry::PostNeedRoom(VehicleId target, VehicleId from, std::uint8_t hops, double now) {
    if (target != VehicleId::None && hops > 0) {
        _requests[target] = {from, now + lifetime, hops};
    }
}

bool DeadlockRegistry::HasHelpRequest(VehicleId target, double now) {
    const auto place = _requests.find(target);
    return place != _requests.end() && now < place->second.Expiry;
}

bool DeadlockRegistry::TryConsumeHelpRequest(VehicleId target, double now, HelpRequest& request) {
    const bool isGood = HasHelpRequest(target, now);
    request = isGood ? _requests[target] : HelpRequest{};
    _requests.erase(target);
    return isGood;
}

void DeadlockRegistry::ResetStatics() {
    _contests.clear();
    _requests.clear();
    _nextSweep = 0;
}

// Room behind weighs most, then a trailer, then who waits there.
int DeadlockNegotiator::YieldFitness(const VehicleIntent& intent) {
    return std::max(0, 3 - intent.QueueBehind) + (intent.RearBlocked ? 0 : 8) + (intent.HasTrailer ? 0 : 2);
}

VehicleId DeadlockNegotiator::ResolveYielderId(VehicleId a, const VehicleIntent& intentA, VehicleId b,
                                               const VehicleIntent& intentB) {
    const int fitnessA = YieldFitness(intentA), fitnessB = YieldFitness(intentB);
    return fitnessA == fitnessB ? std::min(a, b) : fitnessA > fitnessB ? a : b;
}

} // namespace ai_vehicles
