#pragma once
// LastingHits: what the bus has hit and not left yet. A bus that is wedged in touches the same things again and again:
// each of them is one hit, however long it lasts.

#include "engine/core/Time.h"
#include "engine/physics/Body.h"

#include <algorithm>
#include <vector>

namespace vehicle {

class LastingHits {
public:
    // At each touch and in each step of it. True when it belongs to a hit that was added.
    bool Follow(const engine::Contact& contact) {
        constexpr double left = 5.0; // seconds without a touch: the springy bus is thrown back, and comes again
        std::erase_if(_hits, [](const Hit& hit) { return engine::Time::GetNow() - hit.lastTouch > left; });
        const auto hit = std::ranges::find(_hits, contact.otherObject, &Hit::object);
        if (hit == _hits.end()) {
            return false;
        }
        hit->lastTouch = engine::Time::GetNow();
        return true;
    }
    void Add(const engine::Contact& contact) { _hits.push_back({contact.otherObject, engine::Time::GetNow()}); }

private:
    struct Hit {
        engine::Ref<engine::SceneObject> object;
        double lastTouch = 0.0; // seconds of the game's clock
    };
    std::vector<Hit> _hits;
};

} // namespace vehicle
