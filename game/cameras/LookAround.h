#pragma once
// LookAround: turns the live view with a finger or the mouse, zooms it with the wheel, and goes to the next one with V.

#include "game/cameras/SimCameraDirector.h"

namespace cameras {

class LookAround : public engine::Component {
    COMPONENT(LookAround, Component)

public:
    static constexpr int executionOrder = -100;

    static void AnnounceStandIn();

    engine::Ref<SimCameraDirector> director;
    float degreesPerScreen = 220.0f; // for a drag over the whole height of the screen
    float zoomPerNotch = 0.15f;      // of the orbit's scale

    FIELDS(director, degreesPerScreen, zoomPerNotch)

private:
    void EachFrame();
    void WhenDisabled() { _finger = -1; }
    engine::Vector2 TakeDrag(); // pixels in this frame

    int _finger = -1; // the one that turns the view; it began beside the interface
};

} // namespace cameras
