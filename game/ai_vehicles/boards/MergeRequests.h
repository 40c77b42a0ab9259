#pragma once
// MergeRequests: who waits beside a lane to be let in, or drives into it. Those who come up there leave room behind him
// for some time. He asks again until he is in.

#include "engine/core/Time.h"
#include "engine/maths/Vector.h"
#include "game/ai_vehicles/Ids.h"
#include "game/ai_vehicles/brain/DriverConstants.h"

#include <unordered_map>

namespace ai_vehicles {

struct MergeRequest {
    int landing = 0; // the waypoint where he wants to enter the lane
    engine::Vector3 rear;
    engine::Vector3 forward;
    float speed = 0.0f;  // m/s, of one who doesn't wait there but drives into it
    float length = 0.0f; // and his metres from `rear` to his nose
    double seen = 0.0;   // game time, of the last time that he asked

    bool IsFresh() const { return engine::Time::GetNow() - seen <= DriverConstants::MergeRequestTtl; }
};

class MergeRequests {
public:
    static void Post(VehicleId id, MergeRequest request) {
        request.seen = engine::Time::GetNow();
        _requests[id] = request;
    }
    static void Withdraw(VehicleId id) { _requests.erase(id); }
    static bool IsAsking(VehicleId id) {
        const auto request = _requests.find(id);
        return request != _requests.end() && request->second.IsFresh();
    }
    static const std::unordered_map<VehicleId, MergeRequest>& GetAll() { return _requests; }
    static void ResetStatics() { _requests.clear(); }

private:
    static inline std::unordered_map<VehicleId, MergeRequest> _requests;
};

} // namespace ai_vehicles
