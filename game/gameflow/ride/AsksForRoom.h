#pragma once
// AsksForRoom: on the player's bus. Those who come up let him into their lane, whether he drives or his bus does so by
// itself: out of a stop, from when he indicates until he is in the lane; from a slip road that soon ends also while he
// only rolls there; and into the next lane when he stands or creeps with his indicator on.

#include "engine/scene/Component.h"

#include <algorithm>

namespace gameflow {

class AsksForRoom : public engine::Component {
    COMPONENT(AsksForRoom, Component)

public:
    // For which it has asked while it stood or crept; 0 while it doesn't.
    float GetSeconds() const { return std::max(_waitedFor - notice, 0.0f); }

private:
    static constexpr float notice = 2.0f; // seconds

    void EachFrame();
    bool EndsSoon(int lane) const;
    bool IsAtRedLight() const;
    int FindRoadBeside(int own) const;
    int FindNextLane() const;
    float GetSpeed() const; // m/s
    int FindSide() const;   // -1 left, 1 right, 0 straight on
    float MeasureTo(int lane, int side) const;
    void Ask(int landing) const;

    float _waitedFor = 0.0f; // seconds
    bool _isOnSlipRoad = false;
    bool _leavesStop = false; // also from the shoulder
};

} // namespace gameflow
