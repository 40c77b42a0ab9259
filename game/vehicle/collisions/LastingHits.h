#pragma once
// LastingHits: what the bus has hit, or was hit by, and not left yet. A bus that is wedged in touches the same things
// again and again, and so does a driver who backs off and finds his way past: each of them is one hit, however long it
// lasts.

#include "engine/physics/Body.h"

#include <vector>

namespace vehicle {

class LastingHits {
public:
    // At each touch and in each step of it. True when it belongs to a hit that was added.
    bool Follow(const engine::Contact& contact);
    // At each touch, instead of that: whether it is a new hit, and the driver's fault. Light things never are, nor is
    // what others do to a bus that stands. What isn't his fault is added at once: it doesn't become that while the two
    // scrape along each other.
    bool IsToBlame(const engine::Contact& contact, const engine::SceneObject& bus,
                   const engine::Ref<engine::Body>& body, bool isStanding);
    void Add(const engine::Contact& contact);

private:
    struct Hit {
        engine::Ref<engine::SceneObject> object;
        double lastTouch = 0.0; // seconds of the game's clock
    };
    std::vector<Hit> _hits;
};

} // namespace vehicle
