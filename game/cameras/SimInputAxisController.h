#pragma once
// SimInputAxisController: lets the player's gestures turn and zoom the live view. Two quick taps bring it back to where
// it began.

#include "game/cameras/SimCameraDirector.h"
#include "game/cameras/SimGestureReader.h"

namespace cameras {

class SimInputAxisController : public engine::Component {
    COMPONENT(SimInputAxisController, Component)

public:
    static constexpr int executionOrder = -100;
    using RequiredComponents = engine::ComponentList<SimGestureReader>;

    engine::Ref<SimCameraDirector> director;
    // Seconds until a view follows a finger at full speed, and until it comes to rest.
    float _lookAccelTime = 0.06f;
    float _lookDecelTime = 0.18f;
    float _zoomAccelTime = 0.08f;
    float _zoomDecelTime = 0.25f;
    FIELDS(director, _lookAccelTime, _lookDecelTime, _zoomAccelTime, _zoomDecelTime)

private:
    void WhenStarted();
    void EachFrame();
};

} // namespace cameras
