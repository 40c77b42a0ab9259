#include "game/cameras/LookAround.h"

#include "engine/cameras/CameraAxis.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "game/cameras/SimCameraLegacyBridge.h"

#include <algorithm>

using namespace engine;

namespace cameras {

COMPONENT_CODE(LookAround)

void LookAround::AnnounceStandIn() {
    Log::Info("LookAround is a stand-in: views turn by a drag and zoom by the wheel, without gestures.");
}

Vector2 LookAround::TakeDrag() {
    Vector2 drag;
    for (const Touch& touch : Input::GetTouches()) {
        if (touch.phase == TouchPhase::Began && _finger < 0 && !EventSystem::IsOverInterface(touch.position)) {
            _finger = touch.id;
        }
        if (touch.id != _finger) {
            continue;
        }
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) {
            _finger = -1;
        } else {
            drag = touch.delta;
        }
    }
    return drag;
}

void LookAround::EachFrame() {
    if (Input::WasPressed("ChangeView")) {
        GetComponent<SimCameraLegacyBridge>()->SetNextCameraAngle();
    }
    const Vector2 look = TakeDrag() * (degreesPerScreen / Window::GetSize().y);
    const float zoom = Input::GetMouseWheel() * -zoomPerNotch;
    const Ref<CameraBrain> brain = director->GetRig()->GetBrain();
    const Ref<VirtualCamera> camera = brain ? brain->GetLiveCamera() : Ref<VirtualCamera>();
    const float seconds = Time::GetUnscaledDelta();
    if (!camera || seconds <= 0.0f) {
        return;
    }
    const auto drive = [seconds](CameraAxis& axis, float turn, float acceleration, float deceleration) {
        axis.accelerationTime = acceleration;
        axis.decelerationTime = deceleration;
        axis.Drive(turn / seconds, seconds);
    };
    for (const Ref<CameraStage>& stage : camera->GetObject().GetComponents<CameraStage>()) {
        for (CameraAxis* axis : stage->GetAxes()) {
            if (axis->name == "Look Orbit X" || axis->name == "Look X (Pan)") {
                drive(*axis, look.x, 0.06f, 0.18f);
            } else if (axis->name == "Look Orbit Y" || axis->name == "Look Y (Tilt)") {
                drive(*axis, -look.y, 0.06f, 0.18f); // a finger that goes up looks up
            } else if (axis->name == "Orbit Scale") {
                drive(*axis, zoom, 0.08f, 0.25f);
            }
        }
    }
}

} // namespace cameras
