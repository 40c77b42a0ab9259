#pragma once
// Two components that set how many frames a second the game aims at, when their object is created: one by what the
// machine is capable of, one by its screen. A scene has one or the other.

#include "engine/scene/Component.h"

namespace rendering {

// Frames a second that are aimed at; 0 while nobody has said so.
struct FrameRateGoal {
    static inline int current = 0;
};

class ZelFrameRateManager : public engine::Component {
    COMPONENT(ZelFrameRateManager, Component)

private:
    void WhenCreated();
};

// As fast as the screen, within 60 to 120. Nobody gives up anything for more than 30 without a graphics card.
class FrameRateManager : public engine::Component {
    COMPONENT(FrameRateManager, Component)

private:
    void WhenCreated();
};

} // namespace rendering
