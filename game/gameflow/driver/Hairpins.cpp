#include "game/gameflow/driver/Hairpins.h"

#include "game/gameflow/ride/BusWay.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>

using namespace engine;

namespace gameflow {

// How far a bus in that lane can move to the left: within junctions hardly at all.
static float GetRoomLeft(Vector3 place) {
    constexpr float toEdge = 2.5f; // metres that it needs beside the line in a hairpin, nose and tail included
    constexpr float most = 1.1f;
    const traffic::RuntimeWaypoint* lane =
        traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(FindLane(place));
    return lane ? Clamp(lane->halfWidthLeft - toEdge, 0.0f, most) : 0.0f;
}

bool IsWideForHairpin(Vector3 place) {
    constexpr float least = 0.05f; // metres to the left
    return GetRoomLeft(place) > least;
}

void KeepLeftInHairpins(std::vector<Vector3>& places) {
    constexpr float widest = 40.0f; // metres of radius
    constexpr float fully = 10.0f;  // metres from the bend
    constexpr float reach = 25.0f;
    const std::vector<Vector3> lane = places;
    std::vector<float> away(lane.size(), infinity); // metres to the nearest such bend
    for (std::size_t i = 1; i + 1 < lane.size(); ++i) {
        const Vector3 before = lane[i] - lane[i - 1];
        const Vector3 after = lane[i + 1] - lane[i];
        const float toTheLeft = Dot(Cross(after.Normalized(), before.Normalized()), Vector3::Up());
        const bool isHairpin = toTheLeft * widest > after.Length() && IsWideForHairpin(lane[i]);
        away[i] = isHairpin ? 0.0f : away[i - 1] + before.Length();
    }
    for (std::size_t i = lane.size() - 1; i-- > 1;) {
        away[i] = std::min(away[i], away[i + 1] + Distance(lane[i], lane[i + 1]));
        if (away[i] < reach) {
            const Vector3 right = Cross(Vector3::Up(), (lane[i + 1] - lane[i - 1]).Normalized());
            places[i] -= right * (GetRoomLeft(lane[i]) * SmoothStep(1.0f, 0.0f, (away[i] - fully) / (reach - fully)));
        }
    }
}

} // namespace gameflow
