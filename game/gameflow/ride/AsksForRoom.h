#pragma once
// AsksForRoom: on the player's bus. Whoever stands or creeps with his indicator on wants to get into the lane on that
// side, and those who come up there let him in, whether he drives or his bus does so by itself.

#include "engine/scene/Component.h"

#include <algorithm>

namespace gameflow {

class AsksForRoom : public engine::Component {
    COMPONENT(AsksForRoom, Component)

public:
    // Since it has begun to ask; 0 while it doesn't.
    float GetSeconds() const { return std::max(_heldUpFor - notice, 0.0f); }

private:
    static constexpr float notice = 2.0f;    // seconds
    static constexpr float laneWidth = 3.5f; // metres

    void EachFrame();
    bool IsHeldUp() const;
    int FindSide() const; // -1 left, 1 right, 0 straight on
    float MeasureTo(int lane, int side) const;
    bool IsBesideLanes(int side) const;
    void Ask(int side) const;

    float _heldUpFor = 0.0f; // seconds, with the indicator on
};

} // namespace gameflow
