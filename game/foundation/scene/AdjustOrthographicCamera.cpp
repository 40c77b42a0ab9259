#include "game/foundation/scene/AdjustOrthographicCamera.h"

#include "engine/device/Window.h"
#include "engine/render/Camera.h"
#include "game/foundation/helpers/Numbers.h"

namespace foundation {

COMPONENT_CODE(AdjustOrthographicCamera)

void AdjustOrthographicCamera::WhenCreated() {
    const engine::Vector2 screen = engine::Window::GetSize();
    const float aspectRatio = screen.y == 0.0f ? 0.0f : screen.x / screen.y;
    GetComponent<engine::Camera>()->fieldOfView =
        RemapClamped(aspectRatio, minAspectRatio, maxAspectRatio, minFOV, maxFOV);
}

} // namespace foundation
