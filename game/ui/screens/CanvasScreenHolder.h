#pragma once
// CanvasScreenHolder: the place in a scene where a screen is put when it is loaded.

#include "game/foundation/helpers/ExtendedComponent.h"

namespace ui {

class CanvasScreenControllerSO;
class CanvasScreenIdSO;

class CanvasScreenHolder : public foundation::ExtendedComponent {
    COMPONENT(CanvasScreenHolder, ExtendedComponent)

public:
    bool foreceRigister = false; // takes the place of another holder for the screen
    engine::Ref<CanvasScreenControllerSO> canvasScreenController;
    engine::Ref<CanvasScreenIdSO> screenId;

    FIELDS(foreceRigister, canvasScreenController, screenId)

private:
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace ui
