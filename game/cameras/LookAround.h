#pragma once
// LookAround: turns the live view's axes with a finger or the mouse, and zooms with the wheel.

#include "game/cameras/SimCameraDirector.h"

namespace cameras {

class LookAround : public engine::Component {
    COMPONENT(LookAround, Component)

public:
    engine::Ref<SimCameraDirector> director;
    float degreesPerScreen = 220.0f; // for a drag over the whole height of the screen

    FIELDS(director, degreesPerScreen)

private:
    void EachFrame();
    void Turn(std::string_view axisName, float amount) const;

    int _finger = -1; // the one that turns the view; it began beside the interface
};

} // namespace cameras
