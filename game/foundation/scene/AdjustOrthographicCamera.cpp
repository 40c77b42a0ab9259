#include "game/foundation/scene/AdjustOrthographicCamera.h"

#include "engine/render/Camera.h"
#include "game/foundation/helpers/CommonFunctions.h"

namespace foundation {

COMPONENT_CODE(AdjustOrthographicCamera)

void AdjustOrthographicCamera::WhenCreated() {
    GetComponent<engine::Camera>()->fieldOfView = CommonFunctions::RemapClamped(
        CommonFunctions::GetCurrentAspectRatio(), minAspectRatio, maxAspectRatio, minFOV, maxFOV);
}

} // namespace foundation
