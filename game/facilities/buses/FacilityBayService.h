#pragma once
// FacilityBayService: bays that are kept for the player's bus, each with the berth of other companies that reaches into
// it, if there is one. Their buses don't come there.

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace facilities {

class FacilityBayService {
public:
    using Bay = engine::Ref<engine::SceneObject>;

    // False for none, and for one that is kept already. The berth stays with the bay that had it first.
    static bool TryReserve(Bay bay, Bay aiBerth = {});
    static void Release(Bay bay);
    static bool IsReserved(const Bay& place); // a bay or a berth

    static inline engine::Event<Bay> BayReleased;

    // Where a bus stands in each of them, and where the player's own is now.
    static std::vector<engine::Vector3> CollectReservedPositions();

private:
    struct Kept {
        Bay bay, berth;
    };
    static inline std::vector<Kept> _reserved;
};

} // namespace facilities
