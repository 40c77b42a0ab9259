/*
 * Turns a camera pose towards a target, or by two axes that the player moves. The aim at a target
 * looks from pose.position, so the place must be settled before it runs, and it eases on from the
 * rotation it gave last; the other sets its rotation outright.
 */
#include "engine/cameras/CameraAims.h"

#include "engine/cameras/Damping.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(ComposerAim)
COMPONENT_CODE(PanTiltAim)

void ComposerAim::Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) {
    const Ref<SceneObject> target = camera.lookAtTarget ? camera.lookAtTarget : camera.trackingTarget;
    if (!target) {
        return;
    }
    const Vector3 way = target->GetPosition() + target->GetRotation() * targetOffset - pose.position;
    if (way.SquareLength() < 1e-6f) {
        return;
    }
    const Quaternion wanted = Quaternion::Euler(0.0f, aside, 0.0f) * Quaternion::LookRotation(way);
    _last = Slerp(_last, wanted, GetClosedShare(damping, seconds));
    pose.rotation = _last;
}

void PanTiltAim::Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) {
    // Seconds below 0 mean a snap; unclamped they would run the axis's idle time backwards.
    pan.Update(std::max(seconds, 0.0f));
    tilt.Update(std::max(seconds, 0.0f));
    Quaternion reference = camera.trackingTarget ? camera.trackingTarget->GetRotation() : Quaternion::Identity();
    if (!leansWithTarget) {
        reference = Quaternion::Euler(0.0f, reference.ToEuler().y, 0.0f);
    }
    pose.rotation = reference * Quaternion::Euler(tilt.value, pan.value, 0.0f);
}

} // namespace engine
