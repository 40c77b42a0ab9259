#pragma once
// AsksForRoom: on the player's bus. Whoever stands or creeps with his indicator on wants to get into the lane on that
// side, and those who come up there let him in, whether he drives or his bus does so by itself.

#include "engine/scene/Component.h"

namespace gameflow {

class AsksForRoom : public engine::Component {
    COMPONENT(AsksForRoom, Component)

public:
    float GetSeconds() const { return _asksFor; } // since it has begun to ask; 0 while it doesn't

private:
    void EachFrame();
    bool IsHeldUp() const;
    int FindSide() const; // -1 left, 1 right, 0 straight on
    void Ask(int side) const;

    float _heldUpFor = 0.0f; // seconds
    float _asksFor = 0.0f;
};

} // namespace gameflow
