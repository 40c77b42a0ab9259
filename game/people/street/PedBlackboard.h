#pragma once
// PedBlackboard: who asks whom to step aside. Somebody who is held up posts a request to whoever stands in his way, and
// that one looks here from time to time. Requests are forgotten after some seconds.

#include "engine/maths/Vector.h"

#include <unordered_map>
#include <vector>

namespace people {

struct PedYieldRequest {
    engine::Vector3 RequesterPosition; // when he asked
    float RequestedAt = 0.0f;          // seconds on the game's clock
};

class PedBlackboard {
public:
    static constexpr float lifetime = 3.0f; // seconds

    // The last one who asks counts.
    static void RequestYield(int blockerId, int requesterId, engine::Vector3 requesterPosition);
    // False when nobody has asked him, or not for a while.
    static bool TryGetRequest(int pedestrianId, PedYieldRequest& request);
    static void Clear(int pedestrianId);
    static void ResetStatics();

private:
    static void ClearOld();

    // Side by side, without gaps: `_index` knows the place of each blocker.
    static inline std::vector<PedYieldRequest> _requests;
    static inline std::vector<int> _ids;
    static inline std::unordered_map<int, std::size_t> _index;
};

} // namespace people
