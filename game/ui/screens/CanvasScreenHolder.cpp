/*
 * Registers the holder for its screen with the controller while it is enabled and takes it out
 * when disabled; without a controller it does neither.
 */
#include "game/ui/screens/CanvasScreenHolder.h"

#include "game/ui/screens/CanvasScreenControllerSO.h"

namespace ui {

COMPONENT_CODE(CanvasScreenHolder)

void CanvasScreenHolder::WhenEnabled() {
    if (canvasScreenController) {
        canvasScreenController->RegisterScreenHolder(screenId, this, foreceRigister);
    }
}

void CanvasScreenHolder::WhenDisabled() {
    if (canvasScreenController) {
        canvasScreenController->UnregisterScreenHolder(screenId, this);
    }
}

} // namespace ui
