#pragma once
// AdjustOrthographicCamera: widens the view of the camera on its object for wide screens.

#include "engine/scene/Component.h"

namespace foundation {

class AdjustOrthographicCamera : public engine::Component {
    COMPONENT(AdjustOrthographicCamera, Component)

public:
    float minAspectRatio = 1.3333f; // width by height, from which on the view widens
    float maxAspectRatio = 2.3333f;
    float minFOV = 45.0f; // degrees
    float maxFOV = 45.0f;

    FIELDS(minAspectRatio, maxAspectRatio, minFOV, maxFOV)

private:
    void WhenCreated();
};

} // namespace foundation
