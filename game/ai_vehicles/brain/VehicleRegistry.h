#pragma once
// VehicleRegistry: the brains of all AI vehicles on the road, for whoever sends them somewhere.

#include "engine/core/Object.h"

#include <algorithm>
#include <vector>

namespace ai_vehicles {

class BehaviourTreeVehicleBrain;

class VehicleRegistry {
public:
    using Brain = engine::Ref<BehaviourTreeVehicleBrain>;

    // None, and one that is there already, are ignored.
    static void Register(Brain brain) {
        if (brain && std::ranges::find(_brains, brain) == _brains.end()) {
            _brains.push_back(brain);
        }
    }
    // The last one takes its place.
    static void Unregister(Brain brain) {
        const auto place = std::ranges::find(_brains, brain);
        if (place != _brains.end()) {
            *place = _brains.back();
            _brains.pop_back();
        }
    }
    static const std::vector<Brain>& GetAll() { return _brains; }
    static void Reset() { _brains.clear(); }

private:
    static inline std::vector<Brain> _brains;
};

} // namespace ai_vehicles
