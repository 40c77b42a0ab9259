#include "game/cameras/LookAround.h"

#include "engine/cameras/CameraAxis.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"

using namespace engine;

namespace cameras {

COMPONENT_CODE(LookAround)

void LookAround::Turn(std::string_view axisName, float amount) const {
    const Ref<VirtualCamera> camera = director->GetRig()->GetBrain()->GetLiveCamera();
    if (!camera) {
        return;
    }
    for (const Ref<CameraStage>& stage : camera->GetObject().GetComponents<CameraStage>()) {
        for (CameraAxis* axis : stage->GetAxes()) {
            if (axis->name == axisName) {
                axis->Turn(amount);
            }
        }
    }
}

void LookAround::EachFrame() {
    for (const Touch& touch : Input::GetTouches()) {
        if (touch.phase == TouchPhase::Began && _finger < 0 && !EventSystem::IsOverInterface(touch.position)) {
            _finger = touch.id;
        }
        if (touch.id != _finger) {
            continue;
        }
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) {
            _finger = -1;
            continue;
        }
        const Vector2 turn = touch.delta * (degreesPerScreen / Window::GetSize().y);
        Turn("Look Orbit X", turn.x);
        Turn("Look Orbit Y", -turn.y);
        Turn("Look X (Pan)", -turn.x); // in the cab the finger pulls the world along
        Turn("Look Y (Tilt)", turn.y);
    }
    Turn("Orbit Scale", -0.1f * Input::GetMouseWheel());
}

} // namespace cameras
