#pragma once
// LastingHits: what the bus has hit, or was hit by, and not left yet. A bus that is wedged in touches the same things
// again and again, and so does a driver who backs off and finds his way past: each of them is one hit, however long it
// lasts.

#include "engine/core/Time.h"
#include "engine/physics/Body.h"

#include <algorithm>
#include <vector>

namespace vehicle {

class LastingHits {
public:
    // At each touch and in each step of it. True when it belongs to a hit that was added.
    bool Follow(const engine::Contact& contact) {
        constexpr double patience = 60.0; // seconds in which he gets free
        constexpr double bounce = 5.0;    // seconds in which the springy bus is thrown back, and comes again
        constexpr float slowly = 5.0f;    // m/s: whoever is faster has begun anew
        const double now = engine::Time::GetNow();
        std::erase_if(_hits, [=](const Hit& hit) { return now - hit.lastTouch > patience; });
        const auto hit = std::ranges::find(_hits, contact.otherObject, &Hit::object);
        if (hit == _hits.end()) {
            return false;
        }
        if (now - hit->lastTouch > bounce && contact.relativeVelocity.Length() > slowly) {
            _hits.erase(hit);
            return false;
        }
        hit->lastTouch = now;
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
