#pragma once
// CustomCanvasGroup: switches the canvas group of its object fully on or off, for the events of a scene. Code calls
// CanvasGroup::Show.

#include "engine/ui/Canvas.h"

namespace ui {

class CustomCanvasGroup : public engine::Component {
    COMPONENT(CustomCanvasGroup, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::CanvasGroup>;

    void Toggle(bool isOn) { GetComponent<engine::CanvasGroup>()->Show(isOn); }
    void On() { Toggle(true); }
    void Off() { Toggle(false); }
};

} // namespace ui
