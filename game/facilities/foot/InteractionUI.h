#pragma once
// InteractionUI: the button with which somebody on foot uses what is near him. It springs out when there is something.

#include "engine/core/Event.h"
#include "engine/maths/Curve.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace facilities {

class InteractionUI : public engine::Component {
    COMPONENT(InteractionUI, Component)

public:
    // In the middle of the screen's foot.
    static InteractionUI& Add(engine::SceneObject& screen);

    engine::Ref<engine::Button> _interactButton;
    engine::Ref<engine::Image> _interactButtonImage;
    engine::Ref<engine::CanvasGroup> canvasGroup;
    engine::Ref<engine::Sprite> defaultSprite;
    engine::Curve showButtonScaleCurve = engine::Curve::EaseInOut(0.0f, 0.0f, 1.0f, 1.0f);
    FIELDS(_interactButton, _interactButtonImage, canvasGroup, defaultSprite, showButtonScaleCurve)

    void SetButtonSprite(engine::Ref<engine::Sprite> sprite); // none is the default one
    void ShowInteractButton();
    void HideInteractButton();
    engine::Event<> OnInteract;

private:
    void WhenStarted();
    void HandleClicked();
    engine::Routine Bounce();
    void StopBounce();

    engine::RoutineRef _bounce;
};

} // namespace facilities
