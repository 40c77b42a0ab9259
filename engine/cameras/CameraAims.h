#pragma once
// Where virtual cameras look.

#include "engine/cameras/CameraAxis.h"
#include "engine/cameras/VirtualCamera.h"

namespace engine {

// At a target.
class ComposerAim : public CameraAim {
    COMPONENT(ComposerAim, CameraAim)

public:
    Vector3 targetOffset;  // in the target's space
    float aside = 0.0f;    // degrees that the target is seen left of the picture's middle
    float damping = 0.15f; // seconds

    void Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) override;

    FIELDS(targetOffset, aside, damping)

private:
    Quaternion _last;
};

// By two axes: pan about up, tilt about right (positive looks down), against the tracking target.
class PanTiltAim : public CameraAim {
    COMPONENT(PanTiltAim, CameraAim)

public:
    CameraAxis pan{.name = "Look X (Pan)", .lowest = -180, .highest = 180};
    CameraAxis tilt{.name = "Look Y (Tilt)", .lowest = -70, .highest = 70};
    bool leansWithTarget = true; // else only its heading counts

    void Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) override;
    std::vector<CameraAxis*> GetAxes() override { return {&pan, &tilt}; }

    FIELDS(pan, tilt, leansWithTarget)
};

} // namespace engine
