#pragma once
// WayRound: how somebody on foot gets past what isn't alive: he walks round a parked vehicle, and waits for one that
// drives by. He looks ahead a few times a second, and keeps to the side that he has chosen.

#include "engine/maths/Vector.h"

namespace traffic {

class IMover;

class WayRound {
public:
    // What he does in place of what he wants. The distance is that to where he wants to be.
    engine::Vector3 Choose(const IMover& mover, engine::Vector3 wanted, float distance, float deltaTime);
    // Whoever goes aside for others doesn't go into a wall for them: he slides along it.
    engine::Vector3 StayOutside(const IMover& mover, engine::Vector3 velocity);
    bool IsOnWayRound() const { return _turn != 0; }

    // Whether something solid is in the way of somebody who goes so many metres.
    static bool IsBlocked(engine::Vector3 from, engine::Vector3 direction, float distance, float radius);

private:
    void Look(const IMover& mover, engine::Vector3 wanted, float distance);

    float _turn = 0.0f;     // degrees by which he leaves his way; 0 goes straight on
    float _nextLook = 0.0f; // seconds
    float _waited = 0.0f;   // seconds, for somebody who drives
    bool _waits = false;
    engine::Vector3 _wall; // its normal, beside him; zero is none
    double _feltAt = -1.0; // on the game's clock: when he looked for it
};

} // namespace traffic
