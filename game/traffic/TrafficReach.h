#pragma once
// TrafficReach: how far from the player there are other road users. One record for all who must agree: who lets
// vehicles appear and vanish, who freezes them, the ride's cameras, and the tiles that must lie there before anybody
// stands on them.

namespace traffic {

// All in metres from the player's bus.
struct TrafficReach {
    // Vehicles appear in this ring ...
    static constexpr float aheadFrom = 180.0f;
    static constexpr float aheadTo = 300.0f;
    static constexpr float behindFrom = 60.0f;
    static constexpr float behindTo = 140.0f;
    // ... but nearer than this only where no camera looks.
    static constexpr float seenWithin = 225.0f;
    // A vehicle at the end of a closed road would stand there, and others behind it: it goes sooner.
    static constexpr float leavesBeyond = 120.0f;

    // Farther ones stand still until the player comes, and may be taken away.
    static constexpr float frozenFrom = 340.0f;

    static constexpr float tilesLoadedTo = 400.0f;

    // Of all views of a ride: spawning is told its ring as shares of it.
    static constexpr float farPlane = 1500.0f;
    static constexpr float ToShareOfView(float metres) { return metres / farPlane; }
};

} // namespace traffic
