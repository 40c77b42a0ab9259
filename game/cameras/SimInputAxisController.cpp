#include "game/cameras/SimInputAxisController.h"

#include "engine/cameras/CameraAxis.h"
#include "engine/core/Time.h"

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimInputAxisController)

static Ref<VirtualCamera> GetLiveCamera(const SimCameraDirector& director) {
    const Ref<CameraBrain> brain = director.GetRig()->GetBrain();
    return brain ? brain->GetLiveCamera() : Ref<VirtualCamera>();
}

void SimInputAxisController::WhenStarted() {
    GetComponent<SimGestureReader>()->OnDoubleTap.Add(this, [this] { director->Recenter(); });
}

void SimInputAxisController::EachFrame() {
    const Ref<VirtualCamera> camera = GetLiveCamera(*director);
    const float seconds = Time::GetUnscaledDelta();
    if (!camera || seconds <= 0.0f) {
        return;
    }
    const Vector2 look = GetComponent<SimGestureReader>()->GetLookDelta();
    const float zoom = GetComponent<SimGestureReader>()->GetZoomDelta();
    const auto drive = [seconds](CameraAxis& axis, float turn, float acceleration, float deceleration) {
        axis.accelerationTime = acceleration;
        axis.decelerationTime = deceleration;
        axis.Drive(turn / seconds, seconds);
    };
    for (const Ref<CameraStage>& stage : camera->GetObject().GetComponents<CameraStage>()) {
        for (CameraAxis* axis : stage->GetAxes()) {
            if (axis->name == "Look Orbit X" || axis->name == "Look X (Pan)") {
                drive(*axis, look.x, _lookAccelTime, _lookDecelTime);
            } else if (axis->name == "Look Orbit Y" || axis->name == "Look Y (Tilt)") {
                drive(*axis, look.y, _lookAccelTime, _lookDecelTime);
            } else if (axis->name == "Orbit Scale") {
                drive(*axis, zoom, _zoomAccelTime, _zoomDecelTime);
            }
        }
    }
}

} // namespace cameras
