#pragma once
// FacilityBayService: bays that are kept for the player's bus. Buses of other companies don't come to a berth that
// reaches into one of them.

#include "engine/scene/SceneObject.h"

#include <vector>

namespace facilities {

class FacilityBayService {
public:
    using Bay = engine::Ref<engine::SceneObject>;

    // None, and one that is kept already, change nothing.
    static void Reserve(Bay bay);
    static void Release(Bay bay) { std::erase(_reserved, bay); }

    // Where a bus stands in each of them, and where the player's own is now.
    static std::vector<engine::Vector3> CollectReservedPositions();

private:
    static inline std::vector<Bay> _reserved;
};

} // namespace facilities
